/*
 * Carries level progress, the purchase against ads, coins and skins from the old preferences into
 * this game's user data and wallet. Four independent systems do this at initialization, and each
 * acts on its own old keys. Level progress is overwritten, while coins and unlocked skins are
 * added to what is already there.
 */
#include "features/game_module/migration.h"

#include "engine/preferences.h"
#include "framework/configs.h"
#include "framework/user_data.h"
#include "framework/wallet.h"
#include "monetization/iap_service.h"

MigrationFeature::MigrationFeature(Contexts&) {
    Add<MigrateMirrowellLevelSystem>();
    Add<MigrateMirrowellNoAdsSystem>();
    Add<MigrateMirrowellWalletSystem>();
    Add<MigrateMirrowellSkinsSystem>();
}

// The old game counted the level being played, this one counts those that are done.
void MigrateMirrowellLevelSystem::Initialize() {
    if (!Preferences::has("LEVEL")) return;
    // An old value of 5 becomes 4 completed levels, and both 1 and 0 become 0.
    const std::int32_t completed = std::max(Preferences::getInt("LEVEL") - 1, 0);
    UserData::Instance().SetInt("Coilvane.CompletedLevels", completed);
    UserData::Instance().SetInt("Coilvane.HighestLevel", completed);
    Preferences::remove("LEVEL");
}

// Its key was there for those who had paid, whatever its value. What can't be given now is tried again.
void MigrateMirrowellNoAdsSystem::Initialize() {
    if (!Preferences::has("NoAds") || !Configs::Iap->NoAds) return;
    if (guarded("Migration", [] { Configs::Iap->NoAds->Grant(); })) Preferences::remove("NoAds");
}

void MigrateMirrowellWalletSystem::Initialize() {
    if (!Preferences::has("Mw_MONEY")) return;
    const float coins = Preferences::getFloat("Mw_MONEY");
    constexpr float most = 2147483648.0f;
    // Converting a float that doesn't fit into an int32 is undefined, so 2147483648 and above are
    // capped at 2147483647 first. Fractions are cut off, 12.9 giving 12, and zero or less adds
    // nothing.
    if (coins > 0) Wallet::Instance().AddCurrency("GC", coins < most ? std::int32_t(coins) : 2147483647);
    Preferences::remove("Mw_MONEY");
}

// What the old game called its items, and what they are called here.
static std::vector<std::pair<std::string, std::string>> convertedSkinIds() {
    // The first skin has a letter behind its number, so it can't come from the loop below.
    std::vector<std::pair<std::string, std::string>> ids{{"SKIN_1A", "snake_skin_1"}};
    const auto add = [&](const std::string& old, int number, const std::string& now, int nowNumber) {
        ids.emplace_back(old + std::to_string(number), now + std::to_string(nowNumber));
    };
    for (int i = 2; i <= 12; ++i) add("SKIN_", i, "snake_skin_", i);
    ids.emplace_back("ACCESORIES_0", "no_accessory");
    for (int i = 1; i <= 12; ++i) add("ACCESORIES_", i, "accessory_", i);
    // Old 0 to 5 become 1 to 6, while 7 to 9 keep their numbers, so no two old backgrounds land on
    // the same new one.
    for (int i = 0; i <= 5; ++i) add("BACKGROUND_", i, "environment_", i + 1);
    for (int i = 7; i <= 9; ++i) add("BACKGROUND_", i, "environment_", i);  // there was no sixth
    return ids;
}

static void migrateUnlocked(const std::vector<std::pair<std::string, std::string>>& ids) {
    static constexpr std::string_view Key = "Coilvane.Skin.Unlocked";
    UserData& data = UserData::Instance();
    std::string unlocked = data.HasKey(Key) ? data.GetString(Key) : "";
    bool isOldPlayer = false;
    for (const auto& [old, now] : ids) {
        if (!Preferences::has(old)) continue;
        isOldPlayer = true;
        // Both sides are wrapped in separators so that whole names are compared. Without them
        // "snake_skin_1" would be found inside "snake_skin_12" and never be added.
        const bool isThere = (", " + unlocked + ", ").find(", " + now + ", ") != std::string::npos;
        // An old value of 0 unlocks nothing, though its key is removed like the others.
        if (Preferences::getInt(old) != 0 && !isThere) unlocked += (unlocked.empty() ? "" : ", ") + now;
        Preferences::remove(old);
    }
    // One old key is enough for the list to be written, even if it's empty. Without any, the saved
    // entry isn't touched.
    if (isOldPlayer) data.SetString(Key, unlocked);
}

void MigrateMirrowellSkinsSystem::Initialize() {
    const auto ids = convertedSkinIds();
    migrateUnlocked(ids);
    for (const auto& [old, type] :
         {std::pair("SHOP_SELECTED_SKIN", "SnakeSkin"), std::pair("SHOP_SELECTED_ACCESORIES", "Accessory"),
          std::pair("SHOP_SELECTED_BACKGROUND", "Environment")}) {
        // The old id is translated through the same table as the unlocked items. A selection that
        // matches none of them writes nothing, and its key goes all the same.
        const std::string selected = Preferences::getText(old);
        for (const auto& [id, now] : ids) {
            if (id == selected)
                UserData::Instance().SetString(std::string("Coilvane.Skin.Selected.") + type, now);
        }
        Preferences::remove(old);
    }
}
