/*
 * Works on the skin entities of the Game context and on the id lists in the user data. Queries
 * walk through the entities with a filter and return skin data sorted by unlock order. Changes set
 * flags and components, and the systems that watch these save and report them. A stored list is
 * read whole, changed and written whole, and repeated ids disappear in the writing.
 */
#include "features/shared/skins/skin_service.h"

#include "components/app.h"
#include "components/game.h"
#include "ecs/contexts.h"
#include "features/shared/skins/skin_config.h"
#include "framework/helpers/text_helpers.h"
#include "framework/helpers/text_list.h"
#include "framework/saving/user_data.h"

using Skins = SkinService::Skins;

GameEntity* SkinService::find(const std::string& id) { return GetEntityWithSkinId(game(), id); }

GameEntity* SkinService::worn(const std::string& type) {
    const GameEntity* selection = GetEntityWithSkinSelected(game(), type);
    // Null has two causes: no choice for this type, or a chosen id that no skin has.
    return selection ? find(selection->skinSelected().Id) : nullptr;
}

void SkinService::unlock(GameEntity& skin) {
    skin.isSkinUnlocked(true);
    // The saving system for this flag may write the same id again; storeIds keeps it once.
    storeId(SkinUnlockedKey(), skin.skinId().Value, true);
}

void SkinService::select(const GameEntity& skin, const std::string& method) {
    const std::string& type = skin.skinType().Value;
    GameEntity* selection = GetEntityWithSkinSelected(game(), type);
    // The selection of a type is reused, so that a new choice replaces the old one and doesn't
    // stand beside it.
    if (!selection) selection = &game().CreateEntity();
    selection->ReplaceSkinSelected(type, skin.skinId().Value, method);
}

void SkinService::grant(GameEntity& skin, const std::string& method) {
    unlock(skin);
    select(skin, method);
    skin.isSkinSeen(true);
}

// --- queries ---

static Skins byUnlockOrder(Skins skins) {
    // Stable, so skins with equal orders keep the order in which the entities came.
    std::ranges::stable_sort(skins, {}, [](const auto& skin) { return skin->UnlockOrder; });
    return skins;
}

static bool isLocked(const GameEntity& skin, SkinUnlockType type) {
    return !skin.isSkinUnlocked() && skin.skinUnlockType().Value == type;
}

// The filter has to be set, as calling an empty one throws; the overload with a type accepts an
// empty one.
Skins SkinService::GetSkins(const Filter& filter) {
    Skins found;
    for (const GameEntity& skin : game().GetEntities(GameMatcher::SkinId())) {
        if (filter(skin)) found.push_back(skin.skinData().Value);
    }
    return byUnlockOrder(std::move(found));
}

Skins SkinService::GetSkins(const std::string& skinType, const Filter& filter) {
    return GetSkins([&](const GameEntity& skin) {
        return skin.skinType().Value == skinType && (!filter || filter(skin));
    });
}

Skins SkinService::GetLockedSkins(SkinUnlockType unlockType) {
    return GetLockedSkins(unlockType, [](const GameEntity& skin) { return !skin.isSkinUnlockable(); });
}

Skins SkinService::GetLockedSkins(SkinUnlockType unlockType, const Filter& filter) {
    return GetSkins([&](const GameEntity& skin) { return isLocked(skin, unlockType) && filter(skin); });
}

// Unlike the first query, this one includes skins flagged as unlockable.
Skins SkinService::GetLockedSkins(const std::string& skinType, SkinUnlockType unlockType) {
    return GetSkins(skinType, [&](const GameEntity& skin) { return isLocked(skin, unlockType); });
}

// Ids without a skin are skipped, and an id given twice yields its skin twice.
Skins SkinService::GetLockedSkins(const Ids& skinIds, SkinUnlockType unlockType) {
    Skins found;
    for (const std::string& id : skinIds) {
        const GameEntity* skin = find(id);
        if (skin && isLocked(*skin, unlockType)) found.push_back(skin->skinData().Value);
    }
    return byUnlockOrder(std::move(found));
}

Skins SkinService::GetUnlockedSkins(const std::string& skinType, SkinUnlockType unlockType) {
    return GetSkins(skinType, [&](const GameEntity& skin) {
        return skin.isSkinUnlocked() && skin.skinUnlockType().Value == unlockType;
    });
}

Skins SkinService::GetAllSkinsByType(SkinUnlockType unlockType) {
    return GetSkins([&](const GameEntity& skin) { return skin.skinUnlockType().Value == unlockType; });
}

std::vector<std::string> SkinService::GetSkinTypes() {
    std::vector<std::string> types;
    for (const GameEntity& skin : game().GetEntities(GameMatcher::SkinType())) {
        if (std::ranges::find(types, skin.skinType().Value) == types.end())
            types.push_back(skin.skinType().Value);
    }
    return types;
}

std::int32_t SkinService::GetSkinUnlockOrder(const std::string& skinId) {
    const std::string& setting = Configs::Skin->SkinUnlockOrder;
    if (setting.empty()) return -1;
    // Positions count from 0: in "a,b,c" the skin c gets 2.
    const std::vector<std::string> order = splitAt(',', setting);
    const auto found = std::ranges::find(order, skinId);
    return found == order.end() ? -1 : std::int32_t(found - order.begin());
}

// --- what is stored ---

std::string SkinService::key(const std::string& ending) {
    // The game's name is part of each key, so an active game entity must exist before a key is
    // built.
    return app().activeGameEntity()->game().GameName + ".Skin." + ending;
}

SkinService::Ids SkinService::storedIds(const std::string& key) {
    Ids ids = splitAt(',', UserData::Instance().GetString(key));
    // storeIds puts a space after each comma, which would otherwise stay at the front of the next
    // id.
    for (std::string& id : ids) id = std::string(trimmed(id));
    return ids;
}

void SkinService::storeIds(const std::string& key, const Ids& ids) {
    std::string text;
    for (auto id = ids.begin(); id != ids.end(); ++id) {
        // Searches the ids before this one: in a, b, a the third finds the first and is skipped.
        // The very first can't be a repeat, so the text never begins with a separator.
        if (std::find(ids.begin(), id, *id) != id) continue;
        text += id == ids.begin() ? *id : ", " + *id;
    }
    UserData::Instance().SetString(key, text);
}

void SkinService::storeId(const std::string& key, const std::string& id, bool isListed) {
    Ids ids = storedIds(key);
    // Adding doesn't look for the id first, as storeIds drops repeats; removing takes out each
    // copy.
    if (isListed)
        ids.push_back(id);
    else
        std::erase(ids, id);
    storeIds(key, ids);
}
