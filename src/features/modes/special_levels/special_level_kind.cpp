/*
 * Holds what sets the kinds of special level apart in one table, and runs the steps they share:
 * starting, and reporting offers, ends and other events. A start goes through cleaning up,
 * creating, launching and filling the metadata, and the rewards and reports rely on that state
 * afterwards. The count of played levels comes from each entry's own function, so the shared steps
 * need no branch by kind.
 */
#include "features/modes/special_levels/special_level_kind.h"

#include "components/coilvane.h"
#include "components/game.h"
#include "features/economy/coin_multiplier/coin_multiplier.h"
#include "features/flow/level/level_progress.h"
#include "features/flow/level/level_provider.h"
#include "features/flow/level/level_reports.h"
#include "features/flow/saga/saga_map_service.h"
#include "features/modes/shared/lack.h"
#include "features/modes/special_levels/special_level_creation.h"
#include "features/modes/special_levels/special_level_tables.h"
#include "features/modes/special_levels/special_levels.h"
#include "features/puzzle/snakes/snake_service.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/settings/coilvane_config.h"
#include "features/shared/settings/plexen3d_config.h"
#include "framework/reports/tracking.h"
#include "framework/text/localization.h"

// By the time of its popup the count of won levels names the next row already.
template <class Table>
static const auto& playedRow(const Table& table) {
    // Needs the metadata that start fills for the row being played. If the table has no such row,
    // this throws.
    return table.Levels.at(std::size_t(game().currentLevelMetaData().Level));
}

std::span<const SpecialLevelKind> SpecialLevelKind::all() {
    // Designated initializers must keep the order in which the fields are declared, and a field
    // left out takes its default. Bonus has no reward to offer in advance, and boss alone has an
    // allowance of moves. Only 3D sets scenery, firstOffer and raisesPrice, and it takes dead
    // snakes as caught where the others ask for a fired trap. The optional scenery and
    // movesAllowed are tested before use.
    static const SpecialLevelKind kinds[] = {
        {.kind = LevelKind::Bonus,
         .name = "bonus",
         .coinSource = "bonus",
         .hud = "CoilvaneBonusLevelGameUi",
         .offer = "CoilvaneBonusLevelOfferPopup",
         .title = [](const std::string& number) { return Localization::BonusGameUiBonusLevel(number); },
         .played = LevelService::BonusPlayedLevels,
         .setPlayed = [](std::int32_t count) { game().ReplaceBonusPlayedLevels(count); },
         .request = LevelService::StartBonusLevel,
         .create = CreateBonusLevel,
         .offeredReward = nullptr,
         .earnedReward = [] { return CoinMultiplier::Apply(LevelService::GetBonusLevelReward()); },
         .needsVideo = [] { return Configs::Coilvane->BonusWithRewarded; },
         .hasMultiplierBar = [] { return Configs::Coilvane->InteractiveCoinMultiplierChallengeBonusEnabled; },
         .loss = {.areSnakesCaught = hasTrapFired,
                  .caughtTitle = Localization::ChallengeFailPopupTitleTrapped,
                  .caughtOffer = Localization::ChallengeFailPopupReviveTrapped,
                  .isReportedBeforeAd = true,
                  .leave = LevelService::StartCurrentLevel}},
        {.kind = LevelKind::Boss,
         .name = "boss",
         .coinSource = "boss",
         .hud = "CoilvaneBossLevelGameUi",
         .offer = "CoilvaneBossLevelOfferPopup",
         .title = [](const std::string& number) { return Localization::BossGameUiBossLevel(number); },
         .played = LevelService::BossPlayedLevels,
         .setPlayed = [](std::int32_t count) { game().ReplaceBossPlayedLevels(count); },
         .request = LevelService::StartBossLevel,
         .create = CreateBossLevel,
         .offeredReward = LevelService::GetBossLevelReward,
         .earnedReward = [] { return CoinMultiplier::Apply(playedRow(*Configs::BossLevels).Reward); },
         .needsVideo = [] { return Configs::Coilvane->BossWithRewarded; },
         .hasMultiplierBar = [] { return Configs::Coilvane->InteractiveCoinMultiplierChallengeBossEnabled; },
         .movesAllowed = [] { return playedRow(*Configs::BossLevels).Moves; },
         .loss = {.areSnakesCaught = hasTrapFired,
                  .caughtTitle = Localization::ChallengeFailPopupTitleTrapped,
                  .caughtOffer = Localization::ChallengeFailPopupReviveTrapped,
                  .leave = SagaMapService::GoToMainMenu}},
        {.kind = LevelKind::Plexen3D,
         .name = "plexen3d",
         .coinSource = "3D",
         .hud = "CoilvanePlexen3DLevelGameUi",
         .offer = "CoilvanePlexen3DLevelOfferPopup",
         .scenery = "Plexen3DSky",
         .title = [](const std::string& number) { return Localization::Plexen3DGameUiPlexen3DLevel(number); },
         .played = LevelService::Plexen3DPlayedLevels,
         .setPlayed = [](std::int32_t count) { game().ReplacePlexen3DPlayedLevels(count); },
         .request = LevelService::StartPlexen3DLevel,
         .create = CreatePlexen3DLevel,
         .offeredReward = LevelService::GetPlexen3DLevelReward,
         .earnedReward = [] { return CoinMultiplier::Apply(playedRow(*Configs::Plexen3DLevels).Reward); },
         .needsVideo = [] { return Configs::Plexen3D->Plexen3DWithRewarded; },
         .hasMultiplierBar = [] { return Configs::Plexen3D->InteractiveCoinMultiplierPlexen3DEnabled; },
         .firstOffer = 1,
         .loss = {.areSnakesCaught = [] { return SnakeService::GetDeadSnakes().count() > 0; },
                  .caughtTitle = Localization::Plexen3DFailPopupTitleTrapped,
                  .caughtOffer = Localization::Plexen3DFailPopupReviveTrapped,
                  .raisesPrice = false,
                  .leave = SagaMapService::GoToMainMenu}},
    };
    // The table is static, so spans and references into it stay valid, and callbacks may keep
    // them.
    return kinds;
}

const SpecialLevelKind& SpecialLevelKind::of(std::string_view kind) {
    for (const SpecialLevelKind& each : all()) {
        if (kind == each.kind) return each;
    }
    // Reached by an unknown kind, such as one misspelt in a display's Kind field; there is no
    // fallback entry.
    throw std::invalid_argument(format("\"{0}\" is no kind of special level", kind));
}

bool SpecialLevelKind::isPlayed() const { return LevelService::CurrentLevelType() == kind; }

void SpecialLevelKind::start(std::int32_t row) const {
    // A negative row becomes 0. One past the end of the table isn't caught here and throws in
    // create.
    row = std::max(row, 0);
    LevelService::CleanUp();
    game().ReplaceLevelType(kind);
    if (!create(row)) {
        // A level that can't be built counts as played, so the count names the next row: 4 becomes
        // 5, and the same row isn't met over and over. The player is then sent on by the map, or
        // to the current level.
        setPlayed(played() + 1);
        return SagaMapService::SagaMapEnabled() ? SagaMapService::skipLevel()
                                                : LevelService::StartCurrentLevel();
    }
    CustomLevelProvider& provider = CustomLevelProvider::current();
    if (scenery) provider.CreateGameEntity().AddAssetReference(AssetReference(scenery), false);
    provider.OnLevelStart();
    // The metadata has to be in place before playedRow can serve rewards and allowances for this
    // level.
    LevelService::InitializeMetaData(row, kind);
    // With 4 levels played, the log names the fifth, while the report is given 4.
    logDebug("Level",
             format("Track{0}LevelStart : {1}, {2}", kind, LevelService::CurrentLevelID(), played() + 1));
    reportLevelStart(played());
}

void SpecialLevelKind::reportOffer(bool isAccepted) const {
    // For 3D, which sets firstOffer to 1, an offer after 2 played levels is reported as level 3.
    const std::int32_t level = played() + firstOffer;
    logDebug("Level", format("Track{0}LevelPopupEvent : {1}, {2}", kind, level, isAccepted));
    track(name + "_level_popup", 1, {{"level", level}, {"accepted", toText(isAccepted)}});
}

void SpecialLevelKind::reportEnd(const std::string& result) const {
    // Just "complete" is logged as Complete; "quit" and other results become End. The report below
    // gets the result in its own word.
    logDebug("Level", format("Track{0}Level{1} : {2}, {3}", kind, result == "complete" ? "Complete" : "End",
                             LevelService::CurrentLevelID(), played()));
    // Stays empty for kinds without an allowance, which keeps no limit apart from a limit of 0.
    std::optional<std::int32_t> moves;
    if (movesAllowed) moves = movesAllowed();
    reportLevelEnd(result, moves);
}

void SpecialLevelKind::report(const char* operation, const std::string& event) const {
    // The operation appears in the log alone, the event in the tracked name: for boss, "retry"
    // would give "boss_level_retry".
    logDebug("Level",
             format("Track{0}{1} : {2}, {3}", kind, operation, LevelService::CurrentLevelID(), played()));
    track(name + "_level_" + event, 1,
          {{"level_id", LevelService::CurrentLevelID()},
           {"level_type", LevelService::CurrentLevelVariant()},
           {"level", played()}});
}
