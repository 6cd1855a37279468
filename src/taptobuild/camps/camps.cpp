#include "taptobuild/camps/camps.h"

#include "framework/text/localization.h"
#include "taptobuild/objects/number_texts.h"
#include "taptobuild/progress/world_config.h"
#include "taptobuild/shell/cheats.h"
#include "taptobuild/shell/clock.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/shell/main_config.h"
#include "taptobuild/shell/stored.h"
#include "taptobuild/store/paying.h"

namespace TapToBuild {

using M = TapToBuildMatcher;
static const std::string ClockKey = "CampLastCollected";

// The clock is kept in 32 bits, and the difference goes round with them.
static std::int32_t secondsSinceCollection(TapToBuildContext& game) {
    return std::int32_t(TotalSeconds() - game.tapToBuildCampLastCollected().Value);
}

std::int64_t CampService::secondsUntilCollection(TapToBuildContext& game) {
    return std::int64_t(Configs::TapToBuild->CampCollectCooldownSeconds) - secondsSinceCollection(game);
}

bool CampService::IsCampCollectionMaxedOut(TapToBuildContext& game) {
    return secondsSinceCollection(game) >= Configs::TapToBuild->CampCollectDurationSeconds;
}

BigInteger CampService::GetCurrentCollectableAmount(TapToBuildContext& game) {
    if (!IsCampCollectionAvailable(game)) return 0;
    const int seconds =
        std::min(secondsSinceCollection(game), Configs::TapToBuild->CampCollectDurationSeconds);
    BigInteger amount;
    for (const TapToBuildEntity& camp : game.GetEntities(M::TapToBuildCampIncome())) {
        amount += std::min(Multiply(camp.tapToBuildCampIncome().Value, seconds / 3600.0),
                           camp.tapToBuildCampIncomeCap().Value);
    }
    return amount;
}

static std::string aMinute(const std::string& income) {
    return format(Localization::find("TapToBuild.Camp.Income"), income);
}

std::string CampService::FormatIncome(const BigInteger& perHour) {
    return aMinute(ToAA(Multiply(perHour, 1 / 60.0)));
}

std::string CampService::FormatIncome(double perHour) { return aMinute(toText(perHour / 60, "0.##")); }

static void setLevel(TapToBuildEntity& camp, const BoardMapData& board, int level) {
    const CampObjectLevelConfig& config = board.Quest.GetCampLevel(level);
    camp.ReplaceTapToBuildCampObject(board.CampLevelSaveKey(), level);
    camp.ReplaceTapToBuildCampIncome(config.GetReward());
    camp.ReplaceTapToBuildCampIncomeCap(config.GetRewardCap());
    camp.isUpgradeMaxed(level + 1 >= int(board.Quest.CampLevels.size()));
    if (!camp.isUpgradeMaxed())
        return camp.ReplaceUpgradeCost(TapToBuildCurrencyType::HardCurrency, config.GetCost());
    if (camp.hasUpgradeCost()) camp.RemoveUpgradeCost();
    camp.isAffordable(false);
}

void CampService::TryCreateCampObject(TapToBuildContext& game, const BoardMapData& board, bool unlock) {
    const int levels = int(board.Quest.CampLevels.size());
    if (levels == 0 || GetEntityWithTapToBuildCampObject(game, board.CampLevelSaveKey())) return;
    const auto saved = loadRecord<CampObjectSaveData>(board.CampLevelSaveKey());
    if (saved || unlock)
        setLevel(game.CreateEntity(), board, saved ? std::clamp(saved->Level, 0, levels - 1) : 0);
}

// None for a camp of another world.
static const BoardMapData* boardOfCamp(TapToBuildContext& game, const std::string& campKey) {
    for (const auto& board : selectedWorld(game).Sequence) {
        if (board->CampLevelSaveKey() == campKey) return board.get();
    }
    return nullptr;
}

class CampSystem : public ReactiveSystem<TapToBuildEntity> {
protected:
    CampSystem(TapToBuildContext& game, const Matcher<TapToBuildEntity>& watched)
        : ReactiveSystem(game, {watched.Added()}), game_(game), watched_(watched) {}

    bool Filter(TapToBuildEntity& entity) final { return watched_.Matches(entity) && !entity.isDestroyed(); }

    TapToBuildContext& game_;

private:
    const Matcher<TapToBuildEntity> watched_;
};

class UpgradeCampLevelSystem final : public CampSystem {
public:
    explicit UpgradeCampLevelSystem(TapToBuildContext& game)
        : CampSystem(game, M::TapToBuildRequestCampLevelUpgrade()) {}

protected:
    void Execute(Entities camps) override {
        for (TapToBuildEntity& camp : camps) {
            const BoardMapData* board = boardOfCamp(game_, camp.tapToBuildCampObject().Key);
            if (!board || camp.isUpgradeMaxed()) continue;
            const int level = camp.tapToBuildCampObject().Level;
            const Payment price{TapToBuildCurrencyType::HardCurrency, camp.upgradeCost().Value,
                                "camp_upgrade", format("{0}_{1}", board->Quest.TargetId, level)};
            if (tryPay(game_, price)) setLevel(camp, *board, level + 1);
        }
    }
};

class UnlockCampObjectSystem final : public CampSystem, public IInitializeSystem {
public:
    explicit UnlockCampObjectSystem(TapToBuildContext& game)
        : CampSystem(game, M::TapToBuildRequestCampObjectUnlock()) {}

    void Initialize() override {
        for (const auto& board : selectedWorld(game_).Sequence)
            CampService::TryCreateCampObject(game_, *board,
                                             board->GetOrderStatus(game_) == OrderStatus::Collected);
    }

protected:
    void Execute(Entities requests) override {
        for (const TapToBuildEntity& request : requests) {
            if (const BoardMapData* board =
                    boardOfCamp(game_, request.tapToBuildRequestCampObjectUnlock().Value))
                CampService::TryCreateCampObject(game_, *board, true);
        }
    }
};

static void restartClock(TapToBuildContext& game) {
    game.ReplaceTapToBuildCampLastCollected(std::int32_t(TotalSeconds()));
    PlayerPrefs::SetInt(ClockKey, game.tapToBuildCampLastCollected().Value);
}

// The clock is stored with the coins, also when they come at the end of a video.
static void collect(TapToBuildContext& game, const BigInteger& amount, Vector3 pixel) {
    if (!CampService::IsCampCollectionAvailable(game)) return;
    ReceiveCurrency(game, TapToBuildCurrencyType::SoftCurrency, "camp_building", "", amount);
    AnimateSoftCurrency(game, amount, pixel);
    restartClock(game);
    for (TapToBuildEntity& camp : game.GetEntities(M::TapToBuildCampObject()))
        camp.showAnimatedActivation(true);
}

// Of several requests in one frame the first counts. A video doubles what there was when it began.
class CollectCampSystem final : public CampSystem, public IInitializeSystem {
public:
    explicit CollectCampSystem(TapToBuildContext& game)
        : CampSystem(game, M::TapToBuildRequestCampCollection()) {}

    // A collection in the future, by a clock that has been set back since, counts as made now.
    void Initialize() override {
        game_.ReplaceTapToBuildCampLastCollected(PlayerPrefs::GetInt(ClockKey));
        if (secondsSinceCollection(game_) < 0) restartClock(game_);
    }

protected:
    void Execute(Entities requests) override {
        for (TapToBuildEntity& request : requests) request.isDestroyed(true);
        if (!CampService::IsCampCollectionAvailable(game_)) return;
        const auto& request = (*requests.begin()).tapToBuildRequestCampCollection();
        const BigInteger amount = CampService::GetCurrentCollectableAmount(game_);
        if (!request.IsDoubled) return collect(game_, amount, request.Position);
        watchVideo({"ts_ttb_offline_earnings"},
                   [&game = game_, amount, pixel = request.Position] { collect(game, amount * 2, pixel); });
    }
};

class CampObjectUserDataSystem final : public CampSystem {
public:
    explicit CampObjectUserDataSystem(TapToBuildContext& game)
        : CampSystem(game, M::TapToBuildCampObject()) {}

protected:
    void Execute(Entities camps) override {
        for (const TapToBuildEntity& camp : camps) {
            CampObjectSaveData saved;
            saved.Level = camp.tapToBuildCampObject().Level;
            storeRecord(camp.tapToBuildCampObject().Key, saved);
        }
    }
};

class CampsFullSystem final : public IExecuteSystem {
public:
    explicit CampsFullSystem(TapToBuildContext& game) : game_(game) {}
    void Execute() override { game_.areTapToBuildCampsFull(CampService::IsCampCollectionMaxedOut(game_)); }

private:
    TapToBuildContext& game_;
};

CampFeature::CampFeature(Contexts& contexts) {
    TapToBuildContext& game = contexts.tapToBuild;
    Add<UpgradeCampLevelSystem>(game);
    Add<UnlockCampObjectSystem>(game);
    Add<CollectCampSystem>(game);
    Add<CampObjectUserDataSystem>(game);
    Add<CampsFullSystem>(game);
    addCheat("Camps", "OpenCampMenu", [](TapToBuildContext& mode) { CreateGameScreen(mode, "CampMenu"); });
    addCheat("Camps", "GiveCamp", [](TapToBuildContext& mode) {
        CampService::TryCreateCampObject(mode, loadedBoard(mode), true);
    });
}

}  // namespace TapToBuild
