#include "features/meta/daily_gift/daily_gift.h"

#include "components/coilvane.h"
#include "components/game.h"
#include "device/debug_console.h"
#include "ecs/reactive_system.h"
#include "engine/platform/phone.h"
#include "features/shared/settings/coilvane_config.h"
#include "framework/config/configs.h"
#include "framework/saving/persisted_value.h"
#include "ui/modal/opening_views.h"

namespace {

constexpr const char* ClaimsKey = "DailyGift.DailyGiftRedeemCount";

class InitializeDailyGiftSystem final : public IInitializeSystem {
public:
    explicit InitializeDailyGiftSystem(Contexts& contexts) : coilvane_(contexts.coilvane) {}

    void Initialize() override {
        coilvane_.isDailyGiftShown(false);
        if (coilvane_.isInitializedOnNewDay()) UserData::Instance().SetInt(ClaimsKey, 0);
        if (!Phone::isDebugBuild()) return;
        DebugConsole::option(
            {"Daily gift", "ClearDailyRedeems", [this] { coilvane_.ReplaceDailyGiftClaimCount(0); }});
    }

private:
    CoilvaneContext& coilvane_;
};

class DailyGiftOfferSystem final : public ReactiveSystem<GameEntity> {
public:
    explicit DailyGiftOfferSystem(Contexts& contexts)
        : ReactiveSystem(contexts.game, {GameMatcher::StartLevel().Added(), GameMatcher::MainMenu().Added()}),
          contexts_(contexts) {}

protected:
    bool Filter(GameEntity&) override {
        const ScriptableCoilvaneConfig& config = *Configs::Coilvane;
        return config.DailyGiftEnabled && contexts_.game.gameSession().Value >= config.DailyGiftMinSession &&
               !contexts_.coilvane.isDailyGiftShown() && !contexts_.game.isFirstPopUpShown() &&
               contexts_.coilvane.dailyGiftClaimCount().Value < config.DailyGiftLimit;
    }

    void Execute(Entities) override {
        contexts_.coilvane.isDailyGiftShown(true);
        contexts_.game.isFirstPopUpShown(true);
        CreateGamePopup(contexts_.game, "DailyGiftPopup");
    }

private:
    Contexts& contexts_;
};

}  // namespace

DailyGiftFeature::DailyGiftFeature(Contexts& contexts) {
    Add<InitializeDailyGiftSystem>(contexts);
    Add<PersistedValue<DailyGiftClaimCountComponent, CoilvaneEntity>>(
        contexts.coilvane, CoilvaneMatcher::DailyGiftClaimCount(), ClaimsKey);
    Add<DailyGiftOfferSystem>(contexts);
}
