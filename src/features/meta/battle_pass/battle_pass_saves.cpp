/*
 * Keeps the state of a pass in the player prefs and rebuilds it from there. A table names the key,
 * the component and the way to read and write each value; loading, storing at once and the save
 * feature all walk this same table. After reading, the load completes the dates, climbs levels
 * that are already paid for and derives the reward states last, because they depend on the level.
 * Rewards have keys of their own and are stored one by one.
 */
#include "features/meta/battle_pass/battle_pass_saves.h"

#include "features/meta/battle_pass/battle_pass_service.h"
#include "framework/saving/player_prefs.h"
#include "framework/saving/stored_values.h"

namespace {

using Pass = BattlePassEntity;
using Key = const std::string&;

// The place in each key takes the pass's id, so seasons don't share values. The first key is used
// by the table and by forgetMainScreenSeen, which must mean the same entry.
constexpr const char *MainScreenSeenKey = "{0}_WasMainScreenSeenKey",
                     *LateReturnKey = "BattlePass.{0}.LateReturn",
                     *StartSeenAheadKey = "BattlePass.{0}.StartSeenAhead";
constexpr std::int32_t MostTokens = std::numeric_limits<std::int32_t>::max();
// Only a clock that is wrong stands before 2024, and no calendar goes beyond the last second.
constexpr std::int64_t FirstSecond = 1'704'067'200, LastSecond = 200'000'000'000;

void logDamage(Key key) {
    logWarning("BattlePass", "The stored value " + key + " makes no sense and is dropped");
}

// Wherever storedCount has no value to give, the caller's fallback takes its place, so loading
// goes on.
std::int32_t readUpTo(Key key, std::int32_t highest, std::int32_t fallback) {
    return storedCount(key, highest).value_or(fallback);
}

bool readFlag(Key key) { return readUpTo(key, 1, 0) == 1; }

// Seconds since 1970; 0 is none.
std::int64_t readMoment(Key key) {
    // A missing key is normal and stays silent; only a value that is there and makes no sense is
    // logged.
    if (!PlayerPrefs::HasKey(key)) return 0;
    // The default of -1 lies outside both accepted ranges, so it is treated as damage and not as
    // "none".
    const std::int64_t seconds = PlayerPrefs::GetLong(key, -1);
    if (seconds == 0 || (seconds >= FirstSecond && seconds < LastSecond)) return seconds;
    logDamage(key);
    return 0;
}

// Earlier versions kept local time, as a number of seconds.
void loadPurchaseDate(Pass& pass, Key key) {
    if (!PlayerPrefs::HasKey(key)) return;
    const std::optional<DateTime> date = DateTime::parse(PlayerPrefs::GetString(key));
    // Text is tried first, the older number only when it can't be parsed. A default date after
    // both attempts means that neither worked.
    const DateTime bought = date ? *date : PlayerPrefs::GetDateTime(key).withKind(DateKind::Local);
    if (bought == DateTime()) return logDamage(key);
    // Both forms end up in universal time, the kind in which a new purchase is dated.
    pass.ReplaceBattlePassTokensBoosterPurchaseDate(bought.toUniversal());
}

// For components that are mere marks: they are written when present, and an absent one leaves the
// stored value alone.
void storeTruth(const Pass&, Key key) { PlayerPrefs::SetBool(key, true); }

// Plain function pointers let the table be constexpr, so the lambdas in it can't capture; pass and
// key arrive as arguments.
struct SavedValue {
    const char* key;  // with a place for the pass's id
    const Matcher<Pass>& (*component)();
    void (*load)(Pass&, Key);
    void (*store)(const Pass&, Key);
    // Set where absence is itself the news. A season that is no longer active has to be written as
    // false, or the old true would stay.
    bool isStoredWhenAbsent = false;

    std::string keyOf(const Pass& pass) const { return format(key, idOf(pass)); }
    void write(const Pass& pass) const {
        if (isStoredWhenAbsent || component().Matches(pass)) store(pass, keyOf(pass));
    }
};

// clang-format off
constexpr SavedValue SavedValues[] = {
    {"BattlePass.{0}.Level", BattlePassMatcher::BattlePassLevel,
     [](Pass& pass, Key key) {
         // A season that an update has shortened leaves its players at the top.
         const std::int32_t level = readUpTo(key, MostTokens, configOf(pass).InitialBattlePassLevel);
         // The count itself is a valid level, meaning that all steps have been climbed. A stored
         // 12 on a track cut to 10 becomes 10.
         pass.ReplaceBattlePassLevel(std::clamp(level, 0, configOf(pass).levelCount()));
     },
     [](const Pass& pass, Key key) { PlayerPrefs::SetInt(key, levelOf(pass)); }},
    {"{0}_TokenAmount", BattlePassMatcher::BattlePassTokenAmount,
     [](Pass& pass, Key key) {
         pass.ReplaceBattlePassTokenAmount(readUpTo(key, MostTokens, 0));
         // Both amounts are made equal, so that loading doesn't leave a difference that looks like
         // tokens just won.
         pass.ReplaceBattlePassPreviousTokenAmount(pass.battlePassTokenAmount().Value);
     },
     [](const Pass& pass, Key key) { PlayerPrefs::SetInt(key, pass.battlePassTokenAmount().Value); }},
    {"BattlePass.{0}.Start", BattlePassMatcher::BattlePassPlayerStartDate,
     [](Pass& pass, Key key) { if (const auto start = readMoment(key)) pass.ReplaceBattlePassPlayerStartDate(start); },
     [](const Pass& pass, Key key) { PlayerPrefs::SetLong(key, pass.battlePassPlayerStartDate().Value); }},
    {"BattlePass.{0}.End", BattlePassMatcher::BattlePassPlayerEndDate,
     [](Pass& pass, Key key) { if (const auto end = readMoment(key)) pass.ReplaceBattlePassPlayerEndDate(end); },
     [](const Pass& pass, Key key) { PlayerPrefs::SetLong(key, pass.battlePassPlayerEndDate().Value); }},
    // The dates decide whether a season runs. This one tells whether its end has been reported.
    {"BattlePass.{0}.WasActiveLastSession", BattlePassMatcher::BattlePassActive,
     [](Pass& pass, Key key) { pass.wasBattlePassActiveLastSession(readUpTo(key, 1, 1) == 1); },
     [](const Pass& pass, Key key) { PlayerPrefs::SetBool(key, pass.isBattlePassActive()); }, true},
    {"BattlePass.{0}.AllRewardsClaimed", BattlePassMatcher::BattlePassAllRewardsClaimed,
     [](Pass& pass, Key key) { pass.areBattlePassAllRewardsClaimed(readFlag(key)); }, storeTruth},
    {"{0}_AllRewardsIapPurchased", BattlePassMatcher::BattlePassGetAllRewardsIapPurchased,
     [](Pass& pass, Key key) { if (readFlag(key)) pass.isBattlePassGetAllRewardsIapPurchased(true); }, storeTruth},
    {"{0}_TokensBoosterPurchaseDate", BattlePassMatcher::BattlePassTokensBoosterPurchaseDate,
     loadPurchaseDate,
     [](const Pass& pass, Key key) { PlayerPrefs::SetString(key, pass.battlePassTokensBoosterPurchaseDate().Value.text()); }},
    {MainScreenSeenKey, BattlePassMatcher::BattlePassScreenSeen,
     [](Pass& pass, Key key) { if (readFlag(key)) pass.isBattlePassScreenSeen(true); }, storeTruth},
    {"{0}_WasLastChanceSeenKey", BattlePassMatcher::BattlePassLastChanceSeen,
     [](Pass& pass, Key key) { if (readFlag(key)) pass.isBattlePassLastChanceSeen(true); }, storeTruth},
};
// clang-format on

std::string stateKeyOf(const BattlePassEntity& reward) {
    // The number of the track is part of the key, so changing the order of BattlePassTrackType
    // would hand stored states to the other track.
    return format("BattlePass.{0}.{1}.Reward.{2}.State", idOf(reward),
                  std::int32_t(reward.battlePassType().Value), reward.battlePassRewardLevel().Value);
}

// Where a reward's own value is lost or was never written, the level of the pass still tells that it can be
// claimed, and the purchase of all rewards that it was paid, but for a level that an update has added.
RewardState readState(const BattlePassEntity& reward, const Pass& pass, std::int32_t storedLevel) {
    // Claimed serves as the upper limit and must stay the highest state. A missing value becomes
    // state 0 below, but stored remembers that it was missing.
    const auto stored = storedCount(stateKeyOf(reward), std::int32_t(RewardState::Claimed));
    const auto state = RewardState(stored.value_or(0));
    const std::int32_t level = reward.battlePassRewardLevel().Value;
    // Above the player's level nothing can be concluded, so the stored state stands.
    if (level >= levelOf(pass)) return state;
    // Say all rewards were bought at 10 levels and an update adds more. A lost state at index 3 is
    // then claimed, but index 10, reached with leftover tokens, isn't below the stored level and
    // becomes merely claimable.
    const bool isPaid = !stored && level < storedLevel && pass.isBattlePassGetAllRewardsIapPurchased();
    // The maximum lifts a lower state to claimable and leaves a claimed one alone, so a reward
    // can't be collected again after a load.
    return isPaid ? RewardState::Claimed : std::max(state, RewardState::Claimable);
}

// Either date of a season tells the other. A start that doesn't come before the end is damaged.
void completeDates(Pass& pass) {
    const std::int32_t duration = configOf(pass).seasonSeconds();
    // Runs first, so that the next step finds an end wherever at least one date was stored.
    if (pass.hasBattlePassPlayerStartDate() && !pass.hasBattlePassPlayerEndDate())
        pass.AddBattlePassPlayerEndDate(pass.battlePassPlayerStartDate().Value + duration);
    // The end is the date that counts, and the start is computed back from it: an end of
    // 1,800,000,000 and a season of 604,800 seconds give 1,799,395,200.
    if (pass.hasBattlePassPlayerEndDate() &&
        (!pass.hasBattlePassPlayerStartDate() ||
         pass.battlePassPlayerStartDate().Value >= pass.battlePassPlayerEndDate().Value))
        pass.ReplaceBattlePassPlayerStartDate(pass.battlePassPlayerEndDate().Value - duration);
    // The flag reads as true when nothing was stored. Without any date there was no season whose
    // end could still need a report, so it is taken back.
    if (!pass.hasBattlePassPlayerEndDate()) pass.wasBattlePassActiveLastSession(false);
}

// An update may have made steps cheaper than what the player had gathered for them.
void passPaidLevels(Pass& pass) {
    const IBattlePassConfig& config = configOf(pass);
    // Each step is paid at its present cost before the level rises. At level 2 with 25 tokens and
    // costs of 10, 12 and 5, the player reaches level 4 and keeps 3. At the top, leftover tokens
    // remain.
    std::int32_t level = levelOf(pass), tokens = pass.battlePassTokenAmount().Value;
    while (level < config.levelCount() && tokens >= config.costOf(level)) tokens -= config.costOf(level++);
    pass.ReplaceBattlePassLevel(level);
    pass.ReplaceBattlePassTokenAmount(tokens);
    pass.ReplaceBattlePassPreviousTokenAmount(tokens);
}

}  // namespace

void BattlePassSaves::load(BattlePassEntity& pass) {
    for (const SavedValue& value : SavedValues) value.load(pass, value.keyOf(pass));
    completeDates(pass);
    // Taken before passPaidLevels raises the level, because readState must know which levels were
    // there when the pass was last stored.
    const std::int32_t storedLevel = levelOf(pass);
    passPaidLevels(pass);
    for (BattlePassEntity* reward : BattlePassService::GetBattlePassNonEmptyRewards(idOf(pass))) {
        const RewardState state = readState(*reward, pass, storedLevel);
        reward->ReplaceBattlePassRewardState(state);
        // The mark follows from the state and isn't stored, so the two agree after each load.
        reward->isBattlePassRewardAvailable(state == RewardState::Claimable);
    }
}

// Covers the table only; the states of rewards go through storeReward.
void BattlePassSaves::store(const BattlePassEntity& pass) {
    for (const SavedValue& value : SavedValues) value.write(pass);
}

// Outside a running season only claims are written. They must be, or the reward could be claimed
// once more after the next load.
void BattlePassSaves::storeReward(const BattlePassEntity& reward) {
    if (passOf(reward).isBattlePassActive() || stateOf(reward) == RewardState::Claimed)
        PlayerPrefs::SetEnum(stateKeyOf(reward), stateOf(reward));
}

void BattlePassSaves::forgetMainScreenSeen(const BattlePassEntity& pass) {
    PlayerPrefs::DeleteKey(format(MainScreenSeenKey, idOf(pass)));
}

// The pass needs a start date when this is called.
std::int64_t BattlePassSaves::countedStart(const BattlePassEntity& pass) {
    return countedFrom(pass.battlePassPlayerStartDate().Value, format(StartSeenAheadKey, idOf(pass)));
}

// One that lies ahead was stored by a wrong clock.
std::int64_t BattlePassSaves::lateReturn(const BattlePassEntity& pass) {
    const std::int64_t second = PlayerPrefs::GetLong(format(LateReturnKey, idOf(pass)));
    return double(second) > Clock::utcNow().unixSeconds() ? 0 : second;
}

void BattlePassSaves::lateReturn(const BattlePassEntity& pass, std::int64_t second) {
    PlayerPrefs::SetLong(format(LateReturnKey, idOf(pass)), second);
}

void BattlePassLoadSystem::Initialize() {
    for (BattlePassEntity& pass : BattlePassService::GetAllBattlePasses()) BattlePassSaves::load(pass);
}

BattlePassSaveFeature::BattlePassSaveFeature() {
    // The lambda keeps a reference to its row, which lasts because the table has static storage.
    for (const SavedValue& value : SavedValues) {
        Add<StoredValue>(battlePass(), value.component(), nullptr, [&value](const Pass& pass) {
            // Rewards are entities of the same context, so this test keeps anything but a pass
            // from being written. Whether an absent component is stored is decided in write.
            if (pass.isBattlePass()) value.write(pass);
        });
    }
}
