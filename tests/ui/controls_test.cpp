/*
 * Drives the interface controls with pointer events and checks what a player would see, hear or
 * set off. Most tests use the Controls fixture, which sets up new Contexts and a canvas; place()
 * puts a template on that canvas, and input() and tap() deliver their events before they return,
 * so results can be checked without running a frame. Language, safe area, sound requests and the
 * one button asked for pass through the shared Contexts, which connect the tests to the controls.
 */
#include "components/app.h"
#include "components/audio.h"
#include "components/features.h"
#include "components/game.h"
#include "ecs/contexts.h"
#include "engine/canvas/ui_canvas.h"
#include "engine/canvas/ui_group.h"
#include "engine/canvas/user_input.h"
#include "engine/platform/window.h"
#include "engine/scene/template.h"
#include "framework/text/localization.h"
#include "ui/controls/sprite_gradient.h"
#include "ui/controls/tab_screen.h"
#include "ui/controls/ui_button.h"
#include "ui/controls/ui_switch.h"

using testing::ElementsAre;

namespace {

// A canvas whose units are pixels, a finger, and the house's own templates.
struct Controls : testing::Test {
    // The members below are initialised before this body runs, so canvas and sheet already exist
    // when the new Contexts and the window size are set.
    Controls() {
        Contexts::sharedInstance(std::make_shared<Contexts>());
        Window::size({1080, 1920});
        UserInput::deliver();
    }
    ~Controls() override {
        // The scene goes first, so that its objects can still reach the Contexts while they are
        // destroyed.
        World::clear();
        UserInput::forget();
        Contexts::sharedInstance(nullptr);
    }

    // T has to be a component of the object that the template makes, since the result of get is
    // dereferenced without a check.
    template <class T>
    T& place(const char* name, SceneObject* parent = nullptr) {
        return *AssetLibrary::load<Template>(name)->instantiate(parent ? parent : &canvas).get<T>();
    }

    static void input(InputEvent::Kind kind, Vector2 position) {
        UserInput::put({kind, 0, position});
        UserInput::deliver();
    }
    static void tap(const Behaviour& control) {
        input(InputEvent::PointerDown, control.rect().screenRect().center());
        input(InputEvent::PointerUp, control.rect().screenRect().center());
    }

    SceneObject& canvas = SceneObject::create("canvas");
    UiCanvas& sheet = canvas.add<UiCanvas>();
};

struct AskView : Behaviour {
    Ref<UiLabel> Title, Description;
    Ref<UiButtonBase> OkButton;
    Ref<UiButton> LaterButton;
    Ref<UiSwitch> SoundSwitch;
    Ref<UiImage> Icon;
    FIELDS(Behaviour, Title, Description, OkButton, LaterButton, SoundSwitch, Icon)
};

struct BlankTab : TabScreen {
    void Initialize() override {}
    void OnForeground() override {}
    FIELDS(TabScreen)
};

}  // namespace

TEST_F(Controls, AViewWithoutALayoutHasThemAll) {
    // The layout names only the view, so its parts come from the declared fields. The name of a
    // field decides its caption, as LaterButton gives "Later".
    const Template plain("AskView.json", Json::parse(R"({"AskView": {}})"));
    const auto& view = *plain.instantiate(&canvas).get<AskView>();
    EXPECT_EQ(view.Title->Label->style()->name(), "PanelTitle");
    EXPECT_EQ(view.LaterButton->Text(), "Later");
    EXPECT_EQ(view.LaterButton->Style, UiButtonStyle::Subtle) << "one strong button a screen";
    EXPECT_TRUE(view.Description && view.OkButton && view.SoundSwitch && view.Icon);
}

TEST_F(Controls, AButtonAnswersOnlyWhenAllAgree) {
    auto& group = SceneObject::create("group", &canvas);
    group.add<UiRect>().stretch();
    auto& element = group.add<UiElement>();
    auto& touches = group.add<UiGroup>();
    auto& button = place<UiButton>("GoButton", &group);
    int clicks = 0;
    // Kept in a variable because RemoveClickListener is later given the same listener.
    const UiButtonBase::ClickListener listener = [&](UiButtonBase& clicked) {
        EXPECT_EQ(&clicked, &button);
        ++clicks;
    };
    const auto answers = [&] {
        clicks = 0;
        input(InputEvent::PointerDown, button.rect().screenRect().center());
        // Read before the release, while the finger is still down: a button that will not answer
        // must not sink either.
        const bool sinks = button.Image->shift().y != 0;
        input(InputEvent::PointerUp, button.rect().screenRect().center());
        EXPECT_EQ(sinks, clicks == 1);
        return clicks == 1;
    };

    EXPECT_FALSE(answers()) << "nobody listens";
    button.AddClickListener(listener);
    EXPECT_TRUE(answers());
    button.IsInteractable = false;
    EXPECT_FALSE(answers());
    button.IsInteractable = true;
    // The button's own flag is untouched here. It turns grey and deaf through the UiElement above
    // it; further down the UiGroup does the silencing.
    element.IsEnabled(false);
    EXPECT_FALSE(answers()) << "what stands above is switched off";
    EXPECT_EQ(button.Image->sprite()->name(), "GreyPill");
    element.IsEnabled(true);
    EXPECT_EQ(button.Image->sprite()->name(), "GreenPill");
    touches.interactable(false);
    EXPECT_FALSE(answers());
    touches.interactable(true);
    EXPECT_TRUE(answers());
    button.RemoveClickListener(listener);
    EXPECT_FALSE(answers());
}

TEST_F(Controls, WhileOneButtonIsAskedForTheOthersOnlySink) {
    auto& button = place<UiButton>("GoButton");
    auto& other = place<UiImageButton>("IconButton");
    // Moved away so that a tap on one button cannot land on the other.
    other.rect().anchoredPosition({0, 400});
    std::vector<const UiButtonBase*> clicked;
    const auto listener = [&](UiButtonBase& each) { clicked.push_back(&each); };
    button.AddClickListener(listener);
    other.AddClickListener(listener);
    GameContext& game = Contexts::sharedInstance().game;
    // The target is the scene object, not the button component. Until it is removed, a tap on the
    // other button reaches no listener.
    game.SetUiTargetButton(&other.object());
    tap(button);
    tap(other);
    EXPECT_THAT(clicked, ElementsAre(&other));
    game.RemoveUiTargetButton();
    tap(button);
    EXPECT_THAT(clicked, ElementsAre(&other, &button));
}

TEST_F(Controls, OnlyAnUnbrokenChainOfElementsSwitchesOff) {
    auto& top = SceneObject::create("top", &canvas);
    auto& plain = SceneObject::create("plain", &top);
    auto& near = SceneObject::create("near", &top);
    auto& element = top.add<UiElement>();
    near.add<UiElement>();
    const auto& belowNear = SceneObject::create("button", &near).add<UiElement>();
    const auto& belowPlain = SceneObject::create("button", &plain).add<UiElement>();
    // The object plain carries no UiElement, so the chain breaks there and the button below it
    // stays enabled although top is off. Below near every parent has one, and the state is passed
    // down.
    element.IsEnabled(false);
    EXPECT_FALSE(belowNear.IsEnabledInHierarchy());
    EXPECT_TRUE(belowPlain.IsEnabledInHierarchy());
}

TEST_F(Controls, AButtonSwitchedOffBeforeItIsSeenGetsItsLookBack) {
    const UiButton& usual = place<UiButton>("GoButton");
    SceneObject& hidden = SceneObject::create("hidden", &canvas);
    // The parent must be inactive before the button is placed. Only then is the button disabled
    // before it was ever active, and still has to find its usual sprite and colour afterwards.
    hidden.active(false);
    UiButton& button = place<UiButton>("GoButton", &hidden);
    button.IsEnabled(false);
    hidden.active(true);
    EXPECT_NE(button.Image->sprite(), usual.Image->sprite());
    button.IsEnabled(true);
    EXPECT_EQ(button.Image->sprite(), usual.Image->sprite());
    EXPECT_EQ(button.Image->color(), usual.Image->color());
}

TEST_F(Controls, APriceLooksLikeTheCaptionBesideIt) {
    for (const bool isEnabled : {true, false}) {
        UiButton& button = place<UiButton>("PriceButton");
        button.IsEnabled(isEnabled);
        const auto* price = button.object().below("Amount")->get<TextBox>();
        EXPECT_EQ(price->style(), Configs::Theme->of(isEnabled ? UiLabelStyle::AccentButtonText
                                                               : UiLabelStyle::DisabledButtonText));
        EXPECT_EQ(price->style(), button.Label->Label->style());
    }
}

TEST_F(Controls, ASwitchTurnsWhenTappedAndWhenTheFingerSlidesOff) {
    auto& toggle = place<UiSwitch>("Switch");
    std::vector<bool> heard;
    toggle.AddToggleListener([&](UiSwitch& each) { heard.push_back(each.IsToggled()); });
    tap(toggle);
    tap(toggle);
    // The switch starts on, so the first tap turns it off and the second on again.
    EXPECT_THAT(heard, ElementsAre(false, true));

    const Vector2 on = toggle.rect().screenRect().center();
    input(InputEvent::PointerDown, on);
    // Leaving the switch with the finger down turns it at once; the release that follows must not
    // turn it back.
    input(InputEvent::PointerMove, on + Vector2(0, 300));
    EXPECT_FALSE(toggle.IsToggled());
    input(InputEvent::PointerUp, on + Vector2(0, 300));
    EXPECT_FALSE(toggle.IsToggled());

    toggle.IsEnabled(false);
    tap(toggle);
    EXPECT_EQ(heard.size(), 3u);
    // Setting it from code works although the switch is disabled, and listeners still hear of it.
    // With false as the second argument the knob is in place without a frame having passed.
    toggle.SetIsToggled(true, false);
    EXPECT_EQ(heard.size(), 4u);
    EXPECT_EQ(toggle.Knob->rect().anchoredPosition(), toggle.ToggleOnPosition);
}

TEST_F(Controls, ATapSoundsOnceOrWithAPitchTwice) {
    auto& button = place<UiButton>("GoButton");
    AudioContext& audio = Contexts::sharedInstance().audio;
    const auto requests = [&](UiButtonStyle style) {
        button.Style = style;
        std::vector<float> pitches;
        tap(button);
        for (AudioEntity& request : audio.GetEntities()) {
            pitches.push_back(request.hasPitch() ? request.pitch().Value : 1);
            // Removed so that the next call counts only its own requests.
            request.Destroy();
        }
        return pitches;
    };
    EXPECT_THAT(requests(UiButtonStyle::Button), ElementsAre()) << "nobody listens";
    button.AddClickListener([](UiButtonBase&) {});
    EXPECT_THAT(requests(UiButtonStyle::Button), ElementsAre(1, Configs::Theme->Button.Pitch));
    EXPECT_THAT(requests(UiButtonStyle::Subtle), ElementsAre(1));
}

TEST_F(Controls, LabelsSpeakThePlayersLanguage) {
    Contexts& contexts = Contexts::sharedInstance();
    AppEventSystems events(contexts);
    events.CommitChanges();
    const auto speak = [&](const char* table) {
        contexts.app.ReplaceLocalization(std::make_shared<Localization>(
            std::make_shared<TextTable>("Play = Play"), std::make_shared<TextTable>(table)));
        events.Execute();
    };
    auto& button = place<UiButton>("GoButton");
    auto& label = place<UiLabel>("Text");
    auto& fixed = place<UiLabel>("Text");
    button.LocalizeTextKey("Play");
    label.Text("12");
    EXPECT_EQ(button.Text(), "") << "no texts are there yet";
    speak("Play = Spielen");
    EXPECT_EQ(button.Text(), "Spielen");
    EXPECT_EQ(label.Text(), "12") << "it has no key";
    fixed.LocalizeTextKey("Play");
    EXPECT_EQ(fixed.Text(), "Spielen");
    // SetStaticText gives up the key, so the next language leaves this label alone. Text() keeps
    // the key: the button shows "Wait" while it is inactive and catches up with the missed
    // language once it is active again.
    fixed.SetStaticText("3 left");
    button.Text("Wait");
    button.object().active(false);
    speak("Play = Jouer");
    EXPECT_EQ(fixed.Text(), "3 left");
    EXPECT_EQ(button.Text(), "Wait");
    button.object().active(true);
    EXPECT_EQ(button.Text(), "Jouer");
}

TEST_F(Controls, ALabelWearsTheThemeButKeepsWhatIsItsOwn) {
    auto& label = place<UiLabel>("Text");
    auto& red = place<UiLabel>("Text");
    auto& amount = place<UiLabel>("Amount");
    // A colour set by hand wins over the one that the style brings later.
    red.color({1, 0, 0, 1});
    for (UiLabel* each : {&label, &red, &amount}) {
        each->Style = UiLabelStyle::Title;
        each->UpdateState();
    }
    EXPECT_EQ(label.Label->style()->name(), "Title");
    EXPECT_EQ(label.color(), label.Label->style()->color);
    EXPECT_EQ(red.color(), Color(1, 0, 0, 1));
    EXPECT_EQ(amount.Label->style()->name(), "Amount");
}

TEST_F(Controls, ACanvasKeepsItsDesignedRoomInAnyWindow) {
    for (const Vector2Int window : {Vector2Int{1920, 1080}, {700, 1900}, {540, 960}}) {
        Window::size(window);
        UiCanvas::fitAll();
        // Room is measured in reference sizes: the tighter axis gets exactly 1 and the other at
        // least that, so the designed area fits whatever the shape of the window.
        const Vector2 room = sheet.rect().size() / sheet.reference();
        EXPECT_NEAR(std::min(room.x, room.y), 1, 1e-4f);
    }
}

TEST_F(Controls, ABackgroundReachesBeyondTheSafeArea) {
    AppContext& app = Contexts::sharedInstance().app;
    app.ReplaceSafeAreaFactor({}, {}, {});
    app.ReplaceSafeArea(90, 30, 0, 0);
    SceneObject& object = SceneObject::create("background", &canvas);
    // Stays inactive until Image is set, so that the background wakes with its picture in place.
    object.active(false);
    object.add<UiRect>().stretch();
    auto& background = object.add<UiBackground>();
    background.Image = &object.add<Picture>();
    object.active(true);
    // The insets of 90 and 30 move the centre by (90 - 30) / 2 = 30. Together they add 120 to the
    // height, and the result is one unit more, 121.
    EXPECT_EQ(background.rect().anchoredPosition(), Vector2(0, 30));
    EXPECT_EQ(background.rect().sizeDelta(), Vector2(0, 121));
    EXPECT_EQ(background.Image->sprite()->name(), "BoardDay");
}

TEST_F(Controls, ATabScreenComesAndGoesInItsPlace) {
    const Template page("BlankTab.json", Json::parse(R"({"BlankTab": {}, "rect": "center 100x100 30,-40"})"));
    TabScreen& tab = *page.instantiate(&canvas).get<BlankTab>();
    tab.OnHidden();
    EXPECT_FALSE(tab.object().active());
    tab.OnVisible();
    EXPECT_TRUE(tab.object().active());
    EXPECT_EQ(tab.GetAnchoredPosition(), Vector2(30, -40));
}

TEST(SpriteGradient, MarksTheSlotsThatNoKeyFills) {
    const Color red{1, 0, 0, 1}, magenta{1, 0, 1, 1};
    Material material;
    // Slot 1 holds the last of the two keys, with its colour stored opaque and its alpha apart. An
    // unused slot such as 7 holds magenta and the time -1.
    SpriteGradient::SetGradient(Gradient(Color(), red.withAlpha(0.5f)), material);
    EXPECT_EQ(material.number("_Colors"), 2);
    EXPECT_EQ(material.color("_Color1"), red);
    EXPECT_EQ(material.number("_Alpha1"), 0.5f);
    EXPECT_EQ(material.number("_ColorTime1"), 1);
    EXPECT_EQ(material.color("_Color7"), magenta);
    EXPECT_EQ(material.number("_AlphaTime7"), -1);
}
