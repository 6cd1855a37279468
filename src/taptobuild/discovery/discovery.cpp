/*
 * Keeps the set of discovered objects and rewards new ones. TryDiscovery() adds to the set and
 * leaves a NewDiscovery entity; DiscoverySystem pays for it in the cleanup of a pass and queues
 * the popups after a delay. The set is shared by pointer and has to be filled by Initialize()
 * before TryDiscovery() is called.
 */
#include "taptobuild/discovery/discovery.h"

#include "ecs/contexts.h"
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

static constexpr const char* DiscoveredKey = "DiscoveredObjects";

bool TryDiscovery(const std::string& objectId) {
    const BoardObjectConfig* object = findObject(objectId);
    if (!object) return false;
    // An object may count as another: finding A with an override of B records, rewards and shows
    // B. If the override names no known object, A counts as itself.
    if (const BoardObjectConfig* other = findObject(object->OverrideDiscoveryId)) object = other;
    const auto discovered = mode().discoveredObjects().Value;
    if (!mode().configMap().ObjectsThatAppearInJournal->contains(object->Id)) return false;
    if (!discovered->insert(object->Id).second) return false;
    // The set was changed in place, so replacing the component, even with the same pointer, is
    // what triggers the saving.
    mode().ReplaceDiscoveredObjects(discovered);
    // An object found while saving is off is in the set all the same, so finding it again returns
    // false above and brings no reward.
    if (mode().isSaveSystemEnabled()) mode().CreateEntity().AddNewDiscovery(object->Id);
    return true;
}

namespace {

struct DiscoveryUserDataSystem final : SavingSystem, IInitializeSystem {
    DiscoveryUserDataSystem() : SavingSystem({TapToBuildMatcher::DiscoveredObjects().Added()}) {}

    void Initialize() override {
        const auto saved = loadRecord<DiscoveredObjectsSaveData>(DiscoveredKey);
        const auto& ids = saved ? saved->Data : Configs::TapToBuildBoardObject->PreDiscoveredObjects;
        mode().ReplaceDiscoveredObjects(
            std::make_shared<std::unordered_set<std::string>>(ids.begin(), ids.end()));
    }

    void Trigger() override {
        const auto& ids = *mode().discoveredObjects().Value;
        DiscoveredObjectsSaveData saved;
        saved.Data.assign(ids.begin(), ids.end());
        // A hash set has no fixed order; sorted, equal sets give equal records.
        std::ranges::sort(saved.Data);
        storeRecord(DiscoveredKey, saved);
    }
};

// Discoveries are made by features that run later, so they are paid at the end of the pass, when the set and
// the board are stored. The popup only tells of it.
struct DiscoverySystem final : ICleanupSystem {
    DiscoverySystem() : discoveries_(mode().GetGroup(TapToBuildMatcher::NewDiscovery())) {}

    void Cleanup() override {
        for (TapToBuildEntity& discovery : discoveries_.GetEntities()) {
            discover(discovery.newDiscovery().ObjectId);
            discovery.Destroy();
        }
    }

private:
    void discover(const std::string& id) {
        // Needs findObject() to know the id. Those from TryDiscovery() are taken from a config
        // that it found.
        if (const int reward = findObject(id)->DiscoveryReward; reward > 0)
            ReceiveCurrency(TapToBuildCurrencyType::HardCurrency, "discovery", id, reward);
        const Experts experts = ExpertService::createFromDiscovery(id);
        // Captures copies, because the entity that holds the id is destroyed right after this
        // call, before the delay is over.
        whileOpen().after(Configs::TapToBuildEffects->DiscoveryPopupDelay,
                          [id, experts] { present(id, experts); });
    }

    static void present(const std::string& id, const Experts& experts) {
        announcements().window([id] {
            playSound(Configs::TapToBuildEffects->CloudUnlockAudio);
            CreateModalPopup("DiscoveryPopup").AddVisualAsset(id);
        });
        if (!experts.empty()) announcements().window([experts] { ExpertService::Present(experts); });
    }

    const Group<TapToBuildEntity>& discoveries_;
};

}  // namespace

DiscoveryFeature::DiscoveryFeature() {
    Add<DiscoveryUserDataSystem>();
    Add<DiscoverySystem>();
    addCheat("Discovery", "OpenJournal", [] { CreateGameScreen("DiscoveryMainScreen"); });
}

}  // namespace TapToBuild
