/*
 * Turns what happens in the mode into analytics events. The Track functions add the state of the
 * moment, such as player level and board, to what they are given, and send it through report().
 * Totals of a visit go another way: TrackGameStartEndSystem puts a fresh TrackingData into the
 * mode's context, TrackObjectsSystem counts into it, and TearDown() reports the sums. Initialize()
 * must therefore have run before objects are counted.
 */
#include "taptobuild/shell/tracking.h"

#include "components/tap_to_build.h"
#include "ecs/contexts.h"
#include "framework/reports/analytics_parameters.h"
#include "framework/reports/tracking.h"
#include "taptobuild/board/grid_service.h"
#include "taptobuild/player/player_level.h"
#include "taptobuild/progress/world_config.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/shell/main_config.h"

namespace TapToBuild {

// A level below 1 is raised to 1, both in the reports and for looking up the XP that the next
// level needs.
static int reportedLevel() { return std::max(playerLevel(), 1); }

// Without an XP component the player has 0. If the level takes 120 and the player has 45, this
// gives 75.
static int xpToNextLevel() {
    const int xp = mode().hasPlayerXp() ? mode().playerXp().Value : 0;
    return Configs::TapToBuild->GetXpRequiredToLevelUp(reportedLevel()) - xp;
}

static std::string_view nameOf(TapToBuildCurrencyType type) { return enumName(enumNames(type), int(type)); }

static void report(const std::string& event, Telemetry::Parameters parameters = {}, int version = 1) {
    // Logged first, because the parameters are then moved into track() and can't be relied on
    // afterwards.
    logDebug("TapToBuild", event + " " + ToJoinString(parameters));
    track(event, version, std::move(parameters));
}

// With no board selected this is 1, the same as for a first board. Otherwise the board's type
// decides which list is searched: the third event has index 2 there and gives 3.
int CurrentBoardIndex() {
    if (!mode().hasSelectedBoard()) return 1;
    const SelectedBoardComponent& selected = mode().selectedBoard();
    if (selected.Type == BoardType::Event) return timedEvents().GetIndexOf(selected.Value) + 1;
    return selectedWorld().GetBoardIndex(selected.Value) + 1;
}

std::int64_t CurrencyToLong(TapToBuildCurrencyType type, const BigInteger& amount) {
    // The length of the number's text: 12500 becomes 5, so even an amount too large for 64 bits
    // can be reported. Other currencies are sent as their value.
    return type == TapToBuildCurrencyType::SoftCurrency ? std::int64_t(amount.text().size())
                                                        : amount.asInteger();
}

// An interstitial may end after the board has gone.
void TrackPlayerState(const std::string& trigger) {
    // The tiles are only asked for while there is a locked area map; otherwise a default
    // TileDistribution is reported.
    const auto tiles = mode().hasLockedAreaMap() ? GridService::GetTileDistribution() : TileDistribution();
    report("ts_ttb_player_state", {{"player_level", reportedLevel()},
                                   {"xp_to_next_level", xpToNextLevel()},
                                   {"tiles_unlocked", tiles.total},
                                   {"tiles_empty", tiles.empty},
                                   {"trigger", trigger}});
}

void TrackEvolutionDiscovery(const std::string& itemType, int itemLevel) {
    report("ts_ttb_evolution_first_occurrence", {{"player_level", reportedLevel()},
                                                 {"xp_to_next_level", xpToNextLevel()},
                                                 {"item_type", itemType},
                                                 {"item_level", itemLevel}});
}

// Shared by receiving and spending, which differ in the event's name alone. Amount and balance are
// both converted, so 500 of soft currency with a balance of 11500 is sent as 3 and 5. "level" is
// the board, "player_level" the player.
static void reportCurrency(const char* event, TapToBuildCurrencyType type, const std::string& location,
                           const std::string& details, const BigInteger& amount, const BigInteger& balance) {
    report(event, {{"currency_type", nameOf(type)},
                   {"location", location},
                   {"details", details},
                   {"player_level", reportedLevel()},
                   {"level", CurrentBoardIndex()},
                   {"amount", CurrencyToLong(type, amount)},
                   {"balance", CurrencyToLong(type, balance)}});
}

void TrackCurrencyReceived(TapToBuildCurrencyType type, const std::string& location,
                           const std::string& details, const BigInteger& amount, const BigInteger& balance) {
    reportCurrency("ts_ttb_currency_receive", type, location, details, amount, balance);
}

void TrackCurrencySpent(TapToBuildCurrencyType type, const std::string& location, const std::string& details,
                        const BigInteger& amount, const BigInteger& balance) {
    reportCurrency("ts_ttb_currency_spend", type, location, details, amount, balance);
}

void TrackCurrencyBalance(TapToBuildCurrencyType type, const BigInteger& balance) {
    report("ts_ttb_currency_balance",
           {{"key", nameOf(type)},
            {"step", type == TapToBuildCurrencyType::SoftCurrency ? "coins" : "dollars"},
            {"arg1", CurrencyToLong(type, balance)}});
}

// The boards of all worlds are counted on, as at their ends.
void TrackBoardStart() {
    // Unlike CurrentBoardIndex(), this doesn't ask whether a board is selected, so call it only
    // when one is.
    const bool isOfWorld = mode().selectedBoard().Type == BoardType::World;
    int board = CurrentBoardIndex();
    // If the worlds before this one have 10 boards, its third board is reported as 13. Events keep
    // their own number.
    if (isOfWorld) board += Configs::TapToBuildWorld->boardsBefore(mode().selectedWorld().Value);
    report("level_start",
           {{"level_id", board}, {"level", board}, {"progression", isOfWorld ? "normal" : "challenge"}}, 2);
}

void TrackBoardComplete(int index) {
    // Nothing is added for earlier worlds here, so the index must already count on through them:
    // 12 is reported as 13.
    const int board = index + 1;
    report("level_end",
           {{"level", board},
            {"level_id", board},
            {"level", board},
            {"progression", "normal"},
            {"result", "complete"}},
           2);
}

static void reportProgression(const char* key, const std::string& step, std::optional<int> level = {}) {
    Telemetry::Parameters parameters = {
        {"key", key}, {"step", step}, {"arg1", CurrentBoardIndex()}, {"arg2", reportedLevel()}};
    // The test is whether a level was given, not whether it is above zero: level 0 goes out as 1,
    // while a boost, which has none, sends no arg3.
    if (level) parameters.emplace_back("arg3", *level + 1);
    report("ts_ttb_progression_funnel", std::move(parameters));
}

void TrackBuildingUpgrade(const std::string& type, int level) {
    reportProgression("building_upgrade", type, level);
}
void TrackTierUpgrade(const std::string& type, int level) { reportProgression("tier_upgrade", type, level); }
void TrackBoostUpgrade(const std::string& boost) { reportProgression("level_boosts", boost); }

void TrackRewardedVideoFunnel(const std::string& location, const std::string& details) {
    report("ts_ttb_ad_funnel", {{"key", "rewarded_video"}, {"step", location}, {"arg1", details}});
}

namespace {

struct TrackGameStartEndSystem final : IInitializeSystem, ITearDownSystem {
    void Initialize() override {
        // A new object for each visit, so the counters start from 0.
        mode().ReplaceTapToBuildTrackingData(std::make_shared<TrackingData>());
        mode().tapToBuildTrackingData().Value->StartTime = float(mode().playtime().Value);
        report("ts_ttb_game_start");
    }

    void TearDown() override {
        const TrackingData& visit = *mode().tapToBuildTrackingData().Value;
        // Playtime now less playtime at the start, cut to whole seconds: from 340.0 to 400.7 makes
        // 60.
        report("ts_ttb_game_end", {{"session_duration", int(mode().playtime().Value - visit.StartTime)},
                                   {"crates_spawned", visit.CratesSpawned},
                                   {"objects_spawned", visit.ObjectsSpawned},
                                   {"objects_merged", visit.ObjectsMerged},
                                   {"objects_evolved", visit.ObjectsEvolved}});
    }
};

// The first objects of a board are those that it brings along.
struct TrackObjectsSystem final : ReactiveSystem<TapToBuildEntity> {
    TrackObjectsSystem() : ReactiveSystem(mode(), {TapToBuildMatcher::ObjectId().Added()}) {}

    void Execute(Entities objects) override {
        TapToBuildEntity* load = mode().loadedBoardEntity();
        // Remembers the current load and compares it with the one before. The first batch of
        // objects after a load finds a different holder and is skipped whole; later batches find
        // the same one and are counted. With no board loaded nothing is counted, and load_ stays
        // as it was.
        if (!load || std::exchange(load_, *load).get() != load) return;
        TrackingData& visit = *mode().tapToBuildTrackingData().Value;
        for (const TapToBuildEntity& object : objects) {
            // The order decides: an evolved object counts as evolved and not as spawned too, and
            // an id beginning with "crate" is a crate whether or not it can evolve. What fits none
            // of the three isn't counted.
            if (object.isEvolved())
                ++visit.ObjectsEvolved;
            else if (object.objectId().Value.starts_with("crate"))
                ++visit.CratesSpawned;
            else if (GridService::CanBoardObjectEvolve(object))
                ++visit.ObjectsSpawned;
        }
    }

private:
    EntityHandle load_;  // the holder of LoadedBoard, which is a new one with each load
};

}  // namespace

TrackingFeature::TrackingFeature() {
    Add<TrackGameStartEndSystem>();
    Add<TrackObjectsSystem>();
}

}  // namespace TapToBuild
