/*
 * Checks when special levels are offered before a level, and which row of their table is played
 * once all have been seen. Offers are read from the popup entities that the check creates in the
 * game context. That context and the configs are shared, so the fixture resets both after a test.
 */
#include "features/modes/special_levels/special_levels.h"
#include "components/game.h"
#include "ecs/contexts.h"
#include "engine/content.h"
#include "features/flow/level/level_offers.h"
#include "features/modes/special_levels/special_level_tables.h"
#include "features/shared/settings/coilvane_config.h"
#include "features/shared/settings/plexen3d_config.h"

namespace {

struct SpecialLevels : testing::Test {
    SpecialLevels() {
        game().isGameCanvas(true);
        game().gameCanvasEntity()->AddView({});
    }
    ~SpecialLevels() override {
        Contexts::sharedInstance().Reset();
        ConfigCatalog::RemoveConfig<ScriptableCoilvaneConfig>();
        ConfigCatalog::RemoveConfig<ScriptablePlexen3DConfig>();
    }

    // Returns the names of all opened popups joined together, so an empty string means no offer
    // and two at once would show as one longer name. The popups are destroyed so that the next
    // call sees only its own.
    std::string offerBefore(std::int32_t level) {
        CheckSpecialLevelOffer(level);
        std::string opened;
        for (GameEntity& popup : game().GetEntities(GameMatcher::Asset())) {
            opened += popup.asset().Value;
            popup.Destroy();
        }
        return opened;
    }
};

}  // namespace

TEST_F(SpecialLevels, AreOfferedOnceOnTheirCadenceAndOneAtATime) {
    const Content popups({{"templates/CoilvaneBonusLevelOfferPopup.json", "{}"},
                          {"templates/CoilvaneBossLevelOfferPopup.json", "{}"}});
    ScriptableCoilvaneConfig& config = *Configs::Coilvane;
    config.BonusStartLevel = 10;
    config.BonusLevelCadence = 5;
    config.BossStartLevel = 20;
    // Without a cadence the boss is offered at its start level only, which is why 40 brings the
    // bonus.
    config.BossLevelCadence = 0;
    // Keeps the third kind of special level out of the way.
    Configs::Plexen3D->Plexen3DStartLevel = 1000;

    // Level 10 would be the first bonus offer; this makes it count as already dealt with.
    suppressSpecialLevelOffers(10);
    EXPECT_EQ(offerBefore(10), "");
    EXPECT_EQ(offerBefore(14), "");
    EXPECT_EQ(offerBefore(15), "CoilvaneBonusLevelOfferPopup");
    EXPECT_EQ(offerBefore(15), "");
    // Both kinds are due at 20, and only the boss is offered.
    EXPECT_EQ(offerBefore(20), "CoilvaneBossLevelOfferPopup");
    EXPECT_EQ(offerBefore(40), "CoilvaneBonusLevelOfferPopup");
    config.BonusLevelsEnabled = false;
    EXPECT_EQ(offerBefore(45), "");
}

TEST_F(SpecialLevels, ComeAgainWithoutTheSequentialOnes) {
    Configs::BossLevels->Levels.resize(10);
    for (BossLevelConfig& row : Configs::BossLevels->Levels) row.Reward = 70;
    Configs::Coilvane->SequentialBossLevels = 4;
    std::vector<std::int32_t> rows;
    // Eight and nine are still inside the table of ten. After that the first four rows are left
    // out, and the next six games bring each of rows 4 to 9 once.
    for (std::int32_t played = 8; played < 16; ++played) {
        game().ReplaceBossPlayedLevels(played);
        rows.push_back(LevelService::GetBossLevelIndex());
    }
    // The order of the repeated rows is not fixed, so only they are sorted.
    std::sort(rows.begin() + 2, rows.end());
    EXPECT_THAT(rows, testing::ElementsAre(8, 9, 4, 5, 6, 7, 8, 9));

    game().isCoinMultiplierEnabled(true);
    // The multiplier doubles the 70 of the row.
    EXPECT_EQ(LevelService::GetBossLevelReward(), 140);
    EXPECT_EQ(LevelService::GetBonusLevelReward(), 1) << "for not a single snake";
}
