/*
 * Takes over what an older game left in Preferences: level, paid removal of ads, coins, skins and
 * challenges. A step does nothing without its old key, and removes that key once the value has
 * been written in the new form, so a later start does not repeat it. Most steps run before the
 * other main features read the saves; the challenges are moved within ChallengeFeature, and the
 * last step renames keys of this game's own progress.
 */
#include "features/game/migration.h"

#include <sstream>

#include "engine/base/format.h"
#include "engine/base/preferences.h"
#include "features/modes/challenges/challenge_feature.h"
#include "features/modes/challenges/challenge_saves.h"
#include "features/shared/levels/challenge_records.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/settings/coilvane_config.h"
#include "framework/saving/key_migration.h"
#include "framework/saving/user_data.h"
#include "framework/saving/wallet.h"
#include "monetization/iap_service.h"

namespace {

struct MigrateMirrowellLevelSystem final : IInitializeSystem {
    // The old game counted the level being played, this one counts those that are done.
    void Initialize() override {
        if (!Preferences::has("LEVEL")) return;
        // Level 8 being played means 7 completed. A stored 0 or a negative number is treated as
        // level 1 and gives 0.
        const std::int32_t completed = std::max(Preferences::getInt("LEVEL"), 1) - 1;
        UserData::Instance().SetInt(LevelService::CompletedLevelsKey, completed);
        UserData::Instance().SetInt(LevelService::HighestLevelKey, completed);
        // Removed last: if the run ends before this, the next start writes the same numbers again.
        Preferences::remove("LEVEL");
    }
};

struct MigrateMirrowellNoAdsSystem final : IInitializeSystem {
    // Players who had paid have this key, whatever its value. It stays until the product could be given.
    void Initialize() override {
        const auto& product = Configs::Coilvane->NoAdsProduct;
        // Without a configured product the key stays, and the next start tries again.
        if (!Preferences::has("NoAds") || !product) return;
        // A grant that fails leaves the key in place as well, so the purchase is not lost.
        if (guarded("Migration", [&] { product->Grant(); })) Preferences::remove("NoAds");
    }
};

struct MigrateMirrowellWalletSystem final : IInitializeSystem {
    void Initialize() override {
        if (!Preferences::has("Mw_MONEY")) return;
        const float coins = Preferences::getFloat("Mw_MONEY");
        // This is 2 to the power of 31, the first float too large for an int32. The next float
        // below it is 2147483520, which still fits, so the comparison keeps the cast in range;
        // anything larger becomes 2147483647.
        constexpr float most = 2147483648.0f;
        // Fractions are cut off: 12.9 gives 12 coins. Zero, negative amounts and NaN add nothing,
        // but their key still goes.
        if (coins > 0) Wallet::Instance().AddCurrency("GC", coins < most ? std::int32_t(coins) : 2147483647);
        // The coins are added to the balance, not set, so a key left behind would pay them out
        // again at the next start.
        Preferences::remove("Mw_MONEY");
    }
};

// What the old game called its items, and what they are called here.
std::vector<std::pair<std::string, std::string>> convertedSkinIds() {
    // The first skin had a letter after its number, so it stands outside the loop that starts at
    // 2.
    std::vector<std::pair<std::string, std::string>> ids{{"SKIN_1A", "snake_skin_1"}};
    const auto add = [&](const std::string& old, int number, const std::string& now, int nowNumber) {
        ids.emplace_back(old + std::to_string(number), now + std::to_string(nowNumber));
    };
    for (int i = 2; i <= 12; ++i) add("SKIN_", i, "snake_skin_", i);
    ids.emplace_back("ACCESORIES_0", "no_accessory");
    for (int i = 1; i <= 12; ++i) add("ACCESORIES_", i, "accessory_", i);
    // Old backgrounds counted from 0: 0 to 5 become environments 1 to 6. From 7 on the numbers
    // agree, so no two old names share a new one.
    for (int i = 0; i <= 5; ++i) add("BACKGROUND_", i, "environment_", i + 1);
    for (int i = 7; i <= 9; ++i) add("BACKGROUND_", i, "environment_", i);  // there was no sixth
    return ids;
}

void migrateUnlocked(const std::vector<std::pair<std::string, std::string>>& ids) {
    static constexpr std::string_view Key = "Coilvane.Skin.Unlocked";
    UserData& data = UserData::Instance();
    std::string unlocked = data.HasKey(Key) ? data.GetString(Key) : "";
    bool isOldPlayer = false;
    for (const auto& [old, now] : ids) {
        // The key alone marks an old player, even where its value 0 says that the item was still
        // locked.
        if (!Preferences::has(old)) continue;
        isOldPlayer = true;
        // Separators are put around both sides so that whole names are compared. Otherwise
        // "snake_skin_1" would be found inside "snake_skin_12" and never be added.
        const bool isThere = (", " + unlocked + ", ").find(", " + now + ", ") != std::string::npos;
        if (Preferences::getInt(old) != 0 && !isThere) unlocked += (unlocked.empty() ? "" : ", ") + now;
        Preferences::remove(old);
    }
    // Written for old players even if nothing was unlocked; for others the stored list is left
    // alone.
    if (isOldPlayer) data.SetString(Key, unlocked);
}

struct MigrateMirrowellSkinsSystem final : IInitializeSystem {
    void Initialize() override {
        const auto ids = convertedSkinIds();
        migrateUnlocked(ids);
        for (const auto& [old, type] : {std::pair("SHOP_SELECTED_SKIN", "SnakeSkin"),
                                        std::pair("SHOP_SELECTED_ACCESORIES", "Accessory"),
                                        std::pair("SHOP_SELECTED_BACKGROUND", "Environment")}) {
            const std::string selected = Preferences::getText(old);
            for (const auto& [id, now] : ids) {
                // The same table translates the selection. An id that is not in it leaves the
                // selection of this game as it was.
                if (id == selected)
                    UserData::Instance().SetString(std::string("Coilvane.Skin.Selected.") + type, now);
            }
            Preferences::remove(old);
        }
    }
};

// The order is part of the old save: a record holds the state as a number from 0 to 3, which is
// cast to this type.
enum class ChallengeLevelStateEnum { NotReached, Locked, Unlocked, Repeat };

// One challenge as the old game kept it: "1003,3,12".
struct ChallengeLevelState {
    // The number of the level, not the row in the challenge list; keyOfChallenge turns one into
    // the other.
    std::int32_t LevelID;
    ChallengeLevelStateEnum StateEnum;
    // Below 1 means that there is no score.
    std::int32_t Best;
};

// Empty parts in the middle are kept, but a separator at the end adds none: "a||b|" gives "a", ""
// and "b". An empty text gives no parts.
std::vector<std::string> split(const std::string& text, char separator) {
    std::vector<std::string> parts;
    std::istringstream stream(text);
    for (std::string part; std::getline(stream, part, separator);) parts.push_back(std::move(part));
    return parts;
}

std::optional<ChallengeLevelState> parseChallenge(const std::string& record) {
    const std::vector<std::string> fields = split(record, ',');
    std::int32_t numbers[3];
    for (std::size_t i = 0; i < std::size(numbers); ++i) {
        // A missing field is treated like one that is no number: "1003,3" is refused as a whole.
        // Fields after the third are ignored.
        const auto number = i < fields.size() ? parseInteger(fields[i]) : std::nullopt;
        if (!number || !std::in_range<std::int32_t>(*number)) return {};
        numbers[i] = std::int32_t(*number);
    }
    const auto [level, state, best] = numbers;
    // A state outside 0 to 3 becomes NotReached instead of spoiling the record: "1003,7,12" keeps
    // its level and score.
    return ChallengeLevelState{level, ChallengeLevelStateEnum(state >= 0 && state <= 3 ? state : 0), best};
}

// A challenge that could be repeated had been played; without a score it had been lost.
PlayerChallengeSave converted(const ChallengeLevelState& old) {
    PlayerChallengeSave save;
    // The old record has one score, which is taken for both.
    save.ScoreMove = save.ScoreTime = old.Best;
    // Holds for a lost challenge too: "1003,3,12" becomes Completed and "1003,3,0" Failed, both
    // with the reward already claimed.
    save.RewardClaimed = old.StateEnum == ChallengeLevelStateEnum::Repeat;
    switch (old.StateEnum) {
        case ChallengeLevelStateEnum::NotReached: save.State = ChallengeState::Unavailable; break;
        case ChallengeLevelStateEnum::Locked: save.State = ChallengeState::Available; break;
        case ChallengeLevelStateEnum::Unlocked: save.State = ChallengeState::Unlocked; break;
        case ChallengeLevelStateEnum::Repeat:
            save.State = old.Best < 1 ? ChallengeState::Failed : ChallengeState::Completed;
            break;
    }
    return save;
}

// The old game knew a challenge by its level, this one by its row; the normal list is asked first.
std::optional<std::string> keyOfChallenge(std::int32_t level) {
    for (const auto difficulty : {ChallengeDifficulty::Normal, ChallengeDifficulty::Hard}) {
        const std::vector<ChallengeConfig>& rows = Configs::ChallengeLevels->of(difficulty);
        // The level number is taken out of each row's name. If the fourth row matches, the key is
        // built from index 3 and the list's difficulty.
        const auto row = std::ranges::find(rows, level, [](const ChallengeConfig& each) {
            return LevelService::SplitLevelName(each.LevelName).level;
        });
        if (row != rows.end()) return getChallengeDataPath(int(row - rows.begin()), difficulty);
    }
    return {};
}

// A record that can't be read, or whose level is no challenge any more, is lost alone.
struct MigrateMirrowellChallengesSystem final : IInitializeSystem {
    // The lives of challenges need no moving: they are stored under the keys that they always had.
    void Initialize() override {
        static constexpr std::string_view OldKey = "CHALLENGE_LEVELS_V2_1";
        if (!Preferences::has(OldKey)) return;
        for (const std::string& record : split(Preferences::getText(OldKey), '|')) migrate(record);
        // The whole list goes after one pass, including records that were only logged.
        Preferences::remove(OldKey);
    }

private:
    void migrate(const std::string& record) {
        const std::optional<ChallengeLevelState> old = parseChallenge(record);
        if (!old) return logWarning("Migration", format("Could not read challenge record \"{0}\"", record));
        const std::optional<std::string> key = keyOfChallenge(old->LevelID);
        if (!key)
            return logWarning("Migration", format("Could not migrate challenge level {0}", old->LevelID));
        // Progress already saved under the new key wins over the old record. So does the first of
        // two records for the same level.
        if (!UserData::Instance().HasKey(*key)) UserData::Instance().SetObject(*key, converted(*old));
    }
};

// Earlier versions of this game kept the player's progress under other keys.
struct MoveProgressSystem final : IInitializeSystem {
    void Initialize() override {
        moveStoredValues({{"Game.CompletedLevels", LevelService::CompletedLevelsKey},
                          {"Game.HighestLevel", LevelService::HighestLevelKey}});
    }
};

}  // namespace

MigrationFeature::MigrationFeature() {
    Add<MigrateMirrowellLevelSystem>();
    Add<MigrateMirrowellNoAdsSystem>();
    Add<MigrateMirrowellWalletSystem>();
    Add<MigrateMirrowellSkinsSystem>();
    // Placed inside ChallengeFeature, which the main features add later: the challenges are set up
    // by then, and its own migration still comes after and sees the converted saves.
    Insert<MigrateMirrowellChallengesSystem>({.in = SystemClass::of<ChallengeFeature>(),
                                              .after = SystemClass::of<InitializeChallengeSystem>(),
                                              .before = SystemClass::of<ChallengeUserDataMigrationSystem>()});
    Add<MoveProgressSystem>();
}
