// The shipped building game, from the tutorial into the second world.
#include "play/taptobuild/scripted_builder.h"

using namespace building;

namespace {

// From the tutorial on, with breaks. Tells how long each board took, and what he met.
std::set<std::string> playUntil(Player& player, const std::function<bool(const Builder&)>& isDone) {
    // Both are minutes of the game's own playtime: how long he plays before a break is due, and
    // how long one board may take before the test fails.
    constexpr double SittingMinutes = 12, MostMinutes = 75;
    logFrom(LogLevel::Warning);
    Window::size({540, 960});
    // Read when the function starts, so a caller that switches the experts off has to do it before
    // this call.
    const bool hasExperts = Configs::TapToBuildExperts->ExpertsEnabled;
    enterAsNewcomer(player);
    game().ReplaceCompletedLevels(30);  // beginners at the snakes see no interstitials
    // The sink does not look at the level: whatever reaches it fails the test, and the loop below
    // then stops at its next check.
    addLogSink([](LogLevel, std::string_view source, std::string_view text) {
        ADD_FAILURE() << source << ": " << text;
    });

    Builder builder(player);
    const auto minutes = [] { return mode().playtime().Value / 60; };
    std::map<std::string, double> minutesOn;
    // An expectation does not leave the function, so the loop asks for failures itself; otherwise
    // a builder with nothing left to do would go round forever.
    for (double breakAt = SittingMinutes; !isDone(builder) && !testing::Test::HasFailure();) {
        const double before = minutes();
        // Taken before the move, because the move may load another board. The time then counts for
        // the board on which it began, or for an empty name if none was loaded.
        const std::string board = mode().hasLoadedBoard() ? loadedBoard().SaveKey : "";
        EXPECT_TRUE(builder.move()) << "Nothing to do on " << board;
        minutesOn[board] += minutes() - before;
        EXPECT_LT(minutesOn[board], MostMinutes) << board;
        // A break that falls due under an open window is put off until a later move ends without
        // one.
        if (minutes() < breakAt || ModalService::Instance().HasAnyModalUi()) continue;
        builder.takeBreak(builder.met.contains("TimedEventsRewardPopup") ? 30 : 3, hasExperts);
        // Counts from the planned time and not from the actual one: a break due at 12 and taken at
        // 14 is still followed by one due at 24.
        breakAt += SittingMinutes;
    }
    for (const auto& [board, spent] : minutesOn) std::printf("%s: %.0f minutes\n", board.c_str(), spent);
    return builder.met;
}

}  // namespace

TEST(BuildingPlaythrough, APlayerWhoNeverPaysFinishesTheFirstWorld) {
    play(Profile(), [](Player& player) {
        // The level starts again with a new world, so level 3 has to be reached anew in the second
        // one, and a recap must have been met as well.
        const auto met = playUntil(player, [](const Builder& builder) {
            return mode().selectedWorld().Value > 0 && mode().playerLevel().Value >= 3 &&
                   builder.met.contains("TimedEventsRecapPopup");
        });
        // These must match the builder's notes letter for letter. They are checked after the run,
        // so one run reports all that are missing.
        for (const char* done :
             {"a dupe", "a crate for gems", "a video crate", "a vine cut", "a platform", "a trader served",
              "an upgraded building", "workers at work", "a board's boost", "a lasting upgrade",
              "the free chest", "free gems", "buildings sped up"})
            EXPECT_TRUE(met.contains(done)) << done;
        for (const char* seen :
             {"DiscoveryPopup", "ExpertDiscoveryPopup", "ExpertAssignScreen", "OfflineEarningsPopup",
              "FreeSkipTicketsPopup", "TicketOneTimeOfferPopupView", "ConsumeTicketConfirmationPopupView",
              "StaminaRefillPopup", "NoAdsOfferPopup", "StoreOfferPopup",
              "TapToBuild GenericBoosterOfferPopup", "HardCurrencyPackOfferPopup", "PermanentWorkerPopup",
              "TimedEventsRewardPopup", "TimedEventsRecapPopup", "WorldCompletedPopup"})
            EXPECT_TRUE(met.contains(seen)) << seen;
    });
}

TEST(BuildingPlaythrough, WithoutExpertsHisFirstBoardLeavesACamp) {
    play(Profile(), [](Player& player) {
        // Has to come before playUntil, which reads the flag at its start and hands it on to the
        // breaks.
        Configs::TapToBuildExperts->ExpertsEnabled = false;
        const auto met =
            playUntil(player, [](const Builder& builder) { return builder.met.contains("CampMenu"); });
        // A superset, since he meets much else on the way. Both must have happened by the time the
        // camp's menu is first noted, for that ends the run.
        EXPECT_THAT(met, testing::IsSupersetOf({"camps collected", "an upgraded camp"}));
        EXPECT_FALSE(met.contains("ExpertDiscoveryPopup"));
    });
}
