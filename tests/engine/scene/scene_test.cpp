/*
 * Checks when hooks run, what a destroyed object still answers and how rectangles follow their
 * anchors. Talkers write their hooks into one shared list, and heard() hands it over and empties
 * it, so an expectation sees only what happened since the last call. After destroy() an object can
 * no longer be found, but its last hooks wait for World::bury().
 */
#include "engine/base/json.h"
#include "engine/core/event.h"
#include "engine/scene/ui_rect.h"
#include "engine/scene/world.h"

using testing::ElementsAre;

namespace {

std::vector<std::string> said;

struct Talker : Behaviour {
    std::string Name;
    FIELDS(Behaviour, Name)

    void say(const char* what) { said.push_back(Name + " " + what); }
    void whenCreated() override { say("created"); }
    void whenEnabled() override { say("enabled"); }
    void whenStarted() override { say("started"); }
    void eachStep() override { say("step"); }
    void whenDisabled() override { say("disabled"); }
    void whenDestroyed() override { say("destroyed"); }
};

std::vector<std::string> heard() { return std::exchange(said, {}); }

Talker& talker(SceneObject& object, std::string name) {
    auto& behaviour = object.add<Talker>();
    behaviour.Name = std::move(name);
    return behaviour;
}

}  // namespace

TEST(Scene, HooksFollowTheHierarchy) {
    SceneObject& parent = SceneObject::offstage("parent");
    SceneObject& child = SceneObject::offstage("child");
    SceneObject& sleeper = SceneObject::offstage("sleeper");
    child.enter(&parent);
    sleeper.enter(&parent);
    // An inactive object isn't even created until it is activated.
    sleeper.active(false);
    talker(parent, "parent");
    talker(child, "child");
    talker(sleeper, "sleeper");
    EXPECT_THAT(heard(), ElementsAre());
    // Offstage objects are put together without running a hook; entering the scene runs them from
    // the parent down.
    parent.enter(nullptr);
    EXPECT_THAT(heard(), ElementsAre("parent created", "parent enabled", "child created", "child enabled"));
    // Starting waits for the next step, and both objects start before either of them steps.
    World::step();
    EXPECT_THAT(heard(), ElementsAre("parent started", "child started", "parent step", "child step"));
    sleeper.active(true);
    EXPECT_THAT(heard(), ElementsAre("sleeper created", "sleeper enabled"));
    // The sleeper is disabled without ever having started, since no step ran after it woke.
    parent.active(false);
    EXPECT_THAT(heard(), ElementsAre("parent disabled", "child disabled", "sleeper disabled"));
    parent.destroy();
    World::bury();
    EXPECT_THAT(heard(), ElementsAre("parent destroyed", "child destroyed", "sleeper destroyed"));
}

TEST(Scene, ADestroyedObjectReadsAbsentYetAnswersUntilTheFrameEnds) {
    SceneObject& object = SceneObject::create("popup");
    const Ref<Talker> popup = &talker(object, "popup");
    // A Hold still answers after the burial, where a Ref throws.
    Hold<Talker> held(popup.get());
    Event<> event;
    event += {popup.get(), &Talker::eachStep};
    // Drops "created" and "enabled", so the list checked below begins with destroy().
    heard();
    object.destroy();
    EXPECT_FALSE(popup);
    EXPECT_EQ(World::findObject("popup"), nullptr);
    popup->say("still answers");
    event();
    World::bury();
    EXPECT_THROW(popup->say("is gone"), MissingObject);
    event();  // a handler whose object is gone is passed over
    held->say("is held");
    EXPECT_THAT(heard(), ElementsAre("popup still answers", "popup step", "popup disabled", "popup destroyed",
                                     "popup is held"));
    EXPECT_EQ(held->object().name(), "popup");
}

TEST(Scene, ADestroyedObjectJoinsNoSiblingsAgain) {
    SceneObject &board = SceneObject::create("board"), &effect = SceneObject::create("effect", &board);
    board.destroy();
    // Taken after destroy(), when the board has already left the roots. Neither call below may put
    // a dying object back, and the effect dies with its parent.
    const std::vector<SceneObject*> roots = World::activeScene().roots();
    effect.parent(nullptr, false);
    board.makeLastSibling();
    World::bury();
    EXPECT_EQ(World::activeScene().roots(), roots);
}

TEST(Scene, RectanglesFollowTheirAnchors) {
    SceneObject& canvas = SceneObject::create("canvas");
    canvas.add<UiRect>().root({540, 960}, 2);
    SceneObject& panel = SceneObject::create("panel", &canvas);
    auto& rect = panel.add<UiRect>();
    rect.anchorMin({0, 0});
    rect.anchorMax({1, 0.5f});
    rect.sizeDelta({-40, 0});
    // The width is 540 - 40 = 500 and the height 960 * 0.5 = 480 in canvas units. Positions are
    // scaled by 2, so the middle (270, 240) becomes (540, 480).
    EXPECT_EQ(rect.size(), Vector2(500, 480));
    EXPECT_EQ(panel.position(), Vector3(540, 480));
    panel.position({100, 200, 0});
    EXPECT_EQ(panel.position(), Vector3(100, 200));
    // Anchors and size difference are kept, so the new canvas gives 1000 - 40 = 960 and 1000 * 0.5
    // = 500.
    canvas.rect()->root({1000, 1000}, 1);
    EXPECT_EQ(rect.size(), Vector2(960, 500));
    canvas.destroy();
    World::bury();
}
