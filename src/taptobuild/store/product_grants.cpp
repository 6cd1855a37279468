/*
 * Gives purchased products at once when a board is loaded, and otherwise notes their ids in the
 * preferences. Loading a board triggers the system that reads the note and gives what it can.
 */
#include "taptobuild/store/product_grants.h"

#include <ranges>

#include "ecs/contexts.h"
#include "framework/saving/player_prefs.h"
#include "taptobuild/ui/mode_views.h"

namespace TapToBuild {

// The ids of the products, each followed by a space.
static constexpr const char* WaitingKey = "TapToBuild.WaitingProducts";

// Appends without looking for duplicates: a product bought twice stands there twice and is given
// twice.
static void keepWaiting(std::string_view id) {
    PlayerPrefs::SetString(WaitingKey, PlayerPrefs::GetString(WaitingKey) + std::string(id) + " ");
}

void ModeProduct::Grant() {
    if (isModeRunning() && mode().hasLoadedBoard())
        give();
    else
        keepWaiting(Id());
}

DeliverWaitingProductsSystem::DeliverWaitingProductsSystem()
    : UnfilteredReactiveSystem(mode(), {TapToBuildMatcher::LoadedBoard().Added()}) {}

static const ModeProduct* productOf(std::string_view id) {
    for (const auto& item : Configs::Iap->Items) {
        // An item of another kind than ModeProduct ends as null too, just like an unknown id.
        if (item && item->Id() == id) return dynamic_cast<const ModeProduct*>(item.get());
    }
    return nullptr;
}

// What this version doesn't know was paid for all the same, and waits on.
void DeliverWaitingProductsSystem::Trigger() {
    const std::string waiting = PlayerPrefs::GetString(WaitingKey);
    if (waiting.empty()) return;
    // The note must go before the loop, since keepWaiting writes to the same key. Deleting it
    // afterwards would lose the products that have to wait on.
    PlayerPrefs::DeleteKey(WaitingKey);
    for (const auto word : std::views::split(waiting, ' ')) {
        const std::string id(word.begin(), word.end());
        // The space after the last id leaves an empty word: "a b " splits into "a", "b" and "".
        if (id.empty()) continue;
        const ModeProduct* product = productOf(id);
        if (!product) logWarning("TapToBuild", "There is no product " + id);
        if (!product || !guarded("TapToBuild", [&] { product->give(); })) keepWaiting(id);
    }
}

}  // namespace TapToBuild
