/*
 * Plays the building game's panels with a simulated finger and clock, and checks what is seen,
 * where it lies in pixels and what is left afterwards. Each test starts from a new Profile inside
 * play(); all but the countdown test first enter the game, then send input through the Player or
 * UserInput. Views change as time passes, so a wait between an action and its check is part of the
 * expectation, and a different length would look at another moment of an animation. Positions are
 * compared through screenRect() and pixelOf(), which share one pixel space whose y grows upwards.
 */
#include "components/app.h"
#include "engine/canvas/awareness.h"
#include "engine/canvas/user_input.h"
#include "play/taptobuild/shopper.h"
#include "taptobuild/board/board_loading.h"
#include "taptobuild/discovery/discovery_popups.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/ui/animated_button.h"
#include "taptobuild/ui/context_ui.h"
#include "taptobuild/ui/countdown.h"
#include "taptobuild/ui/floating_texts.h"
#include "taptobuild/ui/head_up.h"
#include "taptobuild/ui/overlay_effects.h"
#include "taptobuild/ui/small_motions.h"
#include "taptobuild/ui/tabs.h"
#include "ui/controls/safe_area.h"

using namespace building;

// Counts views instead of searching for words, because a message shown twice would satisfy a
// search by text just as well as one shown once.
static int shownTexts() { return int(World::findAll<FloatingTextView>().size()); }

TEST(BuildingPanels, APopupEndsWithEitherOfItsEntitiesAndTheHeadUpMakesWayMeanwhile) {
    play(Profile(), [](Player& player) {
        enterToShop(player);
        // Taken before any popup exists, so that the comparison after each round shows whether the
        // popup or its partner entity was left behind.
        const int entities = mode().count();
        // A popup has its own entity and a linked one. The first round destroys the popup's own,
        // the second the linked one, and both must take the window away, bring the head-up back
        // and restore the entity count.
        for (const bool closesOwn : {true, false}) {
            TapToBuildEntity& popup = CreateGamePopup("NotEnoughCashPopup", true);
            player.wait(0.5);
            EXPECT_FALSE(player.sees("TapToBuildGameUi"));
            if (closesOwn)
                popup.isDestroyed(true);
            else
                popup.linkedGameEntity().Value->isDestroyed(true);
            player.wait(0.5);
            EXPECT_FALSE(player.sees("NotEnoughCashPopup"));
            EXPECT_TRUE(player.sees("TapToBuildGameUi"));
            EXPECT_EQ(mode().count(), entities);
        }

        press(player, "Stamina");
        // The first press of back shuts the window that Stamina has opened and the game stays
        // open; the second finds no window and leaves the game.
        for (const bool staysOpen : {true, false}) {
            player.pressBack();
            player.wait(1);
            EXPECT_EQ(TapToBuildService::Instance().isOpen(), staysOpen);
        }
    });
}

TEST(BuildingPanels, TextsAndEffectsAreNotRepeatedAndLeaveNothingBehind) {
    play(Profile(), [](Player& player) {
        enterToShop(player, 4);
        const int entities = mode().count();
        // Three requests with two different messages: the second "Full" is dropped while the first
        // still shows, so two views are expected below.
        for (const char* message : {"Full", "Full", "Poor"}) ShowFloatingText(message, false);
        for (const UiEffectType type :
             {UiEffectType::NewLand, UiEffectType::BoostActive, UiEffectType::BoardComplete})
            requestUiEffect(type);
        AnimateHardCurrency(3, screenCenter());
        player.wait(0.3);
        EXPECT_EQ(shownTexts(), 2);
        EXPECT_EQ(player.find("TapToBuildEffectUi")->children().size(), 3u);
        // Long enough for the texts and effects to end by themselves. After that the views, the
        // children of the effect layer and the entities must all be back where they began.
        player.wait(6);
        EXPECT_EQ(shownTexts(), 0);
        EXPECT_TRUE(player.find("TapToBuildEffectUi")->children().empty());
        EXPECT_EQ(mode().count(), entities);

        // The effect has to be seen first, or its absence after the store has opened would prove
        // nothing.
        requestUiEffect(UiEffectType::NewLand);
        player.wait(0.3);
        EXPECT_TRUE(player.sees("New land!"));
        press(player, "StoreButton");
        EXPECT_FALSE(player.sees("New land!")) << "over a window that has opened";
    });
}

TEST(BuildingPanels, ABubbleStaysOverTheBoardAndShutsForATapElsewhere) {
    play(Profile(), [](Player& player) {
        plainBoard().BoardObjects = {{"wood_6", {0, 0}}};
        enter(player);
        player.wait(2);
        closeModals(player);
        tap(player, {0, 0});
        player.wait(0.5);
        const SceneObject* bubble = player.find("Bubble");
        ASSERT_TRUE(bubble);
        const Rect place = bubble->rect()->screenRect();
        // The building stands in cell {0, 0}, and the bubble's left edge must lie within a pixel
        // of the point half a cell left of world x 0.
        EXPECT_NEAR(place.x, pixelOf(Vector3{-CellSize / 2, 0, 0}).x, 1);

        // A point 20 pixels inside the bubble's upper left corner: a tap on the bubble itself must
        // not shut it, while the tap on cell {5, 3} further down must.
        player.tap(Vector2{place.x + 20, place.max().y - 20});
        player.wait(0.3);
        EXPECT_TRUE(player.sees("Bubble"));
        tap(player, {5, 3});
        player.wait(0.3);
        EXPECT_FALSE(player.sees("Bubble"));

        put("wood_6", {3, 4});
        // A lower window leaves less room over the board. The short wait lets the layout follow
        // before the tap, as the bubble is placed for the size it finds.
        Window::size({540, 720});
        player.wait(0.2);
        tap(player, {3, 4});
        player.wait(0.5);
        // With y growing upwards, a top edge smaller than the cell's y means that the bubble hangs
        // below the building.
        EXPECT_LT(player.find("Bubble")->rect()->screenRect().max().y, pixelOf(Vector2Int{3, 4}).y)
            << "above it are the counters";

        put("wood_6", {5, 2});
        Window::size({540, 800});
        player.wait(0.2);
        tap(player, {5, 2});
        player.wait(0.5);
        // Here the limit is the lower edge of the offer entries, which the bubble's top must not
        // reach.
        EXPECT_LT(player.find("Bubble")->rect()->screenRect().max().y,
                  player.find("OfferEntries")->rect()->screenRect().y);
    });
}

TEST(BuildingPanels, AFlungStripOfTabsComesToRestOnAPage) {
    play(Profile(), [](Player& player) {
        enterToShop(player, 2);
        closeModals(player);
        press(player, "JournalButton");
        const TabSwipe& tabs = *World::find<TabSwipe>();
        const Rect strip = tabs.ToggleScrollList->rect().screenRect();
        // The drag goes left by 45 percent of the strip's width and ends between resting places,
        // so the strip has to find one by itself during the wait.
        player.drag(strip.center(), strip.center() - Vector2{strip.width * 0.45f, 0});
        player.wait(3);

        const TickBox& chosen = *tabs.Pagination->chosen();
        // Indices start at 0, so the strip must have come past the second tab.
        EXPECT_GT(chosen.object().siblingIndex(), 1);
        EXPECT_NEAR(chosen.rect().screenRect().center().x, strip.center().x, 1);
        const auto pages = tabs.Content->object().allBelow<BaseSwipableScreen>();
        // An assertion rather than an expectation, because pages[0] below must not be read from an
        // empty list. It also shows that the pages passed on the way are gone.
        ASSERT_EQ(pages.size(), 1u);
        EXPECT_NEAR(pages[0]->rect().screenRect().center().x, strip.center().x, 1);
    });
}

TEST(BuildingPanels, AnEntryGivesWayUnderTheFingerUnlessItIsSwitchedOff) {
    play(Profile(), [](Player& player) {
        enterToShop(player, 4);
        closeModals(player);
        auto& button = *player.find("StoreButton")->getBelow<UiAnimatedButton>();
        // Measures the scale while the finger is still down, then lifts it and waits for the
        // button to swing back. Down and up on the same pixel also make a click, which is why the
        // callers look for the store afterwards.
        const auto scaleUnderFinger = [&] {
            const Vector2 pixel = button.rect().screenRect().center();
            UserInput::put({.kind = InputEvent::PointerDown, .position = pixel});
            player.wait(0.2);
            const float scale = button.object().localScale().x;
            UserInput::put({.kind = InputEvent::PointerUp, .position = pixel});
            player.wait(0.7);
            return scale;
        };
        // Switched off, the button keeps a scale of exactly 1, is tinted and opens nothing.
        // Switched on, it shrinks below 0.9, returns to exactly 1 and opens the store.
        button.IsEnabled(false);
        EXPECT_EQ(scaleUnderFinger(), 1);
        EXPECT_NE(button.Image->color(), Color());
        EXPECT_FALSE(player.sees("TapToBuildStoreScreen"));
        button.IsEnabled(true);
        EXPECT_LT(scaleUnderFinger(), 0.9f);
        EXPECT_EQ(button.object().localScale().x, 1);
        EXPECT_TRUE(player.sees("TapToBuildStoreScreen"));
    });
}

TEST(BuildingPanels, ACountdownFoldsTheUnitsThatItHides) {
    play(Profile(), [](Player&) {
        using enum DigitDisplayType;
        auto& countdown = SceneObject::create("countdown").add<CountdownTimerView>();
        EXPECT_EQ(countdown.textOf(59 * 60 + 5), " 59m 05s");
        // 90061 seconds are 86400 + 3600 + 60 + 1, one of each unit. With the day hidden its 24
        // hours move into the hours, which gives 25h.
        EXPECT_EQ(countdown.textOf(90061), "1d 1h 01m 01s");
        countdown.ShowDay = HideAlways;
        EXPECT_EQ(countdown.textOf(90061), " 25h 01m 01s");
        countdown.ColorZeroDigits = true;
        countdown.ZeroDigitsColor = Color::hex(0x336699);
        // Of 5 seconds the minutes are zero but still shown, so they get the colour, while the
        // zero hours are left out altogether.
        EXPECT_EQ(countdown.textOf(5), "<color=#336699> 00m</color> 05s");
        countdown.ShowMinutes = HideAlways;
        // With the minutes hidden too, 125 seconds are not cut to 5 but shown whole.
        EXPECT_EQ(countdown.textOf(125), " 125s");
    });
}

TEST(BuildingPanels, TheSmallBehavioursOfTemplatesDoTheirPart) {
    play(Profile(), [](Player& player) {
        enterToShop(player);
        // One small tree with a behaviour on each child, so that a single stretch of time serves
        // them all. The numbers in it are those from which the expectations below are worked out.
        const Template sheet("sheet", Json::parse(R"({"UiCanvas": {"order": 50}, "children": {
            "Appears": {"UiGroup": {}, "TapToBuild::UiSimpleAppearAnimation": {}},
            "Flare": {"TapToBuild::FlareView": {}},
            "Row": {"TapToBuild::UiPositionToGridLineSetter": {"GridLines": 2}},
            "Header": {"TapToBuild::UiHeaderView": {}, "rect": "top 100%x10"},
            "Effect": {"TapToBuild::ScaleUpDownEffectView": {"Duration": 1}},
            "Sways": {
                "StateAnimator": {"Start": "Idle", "States": {"Idle": {"Loops": -1, "Parts": [
                    {"What": "Scale", "From": 1, "To": 11, "Seconds": 10, "Easing": "Linear"}]}}},
                "TapToBuild::AnimatorFloatRandomizer": {"Randomise": [4, 4]}},
            "Wallet": {"Picture": {}, "TapToBuild::UiAnimatedButton": {}, "TapToBuild::CurrencyWalletView": {},
                       "rect": "center 200x100"}}})"));
        const SceneObject& root = sheet.instantiate();
        // Held by Ref because the object is expected to vanish during the test; a Ref can then be
        // asked whether its object still exists.
        const Ref<SceneObject> effect = root.child("Effect");
        effect->get<EffectView>()->Link(Contexts::sharedInstance(), game().CreateEntity());
        SceneObject& wallet = *root.child("Wallet");
        // Replaces the button's animation, so a press is checked below by a shift downwards and
        // not by a scale.
        wallet.get<UiAnimatedButton>()->Animation = std::make_shared<UiMoveDownButtonAnimation>();
        app().ReplaceSafeArea(101, 0, 0, 0);
        // Read before time has passed: both begin invisible, one by its alpha and the other by its
        // scale.
        EXPECT_EQ(root.child("Appears")->get<UiGroup>()->alpha(), 0);
        EXPECT_EQ(effect->localScale().x, 0);

        Awareness::moves(root);
        const Vector2 pixel = wallet.position().xy();
        UserInput::put({.kind = InputEvent::PointerDown, .position = pixel});
        player.wait(0.6);
        EXPECT_FLOAT_EQ(wallet.rect()->anchoredPosition().y, -12.9f);
        EXPECT_EQ(root.child("Appears")->get<UiGroup>()->alpha(), 1);
        EXPECT_EQ(effect->localScale().x, 1);
        // After 0.6 seconds the flare has turned back by 18 degrees, which is 30 a second, and the
        // angle is given as 360 - 18.
        EXPECT_NEAR(root.child("Flare")->localAngles().z, 360 - 18, 1);
        // The scale grows by 1 a second. Randomise [4, 4] leaves no choice but a start 4 seconds
        // in, so after 0.6 seconds it is 1 + 4 + 0.6 = 5.6.
        EXPECT_NEAR(root.child("Sways")->localScale().x, 5.6, 0.1);
        // The 150 are units of a layout 1080 wide, so they are scaled by the window's width before
        // they are taken from the grid line's pixel.
        EXPECT_NEAR(root.child("Row")->position().y,
                    pixelOf(Vector3{0, 1.5f * CellSize, 0}).y - 150.0f * float(Window::size().x) / 1080, 0.5);
        EXPECT_EQ(root.child("Header")->rect()->anchoredPosition().y,
                  SafeAreaUtil::CalculatePhysicalHeight(50));

        UserInput::put({.kind = InputEvent::PointerUp, .position = pixel});
        player.wait(0.7);
        EXPECT_EQ(wallet.rect()->anchoredPosition().y, 0);
        EXPECT_TRUE(player.sees("GemPacks"));
        // By now 1.3 seconds have passed, more than the effect's Duration of 1, and it must have
        // removed its object.
        EXPECT_FALSE(effect);
    });
}

TEST(BuildingPanels, AFingerThatGoesOnTappingShutsOneScreen) {
    play(Profile(), [](Player& player) {
        enterToShop(player, 4);
        press(player, "StoreButton");
        // Read once, while the store is open. The later taps fall on the same pixel when the
        // button is gone, and must neither shut a second thing nor leave the game.
        const Vector2 finger = player.find("BackButton")->rect()->screenRect().center();
        for (int taps = 0; taps < 9; ++taps) {
            player.tapBlindly(finger);
            player.wait(0.3);
        }
        EXPECT_FALSE(player.sees("TapToBuildStoreScreen"));
        EXPECT_TRUE(player.sees("ExitButton"));
    });
}

// Two discoveries and a new level, while the player goes on tapping.
TEST(BuildingPanels, NewsComeOneAfterTheOtherAndNotBetweenTwoTaps) {
    play(Profile(), [](Player& player) {
        // The first level needs a single point, the next ones far more than is earned here, so
        // there is exactly one level to announce.
        settings().LevelXpThresholds = {1, 1000, 1000};
        enterToShop(player);
        put("stone_1", {0, 0}, 3);
        put("tree_1", {3, 0}, 3);
        bool wasWordSeen = false;
        // Twelve taps, 0.25 seconds apart, keep the player busy for three seconds. The words may
        // appear meanwhile, but a window would catch a tap meant for the board.
        for (int taps = 0; taps < 12; ++taps) {
            tap(player, {5, 4});
            player.wait(0.25);
            wasWordSeen |= player.sees("Level up!");
            ASSERT_FALSE(ModalService::Instance().HasAnyModalUi());
        }
        EXPECT_TRUE(wasWordSeen);
        for (int window = 0; window < 2; ++window) {
            ASSERT_TRUE(player.seesWithin(4, "DiscoveryPopup"));
            EXPECT_EQ(World::findAll<DiscoveryPopupView>().size(), 1u);
            // Taps in the first 0.8 seconds of a window must not shut it, since they may have been
            // meant for what was there before. After another 0.7 seconds AcceptButton works.
            for (int taps = 0; taps < 4; ++taps) {
                player.wait(0.2);
                player.tapBlindly("BackButton");
            }
            player.wait(0.7);
            ASSERT_TRUE(player.sees("DiscoveryPopup"));
            player.tap("AcceptButton");
            player.wait(0.5);
        }
        EXPECT_FALSE(player.seesWithin(2, "DiscoveryPopup"));
    });
}

TEST(BuildingPanels, NewsWaitUntilTheCloudsBetweenTwoBoardsHavePassed) {
    play(Profile(), [](Player& player) {
        enterToShop(player);
        put("stone_1", {0, 0}, 3);
        player.wait(0.1);
        BoardService::LoadSelectedBoardWithClouds();
        // Runs the full 3.5 seconds when nothing appears, so the next line looks at the three
        // seconds after that.
        EXPECT_FALSE(player.seesWithin(3.5, "DiscoveryPopup"));
        EXPECT_TRUE(player.seesWithin(3, "DiscoveryPopup"));
    });
}
