/*
 * Gathers the state of the level being played into analytics events, calls to the publisher and
 * log lines. A start stores the shown level, reports it and leaves "quit" as the result; an end
 * puts its own result in that place, where the next start reads it as the previous one. Both
 * functions depend on this order, because the facts are read from the game context at the moment
 * of sending. The end also needs the level's figures to be in place.
 */
#include "features/flow/level/level_reports.h"

#include "components/coilvane.h"
#include "components/game.h"
#include "ecs/contexts.h"
#include "features/economy/rewards/booster_service.h"
#include "features/shared/levels/level_config.h"
#include "features/shared/levels/level_meta_data.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/skins/skin_game_service.h"
#include "framework/reports/tracking.h"
#include "publisher/vimbel.h"

namespace {

// What lies on the board, by the names that analytics knows.
struct LevelMechanicCount final : Record {
    // Zero stands for a mechanic that isn't on the board as well as for one that couldn't be
    // counted.
    std::int32_t Key = 0, Bomb = 0, Gem = 0, Trap = 0, Tube = 0, Carnivore = 0, Propeller = 0, LivesUsed = 0,
                 Lives = 0;
    FIELDS(Record, Key, Bomb, Gem, Trap, Tube, Carnivore, Propeller, LivesUsed, Lives)
};

std::string mechanics() {
    LevelMechanicCount count;
    // The board's config and the lives are looked up separately, so if either is missing the other
    // is still reported.
    if (board().hasCurrentLevelConfig()) {
        const LevelConfig& level = *board().currentLevelConfig().Value;
        const auto size = [](const auto& list) { return std::int32_t(list.size()); };
        count.Key = size(level.SnakeLocks);
        count.Bomb = size(level.Bombs);
        count.Gem = size(level.Gems);
        count.Trap = size(level.Traps);
        count.Tube = size(level.Tubes);
        count.Carnivore = size(level.Carnivores);
        count.Propeller = size(level.Propellers);
    }
    if (game().hasCurrentLevelLivesCount() && game().hasLevelLives()) {
        count.Lives = game().currentLevelLivesCount().Value;
        // With 3 lives and 1 left, 2 were used; with 4 left after a revive the result is 0 instead
        // of -1.
        count.LivesUsed = std::max(count.Lives - game().levelLives().Value, 0);  // a revive may add one
    }
    return write(count).text();
}

std::string boosters() {
    const auto uses = [](BoosterType type) {
        const CoilvaneEntity* booster = GetEntityWithBoosterType(board(), type);
        // A booster that has no entity, or no use count yet, is reported as 0 uses. The counts are
        // for one try, as building a level sets them back.
        return booster && booster->hasBoosterLevelUses() ? booster->boosterLevelUses().Value : 0;
    };
    return Json::object(
               {{"nb_wings_used", uses(BoosterType::Wings)}, {"nb_rockets_used", uses(BoosterType::Rocket)}})
        .text();
}

std::int64_t levelStart() {
    // Without a start time 0 is sent, so the key is there in any case.
    return game().hasLevelStartTimestamp() ? std::int64_t(game().levelStartTimestamp().Value.unixSeconds())
                                           : 0;
}

std::string previousResult() {
    // No result is stored until a first level has started or ended, and that is told apart from a
    // real end by a word of its own.
    return game().hasLevelEndResult() ? game().levelEndResult().Value : "app_start";
}

// The publisher counts levels by their id, and knows the number that the player sees as text.
using PublisherReport = void (*)(int level, std::string_view shownLevel, const Params& parameters);
void tellPublisher(PublisherReport report, const std::string& progression, const std::string& result = {}) {
    Params parameters;
    parameters.Set("reused", toText(game().isLevelReused()))
        .Set("level_start_ts", double(levelStart()))
        .Set("previous_result", previousResult())
        .Set("progression", progression);
    // Starts pass no result, and then the key is left out altogether instead of being sent empty.
    if (!result.empty()) parameters.Set("result", result);
    // The shown level is stored from 0 and sent from 1, so 11 goes out as "12". It has to be set
    // before this is called.
    report(LevelService::CurrentLevelID(), toText(LevelService::LastShownLevel() + 1), parameters);
}

void logReport(std::string_view name, const std::string& rest) {
    logDebug("Level", format("{0}(level id: {1}, level variant: {2}, shown level: {3}, is reused: {4}, {5})",
                             name, LevelService::CurrentLevelID(), LevelService::CurrentLevelVariant(),
                             LevelService::LastShownLevel() + 1, game().isLevelReused(), rest));
}

// These names appear only in the log. Ends that a kind of level names itself fall under
// "TrackLevelEnd", and a skip is logged like a win.
std::string_view nameOfEnd(const std::string& result) {
    if (result == "complete" || result == "skip") return "TrackLevelComplete";
    if (result == "fail") return "TrackLevelFail";
    if (result == "retry") return "TrackLevelRetry";
    return result == "quit" ? "TrackLevelQuit" : "TrackLevelEnd";
}

}  // namespace

// The key "level_type" carries the variant, while the kind goes out as "progression" unless the
// trait names another. The trait also brings its own key, so two kinds can send their fact under
// different names.
Telemetry::Parameters levelStartFacts(const LevelTrait& trait) {
    return {{"level_id", LevelService::CurrentLevelID()},
            {"level", LevelService::LastShownLevel() + 1},
            {"reused", toText(game().isLevelReused())},
            {"skin", write(SkinGameService::GetEquippedSkins()).text()},
            {"mechanics", mechanics()},
            {"level_start_ts", levelStart()},
            {"previous_result", previousResult()},
            {"progression", trait.progression.value_or(LevelService::CurrentLevelType())},
            {"level_type", LevelService::CurrentLevelVariant()},
            {trait.name, trait.value}};
}

// Reads the level's figures, the moves used and the rewarded videos without checking for them, so
// it may only be called once a level has been set up. If no allowance is given, an empty text is
// sent, which keeps it apart from an allowance of 0. The three extra numbers are optional and
// default to 0.
Telemetry::Parameters levelEndFacts(const std::string& result, std::optional<std::int32_t> movesAllowed,
                                    const LevelTrait& trait) {
    const CurrentLevelMetaDataComponent& current = game().currentLevelMetaData();
    const LevelMetaData& data = *current.Data;
    return {{"level_id", LevelService::CurrentLevelID()},
            {"level", LevelService::LastShownLevel() + 1},
            {"reused", toText(game().isLevelReused())},
            {"moves_used", game().movesUsed().Value},
            {"moves_allowed", movesAllowed ? toText(*movesAllowed) : ""},
            {"nb_rv_used", game().rewardedVideosUsed().Value},
            {"mechanics", mechanics()},
            {"boosters", boosters()},
            {"duration", data.Duration},
            {"retries", data.Retries},
            {"hint", toText(data.Hint)},
            {"progression", trait.progression.value_or(current.Type)},
            {"level_type", LevelService::CurrentLevelVariant()},
            {trait.name, trait.value},
            {"level_start_ts", levelStart()},
            {"result", result},
            {"meta_data1", game().hasLevelTrackingMetaData1() ? game().levelTrackingMetaData1().Value : 0},
            {"meta_data2", game().hasLevelTrackingMetaData2() ? game().levelTrackingMetaData2().Value : 0},
            {"meta_data3", game().hasLevelTrackingMetaData3() ? game().levelTrackingMetaData3().Value : 0}};
}

void reportLevelStart(std::int32_t shownLevel, const std::string& trait, std::string progression) {
    // An empty progression is filled in here, because the trait below always carries a value and
    // would otherwise override the kind with an empty text.
    if (progression.empty()) progression = LevelService::CurrentLevelType();
    // Set before anything is sent, since the log, the event and the publisher all read it back.
    game().ReplaceLastShownLevel(shownLevel);
    const std::string skins = write(SkinGameService::GetEquippedSkins()).text();
    logReport("TrackLevelStart", format("progression: {0}, skins: {1}", progression, skins));
    track("level_start", 2, levelStartFacts({.value = trait, .progression = progression}));
    tellPublisher(&Vimbel::LevelStarted, progression);
    // Comes last, because both reports above still send the stored result as the previous one.
    // After a failed level they say "fail", and only then does "quit" take its place. If the
    // player leaves without another end, the building of the next level finds this and reports it.
    game().ReplaceLevelEndResult("quit");  // until something else is known
}

void reportLevelEnd(const std::string& result, std::optional<std::int32_t> movesAllowed,
                    const std::string& trait, std::string progression) {
    // Taken from the figures and not from the current type, so it names the kind to which the
    // reported numbers belong.
    if (progression.empty()) progression = game().currentLevelMetaData().Type;
    logReport(nameOfEnd(result), "data: " + game().currentLevelMetaData().Data->text());
    // Sent before the end is remembered: for a quit, that step removes the shown level which these
    // facts contain.
    track("level_end", 4, levelEndFacts(result, movesAllowed, {.value = trait, .progression = progression}));
    rememberEnd(result);
    // A level that was left or begun again hasn't ended for the publisher.
    if (result == "complete" || result == "skip") tellPublisher(&Vimbel::LevelCompleted, progression, result);
    // The shown level is still there for the publisher, as only a quit removes it.
    if (result == "fail") tellPublisher(&Vimbel::LevelFailed, progression, result);
}

void rememberEnd(const std::string& result) {
    game().ReplaceLevelEndResult(result);
    // Without the shown level, the building of the next level has nothing to report as quit, even
    // though the result still says so.
    if (result == "quit" && game().hasLastShownLevel()) game().RemoveLastShownLevel();
}

// The win that completes them isn't counted yet.
void reportAllLevelsCompleted() {
    logDebug("Level", format("TrackAllLevelsCompleted(Current Level: {0}, Total Completed Levels: {1}, "
                             "Total Original Levels: {2}, Is Level Reused: {3})",
                             LevelService::CurrentLevelID(), LevelService::CompletedLevels() + 1,
                             LevelService::LevelCount(), game().isLevelReused()));
    // After 99 counted wins this sends 100 completed levels. Here "level" is the ID, not the
    // number that the player sees.
    track("level_all_complete", 1,
          {{"level", LevelService::CurrentLevelID()},
           {"completed_levels", LevelService::CompletedLevels() + 1},
           {"total_levels", LevelService::LevelCount()}});
}

void reportHint() {
    logDebug("Level", format("TrackLevelHint({0}, {1}, {2})", LevelService::CurrentLevel() + 1,
                             LevelService::CompletedLevels() + 1, game().isLevelReused()));
    // The keys differ in meaning from those of the start and end events: "level" is the current
    // level counted from 1, and the number that follows from the completed count goes under
    // "shown_level".
    track("level_hint", 1,
          {{"level", LevelService::CurrentLevel() + 1},
           {"shown_level", LevelService::CompletedLevels() + 1},
           {"reused", toText(game().isLevelReused())}});
}

void reportSkip() {
    // Reads the level's figures unchecked, so it has to run while they are still in place.
    logDebug("Level", format("TrackLevelSkip({0}, {1}, {2}, {3}, {4})", LevelService::CurrentLevel() + 1,
                             LevelService::CurrentLevelVariant(), LevelService::CompletedLevels() + 1,
                             game().isLevelReused(), game().currentLevelMetaData().Data->text()));
}
