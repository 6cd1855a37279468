/*
 * Builds small pieces of interface on a canvas and checks their places, sizes, painting and events
 * straight after each change, without stepping the world in between. Pointer input goes through
 * the real queue and is delivered at once. Positions of boxes count from the middle of their
 * parent, which for the canvas is 540, 960 on the screen. World, UserInput and Awareness are
 * shared by the process, so the fixture clears them after each test.
 */
#include "engine/canvas/awareness.h"
#include "engine/canvas/controls.h"
#include "engine/canvas/layouts.h"
#include "engine/canvas/scroll_area.h"
#include "engine/canvas/text_box.h"
#include "engine/canvas/ui_canvas.h"
#include "engine/canvas/ui_group.h"
#include "engine/canvas/user_input.h"
#include "engine/core/asset_library.h"
#include "engine/platform/window.h"

using testing::ElementsAre;

namespace {

// A canvas whose units are pixels, and a finger.
struct Interface : testing::Test {
    Interface() {
        Window::size({1080, 1920});
        // Whatever is still queued is delivered now and can't mix with the test's own events.
        UserInput::deliver();
    }
    ~Interface() override {
        World::clear();
        UserInput::forget();
        Awareness::forget();
    }

    static UiRect& box(SceneObject& parent, const char* name, Vector2 size, Vector2 position = {}) {
        auto& rect = SceneObject::create(name, &parent).add<UiRect>();
        rect.sizeDelta(size);
        rect.anchoredPosition(position);
        return rect;
    }

    static void input(InputEvent::Kind kind, Vector2 position) {
        UserInput::put({kind, 0, position});
        UserInput::deliver();
    }
    static void tap(Vector2 position) {
        input(InputEvent::PointerDown, position);
        input(InputEvent::PointerUp, position);
    }

    SceneObject& canvas = SceneObject::create("canvas");
    UiCanvas& sheet = canvas.add<UiCanvas>();
};

// Shared by all listeners and not cleared by the fixture; a test empties it before it counts on
// the order.
std::vector<std::string> heard;

struct Listener : Behaviour, PointerDownHandler, PointerUpHandler, PointerClickHandler, PointerExitHandler {
    FIELDS(Behaviour)
    void OnPointerDown(const PointerEvent&) override { heard.push_back("down"); }
    void OnPointerUp(const PointerEvent&) override { heard.push_back("up"); }
    void OnPointerClick(const PointerEvent&) override { heard.push_back("click"); }
    void OnPointerExit(const PointerEvent&) override { heard.push_back("exit"); }
};

}  // namespace

TEST_F(Interface, RowsAndColumnsPlaceTheirChildren) {
    UiRect& row = box(canvas, "row", {600, 100});
    auto& layout = row.object().add<RowLayout>();
    layout.spacing(10);
    layout.margins({.left = 20});
    layout.align(Align::TopLeft);
    UiRect& icon = box(row.object(), "icon", {80, 80});
    UiRect& text = box(row.object(), "text", {100, 40});
    UiRect& end = box(row.object(), "end", {50, 50});
    text.object().add<LayoutItem>().grow(1);
    // Counted from the row's middle: the left edge is at -300, then come the margin of 20 and half
    // the icon, which gives -240. At the top, 50 less half its height gives 10.
    EXPECT_EQ(icon.object().localPosition(), Vector3(-300 + 20 + 40, 50 - 40));
    // The text alone grows, so it takes what the margin, the other two children and two gaps of 10
    // leave: 430.
    EXPECT_EQ(text.size(), Vector2(600 - 20 - 80 - 50 - 20, 40));
    EXPECT_EQ(end.object().localPosition(), Vector3(300 - 25, 25));
    icon.object().active(false);
    // An inactive child gives up its width and its gap as well, so the text grows to 520.
    EXPECT_EQ(text.size(), Vector2(600 - 20 - 50 - 10, 40));
    layout.enabled(false);
    icon.object().active(true);
    EXPECT_EQ(text.size(), Vector2(520, 40)) << "a disabled layout leaves its children alone";
}

TEST_F(Interface, TextsGiveWayInARowThatIsTooShort) {
    AssetLibrary::contentFolder("content");
    UiRect& row = box(canvas, "row", {0, 100});
    row.object().add<RowLayout>();
    UiRect& icon = box(row.object(), "icon", {80, 80});
    auto& text = box(row.object(), "text", {100, 40}).object().add<TextBox>();
    text.text("Unlock");
    text.wraps(false);
    // Without wrapping, this is the width of the whole text on one line.
    const float needed = text.preferredSize().x;
    row.size({80 + needed * 0.8f, 100});
    // The icon keeps its 80 and the text bears the whole shortage. When nothing at all would be
    // left for it, as below, it keeps its full width and stands out of the row.
    EXPECT_FLOAT_EQ(text.rect().size().x, needed * 0.8f);
    EXPECT_EQ(icon.size().x, 80);
    row.size({80, 100});
    EXPECT_EQ(text.rect().size().x, needed) << "nobody could read it";
}

TEST_F(Interface, AListIsRebuiltAndScrolledInOneCall) {
    UiRect& window = box(canvas, "window", {400, 500});
    UiRect& list = box(window.object(), "list", {400, 0});
    // With the pivot at its top edge the list grows downwards when cards are added.
    list.pivot({0.5f, 1});
    list.object().add<ColumnLayout>().spacing(20);
    list.object().add<FitContent>();
    auto& scroll = window.object().add<ScrollArea>();
    scroll.Content = &list;
    // The loop relies on destroy() taking a child out of children() at once; it would not end
    // otherwise.
    const auto fill = [&](int count) {
        while (!list.object().children().empty()) list.object().children().back()->destroy();
        for (int i = 0; i < count; ++i) box(list.object(), "card", {400, 80});
    };
    fill(20);
    scroll.verticalPosition(0);
    fill(25);
    // 25 cards of 80 and 24 gaps of 20 make 2480, already known without a frame in between.
    EXPECT_EQ(list.size().y, 25 * 100 - 20);
    const UiRect& fifth = *list.object().children()[4]->rect();
    scroll.show(fifth, 1);
    // 250 is half the window's height, so the middle of the fifth card lies on the window's top
    // edge.
    EXPECT_FLOAT_EQ(fifth.object().position().y, window.object().position().y + 250);
    scroll.verticalPosition(1);
    // At position 1 the first card touches the top edge, with its middle half a card, 40, below.
    EXPECT_FLOAT_EQ(list.object().children()[0]->position().y, window.object().position().y + 250 - 40);
    EXPECT_EQ(scroll.verticalPosition(), 1);
}

TEST_F(Interface, PointerEventsComeInTheirOrder) {
    const Vector2 middle{540, 960}, aside{900, 960};
    SceneObject& button = box(canvas, "button", {200, 100}).object();
    button.add<Listener>();
    // The listener has no picture itself; the finger meets the face, and the events reach its
    // parent.
    box(button, "face", {200, 100}).object().add<Picture>();
    heard.clear();
    tap(middle);
    EXPECT_THAT(std::exchange(heard, {}), ElementsAre("down", "up", "click", "exit"));
    EXPECT_TRUE(UserInput::isOverUi());
    input(InputEvent::PointerDown, middle);
    input(InputEvent::PointerMove, aside);
    input(InputEvent::PointerUp, aside);
    // Leaving comes before letting go, and a release elsewhere is no click.
    EXPECT_THAT(std::exchange(heard, {}), ElementsAre("down", "exit", "up"));
    EXPECT_FALSE(UserInput::isOverUi());
    // A group on the canvas silences everything beneath it.
    canvas.add<UiGroup>().catchesTouches(false);
    tap(middle);
    EXPECT_THAT(heard, ElementsAre());
}

TEST_F(Interface, AButtonInAListWorksOrScrolls) {
    const Vector2 middle{540, 960};
    UiRect& window = box(canvas, "window", {400, 500});
    window.object().add<Picture>();
    UiRect& list = box(window.object(), "list", {400, 2000});
    auto& scroll = window.object().add<ScrollArea>();
    scroll.Content = &list;
    scroll.verticalPosition(0.5f);
    SceneObject& tick = box(list.object(), "switch", {300, 80}).object();
    tick.add<Picture>();
    tick.add<Listener>();
    // From here on this name hides the fixture's helper for making boxes.
    auto& box = tick.add<TickBox>();
    int flips = 0;
    box.changed += [&](TickBox&) { ++flips; };

    tap(middle);
    EXPECT_TRUE(box.isOn());
    EXPECT_EQ(flips, 1);
    heard.clear();
    input(InputEvent::PointerDown, middle);
    input(InputEvent::PointerMove, middle + Vector2{0, 60});
    input(InputEvent::PointerUp, middle + Vector2{0, 60});
    EXPECT_EQ(flips, 1);
    // The pull belongs to the list, so the switch hears the release but no click.
    EXPECT_THAT(heard, ElementsAre("down", "up"));
    // The list is 2000 high in a window of 500, which leaves 1500 to scroll. Pulling 60 up moves
    // the position by 0.04 towards the end, to 0.46.
    EXPECT_FLOAT_EQ(scroll.verticalPosition(), 0.5f - 60.0f / 1500);

    for (const bool isFast : {true, false}) {
        scroll.velocity({0, isFast ? 900.0f : 90.0f});
        // The switch has moved up by 60 with the list. A tap on a fast list only stops it; on a
        // slow one it stops the list and flips the switch too.
        tap(middle + Vector2{0, 60});
        EXPECT_EQ(scroll.velocity(), Vector2()) << "the finger holds it";
        EXPECT_EQ(flips, isFast ? 1 : 2);
    }
}

TEST_F(Interface, DrawingsHaveHalfTheSizeUntilTheWindowGrows) {
    AssetLibrary::contentFolder("content");
    const auto logo = AssetLibrary::load<Sprite>("logo");
    Window::size({540, 960});
    // Half the window gives half the edge, 320 of 640, while size() stays the same, so layouts
    // don't change.
    EXPECT_EQ(logo->borrowTexture()->size(), Vector2Int(320, 320));
    EXPECT_EQ(logo->size(), Vector2(640, 640)) << "nobody else need know";
    Window::size({1080, 1920});
    EXPECT_EQ(logo->borrowTexture()->size(), Vector2Int(640, 640));
}

TEST_F(Interface, APictureIsPaintedAnewWhereItsPivotMoves) {
    UiRect& rect = box(canvas, "picture", {100, 100});
    auto& picture = rect.object().add<Picture>();
    // The number stays the same as long as nothing has to be painted anew, and a moved pivot must
    // change it although the size is the same.
    const std::uint32_t before = picture.painted();
    EXPECT_EQ(picture.painted(), before);
    rect.pivot({0.5f, 1});
    EXPECT_NE(picture.painted(), before);
}

TEST_F(Interface, APictureThatIsNotShownGivesWayToOthersAndComesBack) {
    AssetLibrary::contentFolder("content");
    const auto show = [&](const std::string& drawing) -> Picture& {
        auto& picture = box(canvas, "picture", {100, 100}).object().add<Picture>();
        picture.sprite(AssetLibrary::load<Sprite>(drawing));
        // Painting is what makes the sprite fetch its texture.
        picture.painted();
        return picture;
    };
    Picture &open = show("awning"), &closed = show("hills");
    closed.object().active(false);
    EXPECT_TRUE(closed.sprite()->hasTexture()) << "it rests while there is room";

    std::size_t bytes = 0;
    for (const std::string& drawing : AssetLibrary::addresses("Sprite")) {
        const auto sprite = AssetLibrary::load<Sprite>(drawing);
        // Shapes and sprites that already have a texture would add nothing to what rests.
        if (sprite->shape() || sprite->hasTexture()) continue;
        show(drawing).object().active(false);
        // Four bytes per pixel. The loop goes on until the hidden pictures exceed RestingBytes;
        // the first one hidden must then have lost its texture, and the one still shown must not.
        bytes += std::size_t(sprite->size().x * sprite->size().y) * 4;
        if (bytes > Sprite::RestingBytes) break;
    }
    EXPECT_TRUE(open.sprite()->hasTexture());
    EXPECT_FALSE(closed.sprite()->hasTexture());

    closed.object().active(true);
    // Showing it again is not enough; painting brings the texture back in its full size.
    closed.painted();
    EXPECT_EQ(closed.painting().parts().at(0).picture->size(), Vector2Int(810, 900));
}

TEST_F(Interface, APressedButtonSinksAtOnce) {
    const Vector2 middle{540, 960};
    AssetLibrary::contentFolder("content");
    SceneObject& button = box(canvas, "button", {300, 120}).object();
    auto& face = button.add<Picture>();
    face.sprite(AssetLibrary::load<Sprite>("GreenPill"));
    auto& press = button.add<PressButton>();
    int clicks = 0;
    press.clicked += [&](PressButton&) { ++clicks; };
    input(InputEvent::PointerDown, middle);
    // The face has to move with the event itself, as no frame passes before this check.
    EXPECT_LT(face.shift().y, 0);
    input(InputEvent::PointerUp, middle);
    EXPECT_EQ(face.shift().y, 0);
    press.interactable(false);
    tap(middle);
    // The one click is from the first press; the tap on the disabled button adds none.
    EXPECT_EQ(clicks, 1);
}

TEST_F(Interface, TextFitsItsRoom) {
    AssetLibrary::contentFolder("content");
    auto& text = box(canvas, "text", {400, 60}).object().add<TextBox>();
    const auto widthOf = [&](std::string words) {
        text.text(std::move(words));
        return text.preferredSize().x;
    };
    const float plain = widthOf("Level 5");
    EXPECT_EQ(widthOf("<color=#ff4d6d>Level</color> 5"), plain);
    EXPECT_GT(widthOf("Level 5 <sprite name=\"coin\">"), plain);
    EXPECT_GT(widthOf("Level <5>"), plain) << "what is no tag is text";
    // The short text still fits into 400, so it keeps its size. The long one below has to shrink.
    EXPECT_EQ(text.shownSize(), text.size());
    text.text("A language with many more letters in every word of its texts");
    EXPECT_LT(text.shownSize(), text.size());
    EXPECT_GT(text.preferredSize(300).y, 3 * text.preferredSize().y) << "it takes more lines";
}

TEST_F(Interface, NoWordOfACentredTextIsLeftAlone) {
    AssetLibrary::contentFolder("content");
    auto& text = box(canvas, "text", {400, 200}).object().add<TextBox>();
    text.text("word word word");
    // The box is one unit wider than three words, so filling each line to the brim would leave the
    // fourth word alone below.
    text.rect().size({text.preferredSize().x + 1, 200});
    text.text("word word word <link=last>word</link>");
    // Half a line below the middle is the lower line. A sixth of the width is about half a word:
    // with two words there, the linked one is to the right of the middle and an unlinked one to
    // the left.
    const Vector2 lowerLine{540, 960 - text.preferredSize().y / 2}, aWord{text.rect().size().x / 6, 0};
    EXPECT_EQ(text.linkAt(lowerLine + aWord), "last");
    EXPECT_EQ(text.linkAt(lowerLine - aWord), "");
}
