#include "taptobuild/discovery/discovery.h"

#include "taptobuild/currency/currencies.h"
#include "taptobuild/objects/object_config.h"
#include "taptobuild/progress/experts.h"
#include "taptobuild/shell/cheats.h"
#include "taptobuild/shell/delayed_calls.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/shell/stored.h"
#include "taptobuild/ui/announcements.h"
#include "taptobuild/ui/effects_config.h"

namespace TapToBuild {

static const std::string DiscoveredKey = "DiscoveredObjects";

bool TryDiscovery(TapToBuildContext& game, const std::string& objectId) {
    const BoardObjectConfig* object = findObject(game, objectId);
    if (!object) return false;
    if (const BoardObjectConfig* other = findObject(game, object->OverrideDiscoveryId)) object = other;
    const auto discovered = game.discoveredObjects().Value;
    if (!game.configMap().ObjectsThatAppearInJournal->contains(object->Id)) return false;
    if (!discovered->insert(object->Id).second) return false;
    game.ReplaceDiscoveredObjects(discovered);
    if (game.isSaveSystemEnabled()) game.CreateEntity().AddNewDiscovery(object->Id);
    return true;
}

class DiscoveryUserDataSystem final : public SavingSystem, public IInitializeSystem {
public:
    explicit DiscoveryUserDataSystem(TapToBuildContext& game)
        : SavingSystem(game, {TapToBuildMatcher::DiscoveredObjects().Added()}), game_(game) {}

    void Initialize() override {
        const auto saved = loadRecord<DiscoveredObjectsSaveData>(DiscoveredKey);
        const auto& ids = saved ? saved->Data : Configs::TapToBuildBoardObject->PreDiscoveredObjects;
        game_.ReplaceDiscoveredObjects(
            std::make_shared<std::unordered_set<std::string>>(ids.begin(), ids.end()));
    }

protected:
    void Trigger() override {
        const auto& ids = *game_.discoveredObjects().Value;
        DiscoveredObjectsSaveData saved;
        saved.Data.assign(ids.begin(), ids.end());
        std::ranges::sort(saved.Data);
        storeRecord(DiscoveredKey, saved);
    }

private:
    TapToBuildContext& game_;
};

// Discoveries are made by features that run later, so they are paid at the end of the pass, when the set and
// the board are stored. The popup only tells of it.
class DiscoverySystem final : public ICleanupSystem, public ITearDownSystem {
public:
    explicit DiscoverySystem(TapToBuildContext& game)
        : game_(game), discoveries_(game.GetGroup(TapToBuildMatcher::NewDiscovery())) {}

    void Cleanup() override {
        for (TapToBuildEntity& discovery : discoveries_.GetEntities()) {
            discover(discovery.newDiscovery().ObjectId);
            discovery.Destroy();
        }
    }
    void TearDown() override { later_.kill(); }

private:
    void discover(const std::string& id) {
        if (const int reward = findObject(game_, id)->DiscoveryReward; reward > 0)
            ReceiveCurrency(game_, TapToBuildCurrencyType::HardCurrency, "discovery", id, reward);
        const Experts experts = ExpertService::CreateFromDiscovery(game_, id);
        later_.after(Configs::TapToBuildEffects->DiscoveryPopupDelay,
                     [this, id, experts] { present(id, experts); });
    }

    void present(const std::string& id, const Experts& experts) {
        announcements().window([&game = game_, id] {
            playSound(Configs::TapToBuildEffects->CloudUnlockAudio);
            CreateModalPopup(game, "DiscoveryPopup").AddVisualAsset(id);
        });
        if (!experts.empty())
            announcements().window([&game = game_, experts] { ExpertService::Present(game, experts); });
    }

    TapToBuildContext& game_;
    const Group<TapToBuildEntity>& discoveries_;
    DelayedCalls later_;
};

DiscoveryFeature::DiscoveryFeature(Contexts& contexts) {
    Add<DiscoveryUserDataSystem>(contexts.tapToBuild);
    Add<DiscoverySystem>(contexts.tapToBuild);
    addCheat("Discovery", "OpenJournal",
             [](TapToBuildContext& game) { CreateGameScreen(game, "DiscoveryMainScreen"); });
}

}  // namespace TapToBuild
