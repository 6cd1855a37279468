/*
 * Builds the season pass out of systems and fixes the order in which they are added. The game's
 * own feature creates the pass, awards tokens and hands over the condition for a start; the
 * general feature then gives each pass its reward entities, loads its saved state and runs its
 * rules. The pass has to exist before the general feature initializes, because the first systems
 * there walk the passes found at that moment. In debug builds, console options reach into the same
 * pass and service.
 */
#include "features/meta/battle_pass/battle_pass_feature.h"

#include "components/game.h"
#include "device/debug_console.h"
#include "engine/platform/phone.h"
#include "features/meta/battle_pass/battle_pass_saves.h"
#include "features/meta/battle_pass/battle_pass_service.h"
#include "features/meta/battle_pass/battle_pass_systems.h"
#include "features/shared/levels/level_service.h"
#include "ui/modal/opening_views.h"

namespace {

// The pass is there whether or not its season may start. It outlasts a switch to another game.
struct EasterBattlePassInitializeSystem final : IInitializeSystem {
    // An incomplete season is logged with its first fault and gets no pass at all. A pass that
    // already carries the season's id is kept, so running this again creates no second one.
    void Initialize() override {
        IBattlePassConfig& season = *Configs::EasterBattlePass;
        if (!season.isComplete()) return logError("BattlePass", season.faults().front());
        if (BattlePassService::GetBattlePassById(season.EventId())) return;
        // The service takes shared ownership, which a plain reference can't give, so the catalog
        // is searched by address for the pointer that owns this config. The config has to be in
        // the catalog, as the result is dereferenced directly.
        const auto owner = std::ranges::find(ConfigCatalog::all(), &season, &std::shared_ptr<Config>::get);
        BattlePassService::CreateBattlePassEntity(std::static_pointer_cast<IBattlePassConfig>(*owner));
    }
};

// All installers run before the first reward is created, so whatever one pass installs is in place
// when the rewards of any pass are checked against the known kinds.
struct BattlePassInitializeSystem final : IInitializeSystem {
    void Initialize() override {
        CreateGameCanvasView(game(), "BattlePassTokenPopup");
        const auto passes = BattlePassService::GetAllBattlePasses();
        for (const BattlePassEntity& pass : passes) configOf(pass).Installer->Install();
        for (const BattlePassEntity& pass : passes) {
            // A pass that has its rewards keeps them; without this test, a second initialization
            // would double the track.
            if (!BattlePassService::GetBattlePassRewards(idOf(pass)).empty()) continue;
            // The index counts levels from 0, and two rewards share it, one for each track.
            for (std::int32_t index = 0; const auto& level : configOf(pass).Settings.Levels) {
                createReward(pass, index, BattlePassTrackType::Free, level.Free);
                createReward(pass, index, BattlePassTrackType::Premium, level.Premium);
                ++index;
            }
        }
    }

private:
    // What no plug-in can give becomes an empty slot, so that nobody shows it or uses it up.
    void createReward(const BattlePassEntity& pass, std::int32_t level, BattlePassTrackType track,
                      std::shared_ptr<IBattlePassRewardConfiguration> content) {
        // An empty text means that the content can be given. The log counts levels from 1, so a
        // fault at index 4 is reported as level 5.
        if (const std::string fault = BattlePassService::rewardKinds().faultOf(content.get());
            !fault.empty()) {
            logError("BattlePass", format("Level {0} of {1}: {2}", level + 1, idOf(pass), fault));
            content = std::make_shared<EmptyBattlePassRewardConfiguration>();
        }
        // A reward finds its pass through the id alone, and its place on the track through index
        // and type.
        BattlePassEntity& reward = battlePass().CreateEntity();
        reward.AddBattlePassId(idOf(pass));
        reward.AddBattlePassRewardLevel(level);
        reward.AddBattlePassType(track);
        reward.AddBattlePassRewardData(content);
    }
};

// Has to run after the load. A purchase ends by storing the pass, and before the load that would
// write over saved values that nobody has read yet.
struct BattlePassLatePurchasesSystem final : IInitializeSystem {
    void Initialize() override { BattlePassIapProduct::grantLatePurchases(); }
};

// Options look up the pass when they are used, not when they are registered, so they do nothing as
// long as there is no pass.
struct BattlePassCheats final : IInitializeSystem {
    void Initialize() override {
        action("StartSeason", BattlePassTryStartSystem::TryStartBattlePass);
        action("OpenSeasonPass", [](BattlePassEntity& pass) {
            BattlePassTryStartSystem::TryStartBattlePass(pass);
            BattlePassService::ShowMainScreen(pass, "open_button");
        });
        number(
            "ActiveBattlePassTokenAmount", 1,
            [](const BattlePassEntity& pass) { return pass.battlePassTokenAmount().Value; },
            &BattlePassEntity::ReplaceBattlePassTokenAmount);
        // Granting goes through the service, whereas the amount option above replaces the
        // component directly.
        action("Add100BattlePassTokens",
               [](BattlePassEntity& pass) { BattlePassService::grantTokens(idOf(pass), 100); });
        action("Add10BattlePassTokens",
               [](BattlePassEntity& pass) { BattlePassService::grantTokens(idOf(pass), 10); });
        // Zero lies below the least value of 1 that the amount option is given, so emptying the
        // purse has an option of its own.
        action("ResetBattlePassToken", [](BattlePassEntity& pass) { pass.ReplaceBattlePassTokenAmount(0); });
        number("BattlePassLevel", 0, levelOf, &BattlePassEntity::ReplaceBattlePassLevel);
        action("SetBattlePassCountdownTo10Seconds", [](BattlePassEntity& pass) {
            if (!pass.isBattlePassActive()) throw std::logic_error("No season is running");
            pass.ReplaceBattlePassCountdown(10);
        });
        // Deletes just the stored marks for the main screen, for all passes and not only the one
        // handed in. The components on the passes stay as they are.
        action("ClearPlayerPrefs", [](BattlePassEntity&) {
            for (const BattlePassEntity& pass : BattlePassService::GetAllBattlePasses())
                BattlePassSaves::forgetMainScreenSeen(pass);
        });
    }

private:
    static constexpr const char* Category = "Season pass";

    // The one that there is: every new season has an id of its own.
    static BattlePassEntity* season() {
        return BattlePassService::findPass([](const BattlePassEntity&) { return true; });
    }

    // A plain function pointer is enough here, so the lambdas handed in must not capture anything.
    static void action(const char* name, void (*act)(BattlePassEntity&)) {
        DebugConsole::option({Category, name, [act] {
                                  if (season()) act(*season());
                              }});
    }

    // Without a pass the option shows 0, and a typed value is parsed and then dropped.
    static void number(const char* name, std::int32_t least, std::int32_t (*read)(const BattlePassEntity&),
                       void (BattlePassEntity::*replace)(std::int32_t)) {
        const auto write = [=](const std::string& typed) {
            const std::int32_t value = DebugConsole::number(typed, least);
            if (season()) (season()->*replace)(value);
        };
        DebugConsole::option(
            {Category, name, {}, [read] { return toText(season() ? read(*season()) : 0); }, write});
    }
};

// The start level counts from 1, completed levels from 0: with a start level of 10, nine completed
// levels are enough.
bool hasReachedStartLevel(const BattlePassEntity& pass) {
    return LevelService::CompletedLevels() >= configOf(pass).BattlePassStartLevel - 1;
}

}  // namespace

CoilvaneBattlePassFeature::CoilvaneBattlePassFeature() {
    Add<EasterBattlePassInitializeSystem>();
    Add<AwardTokensOnLevelCompleteSystem>();
    Add<TryStartBattlePassOnCompletedLevelsSystem>();
    Add<BattlePassFeature>(std::vector<BattlePassFeature::StartCondition>{hasReachedStartLevel});
    if (Phone::isDebugBuild()) Add<BattlePassCheats>();
}

// The order carries the rules. Tokens are multiplied before they climb, and reported with the level that they
// have reached; a season that starts is announced in the same frame; saving comes last.
BattlePassFeature::BattlePassFeature(std::vector<StartCondition> conditions) {
    // The conditions are moved into the lambda because the parameter is gone by the time the start
    // system asks. With an empty list all_of is true, so nothing here holds a season back.
    const auto mayStart = [conditions = std::move(conditions)](const BattlePassEntity& pass) {
        return std::ranges::all_of(conditions, [&](const StartCondition& holds) { return holds(pass); });
    };
    Add<BattlePassInitializeSystem>();
    // Loading sets a state on each reward that isn't empty, so the system above must have created
    // the rewards first.
    Add<BattlePassLoadSystem>();
    Add<UpdateTokensAmountSystem>();
    Add<BattlePassRewardStateSystem>();
    Add<BattlePassTokensBoosterSystem>();
    Add<BattlePassLevelUpSystem>();
    Add<BattlePassCountdownSystem>();
    Add<BattlePassLatePurchasesSystem>();
    Add<BattlePassTryStartSystem>(mayStart);
    Add<BattlePassRewardAvailableSystem>();
    Add<BattlePassSetIsActiveSystem>();
    Add<BattlePassRewardTutorialSystem>();
    Add<BattlePassNotificationsSystem>();
    Add<BattlePassNotificationsCancelOnIAPBuySystem>();
    Add<BattlePassSetIntroPopupShowLevelSystem>();
    Add<BattlePassIntroPopupShowOnLevelStart>();
    Add<BattlePassCurrencyReceivedSystem>();
    Add<BattlePassSaveFeature>();
}
