// The building game: frames of a full board with workers at work, and the first opening of its screens.

#include "bench.h"
#include "play/taptobuild/builder.h"
#include "taptobuild/camps/camps.h"
#include "taptobuild/objects/object_config.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/store/paying.h"
#include "taptobuild/store/store_config.h"

namespace {

using namespace building;

// Enters the building game with no locked areas, vines or objects, so that a benchmark can fill
// the board as it likes. The quest has no target during the entry and gets its own back once the
// modals are closed.
void enterOpenBoard(Player& player) {
    bench::goHome(player, 45);
    boardMap().ResetProgress();
    boardMap().LockedAreas.clear();
    boardMap().VineAreas.clear();
    boardMap().BoardObjects.clear();
    const auto wonder = std::exchange(boardMap().Quest.TargetId, {});
    enter(player);
    closeModals(player);
    boardMap().Quest.TargetId = wonder;
}

// Half of the objects are buildings with their timers; the workers merge the others.
void fullBoard(benchmark::State& state) {
    constexpr int Workers = 4;
    // Indexed by the column of a cell, so each column gets one kind: x = 4 takes wheat_6. The
    // board may be no wider than this list.
    const std::string goods[] = {"wood_6", "tree_1", "stone_6", "wool_1", "wheat_6", "water_1"};
    Player player;
    enterOpenBoard(player);
    // With everything discovered beforehand, no merge in the measured frames is a first discovery.
    for (const BoardObjectConfig& object : Configs::TapToBuildBoardObject->BoardObjects)
        mode().discoveredObjects().Value->insert(object.Id);
    // The workers go first; the loop below fills only the cells that they leave empty.
    for (int x = 0; x < Workers; ++x) put("worker", {x, 0});
    for (const Vector2Int cell : cellsOf({0, 0, boardMap().Width, boardMap().Height})) {
        if (GridService::IsTileEmpty(cell)) put(goods[cell.x], cell);
    }
    player.wait(0.5);
    mode().ReplaceActivateWorkersBoost(0, std::numeric_limits<std::int32_t>::max());
    player.wait(1);

    const bool draws = state.range(0) != 0;
    // A meter that is thrown away takes the first frame, so its extra cost doesn't end up in the
    // longest one reported.
    bench::Meter(draws).frame();
    bench::Meter meter(draws);
    // One iteration is one frame, and its time is the processor time that the meter answers, not
    // what the library would measure itself.
    for (auto _ : state) state.SetIterationTime(meter.frame());
    meter.report(state, "fullBoard");
    leave(player);
}

// The time is that of the longest frame until the screen stands, without drawing.
void openInBuilding(benchmark::State& state, const std::string& name, void (*open)()) {
    Player player;
    enterOpenBoard(player);
    CampService::TryCreateCampObject(boardMap(), true);
    for (auto _ : state) {
        // A fresh meter without drawing. It is never asked for a report, only for the seconds of
        // each frame.
        bench::Meter opening(false);
        double longest = opening.frame(open);
        // Sixty frames more are one second of the game. If the opening frame takes 30 ms, a later
        // one 80 ms and the others less, the result is 80 ms.
        for (int frame = 0; frame < 60; ++frame) longest = std::max(longest, opening.frame());
        state.SetIterationTime(longest);
    }
    // Outside the timed loop: the screen gets time to settle before its picture is kept.
    player.wait(2);
    bench::keepPicture("Building" + name);
    leave(player);
}

// One iteration only, because a second opening would find loaded what the first had to load.
// Manual time goes with the SetIterationTime in the benchmarks that use this.
void once(benchmark::internal::Benchmark* each) {
    each->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(1);
}

// Runs twice, with 0 for no drawing and 1 for drawing, each over 180 frames, which are three
// seconds of the game.
BENCHMARK(fullBoard)
    ->ArgName("draws")
    ->DenseRange(0, 1)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond)
    ->Iterations(180);
// The openers become plain function pointers, so these lambdas can't capture anything. The string
// argument also names the picture, here BuildingJournal.
BENCHMARK_CAPTURE(openInBuilding, Journal, "Journal", [] {
    CreateGameScreen("DiscoveryMainScreen");
})->Apply(once);
BENCHMARK_CAPTURE(openInBuilding, Camps, "Camps", [] { CreateGameScreen("CampMenu"); })->Apply(once);
BENCHMARK_CAPTURE(openInBuilding, Upgrades, "Upgrades", [] { openStore(StoreUiTab::Upgrades); })->Apply(once);
BENCHMARK_CAPTURE(openInBuilding, Discovery, "Discovery", [] {
    CreateModalPopup("DiscoveryPopup").AddVisualAsset("wood_2");
})->Apply(once);
BENCHMARK_CAPTURE(openInBuilding, Offers, "Offers", [] { openStore(StoreUiTab::Offers); })->Apply(once);
BENCHMARK_CAPTURE(openInBuilding, Workers, "Workers", [] {
    CreateGamePopup("ActivateWorkersPopup");
})->Apply(once);
BENCHMARK_CAPTURE(openInBuilding, ThirtyDays, "ThirtyDays", [] {
    Configs::TapToBuildStore->ThirtyDaysPackIAPProduct->Grant();
})->Apply(once);
BENCHMARK_CAPTURE(openInBuilding, World, "World", [] { CreateGameScreen("WorldMainScreen"); })->Apply(once);
BENCHMARK_CAPTURE(openInBuilding, Experts, "Experts", [] {
    CreateGameScreen("ExpertsMainScreen");
})->Apply(once);
BENCHMARK_CAPTURE(openInBuilding, Event, "Event", [] {
    Configs::TapToBuildEvents->TimedEventsUnlockLevel = 1;
    mode().ReplacePlayerLevel(mode().playerLevel().Value);
    CreateGamePopup("TimedEventsProgressPopup").AddVisualAsset("SweetsFair");
})->Apply(once);

// From the map to the first board, without drawing.
void enterBuilding(benchmark::State& state) {
    Player player;
    bench::goHome(player, 45);
    for (auto _ : state) {
        bench::Meter entering(false);
        // Unlike the openings above, this adds up all frames from the request until the board is
        // loaded, so a long load counts in full even when it is spread thinly. The loop has no
        // limit of its own.
        double seconds = entering.frame(TapToBuildService::requestOpen);
        while (!mode().hasLoadedBoard()) seconds += entering.frame();
        state.SetIterationTime(seconds);
    }
    leave(player);
}
BENCHMARK(enterBuilding)->Apply(once);

}  // namespace
