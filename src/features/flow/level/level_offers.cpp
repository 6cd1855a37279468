/*
 * Decides which special level is offered at a given level. The kinds are tried in a fixed order,
 * Plexen3D, boss, challenge, bonus, and the first that fits opens its popup and ends the search,
 * so one call makes at most one offer. Each kind keeps the level of its last offer and isn't
 * offered there again.
 */
#include "features/flow/level/level_offers.h"

#include "components/game.h"
#include "features/shared/settings/coilvane_config.h"
#include "features/shared/settings/plexen3d_config.h"
#include "framework/helpers/sequences.h"
#include "ui/modal/opening_views.h"

void CheckSpecialLevelOffer(std::int32_t level) {
    const auto offers = [&](bool isEnabled, std::int32_t start, std::int32_t cadence, std::int32_t lastOffer,
                            const char* popup) {
        if (!isEnabled || lastOffer == level || !IsInIntervalSequence(level, start, cadence)) return false;
        CreateGamePopup(game(), popup, true);
        return true;
    };
    const ScriptableCoilvaneConfig& config = *Configs::Coilvane;
    const ScriptablePlexen3DConfig& space = *Configs::Plexen3D;

    // A kind without a stored last offer is passed over. Only the kind that was offered is marked:
    // if Plexen3D and boss both fit level 20, the first call offers Plexen3D, and a second call
    // for 20 offers the boss.
    if (game().hasLastPlexen3DOfferLevel() &&
        offers(space.Plexen3DEnabled, space.Plexen3DStartLevel, space.Plexen3DLevelCadence,
               game().lastPlexen3DOfferLevel().Value, "CoilvanePlexen3DLevelOfferPopup"))
        return game().ReplaceLastPlexen3DOfferLevel(level);
    if (game().hasLastBossOfferLevel() &&
        offers(config.BossLevelsEnabled, config.BossStartLevel, config.BossLevelCadence,
               game().lastBossOfferLevel().Value, "CoilvaneBossLevelOfferPopup"))
        return game().ReplaceLastBossOfferLevel(level);
    if (game().hasLastChallengeOfferLevels() &&
        offers(config.ChallengePopupEnabled, config.ChallengePopupStart, config.ChallengePopupCadence,
               game().lastChallengeOfferLevels().Value, "CoilvaneChallengeOfferPopup"))
        return game().ReplaceLastChallengeOfferLevels(level);
    if (game().hasLastBonusOfferLevel() &&
        offers(config.BonusLevelsEnabled, config.BonusStartLevel, config.BonusLevelCadence,
               game().lastBonusOfferLevel().Value, "CoilvaneBonusLevelOfferPopup"))
        return game().ReplaceLastBonusOfferLevel(level);
}

// Marks this level as already offered for all four kinds, so CheckSpecialLevelOffer opens nothing
// for it. Other levels keep their turn.
void suppressSpecialLevelOffers(std::int32_t level) {
    game().ReplaceLastPlexen3DOfferLevel(level);
    game().ReplaceLastBossOfferLevel(level);
    game().ReplaceLastChallengeOfferLevels(level);
    game().ReplaceLastBonusOfferLevel(level);
}
