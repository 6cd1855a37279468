/*
 * Turns changes of skin components into analytics events. A skin that gets its unlocked flag
 * passes the filter and is reported with its price; if no locked skin is left then, the event for
 * the end of the content follows. For what is worn, the chosen id of each type is compared with
 * the one remembered in a second component, so only a difference is sent.
 */
#include "features/shared/skins/skin_reports.h"

#include "engine/base/format.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/skins/skin_config.h"
#include "features/shared/skins/skin_service.h"
#include "framework/reports/tracking.h"
#include "framework/saving/wallet.h"

void TrackSkinSelectorButton() { logDebug("Skins", "TrackSkinSelectorButton"); }
void TrackInstagramSkinButton() { logDebug("Skins", "TrackInstagramSkinButton"); }

// What the skin has just cost. It counts as owned already, so the price is that of one skin fewer.
static std::int32_t GetSkinCost(const SkinData& skin) {
    // For these skins the unlock order field holds the price itself.
    if (skin.UnlockType == SkinUnlockType::Buy) return skin.UnlockOrder;
    if (skin.UnlockType != SkinUnlockType::Money) return 0;
    // Only unlocked Money skins of the same type are counted. With the third one just unlocked,
    // owned is 3 and the price is priceWith(2).
    const auto owned = std::int32_t(SkinService::GetUnlockedSkins(skin.Type(), skin.UnlockType).size());
    return Configs::Skin->priceWith(owned - 1);
}

static void TrackSkinUnlocked(const SkinData& skin) {
    using enum SkinUnlockType;
    const SkinUnlockType way = skin.UnlockType;
    logDebug("Skins", format("TrackSkinUnlocked({0}, {1}, {2})", skin.Type(), skin.Id,
                             LevelService::CompletedLevels() + 1));
    track("skin_unlocked", 2,
          {{"id", skin.Type() + "_" + skin.Id},
           {"skin_type", skin.Type()},
           {"skinId", skin.Id},
           {"purchase_type", enumName(enumNames(way), std::int64_t(way))},
           {"unlock_value", skin.UnlockOrder},
           {"method", way == Money || way == Progress || way == Chest ? "random" : "specific"},
           {"balance", Wallet::Instance().GetBalance("GC")},
           {"cost", GetSkinCost(skin)}});
}

static void TrackAllSkinsUnlocked() {
    logDebug("Skins", format("TrackAllSkinsUnlocked(at level: {0})", LevelService::CompletedLevels()));
    track("progression_funnel", 1, {{"All_Skins_Unlocked", "end_of_content"}});
}

static void TrackSkinSelected(const SkinSelectedComponent& choice) {
    logDebug("Skins", format("TrackSkinSelected({0}, {1}, {2}, {3})", choice.Type, choice.Id,
                             LevelService::CompletedLevels() + 1, choice.Method));
    track("skin_selected", 1,
          {{"id", choice.Type + "_" + choice.Id},
           {"skin_type", choice.Type},
           {"skinId", choice.Id},
           {"method", choice.Method}});
}

TrackSkinUnlockedSystem::TrackSkinUnlockedSystem()
    : ReactiveSystem(game(), {GameMatcher::SkinUnlocked().Added()}) {}

bool TrackSkinUnlockedSystem::Filter(GameEntity& skin) {
    // The data is required because Execute reads it without a check.
    return skin.isSkinUnlocked() && !skin.isSkinInitializing() && skin.hasSkinData();
}

void TrackSkinUnlockedSystem::Execute(Entities skins) {
    for (const GameEntity& skin : skins) TrackSkinUnlocked(*skin.skinData().Value);
    // Asked once after the whole batch, so two last skins unlocked together give two unlock events
    // but one for the end.
    const auto isLocked = [](const GameEntity& skin) { return !skin.isSkinUnlocked(); };
    if (SkinService::GetSkins(isLocked).empty()) TrackAllSkinsUnlocked();
}

TrackSkinSelectedSystem::TrackSkinSelectedSystem()
    : ReactiveSystem(game(), {GameMatcher::SkinChangedTrackRequest().Added()}) {}

void TrackSkinSelectedSystem::Execute(Entities requests) {
    // Nothing in a request is read: several at once lead to a single comparison.
    for (GameEntity& request : requests) request.isDestroyed(true);
    TrackPending();
}

void TrackSkinSelectedSystem::TrackPending() {
    for (const GameEntity& selection : game().GetEntities(GameMatcher::SkinSelected())) {
        const SkinSelectedComponent& choice = selection.skinSelected();
        GameEntity* previous = GetEntityWithSkinPreviousSelected(game(), choice.Type);
        // The first choice of a type is remembered without a report, as there is nothing to
        // compare it with.
        if (!previous) {
            game().CreateEntity().AddSkinPreviousSelected(choice.Type, choice.Id);
        } else if (previous->skinPreviousSelected().Id != choice.Id) {
            // Remembered along with the report, so the next request finds equal ids. Going from A
            // to B and back to A between two requests reports nothing.
            previous->ReplaceSkinPreviousSelected(choice.Type, choice.Id);
            TrackSkinSelected(choice);
        }
    }
}
