/*
 * Carries skins from one run to the next through the stored user data. Migration has to come
 * first, because loading reads the current keys alone. Loading then turns stored ids, times and
 * the percentage into components, and a component that changes is written back under its key.
 * Migration and loading both look through the skin entities, so these must exist before either
 * runs.
 */
#include "features/shared/skins/skin_saves.h"

#include "engine/base/format.h"
#include "engine/base/preferences.h"
#include "features/shared/skins/skin_service.h"
#include "framework/saving/key_migration.h"
#include "framework/saving/stored_values.h"
#include "framework/saving/user_data.h"

static UserData& store() { return UserData::Instance(); }

static void logDamaged(const std::string& key) {
    logWarning("Skins", "What is stored under " + key + " can't be used");
}

// --- older keys ---

static std::string oldKey(const std::string& ending) { return "Game.Skin." + ending; }

// Old ids come first, then the current ones, and storeIds drops the repeats: old "a, b" and
// current "b, c" become "a, b, c". The old key is deleted last, once its ids are stored under the
// new one. The answer tells whether there was an old list.
static bool mergeOldList(const std::string& ending) {
    if (!store().HasKey(oldKey(ending))) return false;
    SkinService::Ids ids = SkinService::storedIds(oldKey(ending));
    std::ranges::copy(SkinService::storedIds(SkinService::key(ending)), std::back_inserter(ids));
    SkinService::storeIds(SkinService::key(ending), ids);
    store().DeleteKey(oldKey(ending));
    return true;
}

// A value that this version has stored is newer than the old key's.
static void takeOldValue(const std::string& ending) {
    if (!store().HasKey(oldKey(ending))) return;
    if (store().HasKey(SkinService::key(ending)))
        store().DeleteKey(oldKey(ending));
    else
        moveStoredValue(oldKey(ending), SkinService::key(ending));
}

static void takeOldProgress() {
    const std::string from = oldKey("Progress"), to = SkinService::SkinProgressKey();
    if (!store().HasKey(from)) return;
    const std::int32_t old = store().GetInt(from);
    // The larger percentage wins: old 40 and current 25 give 40. Without a current value GetInt
    // answers with the old one, so that is kept.
    store().SetInt(to, std::max(old, store().GetInt(to, old)));
    store().DeleteKey(from);
}

// The wait for a skin begins with the first start that knows it. It is never longer than whole: the clock may
// have been ahead then.
static void startUnlockTimes() {
    for (const auto& skin : SkinService::GetAllSkinsByType(SkinUnlockType::Time)) {
        const std::string key = SkinService::GetSkinUnlockTimeKey(skin->Id);
        // For Time skins the unlock order is the wait in seconds, so this is the latest moment at
        // which it may end.
        const std::int64_t whole = (Clock::utcNow() + TimeSpan::ofSeconds(skin->UnlockOrder)).ticks();
        const std::string stored = Preferences::getText(key);
        // With a wait of 3600 seconds at 12:00, a stored 12:30 stays and a stored 15:00 becomes
        // 13:00. Text that isn't a number counts as 0 and is left for loadUnlockTimes to deal
        // with.
        if (stored.empty() || parseInteger(stored).value_or(0) > whole) store().SetString(key, toText(whole));
    }
}

static void forgetProgressOfOwnedSkins() {
    // Has to run after the lists are merged and the progress keys moved, or it would miss what is
    // still under the old names.
    const SkinService::Ids owned = SkinService::GetUnlockedSkinsSave();
    for (const std::string& key :
         {SkinService::PreviousSkinProgressKey(), SkinService::CurrentSkinProgressKey()}) {
        if (store().HasKey(key) && std::ranges::find(owned, store().GetString(key)) != owned.end())
            store().DeleteKey(key);
    }
}

void SkinsUserDataMigrationSystem::Initialize() {
    mergeOldList("Unlocked");
    mergeOldList("Seen");
    if (mergeOldList("Unlockable")) {
        takeOldValue("Progress.PreviousSkin");
        takeOldValue("Progress.CurrentSkin");
    }
    takeOldProgress();
    for (const std::string& type : SkinService::GetSkinTypes()) {
        takeOldValue("PreviousSelected." + type);
        takeOldValue("Selected." + type);
    }
    startUnlockTimes();
    forgetProgressOfOwnedSkins();
}

// --- loading ---

static void loadFlags(const SkinService::Ids& ids, void (GameEntity::*flag)(bool)) {
    for (const std::string& id : ids) {
        // Ids without a skin are skipped but stay in the stored list. The flag is set and never
        // cleared, so an id absent from the list changes nothing.
        if (GameEntity* skin = SkinService::find(id)) (skin->*flag)(true);
    }
}

// A time that can't be read has passed: the player may have waited long enough already.
static void loadUnlockTimes() {
    const std::int64_t latest = DateTime(9999, 12, 31).ticks();
    for (const auto& skin : SkinService::GetAllSkinsByType(SkinUnlockType::Time)) {
        const std::string key = SkinService::GetSkinUnlockTimeKey(skin->Id);
        // Unreadable text becomes -1 and so takes the same path as a time out of range: it is
        // logged and replaced by 0.
        std::int64_t ticks = parseInteger(store().GetString(key)).value_or(-1);
        if (ticks < 0 || ticks > latest) {
            logDamaged(key);
            ticks = 0;
        }
        SkinService::find(skin->Id)->ReplaceSkinUnlockTime(DateTime(ticks, DateKind::Universal));
    }
}

static void loadProgress() {
    const std::string previous = store().GetString(SkinService::PreviousSkinProgressKey());
    // An id that no skin has leaves the component as it is, while the percentage below is replaced
    // in each case: 130 is logged and loaded as 100.
    if (SkinService::find(previous)) game().ReplaceSkinProgressPreviousSkin(previous);
    const std::string current = store().GetString(SkinService::CurrentSkinProgressKey());
    if (SkinService::find(current)) game().ReplaceSkinProgressCurrentSkin(current);
    const std::int32_t percent = store().GetInt(SkinService::SkinProgressKey());
    if (percent < 0 || percent > 100) logDamaged(SkinService::SkinProgressKey());
    game().ReplaceSkinProgress(std::clamp(percent, 0, 100));
}

static const GameEntity* skinToWear(const std::string& type) {
    const std::string key = SkinService::SelectedSkinKey(type), id = store().GetString(key);
    const GameEntity* stored = SkinService::find(id);
    // The stored skin needn't be unlocked, but it must be of this type and not disabled. Failing
    // that, the first unlocked skin of the type is taken.
    if (stored && stored->skinType().Value == type &&
        stored->skinUnlockType().Value != SkinUnlockType::Disabled)
        return stored;
    if (!id.empty()) logDamaged(key);
    for (const GameEntity& skin : game().GetEntities(GameMatcher::SkinId())) {
        if (skin.isSkinUnlocked() && skin.skinType().Value == type) return &skin;
    }
    return nullptr;
}

static void loadSelection(const std::string& type) {
    const GameEntity* worn = skinToWear(type);
    // The type then gets no selection, and SkinGameService answers with its defaults.
    if (!worn) return;
    SkinService::select(*worn, SkinSelectionMethod::Startup);

    // A stored choice that differs from the last reported one stays different here, so that
    // TrackSkinSelectedSystem can still report the change. If no skin has the reported id, the
    // worn one takes its place and there is nothing to report.
    const GameEntity* reported =
        SkinService::find(store().GetString(SkinService::PreviousSelectedSkinKey(type)));
    GameEntity* previous = GetEntityWithSkinPreviousSelected(game(), type);
    if (!previous) previous = &game().CreateEntity();
    previous->ReplaceSkinPreviousSelected(type, (reported ? reported : worn)->skinId().Value);
}

void SkinsUserDataLoadedSystem::Initialize() {
    OnUserDataLoaded();
    store().Loaded += {this, &SkinsUserDataLoadedSystem::OnUserDataLoaded};
}

void SkinsUserDataLoadedSystem::TearDown() {
    // Without this the event would still call the system after it has ended.
    store().Loaded -= {this, &SkinsUserDataLoadedSystem::OnUserDataLoaded};
}

void SkinsUserDataLoadedSystem::OnUserDataLoaded() {
    loadFlags(SkinService::GetSeenSkinsSave(), &GameEntity::isSkinSeen);
    loadFlags(SkinService::GetUnlockedSkinsSave(), &GameEntity::isSkinUnlocked);
    loadFlags(SkinService::GetUnlockableSkinsSave(), &GameEntity::isSkinUnlockable);
    loadUnlockTimes();
    loadProgress();
    // Comes after the unlocked flags, which skinToWear searches when the stored choice can't be
    // used.
    for (const std::string& type : SkinService::GetSkinTypes()) loadSelection(type);
}

// --- saving ---

// What the start makes of the skins is stored with what was stored of them before.
SkinSavesFeature::SkinSavesFeature() {
    using Skin = const GameEntity&;
    // The savers are plain function pointers, so the lambdas below can't capture anything and
    // reach the store through static functions.
    const auto add = [this](const Matcher<GameEntity>& component, void (*save)(Skin)) {
        Add<StoredValue>(game(), component, nullptr, save);
    };
    add(GameMatcher::SkinSeen(), [](Skin skin) {
        // Passing the flag's present state means that clearing it takes the id out of the list
        // again.
        SkinService::storeId(SkinService::SkinSeenKey(), skin.skinId().Value, skin.isSkinSeen());
    });
    add(GameMatcher::SkinUnlocked(), [](Skin skin) {
        SkinService::storeId(SkinService::SkinUnlockedKey(), skin.skinId().Value, skin.isSkinUnlocked());
    });
    add(GameMatcher::SkinUnlockable(), [](Skin skin) {
        SkinService::storeId(SkinService::SkinUnlockableKey(), skin.skinId().Value, skin.isSkinUnlockable());
    });
    add(GameMatcher::SkinUnlockTime(), [](Skin skin) {
        store().SetString(SkinService::GetSkinUnlockTimeKey(skin.skinId().Value),
                          toText(skin.skinUnlockTime().Value.ticks()));
    });
    add(GameMatcher::SkinSelected(), [](Skin choice) {
        store().SetString(SkinService::SelectedSkinKey(choice.skinSelected().Type), choice.skinSelected().Id);
    });
    add(GameMatcher::SkinPreviousSelected(), [](Skin choice) {
        const SkinPreviousSelectedComponent& previous = choice.skinPreviousSelected();
        store().SetString(SkinService::PreviousSelectedSkinKey(previous.Type), previous.Id);
    });
    add(GameMatcher::SkinProgressPreviousSkin(), [](Skin holder) {
        store().SetString(SkinService::PreviousSkinProgressKey(), holder.skinProgressPreviousSkin().Value);
    });
    add(GameMatcher::SkinProgressCurrentSkin(), [](Skin holder) {
        store().SetString(SkinService::CurrentSkinProgressKey(), holder.skinProgressCurrentSkin().Value);
    });
    add(GameMatcher::SkinProgress(),
        [](Skin holder) { store().SetInt(SkinService::SkinProgressKey(), holder.skinProgress().Value); });
}
