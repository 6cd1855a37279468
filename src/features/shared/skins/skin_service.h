// What the game asks about skins, and how it gives one to the player.
//
//     if (GameEntity* skin = SkinService::find("snake_skin_15")) SkinService::unlock(*skin);
//     SkinService::grant(skin, SkinSelectionMethod::Manual);        unlocks it and puts it on
//
// Every skin is an entity of the Game context. Saves, prices, markers and reports follow from its flags.
#pragma once

#include "features/shared/skins/skin_data.h"

class GameEntity;

// How a skin came to be worn. These texts are reported.
struct SkinSelectionMethod {
    static constexpr const char* Startup = "Startup";
    static constexpr const char* Automatic = "Automatic";
    static constexpr const char* Manual = "Manual";
};

struct SkinService {
    using Skins = std::vector<std::shared_ptr<SkinData>>;
    using Filter = std::function<bool(const GameEntity&)>;
    using Ids = std::vector<std::string>;

    static GameEntity* find(const std::string& id);    // none for an id that no skin has
    static GameEntity* worn(const std::string& type);  // none while nothing of that type is chosen

    // Stored at once, so that it is saved together with whatever has paid for it.
    static void unlock(GameEntity& skin);
    // Also a locked one can be worn.
    static void select(const GameEntity& skin, const std::string& method);
    static void grant(GameEntity& skin, const std::string& method);

    // All answers are sorted by unlock order. The first query leaves out skins that were earned and let go.
    static Skins GetLockedSkins(SkinUnlockType unlockType);
    static Skins GetLockedSkins(SkinUnlockType unlockType, const Filter& filter);
    static Skins GetLockedSkins(const std::string& skinType, SkinUnlockType unlockType);
    static Skins GetLockedSkins(const Ids& skinIds, SkinUnlockType unlockType);
    static Skins GetUnlockedSkins(const std::string& skinType, SkinUnlockType unlockType);
    // Locked or not.
    static Skins GetAllSkinsByType(SkinUnlockType unlockType);
    static Skins GetSkins(const Filter& filter);
    static Skins GetSkins(const std::string& skinType, const Filter& filter = {});

    static std::vector<std::string> GetSkinTypes();
    static std::int32_t GetSkinUnlockOrder(const std::string& skinId);  // -1 when the setting doesn't list it

    // Where the player's progress keeps them.
    static std::string SkinSeenKey() { return key("Seen"); }
    static std::string SkinUnlockedKey() { return key("Unlocked"); }
    static std::string SkinUnlockableKey() { return key("Unlockable"); }
    static std::string SkinProgressKey() { return key("Progress"); }
    static std::string PreviousSkinProgressKey() { return key("Progress.PreviousSkin"); }
    static std::string CurrentSkinProgressKey() { return key("Progress.CurrentSkin"); }
    static std::string SelectedSkinKey(const std::string& type) { return key("Selected." + type); }
    static std::string PreviousSelectedSkinKey(const std::string& type) {
        return key("PreviousSelected." + type);
    }
    static std::string GetSkinUnlockTimeKey(const std::string& id) { return key("UnlockTime." + id); }
    static std::string key(const std::string& ending);

    static Ids GetSeenSkinsSave() { return storedIds(SkinSeenKey()); }
    static Ids GetUnlockedSkinsSave() { return storedIds(SkinUnlockedKey()); }
    static Ids GetUnlockableSkinsSave() { return storedIds(SkinUnlockableKey()); }

    // Lists of ids are stored as "a, b, c". Empty entries and ids of skins that are gone stay in them.
    static Ids storedIds(const std::string& key);
    static void storeIds(const std::string& key, const Ids& ids);  // each once
    static void storeId(const std::string& key, const std::string& id, bool isListed);
};
