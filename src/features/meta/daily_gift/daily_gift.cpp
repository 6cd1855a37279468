#include "features/meta/daily_gift/daily_gift.h"

#include "device/debug_console.h"
#include "engine/platform/phone.h"
#include "features/shared/settings/coilvane_config.h"
#include "framework/config/configs.h"
#include "framework/saving/persisted_value.h"
#include "ui/modal/opening_views.h"

static constexpr const char* ClaimsKey = "DailyGift.DailyGiftRedeemCount";

DailyGiftFeature::DailyGiftFeature(Contexts& contexts) {
    Add<InitializeDailyGiftSystem>(contexts);
    Add<PersistedValue<DailyGiftClaimCountComponent, CoilvaneEntity>>(
        contexts.coilvane, CoilvaneMatcher::DailyGiftClaimCount(), ClaimsKey);
    Add<DailyGiftOfferSystem>(contexts);
    if (Phone::isDebugBuild()) Add<DailyGiftCheats>();
}

void InitializeDailyGiftSystem::Initialize() {
    coilvane_.isDailyGiftShown(false);
    if (coilvane_.isInitializedOnNewDay()) UserData::Instance().SetInt(ClaimsKey, 0);
}

DailyGiftOfferSystem::DailyGiftOfferSystem(Contexts& contexts)
    : ReactiveSystem(contexts.game, {GameMatcher::StartLevel().Added(), GameMatcher::MainMenu().Added()}),
      contexts_(contexts) {}

bool DailyGiftOfferSystem::Filter(GameEntity&) {
    const ScriptableCoilvaneConfig& config = *Configs::Coilvane;
    return config.DailyGiftEnabled && contexts_.game.gameSession().Value >= config.DailyGiftMinSession &&
           !contexts_.coilvane.isDailyGiftShown() && !contexts_.game.isFirstPopUpShown() &&
           contexts_.coilvane.dailyGiftClaimCount().Value < config.DailyGiftLimit;
}

void DailyGiftOfferSystem::Execute(Entities) {
    contexts_.coilvane.isDailyGiftShown(true);
    contexts_.game.isFirstPopUpShown(true);
    CreateGamePopup(contexts_.game, "DailyGiftPopup");
}

void DailyGiftCheats::Initialize() {
    const auto clear = [] { Contexts::sharedInstance().coilvane.ReplaceDailyGiftClaimCount(0); };
    DebugConsole::option({"Daily gift", "ClearDailyRedeems", clear});
}
