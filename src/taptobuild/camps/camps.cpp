/*
 * Creates, upgrades, stores and collects the camps. A camp's level determines its income, cap and
 * upgrade cost, and setLevel sets them together, for new camps and upgrades alike. Writing the
 * camp component also lets CampObjectUserDataSystem store the level under the key from which
 * TryCreateCampObject loads it. Requests for unlocking, upgrading and collecting are handled by
 * reactive systems, while CampsFullSystem keeps the flag that the views read. The collection time
 * is held on the mode and in the prefs, and restartClock writes both.
 */
#include "taptobuild/camps/camps.h"

#include "ecs/contexts.h"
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
static constexpr const char* ClockKey = "CampLastCollected";

// The clock is kept in 32 bits, and the difference goes round with them.
static std::int32_t secondsSinceCollection() {
    // Suppose the last collection was at 2147483650, kept in 32 bits as -2147483646. Ten seconds
    // later the difference is 4294967306, which cut to 32 bits is 10 again.
    return std::int32_t(TotalSeconds() - mode().tapToBuildCampLastCollected().Value);
}

// Zero or less means that the camps can be collected. It goes on falling below zero until the
// clock is restarted.
std::int64_t CampService::secondsUntilCollection() {
    return std::int64_t(Configs::TapToBuild->CampCollectCooldownSeconds) - secondsSinceCollection();
}

bool CampService::IsCampCollectionMaxedOut() {
    return secondsSinceCollection() >= Configs::TapToBuild->CampCollectDurationSeconds;
}

// Time is limited for all camps together, then the amount for each camp by its own cap. At 600 an
// hour, 5400 seconds give 900; a cap of 800 makes that 800. Before the cooldown has passed the
// amount is 0.
BigInteger CampService::GetCurrentCollectableAmount() {
    if (!IsCampCollectionAvailable()) return 0;
    const int seconds = std::min(secondsSinceCollection(), Configs::TapToBuild->CampCollectDurationSeconds);
    BigInteger amount;
    for (const TapToBuildEntity& camp : mode().GetEntities(M::TapToBuildCampIncome())) {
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

// Keeps the fraction of small incomes: 90 an hour is 1.5 a minute.
std::string CampService::FormatIncome(double perHour) { return aMinute(toDecimal(perHour / 60)); }

static void setLevel(TapToBuildEntity& camp, const BoardMapData& board, int level) {
    const CampObjectLevelConfig& config = board.Quest.GetCampLevel(level);
    camp.ReplaceTapToBuildCampObject(board.CampLevelSaveKey(), level);
    camp.ReplaceTapToBuildCampIncome(config.GetReward());
    camp.ReplaceTapToBuildCampIncomeCap(config.GetRewardCap());
    // Levels count from 0, so of 5 levels index 4 is the last. There the cost is removed and the
    // affordable flag cleared, or the views would go on offering an upgrade.
    camp.isUpgradeMaxed(level + 1 >= int(board.Quest.CampLevels.size()));
    if (!camp.isUpgradeMaxed())
        return camp.ReplaceUpgradeCost(TapToBuildCurrencyType::HardCurrency, config.GetCost());
    if (camp.hasUpgradeCost()) camp.RemoveUpgradeCost();
    camp.isAffordable(false);
}

// Does nothing for a board without camp levels or one whose camp exists, so repeated calls are
// harmless. A stored level counts even without unlock, and is clamped to the configured levels: a
// stored 7 becomes 4 when there are 5. A newly unlocked camp starts at 0.
void CampService::TryCreateCampObject(const BoardMapData& board, bool unlock) {
    const int levels = int(board.Quest.CampLevels.size());
    if (levels == 0 || GetEntityWithTapToBuildCampObject(mode(), board.CampLevelSaveKey())) return;
    const auto saved = loadRecord<CampObjectSaveData>(board.CampLevelSaveKey());
    if (saved || unlock)
        setLevel(mode().CreateEntity(), board, saved ? std::clamp(saved->Level, 0, levels - 1) : 0);
}

// None for a camp of another world.
static const BoardMapData* boardOfCamp(const std::string& campKey) {
    for (const auto& board : selectedWorld().Sequence) {
        if (board->CampLevelSaveKey() == campKey) return board.get();
    }
    return nullptr;
}

static void restartClock() {
    mode().ReplaceTapToBuildCampLastCollected(std::int32_t(TotalSeconds()));
    PlayerPrefs::SetInt(ClockKey, mode().tapToBuildCampLastCollected().Value);
}

// The clock is stored with the coins, also when they come at the end of a video.
static void collect(const BigInteger& amount, Vector3 pixel) {
    // Checked again because a doubled collection arrives only after its video, when another may
    // have restarted the clock. The amount is then not paid a second time.
    if (!CampService::IsCampCollectionAvailable()) return;
    ReceiveCurrency(TapToBuildCurrencyType::SoftCurrency, "camp_building", "", amount);
    AnimateSoftCurrency(amount, pixel);
    restartClock();
    for (TapToBuildEntity& camp : mode().GetEntities(M::TapToBuildCampObject()))
        camp.showAnimatedActivation(true);
}

namespace {

// Base of the systems that react to an added component. Its filter is final, so none of them
// handles a destroyed entity.
class CampSystem : public ReactiveSystem<TapToBuildEntity> {
protected:
    explicit CampSystem(const Matcher<TapToBuildEntity>& watched)
        : ReactiveSystem(mode(), {watched.Added()}) {}

    bool Filter(TapToBuildEntity& entity) final {
        return ReactiveSystem::Filter(entity) && !entity.isDestroyed();
    }
};

struct UpgradeCampLevelSystem final : CampSystem {
    UpgradeCampLevelSystem() : CampSystem(M::TapToBuildRequestCampLevelUpgrade()) {}

    void Execute(Entities camps) override {
        for (TapToBuildEntity& camp : camps) {
            const BoardMapData* board = boardOfCamp(camp.tapToBuildCampObject().Key);
            // A camp at its last level has no upgrade cost to read, so it must be skipped before
            // the price is made.
            if (!board || camp.isUpgradeMaxed()) continue;
            const int level = camp.tapToBuildCampObject().Level;
            // The last part names the level being left: for target "a" at level 2 it is "a_2". The
            // level rises only if the payment succeeds.
            const Payment price{TapToBuildCurrencyType::HardCurrency, camp.upgradeCost().Value,
                                "camp_upgrade", format("{0}_{1}", board->Quest.TargetId, level)};
            if (tryPay(price)) setLevel(camp, *board, level + 1);
        }
    }
};

struct UnlockCampObjectSystem final : CampSystem, IInitializeSystem {
    UnlockCampObjectSystem() : CampSystem(M::TapToBuildRequestCampObjectUnlock()) {}

    void Initialize() override {
        // Boards whose order is collected get their camp even if no level was ever stored; the
        // others only if one was.
        for (const auto& board : selectedWorld().Sequence)
            CampService::TryCreateCampObject(*board, board->GetOrderStatus() == OrderStatus::Collected);
    }

    void Execute(Entities requests) override {
        for (const TapToBuildEntity& request : requests) {
            if (const BoardMapData* board = boardOfCamp(request.tapToBuildRequestCampObjectUnlock().Value))
                CampService::TryCreateCampObject(*board, true);
        }
    }
};

// Of several requests in one frame the first counts. A video doubles what there was when it began.
struct CollectCampSystem final : CampSystem, IInitializeSystem {
    CollectCampSystem() : CampSystem(M::TapToBuildRequestCampCollection()) {}

    // A collection in the future, by a clock that has been set back since, counts as made now.
    void Initialize() override {
        mode().ReplaceTapToBuildCampLastCollected(PlayerPrefs::GetInt(ClockKey));
        if (secondsSinceCollection() < 0) restartClock();
    }

    void Execute(Entities requests) override {
        // All requests are marked first, so that none outlives the early return below.
        for (TapToBuildEntity& request : requests) request.isDestroyed(true);
        if (!CampService::IsCampCollectionAvailable()) return;
        const auto& request = (*requests.begin()).tapToBuildRequestCampCollection();
        const BigInteger amount = CampService::GetCurrentCollectableAmount();
        if (!request.IsDoubled) return collect(amount, request.Position);
        // Amount and position are captured by value, because the request is gone when the video
        // ends.
        watchVideo({"ts_ttb_offline_earnings"},
                   [amount, pixel = request.Position] { collect(amount * 2, pixel); });
    }
};

struct CampObjectUserDataSystem final : CampSystem {
    CampObjectUserDataSystem() : CampSystem(M::TapToBuildCampObject()) {}

    void Execute(Entities camps) override {
        for (const TapToBuildEntity& camp : camps) {
            CampObjectSaveData saved;
            saved.Level = camp.tapToBuildCampObject().Level;
            storeRecord(camp.tapToBuildCampObject().Key, saved);
        }
    }
};

struct CampsFullSystem final : IExecuteSystem {
    void Execute() override { mode().areTapToBuildCampsFull(CampService::IsCampCollectionMaxedOut()); }
};

}  // namespace

// The system that stores levels is added behind the two that create and raise camps, so that it
// follows their changes.
CampFeature::CampFeature() {
    Add<UpgradeCampLevelSystem>();
    Add<UnlockCampObjectSystem>();
    Add<CollectCampSystem>();
    Add<CampObjectUserDataSystem>();
    Add<CampsFullSystem>();
    addCheat("Camps", "OpenCampMenu", [] { CreateGameScreen("CampMenu"); });
    addCheat("Camps", "GiveCamp", [] { CampService::TryCreateCampObject(loadedBoard(), true); });
}

}  // namespace TapToBuild
