/*
 * Builds object trees from JSON templates and checks their layout, values, references and
 * complaints. Loading makes a tree whose hooks don't run; instantiating copies it into the scene,
 * where hooks run and references point into the copy. The small behaviours exist to be bound:
 * their references are filled by a path given in JSON or by a name found in the tree. A Content
 * has to exist before templates are loaded, since it supplies the files and collects the
 * complaints.
 */
#include "engine/scene/template.h"

#include "engine/base/inbox.h"
#include "engine/content.h"
#include "engine/scene/ui_rect.h"
#include "engine/scene/world.h"

using testing::ElementsAre;
using testing::Pointee;

namespace {

int hooksRun = 0;

struct TestText : Behaviour {
    std::string text;
    int size = 40;
    // The first name is the base, the others are the fields that JSON may set; any other name ends
    // in a complaint.
    FIELDS(Behaviour, text, size)
    void whenCreated() override { ++hooksRun; }
};
struct TestButton : Behaviour {
    Ref<TestText> Label;
    bool CanRepeat = false;
    FIELDS(Behaviour, Label, CanRepeat)
};
struct TestGroup : Behaviour {
    FIELDS(Behaviour)
};
struct TestStyle : Record {
    Color Ink;
    Ref<TestText> Sample;
    FIELDS(Record, Ink, Sample)
};
struct TestPopup : Behaviour {
    Ref<TestButton> OkButton;
    // May stay empty without a complaint, unlike a Ref, as the template "Wrong" shows.
    RefOrNone<TestButton> BackButton;
    Ref<TestText> _titleText;
    Ref<TestGroup> Group;
    Ref<SceneObject> Panel;
    std::vector<Ref<TestText>> Lines;
    std::vector<Ref<TestButton>> Buttons;
    std::vector<std::shared_ptr<TestStyle>> Styles;
    TemplateOf<TestButton> Extra;
    int Price = 0;
    FIELDS(Behaviour, OkButton, BackButton, _titleText, Group, Panel, Lines, Buttons, Styles, Extra, Price)
};

// Looks for another object of its scene as soon as it is created.
struct TestWatcher : Behaviour {
    static inline SceneObject* seen = nullptr;
    // Names an object further down in the scene, so the hook can use it only if references are
    // bound before hooks run.
    Ref<TestGroup> Later;
    FIELDS(Behaviour, Later)
    void whenCreated() override { seen = World::findObject(Later->object().name()); }
};

// "words" give a short name to something deep in the tree: "title" in NoAds writes Title.text, and
// "children" sends its children into Panel/Content. "set" reaches parts that the base made, and
// "add" brings a behaviour that wasn't there.
const Content::Files Elements = {
    {"templates/elements/Text.json", R"({"TestText": {}, "rect": "700x60"})"},
    {"templates/elements/Button.json", R"({
        "TestButton": {}, "rect": "400x140",
        "words": {"text": "Label.text"},
        "children": {"Label": {"use": "Text", "rect": "fill", "size": 60}}
    })"},
    {"templates/Window.json", R"({
        "TestGroup": {}, "words": {"children": "Panel/Content.children", "title": "Title.text"},
        "children": {"Panel": {"rect": "900x1200", "children": {
            "Title": {"use": "Text", "text": "?", "rect": "top 0,-40 pivot-top"},
            "Content": {},
            "BackButton": {"use": "Button", "rect": "top-right 100x100", "active": false}
        }}}
    })"},
    {"templates/popups/NoAds.json", R"({
        "base": "Window",
        "add": {"TestPopup": {"Price": 299, "_titleText": "Title", "Extra": "Button",
                              "Styles": [{"Ink": "#ff0000", "Sample": "Lines/b"}]}},
        "title": "No ads!",
        "children": {
            "Lines": {"children": {
                "a": {"use": "Text", "text": "first"},
                "b": {"use": "Text", "text": "second", "add": "TestGroup"}
            }},
            "ok_button": {"use": "Button", "text": "Buy", "rect": "bottom 0,60", "TestButton": {"CanRepeat": true}}
        },
        "set": {"BackButton": {"active": true}, "Panel.rect": "center 100%-80x1000"}
    })"},
};

Content::Files with(Content::Files files, const Content::Files& more) {
    files.insert(files.end(), more.begin(), more.end());
    return files;
}

}  // namespace

TEST(Template, ExtendsPlacesSetsAddsAndBinds) {
    const Content content(Elements);
    hooksRun = 0;
    const TemplateOf<TestPopup> popup(AssetLibrary::load<Template>("NoAds"));
    EXPECT_EQ(popup->Price, 299);
    EXPECT_EQ(hooksRun, 0);

    SceneObject& canvas = SceneObject::create("canvas");
    canvas.add<UiRect>().root({1080, 1920}, 1);
    TestPopup& copy = popup.instantiate(&canvas);
    EXPECT_THAT(content.complaints, ElementsAre());
    EXPECT_EQ(copy.object().name(), "NoAds");
    // The title, the lines a and b and the labels of both buttons; that of the back button counts
    // because "set" makes it active.
    EXPECT_EQ(hooksRun, 5);  // all five texts
    EXPECT_EQ(copy._titleText->text, "No ads!");
    EXPECT_EQ(copy.OkButton->Label->text, "Buy");
    EXPECT_EQ(copy.OkButton->Label->size, 60);
    EXPECT_TRUE(copy.OkButton->CanRepeat);
    EXPECT_FALSE(copy.BackButton->CanRepeat);
    EXPECT_TRUE(copy.BackButton->object().active());
    EXPECT_TRUE(copy.Group->object().rect()) << "a required reference takes a sibling";
    // JSON gives no path for this list; ok_button and BackButton are gathered from below.
    EXPECT_EQ(copy.Buttons.size(), 2u);
    ASSERT_EQ(copy.Lines.size(), 2u);
    EXPECT_EQ(copy.Lines[1]->text, "second");
    EXPECT_EQ(copy.Styles.at(0)->Sample, copy.Lines[1]);
    EXPECT_TRUE(copy.Panel->isBelow(copy.object())) << "references point into the copy";
    // The width 100%-80 is 1080 - 80 = 1000.
    EXPECT_EQ(copy.Panel->rect()->size(), Vector2(1000, 1000));
    // The centred panel runs from (1920 - 1000) / 2 = 460 up to 1460. The button's position is its
    // middle: 60 above the panel's bottom plus half of its height of 140. The title's position is
    // its top edge, 40 below the panel's top.
    EXPECT_EQ(copy.OkButton->object().position(), Vector3(540, 460 + 60 + 70));
    EXPECT_EQ(copy._titleText->object().position(), Vector3(540, 1460 - 40));
    EXPECT_EQ(copy.Extra.instantiate(copy.Panel.get()).Label->text, "");

    // A living object is copied as it is now.
    copy._titleText->text = "Sold out";
    TestPopup& second = copyOf(copy, &canvas);
    EXPECT_EQ(second._titleText->text, "Sold out");
    EXPECT_NE(second._titleText, copy._titleText);
    EXPECT_EQ(popup->_titleText->text, "No ads!");
    canvas.destroy();
}

TEST(Template, NamesEachFaultWithItsLineAndTakesTheRest) {
    const Content content(with(Elements, {{"templates/Wrong.json", R"({
        "TestPopup": {"Pirce": 1,
            "Price": "much",
            "OkButton": "Nowhere", "Panel": null,
            "Extra": "Gone"},
        "Popup": {},
        "children": {
            "Title": {"use": "Text", "texd": "x", "rect": "middle"},
            "Other": {"use": "Txt"},
            "Same": {"use": "Wrong"},
            "Back": {"use": "Text", "TestGroup": {}}
        },
        "set": {"Nobody": {}}
    })"}}));
    const auto wrong = AssetLibrary::load<Template>("Wrong");
    // All four children exist despite their faults.
    EXPECT_EQ(wrong->root().children().size(), 4u);
    // Complaints don't follow the line numbers but the passes: first the tree with its children
    // and "set", then the field values, last the references left unbound. OkButton has a path that
    // failed, so it isn't reported as unbound too, and null is accepted for Panel. The text called
    // Title doesn't serve _titleText by its name, which is why NoAds gives the path.
    EXPECT_THAT(
        content.complaints,
        ElementsAre(
            "Wrong.json:6: there is no behaviour \"Popup\"", "Wrong.json:8: no rectangle: \"middle\"",
            "Wrong.json:9: there is no template \"Txt\"", "Wrong.json:10: the template would hold itself",
            "Wrong.json:11: no TestGroup came with \"Back\"; \"add\" makes one",
            "Wrong.json:13: there is nothing at \"Nobody\"", "Wrong.json:2: TestPopup has no field \"Pirce\"",
            "Wrong.json:3: Price: a whole number was expected, not \"much\"",
            "Wrong.json:4: OkButton: there is no TestButton at \"Nowhere\"",
            "Wrong.json:5: there is no Template \"Gone\"", "Wrong.json:8: \"Title\" has no field \"texd\"",
            "Wrong.json:2: TestPopup._titleText is unbound: no TestText of that name below",
            "Wrong.json:2: TestPopup.Group is unbound: no TestGroup of that name below"));
}

TEST(Template, StandsInSpaceWhereItIsTold) {
    const LayerNames names("Default, Snake, Tube");
    const Content content(Content::Files{{"templates/Tube.json", R"({
        "at": [1, 2, 3], "turn": [0, 90, 0], "layer": "Tube",
        "children": {"Mouth": {"at": [0, 0, 1], "scale": 2}}
    })"}});
    const auto tube = AssetLibrary::load<Template>("Tube");
    SceneObject& parent = SceneObject::create("parent");
    parent.position({10, 0, 0});
    // Without a given place "at" counts from the parent: 10 + 1 = 11.
    EXPECT_EQ(tube->instantiate(&parent).position(), Vector3(11, 2, 3));
    // A given place and turn replace "at" and "turn", so Mouth stands one unit along z and not
    // along a turned axis.
    SceneObject& placed = tube->instantiate({5, 5, 5}, {}, &parent);
    EXPECT_EQ(placed.position(), Vector3(5, 5, 5));
    EXPECT_EQ(placed.child("Mouth")->position(), Vector3(5, 5, 6));
    // Layers count from 0, so the third name is layer 2.
    EXPECT_EQ(placed.layer(), Layer(2));
    EXPECT_EQ(placed.rect(), nullptr);
    parent.destroy();
}

TEST(Template, ScenesArriveWholeInTheNextFrame) {
    const Content content(with(Elements, {{"scenes/Main.json", R"({"children": {
        "Watcher": {"TestWatcher": {"Later": "Later"}},
        "Asleep": {"active": false},
        "Later": {"TestGroup": {}}
    }})"}}));
    // Only queues the scene; nothing of it can be found until the inbox is delivered.
    loadScene("Main");
    EXPECT_EQ(World::findObject("Later"), nullptr);
    Inbox::deliver();
    // Watcher comes first in the file and still finds Later, so the whole scene is in place before
    // its hooks run.
    EXPECT_EQ(TestWatcher::seen, World::findObject("Later"));
    Scene& scene = *World::scenes().back();
    EXPECT_EQ(scene.name(), "Main");
    EXPECT_EQ(scene.roots().size(), 3u);
    World::removeScene(scene);
}

TEST(Template, AViewAloneGetsAPlainLayout) {
    const Content content(with(
        Elements, {{"templates/Alone.json", R"({"TestPopup": {"Panel": ""}})"},
                   {"templates/plain/TestPopup.json", R"({"base": "Window"})"},
                   {"templates/plain/TestButton.json", R"({"base": "Button"})"},
                   {"templates/plain/TestText.json", R"({"base": "Text", "words": {"text": ".text"}})"}}));
    // Alone brings no layout, so the templates under "plain", named after the classes, supply one.
    // The one for TestPopup extends Window, so the button lands in Content, and the title reads
    // "Title" instead of Window's "?".
    const auto popup = AssetLibrary::load<Template>("Alone")->get<TestPopup>();
    EXPECT_THAT(content.complaints, ElementsAre());
    EXPECT_EQ(popup->_titleText->text, "Title");
    EXPECT_EQ(popup->OkButton->object().parent()->name(), "Content");
    EXPECT_TRUE(popup->OkButton->Label);
}
