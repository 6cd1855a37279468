// The first opening of each screen. Its time is that of the longest frame until the screen stands, without
// drawing; the counters are those of the frames drawn after that.

#include "bench.h"
#include "features/meta/battle_pass/battle_pass_service.h"
#include "features/meta/city/city_service.h"
#include "features/meta/grabber/grabber_service.h"
#include "features/modes/special_levels/special_levels.h"
#include "play/map.h"
#include "ui/modal/opening_views.h"

namespace {

// Where the player has to be before the screen is opened.
enum Where { OnMap, InLevel };

// One row of the table below. The name serves for both the benchmark and its picture, and open is
// a plain function pointer, so the row's lambda can't capture and gets the player handed in. Some
// rows make a screen themselves; others tap a button or set a state of the game and leave the
// opening to the game.
struct Screen {
    const char* name;
    Where where;
    void (*open)(Player&);
};

// clang-format off
constexpr Screen Screens[] = {
    {"Store", InLevel, [](Player& player) { player.tap("PlusIcon"); }},
    {"Settings", OnMap, [](Player&) { CreateGameScreen(game(), "SettingsScreen"); }},
    {"Explanation", InLevel, [](Player&) { CreateGamePopup(game(), "FrozenSnakeTutorialPopup"); }},
    {"Challenges", OnMap, [](Player& player) { player.tap("Challenges"); }},
    {"Adventure", OnMap, [](Player& player) { player.tap("Adventure"); }},
    {"Calendar", OnMap, [](Player& player) { player.tap("Calendar"); }},
    {"Win", InLevel, [](Player&) { game().isLevelComplete(true); }},
    {"Loss", InLevel, [](Player&) { game().isLevelFailed(true); }},
    {"Map", InLevel, [](Player&) { SagaMapService::GoToMainMenu(); }},
    {"BossOffer", OnMap, [](Player&) { CreateGamePopup(game(), "BossSagaOfferPopup", true); }},
    {"BossLevel", OnMap, [](Player&) { LevelService::StartBossLevel(); }},
    {"City", OnMap, [](Player&) { CityBuildingService::OpenCityBuilder(); }},
    {"CityHistory", OnMap, [](Player&) { CityBuildingService::OpenCityHistory(false); }},
    {"LevelInSpace", OnMap, [](Player&) { LevelService::StartPlexen3DLevel(); }},
    {"Grabber", OnMap, [](Player&) { Grabber::GrabberService::Instance().Start(); }},
    {"Wardrobe", OnMap, [](Player& player) { player.tap("Wardrobe"); }},
    {"Leagues", OnMap, [](Player&) { CreateGamePopup(game(), "LeaderboardLeaguesScreen"); }},
    {"LeagueRank", InLevel, [](Player&) { CreateGamePopup(game(), "LeaderboardRankView"); }},
    {"RaceStandings", OnMap, [](Player&) { CreateGamePopup(game(), "DailyRaceDetailPopup"); }},
    {"SkinOffer", OnMap, [](Player&) { CreateGamePopup(game(), "RewardedSkinOfferPopup"); }},
    {"Chests", InLevel, [](Player&) { CreateGamePopup(game(), "ChestsPopup", true); }},
    {"SeasonPass", OnMap, [](Player&) { BattlePassService::ShowMainScreen(*BattlePassService::GetFirstActiveBattlePass(), "open_button"); }},
    {"SeasonPassOffer", OnMap, [](Player&) { BattlePassService::ShowOfferPopup(*BattlePassService::GetFirstActiveBattlePass()); }},
};
// clang-format on

void open(benchmark::State& state, const Screen& screen) {
    constexpr int Level = 45;  // all features have arrived by then
    Player player;
    bench::goHome(player, Level);
    // Screens in a level also pass through home first, so each benchmark starts from the same
    // place whatever the last one left open.
    if (screen.where == InLevel) bench::goToLevel(player, Level);
    for (auto _ : state) {
        bench::Meter opening(false);
        // The opener runs inside the measured frame, so what it loads at once is counted.
        double longest = opening.frame([&] { screen.open(player); });
        // 180 frames at 60 a second are three seconds, time for loads and animations that come
        // after the opening. Only the worst of the 181 frames is kept.
        for (int frame = 0; frame < 180; ++frame) longest = std::max(longest, opening.frame());
        state.SetIterationTime(longest);
    }
    // The first drawn frame goes to a meter of its own, since it may include preparation that
    // later frames don't need.
    bench::Meter(true).frame();
    // The report comes from this second meter, so longest_ms speaks of ten drawn frames of the
    // standing screen, while the benchmark's time speaks of the opening.
    bench::Meter standing(true);
    for (int frame = 0; frame < 10; ++frame) standing.frame();
    standing.report(state, screen.name);
}

// Its initializer runs before main, so the benchmarks are registered by the time main asks the
// library to run them. A loop over the table does it, so a new row is all that a new screen needs;
// Store, for example, becomes open/Store. Each runs once, as only the first opening is wanted.
[[maybe_unused]] const bool areRegistered = [] {
    for (const Screen& screen : Screens) {
        benchmark::RegisterBenchmark((std::string("open/") + screen.name).c_str(), open, screen)
            ->UseManualTime()
            ->Unit(benchmark::kMillisecond)
            ->Iterations(1);
    }
    return true;
}();

}  // namespace
