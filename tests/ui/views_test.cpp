// Screens and popups through the application's own systems, with the game's own templates.
#include "app/app_systems.h"
#include "components/app.h"
#include "components/audio.h"
#include "components/game.h"
#include "components/game_state.h"
#include "device/telemetry.h"
#include "engine/canvas/awareness.h"
#include "engine/canvas/ui_group.h"
#include "engine/canvas/user_input.h"
#include "engine/engine.h"
#include "engine/platform/window.h"
#include "engine/scene/template.h"
#include "framework/reports/tracking.h"
#include "framework/services/oskeln_service.h"
#include "framework/text/localization.h"
#include "ui/modal/async_loading.h"
#include "ui/modal/go_back.h"
#include "ui/modal/modal_service.h"
#include "ui/modal/modal_ui_screen.h"
#include "ui/modal/opening_views.h"
#include "ui/modal/popup_background.h"
#include "ui/screens/game_ads.h"
#include "ui/screens/game_ui_view.h"
#include "ui/screens/main_menu_view.h"
#include "ui/screens/settings_screen_view.h"
#include "ui/screens/system_popups.h"
#include "ui/screens/ui_services.h"
#include "ui/views/effects.h"
#include "ui/views/flying_image.h"

namespace {

// Ties the systems to the engine's clock: as a part of the scene this steps with the frames, so
// frames() is enough to move the application on. Execute comes before Cleanup, so what is cleaned
// up at the end of a frame has been seen by the systems first.
struct Application : Behaviour {
    std::shared_ptr<AppSystems> systems;
    FIELDS(Behaviour)

protected:
    void eachStep() override {
        systems->Execute();
        systems->Cleanup();
    }
};

// Adds nothing to GameUiView, so what the test sees of it is the behaviour of the base class
// alone.
struct Hud : GameUiView {
    FIELDS(GameUiView)
};

// Gives each test contexts, systems and a scene of its own. A test changes entities or puts input,
// lets frames() carry the change through the systems, and then looks at the views; nothing that
// needs a system has happened before a frame has run.
struct Views : testing::Test {
    Views() {
        Window::size({1080, 1920});
        Awareness::forget();
        // The systems have to be in place before the first frame, since eachStep() uses the
        // pointer without a check.
        application.systems = std::make_shared<AppSystems>(contexts);
        application.systems->CommitChanges();
        application.systems->Initialize();
        frames(1);
    }
    // The systems are torn down while scene and contexts still stand. The shared contexts are let
    // go last, because `contexts` and `game` are only references into them.
    ~Views() override {
        application.systems->TearDown();
        World::clear();
        UserInput::forget();
        Contexts::sharedInstance(nullptr);
    }

    static void frames(int count) {
        while (count-- > 0) Engine::frame(1.0 / 60);
    }
    // 40 frames of 1/60 s are about 0.67 s.
    static void settle() { frames(40); }  // every motion is over

    // A view of another type makes the cast throw std::bad_cast, which fails the test instead of
    // reading a wrong object. The entity must have its view already, so the tests run at least one
    // frame after creating it.
    template <class T = ModalZunderView>
    static T& viewOf(const GameEntity& entity) {
        return dynamic_cast<T&>(*entity.view().Value);
    }
    // Being active isn't enough: a view that has faded out to alpha 0 counts as unseen. The view's
    // own object must carry a UiGroup.
    static bool isSeen(const Behaviour& view) {
        return view.object().activeInHierarchy() && view.get<UiGroup>()->alpha() > 0;
    }
    static bool isCovered() { return !World::findAll<AsyncLoadingView>().empty(); }
    // Waits up to 40 frames for the control to become known and only then measures its place, as
    // it may have moved meanwhile. Press and release get a frame each, so when this returns the
    // systems have run at least twice.
    static void tap(const Behaviour& control) {
        for (int waited = 0; waited < 40 && !Awareness::knows(control.object()); ++waited) frames(1);
        const Vector2 place = control.rect().screenRect().center();
        UserInput::put({InputEvent::PointerDown, 0, place});
        frames(1);
        UserInput::put({InputEvent::PointerUp, 0, place});
        frames(1);
    }
    // The release is only put in the queue here; the next frame that the test runs will take it.
    static void pressBack() {
        UserInput::put({.kind = InputEvent::KeyDown, .key = Key::Back});
        frames(1);
        UserInput::put({.kind = InputEvent::KeyUp, .key = Key::Back});
    }

    static Contexts& freshContexts() {
        Contexts::sharedInstance(std::make_shared<Contexts>());
        return Contexts::sharedInstance();
    }

    // Members are built in the order they are declared: the new contexts must be installed before
    // `game` refers into them, and all three exist when the constructor's body runs.
    Contexts& contexts = freshContexts();
    GameContext& game = contexts.game;
    Application& application = SceneObject::create("application").add<Application>();
};

}  // namespace

TEST_F(Views, APopupSuspendsTheOneBeneathAndGivesWayAgain) {
    resetTracking();
    startTracking(false, false);
    GameEntity& below = CreateGamePopup(game, "NoAdsPopup");
    settle();
    // A Ref turns false when its object is destroyed. So the tests can hold on to a view and ask
    // later whether it has gone, which a plain reference couldn't tell.
    const Ref<ModalZunderView> lower = &viewOf(below);
    EXPECT_TRUE(isSeen(*lower));
    EXPECT_EQ(lower->object().localScale(), One);

    GameEntity& above = CreateGamePopup(game, "GenericDebugPopup");
    // One frame is enough for both states to change, but not for the motion: the new popup is
    // still growing, at a scale from 0.8 to below 1.
    frames(1);
    EXPECT_EQ(below.modalState().Value, ModalState::Suspend);
    EXPECT_EQ(above.modalState().Value, ModalState::Show);
    EXPECT_GE(viewOf(above).object().localScale().x, 0.8f);
    EXPECT_LT(viewOf(above).object().localScale().x, 1);
    // Cleared after the first frame, so the log holds just what the second one reports: a single
    // screen_view, with GenericDebugPopup told as "genericdebug".
    Telemetry::reset();
    frames(1);
    ASSERT_EQ(Telemetry::log().size(), 1u);
    EXPECT_EQ(Telemetry::log()[0].name, "screen_view");
    EXPECT_EQ(Telemetry::log()[0].parameters[0].second, Json("genericdebug"));
    settle();
    EXPECT_FALSE(isSeen(*lower));

    above.isDestroyed(true);
    frames(1);
    EXPECT_EQ(below.modalState().Value, ModalState::Resume);
    settle();
    EXPECT_TRUE(isSeen(*lower));
}

TEST_F(Views, OfTwoPopupsThatOpenTogetherTheSeenOneAnswers) {
    GameEntity& waiting = CreateAppPopup(game, "NoAdsPopup");  // lies above the game's canvas
    GameEntity& shown = CreateGamePopup(game, "NoAdsPopup");
    settle();
    // The loop runs in the order in which the popups should be seen: `shown`, created last, comes
    // first although its canvas lies lower. Closing it by its button must bring up `waiting`, or
    // the second pass finds nothing to tap.
    for (GameEntity* popup : {&shown, &waiting}) {
        const Ref<GenericPopupView> view = &viewOf<GenericPopupView>(*popup);
        EXPECT_TRUE(isSeen(*view));
        tap(*view->OkButton);
        settle();
        // A closed view may be destroyed or just hidden. The Ref is asked first, so that a
        // destroyed one isn't touched.
        EXPECT_FALSE(view && isSeen(*view));
    }
}

TEST_F(Views, TheGamesInterfaceMakesWayWhileAnyPopupIsOpen) {
    auto& hud = SceneObject::create("hud").add<Hud>();
    hud.Link(contexts, game.CreateEntity());
    // Makes one change, gives the systems one frame to act on it and tells whether the interface
    // is active. The checks below build on each other, so their order matters.
    const auto isShownAfter = [&](auto&& change) {
        change();
        frames(1);
        return hud.object().active();
    };
    GameEntity &first = CreateGamePopup(game, "NoAdsPopup"),
               &second = CreateGameScreen(game, "SettingsScreen");
    EXPECT_FALSE(isShownAfter([] {}));
    EXPECT_FALSE(isShownAfter([&] { first.isDestroyed(true); }));
    // With `first` gone, `second` is the only thing that hides the interface. The flag makes it
    // stop counting while it stays open, and clearing the flag makes it count again.
    EXPECT_TRUE(isShownAfter([&] { second.isGameUiIgnoreModal(true); }));
    EXPECT_FALSE(isShownAfter([&] { second.isGameUiIgnoreModal(false); }));
    EXPECT_TRUE(isShownAfter([&] { second.isDestroyed(true); }));
    // The block is held under the address of its owner, so it has to be lifted with the same
    // pointer that set it.
    EXPECT_FALSE(isShownAfter([&] { blockGameUi(game, this); }));
    EXPECT_TRUE(isShownAfter([&] { blockGameUi(game, this, false); }));
}

TEST_F(Views, APopupClosesInItsOwnClick) {
    GameEntity& popup = CreateGamePopup(game, "NoAdsPopup");
    // After 5 frames, about 0.08 s, the popup is still on its way. The click is called directly,
    // because tap() might first wait up to 40 frames and let it arrive.
    frames(5);
    const Ref<NoAdsAvailablePopupView> view = &viewOf<NoAdsAvailablePopupView>(popup);
    view->OkButton->OnPointerClick({});
    EXPECT_TRUE(ModalService::Instance().HasAnyModalUi()) << "it answers only when it has arrived";
    settle();
    tap(*view->OkButton);
    // The service forgets the popup within the two frames of the tap, while the view itself lives
    // on until its motion is over.
    EXPECT_FALSE(ModalService::Instance().HasAnyModalUi());
    EXPECT_TRUE(view) << "it leaves with a motion";
    settle();
    EXPECT_FALSE(view);
}

TEST_F(Views, PooledViewsAreUsedAgainWhereTheyAreWanted) {
    // The last argument asks for a pooled view: when its entity ends, the view is switched off and
    // kept, where it would otherwise be destroyed.
    GameEntity& first = CreateGamePopup(game, "NoAdsPopup", true);
    settle();
    const Ref<ModalZunderView> view = &viewOf(first);
    first.isDestroyed(true);
    settle();
    ASSERT_TRUE(view);
    EXPECT_FALSE(view->object().active());

    // One view lies in the pool and two are wanted: the first popup gets the kept one, the second
    // a new one.
    GameEntity &again = CreateAppPopup(game, "NoAdsPopup", true),
               &another = CreateAppPopup(game, "NoAdsPopup", true);
    settle();
    EXPECT_EQ(&viewOf(again), view.get());
    EXPECT_NE(&viewOf(another), view.get());
    // The pooled view was made for the game's canvas, so it has to be moved below the
    // application's canvas when it is used there.
    EXPECT_EQ(view->object().parent(), &game.appCanvasEntity()->view().Value->object());
    // `another` was created last and lies on top, so it is closed first; the reused view must then
    // come back into sight and still answer to its button.
    tap(*viewOf<NoAdsAvailablePopupView>(another).OkButton);
    settle();
    EXPECT_TRUE(isSeen(*view));
    tap(*viewOf<NoAdsAvailablePopupView>(again).OkButton);
    settle();
    EXPECT_FALSE(ModalService::Instance().HasAnyModalUi());
}

TEST_F(Views, AViewThatFailsCostsItsOwnEntityOnly) {
    CreateGamePopup(game, "NoSuchPopup");
    CreateGamePopup(game, "SplashScreen");  // no view at all
    GameEntity& good = CreateGamePopup(game, "NoAdsPopup");
    settle();
    // The two that failed came first and must have left no trace: neither an entry in the stack of
    // modals nor, further down, a blocker that would hide the game's interface for good.
    EXPECT_EQ(ModalService::Instance().GetTopModalEntity(), &good);
    EXPECT_TRUE(isSeen(viewOf(good)));
    good.isDestroyed(true);
    settle();
    EXPECT_FALSE(ModalService::Instance().HasAnyModalUi());
    EXPECT_TRUE(game.gameUiBlockers().Value->empty());
}

// The events have told of this frame's end of entities already when somebody ends another one.
struct Ending : ZunderView {
    // Must be set before this view's entity ends, since OnDestroyed uses it without a check.
    GameEntity* other = nullptr;
    FIELDS(ZunderView)
    void OnDestroyed(GameEntity& entity) override {
        // Marks the other entity in the middle of this one's end, which is the late moment the
        // test is about.
        other->isDestroyed(true);
        ZunderView::OnDestroyed(entity);
    }
};

TEST_F(Views, AnEntityThatEndsLateTakesItsViewAlong) {
    GameEntity &popup = CreateGamePopup(game, "NoAdsPopup"), &first = game.CreateEntity();
    settle();
    const Ref<ModalZunderView> view = &viewOf(popup);
    auto& ending = SceneObject::create("ending").add<Ending>();
    ending.other = &popup;
    ending.Link(contexts, first);
    // Only `first` is ended here. The popup is marked by Ending::OnDestroyed during the next
    // frame, and must still lose both its view and its place among the modals.
    first.isDestroyed(true);
    settle();
    EXPECT_FALSE(view);
    EXPECT_FALSE(ModalService::Instance().HasAnyModalUi());
}

TEST_F(Views, WhoeverWaitsForAPopupHearsOfItsEnd) {
    PopupsUIService popups(contexts);
    const Task<> closed = popups.ShowNoInternetPopup();
    settle();
    // The popup holds one blocker on the splash screen while it is open. It must be given back
    // even when the popup is closed from outside and nobody has touched its button.
    EXPECT_EQ(contexts.app.splashScreenBlockers().Value->size(), 1u);
    ModalService::Instance().CloseAllPopups();
    settle();
    EXPECT_TRUE(closed.isDone());
    EXPECT_TRUE(contexts.app.splashScreenBlockers().Value->empty());

    const Task<bool> answered = answerOf(CreateAppPopup(game, "NoInternetPopup"));
    settle();
    // No settle() follows: the answer has to be there after the tap's own frames, without waiting
    // for the popup's closing motion.
    tap(*viewOf<NoInternetPopupView>(*ModalService::Instance().GetTopModalEntity()).OkButton);
    ASSERT_TRUE(answered.isDone());
    EXPECT_TRUE(answered.result());
}

TEST_F(Views, TheBackKeyGoesToWhoeverTookItLast) {
    int heard = 0;
    takeBackKey(contexts.app, [&] { ++heard; });
    GameEntity& screen = CreateGameScreen(game, "SettingsScreen");
    settle();
    GameEntity& popup = CreateGamePopup(game, "NoAdsPopup");
    settle();
    // The popup takes the key and does nothing with it. That `heard` is 1 after the second press,
    // and not 2, shows that this first press didn't fall through to the listener below.
    pressBack();
    EXPECT_FALSE(popup.isDestroyed()) << "it can only be left by its button";
    // Hiding the way back while the screen is open leaves nothing behind.
    viewOf<ModalUiScreen>(screen).BackButton->object().active(false);
    popup.isDestroyed(true);
    screen.isDestroyed(true);
    settle();
    pressBack();
    EXPECT_EQ(heard, 1);

    CreateGameScreen(game, "SettingsScreen");
    settle();
    // The screen took the key after the listener did, so it closes itself and the count stays at
    // 1.
    pressBack();
    settle();
    EXPECT_EQ(heard, 1);
    EXPECT_FALSE(ModalService::Instance().HasAnyModalUi());
}

TEST_F(Views, AScreenIsSwipedAway) {
    CreateGameScreen(game, "Coilvane MainMenu");
    settle();
    GameEntity& screen = CreateGameScreen(game, "SettingsScreen");
    settle();
    const auto& view = viewOf<ModalUiScreen>(screen);
    // Moves the finger to halfway, to `last` short of the end, and to the end, so the sign of
    // `last` sets the final direction. With (100, 900, -40) it passes 500 and 940 and falls back
    // to 900; with (100, 300, 40) it passes 200 and 260 and goes on to 300.
    const auto swipe = [&](float from, float to, float last) {
        UserInput::put({InputEvent::PointerDown, 0, {from, 200}});
        frames(1);
        UserInput::put({InputEvent::PointerMove, 0, {(from + to) / 2, 200}});
        frames(1);
        UserInput::put({InputEvent::PointerMove, 0, {to - last, 200}});
        frames(1);
        // The screen follows the finger while it is held, so its left anchor has left 0.
        EXPECT_GT(view.rect().anchorMin().x, 0);
        UserInput::put({InputEvent::PointerMove, 0, {to, 200}});
        UserInput::put({InputEvent::PointerUp, 0, {to, 200}});
        frames(1);
    };
    swipe(100, 900, -40);
    EXPECT_FALSE(screen.isDestroyed()) << "the finger went back at the end";
    settle();
    EXPECT_EQ(view.rect().anchorMin().x, 0);
    // A way of 200 is enough to leave when the finger is still going forward, while 800 wasn't
    // when it turned back.
    swipe(100, 300, 40);
    settle();
    EXPECT_EQ(ModalService::Instance().GetScreenEntity<ModalUiScreen>()->asset().Value, "Coilvane MainMenu");
}

TEST_F(Views, ASwipeNeitherCatchesAScreenOnItsWayNorHoldsOneThatLeaves) {
    const auto finger = [](InputEvent::Kind kind, float x) {
        UserInput::put({kind, 0, {x, 200}});
        frames(1);
    };
    GameEntity& screen = CreateGameScreen(game, "SettingsScreen");
    frames(25);  // the screen is there, its rows aren't yet
    const Ref<SettingsScreenView> view = &viewOf<SettingsScreenView>(screen);
    // The finger moves while the rows are still coming in. The button must end up centred all the
    // same, at 540 in a window 1080 wide.
    finger(InputEvent::PointerDown, 500);
    finger(InputEvent::PointerMove, 300);
    finger(InputEvent::PointerUp, 300);
    settle();
    EXPECT_NEAR(view->RateButton->rect().screenRect().center().x, 540, 0.5f);

    finger(InputEvent::PointerDown, 100);
    finger(InputEvent::PointerMove, 300);
    // The back key closes the screen in the middle of a swipe. The finger then turns from 400 back
    // to 350, which would keep a screen that isn't leaving already.
    pressBack();
    finger(InputEvent::PointerMove, 400);
    finger(InputEvent::PointerUp, 350);
    settle();
    EXPECT_FALSE(view);
}

TEST_F(Views, TwoFingersOpenOneScreen) {
    GameEntity& menu = CreateGameScreen(game, "Coilvane MainMenu");
    settle();
    settle();
    const Vector2 place = viewOf<MainMenuView>(menu).SettingsButton->rect().screenRect().center();
    // Both fingers go down in one frame and come up in the next, so the button gets two clicks
    // before a new screen could cover it.
    for (const InputEvent::Kind kind : {InputEvent::PointerDown, InputEvent::PointerUp}) {
        for (const int finger : {0, 1}) UserInput::put({kind, finger, place});
        frames(1);
    }
    // Two entries are the menu and a single settings screen; a second one would make three.
    EXPECT_EQ(GetEntityWithModalStack(contexts.app, ModalCategory::Screen)->modalStack().Value->size(), 2u);
}

TEST_F(Views, WhatLeavesAnswersNoMoreWhoeverListens) {
    GameEntity& popup = CreateGamePopup(game, "NoAdsPopup");
    settle();
    UiButton& button = *viewOf<GenericPopupView>(popup).OkButton;
    GameEntity& above = CreateGamePopup(game, "GenericDebugPopup");
    // After one frame the lower popup is suspended but hasn't faded out yet. A listener added at
    // this moment must not make its button answer again.
    frames(1);
    button.AddClickListener([](UiButtonBase&) {});
    EXPECT_FALSE(button.RespondsToInteraction());
    above.isDestroyed(true);
    settle();
    EXPECT_TRUE(button.RespondsToInteraction());
}

TEST_F(Views, TheCoverLastsFromOneWaitIntoTheNextAndKeepsTheBackKey) {
    contexts.app.isAsyncLoading(true);
    frames(1);
    // Off and on again without a frame between them: the systems only meet the flag set, and the
    // cover has to stay for the second wait.
    contexts.app.isAsyncLoading(false);
    contexts.app.isAsyncLoading(true);
    CreateGameScreen(game, "SettingsScreen");
    settle();
    EXPECT_TRUE(isCovered());
    pressBack();
    EXPECT_TRUE(ModalService::Instance().HasScreen<SettingsScreenView>());
    contexts.app.isAsyncLoading(false);
    frames(1);
    EXPECT_FALSE(isCovered());
}

TEST_F(Views, AConnectionThatComesBackEndsTheTrying) {
    PopupsUIService popups(contexts);
    popups.ShowReachabilityPopup();
    frames(1);
    // Hidden and shown again without a frame between them. The last call must win, so the popup
    // has to be there after settling.
    popups.HideReachabilityPopup();
    popups.ShowReachabilityPopup();
    settle();
    const GameEntity* popup = ModalService::Instance().GetPopupEntity<ReachabilityPopupView>();
    ASSERT_TRUE(popup) << "it was lost again at once";
    // The tap starts a new try, which is covered like other waiting. The connection that comes
    // back must then take away both the cover and the popup.
    tap(*viewOf<ReachabilityPopupView>(*popup).OkButton);
    EXPECT_TRUE(isCovered());
    popups.HideReachabilityPopup();
    settle();
    EXPECT_FALSE(isCovered());
    EXPECT_FALSE(ModalService::Instance().HasAnyModalUi());
}

TEST_F(Views, WaitingIsCoveredAndCanBeLeftAfterAWhile) {
    IapUIService purchases(contexts);
    purchases.OnPurchasingStarted();
    frames(1);
    EXPECT_TRUE(isCovered());
    // The way out is still off after 6 s and can be tapped after 8. The reference to the button is
    // good only until that tap, as the cover goes with it.
    frames(60 * 6);
    UiButtonBase& wayOut = *World::findAll<AsyncLoadingView>().at(0)->CloseButton;
    EXPECT_FALSE(wayOut.isRunning());
    frames(60 * 2);
    tap(wayOut);
    EXPECT_FALSE(contexts.app.isAsyncLoading());
    EXPECT_FALSE(isCovered());

    purchases.OnPurchasingComplete({nullptr, false, "user_cancelled"});
    settle();
    EXPECT_FALSE(ModalService::Instance().HasAnyModalUi()) << "he knows";

    // Two failures are told before a frame has run. Closing one popup below must leave none, which
    // shows that they didn't open two.
    purchases.OnPurchasingComplete({nullptr, false, "payment_declined"});
    purchases.OnPurchasingComplete({nullptr, false, "payment_declined"});
    settle();
    // The text is the localized message, with the reason on a line of its own at 70% of the size.
    EXPECT_EQ(
        viewOf<IapFailedView>(*ModalService::Instance().GetModalEntity<IapFailedView>()).Description->Text(),
        Localization::IapFailMessage() + "\n<size=70%>payment_declined</size>");
    ModalService::Instance().CloseModal<IapFailedView>();
    settle();
    EXPECT_FALSE(ModalService::Instance().HasAnyModalUi()) << "one is enough";
}

TEST_F(Views, EffectsEndByThemselves) {
    GameEntity& effect = CreateEffect(game, "RingEffect", {.position = Vector3{1, 2, 3}});
    frames(1);
    const Ref<RingEffect> ring = &viewOf<RingEffect>(effect);
    EXPECT_EQ(ring->object().localPosition(), (Vector3{1, 2, 3}));
    // 81 frames, 1.35 s, outlast the ring. It is switched off and kept, so the Ref still holds,
    // and the next effect gets the same object back, with its position set to zero and not left at
    // 1, 2, 3.
    frames(80);
    ASSERT_TRUE(ring);
    EXPECT_FALSE(ring->object().active());
    CreateEffect(game, "RingEffect");
    frames(1);
    EXPECT_TRUE(ring->object().active());
    EXPECT_EQ(ring->object().localPosition(), Vector3());
}

// Plays whatever the test says.
struct FakeAds : AdService {
    bool RewardedVideosDisabled() const override { return false; }
    std::int32_t TotalInterstitials() const override { return 0; }
    DateTime LastInterstitialTime() const override { return {}; }
    void beginPause() override {}
    // How the video ends: no value means that it fails, false that it was shown without earning
    // the reward, true that the reward is due.
    std::optional<bool> isRewarded;
    // Finishes the ad that was started last. It is empty until one of the Show methods has run,
    // and the test calls it when the ad should be over.
    std::function<void()> end;

    bool AdsDisabled() const override { return false; }
    void AdsDisabled(bool) override {}
    bool hasAds() const override { return true; }
    void RewardedVideosDisabled(bool) override {}
    void SetBannerBackgroundColor(Color) override {}
    bool IsBannerVisible() const override { return false; }
    bool hasBanner() const override { return false; }
    void Block(const void*) override {}
    void Unblock(const void*) override {}
    void ShowInterstitial(const AdCallParameters&,
                          std::function<void(AdInterstitialResult)> onComplete) override {
        end = [onComplete] { onComplete({true}); };
    }
    void ShowRewardedVideo(const AdCallParameters&, std::function<void(bool)> onRewardedVideo,
                           std::function<void()> onFailed) override {
        // The callbacks are copied, because they are called after this method has returned.
        // isRewarded is read through `this`, so its value at the time of end() counts.
        end = [this, onRewardedVideo, onFailed] {
            if (isRewarded)
                onRewardedVideo(*isRewarded);
            else
                onFailed();
        };
    }
};

TEST_F(Views, AVideoLocksItsButtonAndCountsWhenItWasShown) {
    const auto ads = std::make_shared<FakeAds>();
    OskelnService::Instance().AdService = ads;
    GameEntity& popup = CreateGamePopup(game, "NoAdsPopup");
    settle();
    UiButtonBase& button = *viewOf<NoAdsAvailablePopupView>(popup).OkButton;
    int rewards = 0, failures = 0;
    // Plays one video through and gives the videos used, the rewards and the failures so far. The
    // counts carry over from call to call.
    const auto watch = [&](std::optional<bool> isRewarded) {
        ads->isRewarded = isRewarded;
        ShowRewardedVideo(button, {"level", "level_skip"}, [&] { ++rewards; }, [&] { ++failures; });
        EXPECT_FALSE(button.IsInteractable);
        ads->end();
        EXPECT_TRUE(button.IsInteractable);
        return std::tuple(game.hasRewardedVideosUsed() ? game.rewardedVideosUsed().Value : 0, rewards,
                          failures);
    };
    // A failure isn't counted as a video used: 0, 0, 1. One that was shown is, even without a
    // reward: 1, 0, 1. With the reward both counts rise: 2, 1, 1.
    EXPECT_EQ(watch(std::nullopt), std::tuple(0, 0, 1));
    EXPECT_EQ(watch(false), std::tuple(1, 0, 1));
    EXPECT_EQ(watch(true), std::tuple(2, 1, 1));
    // The service outlives this test, so the fake is taken out again before others run.
    OskelnService::Instance().AdService = nullptr;
}

TEST_F(Views, SettingsSwitchAndTell) {
    resetTracking();
    startTracking(false, false);
    // The lambda is called on the spot, so the screen has its view and has settled before the
    // reference is bound.
    const auto& view = viewOf<SettingsScreenView>([&]() -> GameEntity& {
        GameEntity& screen = CreateGameScreen(game, "SettingsScreen");
        settle();
        return screen;
    }());
    EXPECT_TRUE(view.SoundSwitch->IsToggled());
    // Opening the screen may have been reported too; after the reset the log must hold the
    // switch's event alone.
    Telemetry::reset();
    tap(*view.SoundButton);
    EXPECT_TRUE(contexts.audio.isMuted());
    EXPECT_FALSE(view.SoundSwitch->IsToggled());
    ASSERT_EQ(Telemetry::log().size(), 1u);
    EXPECT_EQ(Telemetry::log()[0].name, "gui_interaction");
    EXPECT_EQ(Telemetry::log()[0].parameters[0].second, Json("sound"));
    EXPECT_EQ(Telemetry::log()[0].parameters[1].second, Json("off"));
    tap(*view.SoundButton);
    EXPECT_FALSE(contexts.audio.isMuted());
}

TEST_F(Views, TheBackdropFollowsTheTopPopupFromCanvasToCanvas) {
    // Looks at the sibling just before the popup, which lies directly behind it: that must be the
    // backdrop, and switched on.
    const auto isDimmedBehind = [](const GameEntity& popup) {
        const SceneObject& view = viewOf(popup).object();
        const SceneObject& behind = *view.parent()->children().at(std::size_t(view.siblingIndex() - 1));
        return behind.get<UiPopupBackground>() && behind.active();
    };
    GameEntity& ofTheGame = CreateGamePopup(game, "NoAdsPopup");
    // A modal of another kind opened in between. The backdrop isn't expected to stay with it: in
    // the end it must be behind `ofTheGame` again.
    CreateModalPopup(game, "IapFailPopup");
    settle();
    GameEntity& ofTheApplication = CreateAppPopup(game, "ReachabilityPopup");
    settle();
    EXPECT_TRUE(isDimmedBehind(ofTheApplication));
    EXPECT_FALSE(isDimmedBehind(ofTheGame));
    ofTheApplication.isDestroyed(true);
    settle();
    EXPECT_TRUE(isDimmedBehind(ofTheGame));
}

TEST_F(Views, AnImageWaitsFliesAndVanishes) {
    const Vector3 from{200, 300, 0}, to{800, 1500, 0};
    GameEntity& entity =
        CreateFlyingImage(contexts, game.gameCanvasEntity()->view().Value, nullptr, from, to, {90, 90});
    // Counted from the start, the image rests at 13 frames (0.22 s), has set out at 16 (0.27 s),
    // has arrived at 46 (0.77 s), still exists at 57 (0.95 s) and is gone at 61 (1.02 s).
    frames(13);
    const Ref<FlyingImageView> image = &viewOf<FlyingImageView>(entity);
    EXPECT_LT(distance(image->object().position(), from), 0.1f);
    frames(3);
    EXPECT_GT(distance(image->object().position(), from), 1);
    frames(30);
    EXPECT_LT(distance(image->object().position(), to), 0.1f);
    frames(11);
    EXPECT_TRUE(image);
    frames(4);
    EXPECT_FALSE(image);
}

TEST_F(Views, TheMenuGoesWhenThePauseEnds) {
    contexts.gameState.isPause(true);
    const Ref<MainMenuView> menu = &viewOf<MainMenuView>([&]() -> GameEntity& {
        GameEntity& screen = CreateGameScreen(game, "Coilvane MainMenu", true);
        settle();
        return screen;
    }());
    // Play only lifts the pause: isStartRound stays false, so the round that was paused goes on.
    // The menu is pooled, which is why its object can still be asked at the end.
    tap(*menu->PlayButton);
    EXPECT_FALSE(contexts.gameState.isPause());
    EXPECT_FALSE(contexts.gameState.isStartRound());
    settle();
    EXPECT_FALSE(ModalService::Instance().HasAnyModalUi());
    EXPECT_FALSE(menu->object().active());
}

TEST(ForceUpdate, ComparesVersionsNumberByNumber) {
    const auto isNewEnough = &ForceUpdatePopupView::isNewEnough;
    EXPECT_TRUE(isNewEnough("1.2.0", "1.2.0"));
    // As text "1.10" would come before "1.9.5"; as numbers 10 is more than 9.
    EXPECT_TRUE(isNewEnough("1.10", "1.9.5"));
    EXPECT_FALSE(isNewEnough("1.2.0", "1.2.1"));
    EXPECT_FALSE(isNewEnough("1.2", "1.2.0")) << "what is missing counts less than nothing";
    EXPECT_TRUE(isNewEnough("1.0.0", ""));
}
