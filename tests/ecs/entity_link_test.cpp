/*
 * Linking a scene object to an entity makes the link an owner of that entity, and unlinking gives
 * it up again. The object keeps its link for the next entity. If the object goes first, the link
 * warns and stays an owner, so Unlink has to come before destroy.
 */
#include "ecs/entity_link.h"
#include "small_context.h"

using testing::ElementsAre;

TEST(EntityLink, HoldsTheEntityThatItsObjectShows) {
    Beach beach;
    Pebble& first = beach.CreateEntity();
    Pebble& second = beach.CreateEntity();
    SceneObject& view = SceneObject::create("Snake");
    EXPECT_EQ(GetEntityLink(view), nullptr);

    EntityLink& link = Link(view, first);
    EXPECT_EQ(link.entity(), &first);
    EXPECT_THROW(Link(view, second), std::logic_error);
    EXPECT_EQ(link.entity(), &first);
    // The entity is destroyed but the link still holds it, so it counts as retained until Unlink.
    first.Destroy();
    EXPECT_EQ(beach.retainedEntitiesCount(), 1);
    Unlink(view);
    EXPECT_EQ(beach.retainedEntitiesCount(), 0);
    EXPECT_THROW(Unlink(view), std::logic_error);

    EXPECT_EQ(&Link(view, second), &link);
    Unlink(view);
    view.destroy();
    World::bury();
}

TEST(EntityLink, StaysAnOwnerWhenItsObjectIsDestroyedTooEarly) {
    std::vector<std::string> warnings;
    const int sink =
        addLogSink([&](LogLevel, std::string_view, std::string_view text) { warnings.emplace_back(text); });
    Beach beach;
    Pebble& pebble = beach.CreateEntity();
    SceneObject& view = SceneObject::create("Snake");
    Link(view, pebble);
    view.destroy();
    World::bury();
    // The sink writes to a local vector and must not outlive it.
    removeLogSink(sink);
    EXPECT_THAT(warnings, ElementsAre("EntityLink got destroyed but is still linked to Entity_0()!\n"
                                      "Please call gameObject.Unlink() before it is destroyed."));
    pebble.Destroy();
    EXPECT_EQ(beach.retainedEntitiesCount(), 1);
    EXPECT_EQ(pebble.holds().front().owner->toString(), "EntityLink(Snake)");
}
