/*
 * Plays through advertising on a scripted ad network: when interstitials may appear, what a
 * rewarded video answers, how loads are repeated, and what is counted and reported. The Ads
 * fixture sets short waits, open() builds and starts Advertising, and pass() lets time go by.
 * interstitial() and video() ask for an ad, wait until it must be over, and check that one answer
 * came and the game is uncovered. Those waits count towards the pauses, so the times in a test
 * include them.
 */
#include "components/game.h"
#include "ecs/contexts.h"
#include "framework/app.h"
#include "framework/saving/player_prefs.h"
#include "framework/saving/user_data.h"
#include "monetization/advertising.h"
#include "monetization/attribution.h"
#include "publisher/analytics_manager.h"
#include "publisher/vimbel.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Counts instead of drawing. Each loading cover that is put up must be taken down again, so layers
// has to be back at 0 after an ad.
struct Cover final : IAdsUIService {
    int layers = 0, popups = 0;
    void SetLoadingAd() override {
        ++layers;
        // Other services go by this flag too: sessions and timers treat a pause during an
        // advertisement differently.
        OskelnService::Instance().AppPausedService.IsShowingAd(true);
    }
    void SetLoadingAdComplete() override {
        --layers;
        OskelnService::Instance().AppPausedService.IsShowingAd(false);
    }
    Task<> Transition() override { co_await Wait::seconds(0.1f); }
    void ShowNoAdsAvailablePopup() override { ++popups; }
};

// Settings are changed between the constructor and open(), so that Advertising starts with them. A
// second open() in one test stands for a restart of the app, with everything saved still in place.
struct Ads : App {
    const std::shared_ptr<Cover> cover = std::make_shared<Cover>();
    std::shared_ptr<Advertising> ads;

    Ads() {
        VimbelFirebaseManager::InitializeFirebase();
        Configs::App->FirstAdFreeSeconds = 60;
        Configs::App->AdFreeSeconds = 30;
        Configs::App->AdFreeSkips = 5;
        Configs::Service->AppOpenAdsEnabled = true;  // whatever a server has told an earlier test
        Configs::Service->AppOpenAdsInitialAdFreeSeconds = 300;
        Configs::Service->AppOpenMaxAdLoadingWaitTime = 2;
    }
    ~Ads() override {
        // The app service outlives the test, so both references have to go for Advertising to end
        // here.
        service.AdService = ads = nullptr;
        service.IsFirstSession = false;
        GameStateService::Instance().IsGameReady(false);
        ConfigCatalog::RemoveConfig<ScriptableServiceConfig>();
    }
    void open() {
        ads = std::make_shared<Advertising>(cover);
        // The service lets go of a former Advertising here, before the new one is started.
        service.AdService = ads;
        ads->Init();
        frames(5);
    }
    void pass(double seconds) {
        // Goes in frames of at most 0.1 s, so 0.25 becomes 0.1, 0.1 and 0.05. The small bound
        // keeps a rounding remainder from adding one more frame.
        for (; seconds > 1e-9; seconds -= 0.1) frames(1, std::min(seconds, 0.1));
    }
    // One was shown; either way the answer comes once and the game is uncovered.
    bool interstitial(bool isForced = false) {
        int answers = 0;
        bool isShown = false;
        const auto hear = [&](AdInterstitialResult result) {
            ++answers;
            isShown = result.Success;
        };
        // The forced way hands its result back as a task, the other through a callback. Both end
        // in hear, so the answers are counted alike.
        if (isForced)
            launch([&]() -> Task<> { hear({(co_await ads->ForceShowInterstitial({})).Success}); });
        else
            ads->ShowInterstitial({"level"}, hear);
        // Covers the transition and the ad itself. Each call therefore costs 4 s of playing time,
        // shown or not.
        pass(4);
        EXPECT_EQ(answers, 1);
        EXPECT_EQ(cover->layers, 0);
        return isShown;
    }
    std::string video() {
        std::vector<std::string> answers;
        ads->ShowRewardedVideo(
            {"level"}, [&](bool isRewarded) { answers.push_back(isRewarded ? "reward" : "nothing"); },
            [&] { answers.push_back("failed"); });
        // Longer than a video and than the time after which a silent one is given up.
        pass(12);
        EXPECT_EQ(cover->layers, 0);
        EXPECT_EQ(answers.size(), 1u);
        // The check above doesn't end the test, so an empty list has to be caught before its first
        // entry is read.
        return answers.empty() ? "" : answers[0];
    }
    int total(const char* kind) {
        return UserData::Instance().GetInt(std::string("Oskeln.Ads.Total") + kind);
    }
};

}  // namespace

TEST_F(Ads, PlayersAreSparedBetweenInterstitials) {
    struct Case {
        const char* name;
        bool isFirstSession;
        int skips;
        double seconds;  // since the start
        bool isBlocked, isForced, isShown;
    };
    // The waits are 60 s in a first session and 30 s later, each tried a second early and just in
    // time. With 0 skips they don't hold at all, so 2 s are enough. A block stops an ordinary
    // interstitial, but not a forced one.
    for (const Case& each : {
             Case{"first session, too early", true, 5, 59, false, false, false},
             Case{"first session, in time", true, 5, 60, false, false, true},
             Case{"later session, too early", false, 5, 29, false, false, false},
             Case{"later session, in time", false, 5, 30, false, false, true},
             Case{"no pacing", true, 0, 2, false, false, true},
             Case{"blocked", false, 5, 100, true, false, false},
             Case{"forced", true, 5, 2, true, true, true},
         }) {
        SCOPED_TRACE(each.name);
        service.IsFirstSession = each.isFirstSession;
        Configs::App->AdFreeSkips = each.skips;
        open();
        const double passed = 0.1;  // while it opened
        if (each.isBlocked) ads->Block(this);
        pass(each.seconds - passed);
        EXPECT_EQ(interstitial(each.isForced), each.isShown);
    }
}

TEST_F(Ads, FromSomeLevelOnTheGameHasPausesOfItsOwn) {
    Configs::DynamicInterstitial->StartLevel = 5;
    // The ordinary wait is 30 s. The second attempt comes after about 19 s, so it can succeed only
    // by this shorter one. Four completed levels mean the player is at level 5, where it begins.
    Configs::DynamicInterstitial->AdFreeSeconds = 10;
    GameContext& game = Contexts::sharedInstance().game;
    open();
    game.ReplaceCompletedLevels(3);
    pass(15);
    EXPECT_FALSE(interstitial());
    game.ReplaceCompletedLevels(4);
    EXPECT_TRUE(interstitial());
    // The game context is shared, and a level left there would change the pauses of other tests.
    game.RemoveCompletedLevels();
    ConfigCatalog::RemoveConfig<ScriptableDynamicInterstitialConfig>();
}

TEST_F(Ads, ThePublisherMayWantThemAfterLevels) {
    auto& config = ConfigCatalog::Get<AutoInterstitialsConfig>();
    config.Enabled = true;
    config.FirstDelay = 20;
    open();
    // Returns the running total, not what this level brought, so an unchanged number means that
    // none was shown.
    const auto complete = [&](int level) {
        Vimbel::LevelStarted(level, "");
        Vimbel::LevelCompleted(level, "");
        pass(4);
        return total("Interstitials");
    };
    EXPECT_EQ(complete(5), 0) << "the player is too new";
    pass(20);
    EXPECT_EQ(complete(1), 0) << "the level is too low";
    // From this one on, both distances count: 7 is too close in levels, 8 is far enough, and 10 is
    // again two levels on but comes too soon after 8.
    EXPECT_EQ(complete(6), 1);
    pass(30);
    EXPECT_EQ(complete(7), 1) << "levels lie between";
    EXPECT_EQ(complete(8), 2);
    EXPECT_EQ(complete(10), 2) << "and time";
    ConfigCatalog::RemoveConfig<AutoInterstitialsConfig>();
}

TEST_F(Ads, ThePublisherMayWantThemInARhythm) {
    auto& config = ConfigCatalog::Get<AutoInterstitialsConfig>();
    config.Enabled = true;
    config.Logic = "incremental";
    config.FirstDelay = 0;
    config.FirstAfterStart = 20;
    // With an interval of 30 they are due at about 20, 50 and 80 s, which makes 3 in 100 s.
    // Intervals of 0 and 1 bring none, not one in every frame.
    for (const auto& [interval, shown] : {std::pair{30, 3}, {0, 0}, {1, 0}}) {
        config.Interval = interval;
        open();
        // The total is saved and grows over the restarts, so each round counts from where it
        // began.
        const int before = total("Interstitials");
        pass(100);
        EXPECT_EQ(total("Interstitials") - before, shown) << interval;
    }
    ConfigCatalog::RemoveConfig<AutoInterstitialsConfig>();
}

TEST_F(Ads, WhatWasPaidIsToldToAllWhoCount) {
    PlayerPrefs::SetString("first_forward_key", "True");
    // Just short of 100. The 0.012 of the ad below brings the sum to 100.002, which goes out as
    // one purchase and leaves 0 behind.
    PlayerPrefs::SetFloat("revenue_to_send_key", 99.99f);
    open();
    pass(3);
    // Clears what the start has reported, so that the sums below come from this one ad.
    Telemetry::reset();
    EXPECT_TRUE(interstitial(true));
    std::map<std::string, double> told;
    for (const Report& report : Telemetry::log()) {
        for (const auto& [name, value] : report.parameters) {
            // The receivers name the amount differently. Amounts are added up, so a report sent
            // twice would show as 0.024. The prefix keeps the partner's ad_impression apart from
            // the other report of that name.
            if (name == "revenue" || name == "value" || name == "valueToSum")
                told[report.to == Vendor::Partner ? "partner " + report.name : report.name] +=
                    value.asNumber();
        }
    }
    for (const char* name : {"ad_revenue", "ad_impression", "AdImpression", "partner ad_impression"})
        EXPECT_NEAR(told[name], 0.012, 1e-6);
    EXPECT_NEAR(told["fb_mobile_purchase"], 100.002, 1e-3);
    EXPECT_EQ(PlayerPrefs::GetFloat("revenue_to_send_key"), 0);
}

TEST(Attribution, KnowsCampaignsByTheirNames) {
    EXPECT_EQ(campaignTypeOf("Summer-CPE-de"), CampaignType::Cpe);
    // It contains "roas" as well, so the longer "roas_top" has to win over it.
    EXPECT_EQ(campaignTypeOf("roas_top_us"), CampaignType::Cpe);
    EXPECT_EQ(campaignTypeOf("ROAS us"), CampaignType::Roas);
    EXPECT_EQ(campaignTypeOf("summer"), CampaignType::Other);
}

TEST_F(Ads, AShownInterstitialCountsAndStartsTheNextPause) {
    service.IsFirstSession = true;
    open();
    std::vector<int> totals;
    ads->TotalInterstitialsChanged += [&](int total) { totals.push_back(total); };
    pass(3);
    // The forced one starts the ordinary pause of 30 s, even in a first session. That is why the
    // next is refused at once, yet one can be shown after about 45 s, before the 60 s of new
    // players are over.
    EXPECT_TRUE(interstitial(true));
    EXPECT_FALSE(interstitial());
    pass(30);
    // A failed show neither counts nor starts a pause: the next attempt succeeds right away, and
    // the totals go from 1 to 2.
    Device::script("interstitial.show", "fail");
    EXPECT_FALSE(interstitial());
    EXPECT_TRUE(interstitial());
    EXPECT_THAT(totals, ElementsAre(1, 2));
    EXPECT_EQ(total("Interstitials"), 2);
}

TEST_F(Ads, APaymentBeginsAPauseAndShortensNone) {
    service.IsFirstSession = true;
    open();
    pass(20);
    // This pause ends at about 50 s, but the 60 s of a first session still stand at 55. The
    // second, begun at about 69 s, does hold: refused at once, and free again 30 s later.
    ads->beginPause();
    pass(35);
    EXPECT_FALSE(interstitial()) << "new players have a longer one";
    pass(10);
    ads->beginPause();
    EXPECT_FALSE(interstitial());
    pass(30);
    EXPECT_TRUE(interstitial());
}

TEST_F(Ads, OnlyAWatchedVideoIsRewarded) {
    open();
    pass(30);
    EXPECT_EQ(video(), "reward");
    EXPECT_FALSE(interstitial()) << "a video spares the next interstitial";
    Device::script("rewarded.show", "skip");
    EXPECT_EQ(video(), "nothing") << "also after an earned reward";
    Device::script("rewarded.show", "fail");
    EXPECT_EQ(video(), "failed");
    Device::script("rewarded.show", "silence");
    EXPECT_EQ(video(), "failed");
    EXPECT_EQ(total("RewardedVideos"), 1);
    // The failed and the silent video each brought the popup; the skipped one didn't, since there
    // was a video to watch.
    EXPECT_EQ(cover->popups, 2);
    ads->RewardedVideosDisabled(true);
    EXPECT_EQ(video(), "reward") << "without a video";
    EXPECT_EQ(total("RewardedVideos"), 1);
}

// The first one's listener throws, and the second is asked for while the first runs.
TEST_F(Ads, OneAtATimeAndFaultyListenersHurtNobody) {
    open();
    pass(3);
    std::vector<std::string> answers;
    ads->ShowRewardedVideo(
        {"a"},
        [&](bool) {
            answers.push_back("a");
            throw std::runtime_error("a faulty popup");
        },
        [&] { answers.push_back("a failed"); });
    // No frame has passed since the first request, so the refusal comes within this very call, and
    // without a popup.
    ads->ShowRewardedVideo(
        {"b"}, [&](bool) { answers.push_back("b"); }, [&] { answers.push_back("b failed"); });
    EXPECT_THAT(answers, ElementsAre("b failed"));
    pass(10);
    EXPECT_THAT(answers, ElementsAre("b failed", "a"));
    EXPECT_EQ(cover->popups, 0);
    EXPECT_EQ(cover->layers, 0);
    // The exception hasn't left the ads marked as busy, or this one would fail like the second.
    EXPECT_EQ(video(), "reward");
}

TEST_F(Ads, ThePartnerHearsWhyOneFailed) {
    Device::script("interstitial.load", "no fill");
    open();
    // Time enough for the failed load to be repeated, so that there is an ad whose show can fail.
    pass(5);
    Device::script("interstitial.show", "fail");
    EXPECT_FALSE(interstitial(true));
    std::vector<std::string> reasons;
    for (const Report& report : Telemetry::log()) {
        const Json code = Json(report.parameters)["code"];
        // Looks at the partner's reports that carry a code. It is compared as JSON text, which is
        // why the quotation marks belong to the expected values.
        if (report.to == Vendor::Partner && !code.isNull())
            reasons.push_back(report.name + " " + code.text());
    }
    EXPECT_THAT(reasons, ElementsAre(R"(ad_load_failed "NoFill")", R"(ad_failed "Unspecified")"));
}

TEST_F(Ads, LoadsAreTriedAgainAfterGrowingWaits) {
    std::vector<int> waits;
    double last = 0;
    AdMediation::events(AdKind::Rewarded).loadFailed += [&](const std::string&, const AdFailure&) {
        // The first failure has none before it to measure from, so six failures give five waits.
        if (last > 0) waits.push_back(int(std::lround(clock->seconds - last)));
        last = clock->seconds;
    };
    for (int i = 0; i < 6; ++i) Device::script("rewarded.load", "no fill");
    open();
    EXPECT_EQ(video(), "failed");
    EXPECT_EQ(cover->popups, 1);
    pass(60);
    // After 16 the waits begin again at 2. One more, of 4, leads to the load that succeeds, 36 s
    // of waiting in all and well within the time passed.
    EXPECT_THAT(waits, ElementsAre(2, 4, 8, 16, 2));

    for (int i = 0; i < 2; ++i) Device::script("rewarded.load", "no fill");
    // The video that is ready gets shown, and the load that follows it meets the two new failures.
    EXPECT_EQ(video(), "reward");
    EXPECT_EQ(waits.back(), 2) << "a success starts them anew";
}

// The late one has the player skip it, which mustn't end the one that is on the screen by then.
TEST_F(Ads, OneThatLapsedOrIsTooLateNeverAppearsAndIsReplaced) {
    Device::script("rewarded.load", "lapse");
    open();
    pass(3);
    EXPECT_EQ(video(), "failed");
    // The answer takes 13 s, but video() waits 12. So this one is given up, and its "skip" arrives
    // about a second into the next, which must still earn its reward.
    Device::script("rewarded.show", "skip", 13);
    EXPECT_EQ(video(), "failed");
    EXPECT_EQ(video(), "reward");
}

TEST_F(Ads, TheBestPaidUnitThatIsThereIsShown) {
    std::vector<std::string> shown;
    AdMediation::start();
    frames(3);
    AdMediation::events(AdKind::Rewarded).displayed += [&](const AdFacts& ad) { shown.push_back(ad.unit); };
    FullScreenAd ad(AdKind::Rewarded, {"high", "mid", "normal"}, RetryPeriods({2}));
    // One failure, which meets the unit that is asked first. "mid" steps in and is shown, and the
    // load after it begins at the top again and gets "high".
    Device::script("rewarded.load", "no fill");
    ad.Load();
    pass(4);
    for (int i = 0; i < 2; ++i) {
        ad.Show({});
        pass(8);
    }
    EXPECT_THAT(shown, ElementsAre("mid", "high"));
}

TEST_F(Ads, OnlyTheFirstRequestWaitsForAnEarlyBidAndLoadsWithoutOneToo) {
    AdMediation::start();
    FullScreenAd ad(AdKind::Interstitial, {"unit"}, RetryPeriods({2}), "slot");
    // The bid answers after 2 s. At 1 s the ad is still held back; at 3 s the error has been
    // passed on as an option and the load is under way.
    Device::script("ads.prebid", "too late", 2);
    ad.Load();
    pass(1);
    EXPECT_FALSE(ad.isReady());
    pass(2);
    EXPECT_EQ(AdMediation::options()["unit.amazon_ad_error"].asText(), "too late");
    // A bid that never answers would hold up the next load if it waited for one. The ad is ready
    // again within 4 s, so it doesn't.
    Device::script("ads.prebid", "silence");
    const Task<ShowAdResult> show = ad.Show({});
    pass(4);
    EXPECT_TRUE(show.result().Success);
    EXPECT_TRUE(ad.isReady());
}

TEST_F(Ads, TheBannerComesWithTheGameAndGoesWithThePurchase) {
    Device::script("banner.load", "no fill");
    open();
    std::vector<double> changes;
    // Notes when the banner appeared, or -1 when it went, so one list shows both order and time.
    ads->BannerVisibleChanged += [&](bool isVisible) { changes.push_back(isVisible ? clock->seconds : -1); };
    ads->Start();
    const double start = clock->seconds;
    pass(1);
    GameStateService::Instance().IsGameReady(true);
    pass(10);
    ASSERT_EQ(changes.size(), 1u);
    EXPECT_NEAR(changes[0] - start, 3 + 2, 0.5) << "after the pause at the start, and one failure";
    ads->AdsDisabled(true);
    EXPECT_EQ(changes.back(), -1);
    EXPECT_FALSE(ads->IsBannerVisible());
    pass(60);
    // Without ads even a forced interstitial stays away, while videos the player asks for go on.
    EXPECT_FALSE(interstitial(true));
    EXPECT_EQ(video(), "reward");
    open();
    EXPECT_TRUE(ads->AdsDisabled()) << "also after a restart";
    ads->AdsDisabled(false);
    pass(3);
    EXPECT_TRUE(ads->IsBannerVisible());
}

TEST_F(Ads, WhoeverWasAwayForLongIsGreeted) {
    // A day-old install is past the 300 s in which new players see no such ads.
    service.AppInstall = Clock::utcNow() - TimeSpan::ofDays(1);
    Configs::Service->AppOpenAdsMinAppPauseSeconds = 30;
    open();
    GameStateService::Instance().IsGameReady(true);
    const Task<> start = ads->ShowAppOpenAds();
    pass(0.5);
    EXPECT_TRUE(start.isDone());
    EXPECT_EQ(total("Interstitials"), 0) << "the game was ready before";
    const auto leave = [&](double seconds) {
        service.AppPausedService.IsPaused(true);
        // Moves the clock without a frame, so the time away is measured by the clock and not by
        // frames, which don't run during a pause.
        clock->utc += TimeSpan::ofSeconds(seconds);
        service.AppPausedService.IsPaused(false);
        pass(4);
        return total("Interstitials");
    };
    EXPECT_EQ(leave(29), 0);
    EXPECT_EQ(leave(30), 1);
    service.AppPausedService.IsPurchasing = true;
    EXPECT_EQ(leave(40), 1) << "he was at his bank";
    // During a purchase nothing may cover the game, not even a forced interstitial.
    EXPECT_FALSE(interstitial(true));
    service.AppPausedService.IsPurchasing = false;
    service.AppPausedService.IsShowingAd(true);
    EXPECT_EQ(leave(40), 1) << "an advertisement sent him away";
}

TEST_F(Ads, NothingToGreetWithHoldsUpNoStart) {
    service.AppInstall = Clock::utcNow() - TimeSpan::ofDays(1);
    Device::script("appopen.load", "silence");
    open();
    const Task<> start = ads->ShowAppOpenAds();
    // The load never answers and the longest wait is 2 s: the task is still waiting at 1.5 s and
    // must have given up by 2.5 s.
    pass(1.5);
    EXPECT_FALSE(start.isDone());
    pass(1);
    EXPECT_TRUE(start.isDone());
}
