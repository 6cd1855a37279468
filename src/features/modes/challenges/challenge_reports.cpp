/*
 * Builds the analytics events of challenges and passes them to report(), which logs and then
 * tracks them. Several events read level, difficulty and result from the running game, so they
 * have to be sent while that challenge is still current. A start sets the result to "quit", and a
 * reported end hands the real one to rememberEnd. The completion, failure and retry events take
 * the facts of a normal level's end and put the challenge's number in them.
 */
#include "features/modes/challenges/challenge_reports.h"

#include "engine/base/format.h"
#include "features/economy/coins/currency.h"
#include "features/flow/level/level_reports.h"
#include "features/modes/challenges/challenges_service.h"
#include "features/shared/levels/level_meta_data.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/settings/coilvane_config.h"
#include "framework/reports/tracking.h"

static void report(std::string_view operation, std::string event, int version,
                   Telemetry::Parameters parameters) {
    // The log has to come first, since the next line moves the event and its parameters away.
    logDebug("Challenge", format("{0}({1})", operation, Json(Json::Members(parameters)).text()));
    track(std::move(event), version, std::move(parameters));
}

static LevelTrait difficultyTrait() {
    return {"challenge_type", ChallengesService::nameOf(ChallengesService::currentDifficulty())};
}

void TrackChallengeLevelStart() {
    game().ReplaceLastShownLevel(LevelService::CurrentLevel());
    report("TrackChallengeLevelStart", "level_start", 2, levelStartFacts(difficultyTrait()));
    game().ReplaceLevelEndResult("quit");  // until something else is known
}

void TrackChallengeLevelEnd(const std::string& result) {
    const GameEntity* challenge = ChallengesService::current();
    // Without a current challenge nothing is sent and no result is remembered.
    if (!challenge) return;
    report("TrackChallengeLevelEnd", "level_end", 4,
           levelEndFacts(result, challenge->challengeMoves().Value, difficultyTrait()));
    rememberEnd(result);
}

void TrackAllChallengeLevelsComplete() {
    report("TrackAllChallengeLevelsComplete", "progression_funnel", 1,
           {{"All_Challenge_Levels_Completed", "end_of_content"}});
}

void TrackChallengeLevelUnlock(const GameEntity& challenge) {
    // Rows count from 0 and are reported from 1, so row 0 is level 1. The balance is that at the
    // moment of the call, so the caller's order decides whether the price is already taken off.
    report("TrackChallengeLevelUnlock", TrackingEvents::ChallengeLevelUnlock, 1,
           {{"level", challenge.challengeLevel().Value + 1},
            {"amount", challenge.challengeCosts().Value},
            {"balance", CurrencyService::GetGoldCurrencyBalance()}});
}

void TrackChallengeLevelAvailable(ChallengeDifficulty difficulty) {
    // Shares its event name with TrackChallengeLevelUnlock but has version 2 and other facts. The
    // level is the player's progress and not a challenge's number: after 24 completed levels it is
    // 25.
    report("TrackChallengeLevelAvailable", TrackingEvents::ChallengeLevelUnlock, 2,
           {{"level", LevelService::CompletedLevels() + 1},
            {"challenge_type", difficulty == ChallengeDifficulty::Hard ? "Hard" : "Normal"}});
}

void TrackChallengeOfferPopupEvent(bool isAccepted) {
    report("TrackChallengeOfferPopupEvent", "challenge_offer_popup", 1,
           {{"level", LevelService::CompletedLevels() + 1}, {"accepted", toText(isAccepted)}});
}

void TrackChallengeLifeSpend(ChallengeDifficulty difficulty) {
    // The life is reported as a currency. The difficulty comes from the caller, not from the
    // current one as in difficultyTrait.
    report("TrackChallengeLifeSpend", "currency_spend", 2,
           {{"currency_type", "life"},
            {"location", ChallengesService::nameOf(difficulty) + "_challenge_replay"}});
}

void TrackChallengeLevelRestart(std::int32_t row) {
    // Without meta data the log shows an empty text in its place.
    const std::string figures =
        game().hasCurrentLevelMetaData() ? game().currentLevelMetaData().Data->text() : "";
    logDebug("Challenge", format("TrackChallengeLevelRestart({0}, {1}, {2})", row + 1,
                                 Configs::Coilvane->ChallengeLevelSetIndex, figures));
}

static void reportPlainEnd(std::string_view operation, const std::string& result) {
    Telemetry::Parameters facts = levelEndFacts(result, {}, {});
    // Both facts get the challenge's number counted from 1, so row 4 is reported as 5. Only facts
    // that are already there are changed; none is added.
    for (auto& [name, value] : facts) {
        if (name == "level_id" || name == "level") value = LevelService::CurrentLevel() + 1;
    }
    report(operation, "level_end", 4, std::move(facts));
}

// Reads the meta data directly, so it has to be set by the time a level is reported as complete or
// failed. A skipped level is then reported as "skip" in both cases.
static bool wasSkipped() { return game().currentLevelMetaData().Data->Skipped; }

void TrackChallengeLevelComplete() {
    reportPlainEnd("TrackChallengeLevelComplete", wasSkipped() ? "skip" : "complete");
}
void TrackChallengeLevelFail() { reportPlainEnd("TrackChallengeLevelFail", wasSkipped() ? "skip" : "fail"); }
void TrackChallengeLevelRetry() { reportPlainEnd("TrackChallengeLevelRetry", "retry"); }
