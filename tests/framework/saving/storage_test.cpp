/*
 * Checks what is kept between two starts of the game: money, records, dates, days and the stored
 * part of the game's state. Preferences lies below all of it, so the tests write there to prepare
 * a state and read there to see what was really stored. Wallet, UserData and RemoteConfig are
 * shared objects that outlive a test. That is why many tests clear the preferences first and load
 * again afterwards.
 */
#include "components/game.h"
#include "ecs/contexts.h"
#include "ecs/systems.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/base/preferences.h"
#include "framework/config/framework_configs.h"
#include "framework/config/remote_config.h"
#include "framework/saving/key_migration.h"
#include "framework/saving/player_prefs.h"
#include "framework/saving/stored_day.h"
#include "framework/saving/stored_values.h"
#include "framework/saving/user_data.h"
#include "framework/saving/wallet.h"

TEST(Wallet, KeepsCountAndNeverOverflows) {
    Preferences::removeAll();
    Wallet& wallet = Wallet::Instance();
    wallet.LoadWallet({"GC"});
    wallet.AddCurrency("GC", 100);
    // A payment that cannot be met takes nothing, so the 100 are still there for the next line.
    EXPECT_FALSE(wallet.TryTakeCurrency("GC", 101));
    EXPECT_TRUE(wallet.TryTakeCurrency("GC", 100));
    EXPECT_EQ(Preferences::getInt("Game.CurrencySpent.GC"), 100);
    wallet.AddCurrency("GC", 2147483647);
    // The sum would leave 32 bits, so the balance stays at the largest number. Loading the wallet
    // again shows that this is also what was stored.
    wallet.AddCurrency("GC", 5);
    wallet.LoadWallet({"GC"});
    EXPECT_EQ(wallet.GetBalance("GC"), 2147483647);
    EXPECT_THROW(wallet.GetBalance("gold"), std::out_of_range);
}

TEST(Wallet, AFailingPurseDoesNotComeBetweenAPaymentAndItsGoods) {
    Wallet& wallet = Wallet::Instance();
    Preferences::setInt("Game.Currency.GC", 10);
    wallet.LoadWallet({"GC"});
    const Delegate<const std::string&, std::int32_t> purse = [](auto&&...) {
        throw std::runtime_error("torn");
    };
    wallet.OnBalanceChanged += purse;
    // The listener throws after the money is gone, and the payment must still be reported as made,
    // or the buyer would go without the goods.
    EXPECT_TRUE(wallet.TryTakeCurrency("GC", 10));
    // The wallet is shared, so a listener left behind would throw in later tests.
    wallet.OnBalanceChanged -= purse;
}

TEST(UserData, DamageCostsOneValueAndReadingKeepsTheFirstDefault) {
    Preferences::removeAll();
    UserData& data = UserData::Instance();
    EXPECT_EQ(data.GetInt("level", 5), 5);
    // The first reading stored its default of 5, so the 7 no longer matters.
    EXPECT_EQ(data.GetInt("level", 7), 5);
    const std::map<std::string, int> skins{{"gold", 2}};
    data.SetObject("skins", skins);
    std::map<std::string, int> read;
    EXPECT_TRUE(data.GetObject("skins", read));
    EXPECT_EQ(read, skins);
    data.SetString("skins", "{\"gold\":");
    EXPECT_FALSE(data.GetObject("skins", read));
    // A failed reading leaves the target as it was and the damaged text in place.
    EXPECT_EQ(read, skins);
    EXPECT_EQ(data.GetString("skins"), "{\"gold\":");
}

// An update may be able to read it again, so it stays until there is another one.
TEST(StoredRecord, OneThatCannotBeReadIsReportedOnceAndKept) {
    using Skins = std::map<std::string, int>;
    Preferences::removeAll();
    int reports = 0;
    const int sink = addLogSink([&](LogLevel, std::string_view, std::string_view) { ++reports; });
    // The first text is cut off, the second is sound JSON of the wrong kind. Three readings of
    // each make one report, hence 2 in the end.
    for (const char* damaged : {"{\"gold\":", "[2]"}) {
        Preferences::setText("skins", damaged);
        for (int starts = 0; starts < 3; ++starts) EXPECT_FALSE(loadRecord<Skins>("skins"));
        EXPECT_EQ(Preferences::getText("skins"), damaged);
        storeRecord("skins", Skins{{"gold", 1}});
        EXPECT_EQ(loadRecord<Skins>("skins"), (Skins{{"gold", 1}}));
        // The new record takes the key, and the text it replaces moves to a key of its own.
        EXPECT_EQ(Preferences::getText("skins.Damaged"), damaged);
    }
    // The sink counts into a local variable and has to go before the test ends.
    removeLogSink(sink);
    EXPECT_EQ(reports, 2);
}

TEST(UserData, ValuesFollowTheirKeysWhateverTheirKind) {
    Preferences::removeAll();
    Preferences::setInt("a", 3);
    Preferences::setFloat("b", 0.5f);
    Preferences::setText("c", "text");
    // A key without a value creates nothing under its new name, so "w" stays absent.
    moveStoredValues({{"a", "x"}, {"b", "y"}, {"c", "z"}, {"absent", "w"}});
    EXPECT_EQ(Preferences::getInt("x"), 3);
    EXPECT_EQ(Preferences::getFloat("y"), 0.5f);
    EXPECT_EQ(Preferences::getText("z"), "text");
    EXPECT_FALSE(Preferences::has("a") || Preferences::has("b") || Preferences::has("c") ||
                 Preferences::has("w"));
}

TEST(PlayerPrefs, DatesAreSecondsInAnyLanguage) {
    const DateTime date(2026, 3, 2, 9, 0, 0, 500), fallback(2000, 1, 1);
    PlayerPrefs::SetDateTime("end", date);
    EXPECT_EQ(Preferences::getText("end"), "1772442000.5");
    for (const auto& [stored, read] :
         {std::pair{"1772442000,5", date}, {"-1", fallback}, {"", fallback}, {"1e300", fallback}}) {
        Preferences::setText("end", stored);
        EXPECT_EQ(PlayerPrefs::GetDateTime("end", fallback), read) << stored;
    }
}

TEST(StoredDay, NoDateHasTwoTurnsAndNoneIsWaitedFor) {
    Preferences::removeAll();
    constexpr StoredDay Given("Given", DateKind::Local);
    const DateTime march(2026, 3, 1, 12, 0, 0, 0, DateKind::Universal);
    std::string days;
    // The clock is set back from 10 to 7, which gives no turn, but the next day, 8, does, so
    // nobody waits for 11. Back on 10 there is none, as that date had its turn. The same happens
    // with 71, 72 and 11, 12.
    for (const int day : {10, 10, 7, 8, 10, 11, 71, 72, 11, 12, 71, 72, 73}) {
        Clock::source(std::make_shared<SteppedClock>(march.addDays(day), TimeSpan::ofHours(-8)));
        days.append(Given.isToday() ? "- " : toText(day) + " ");
        Given.setToday();
    }
    EXPECT_EQ(days, "10 - - 8 - 11 71 72 - 12 - - 73 ");

    // An earlier version counted the days.
    Preferences::setInt("Given", std::int32_t(march.addDays(73).ticks() / TimeSpan::Day));
    EXPECT_TRUE(Given.isToday());

    // From London to Athens, to Tokyo, home again, and on to Los Angeles.
    days.clear();
    // The start is noon on 9 June in UTC, and the local date decides. After 44 hours it is 17:00
    // on the 11th at +9, and after 59 hours 23:00 on the same 11th at home, which gives no second
    // turn.
    for (const auto& [hours, zone] : {std::pair(0, 0), {24, 2}, {44, 9}, {59, 0}, {71, -8}, {80, -8}}) {
        Clock::source(std::make_shared<SteppedClock>(march.addDays(100) + TimeSpan::ofHours(hours),
                                                     TimeSpan::ofHours(zone)));
        days.append(Given.isToday() ? "- " : toText(Clock::now().day()) + " ");
        Given.setToday();
    }
    EXPECT_EQ(days, "9 10 11 - 12 - ");
    Clock::source(nullptr);
}

TEST(Configs, TheServersValuesReplaceWhatCanBeRead) {
    ConfigCatalog::RemoveConfig<ScriptableServiceConfig>();
    // This is a copy, so it keeps the written values for comparison when the catalog's own object
    // changes.
    const ScriptableServiceConfig written = ConfigCatalog::Get<ScriptableServiceConfig>();
    RemoteConfig::GetInstance().Init(
        R"({"tag":"b","data":{"keys":["Service_AppOpenAdsMinAppPauseSeconds",)"
        R"("Service_IapStoreCommission","Service_AppOpenAdsEnabled",)"
        R"("Service_AppOpenMaxAdLoadingWaitTime","lost"],"values":["45","abc"," FALSE ","NaN"]}})");
    // Init alone leaves the loaded settings as they are. The new values arrive with
    // UpdateRemoteConfigs.
    EXPECT_EQ(ConfigCatalog::Get<ScriptableServiceConfig>().AppOpenAdsMinAppPauseSeconds,
              written.AppOpenAdsMinAppPauseSeconds);
    ConfigCatalog::UpdateRemoteConfigs();
    const auto& config = ConfigCatalog::Get<ScriptableServiceConfig>();
    EXPECT_EQ(config.AppOpenAdsMinAppPauseSeconds, 45);
    EXPECT_EQ(config.IapStoreCommission, written.IapStoreCommission);
    EXPECT_FALSE(config.AppOpenAdsEnabled);
    EXPECT_EQ(config.AppOpenMaxAdLoadingWaitTime, written.AppOpenMaxAdLoadingWaitTime);
}

TEST(StoredValue, IsLoadedWithinItsLimitsAndWrittenInTheMomentOfItsChange) {
    using Is = GameMatcher;
    Preferences::removeAll();
    Preferences::setInt("rank", 7);
    Preferences::setInt("offered", 1);
    Contexts contexts;
    GameContext& game = contexts.game;
    Feature rows;
    // The stored 7 is above the highest allowed value and is loaded as 5.
    rows.Add<StoredValue>(game, Is::DailyRacePreviousRank(), "rank", StoredNumber{.highest = 5});
    rows.Add<StoredValue>(game, Is::DailyRaceInterval(), "interval", StoredNumber{.fallback = 99});
    rows.Add<StoredValue>(game, Is::LeaderboardPlayerName(), "name", "Player");
    rows.Add<StoredValue>(game, Is::CoinPopUpOffered(), "offered");
    rows.CommitChanges().Initialize();
    EXPECT_EQ(game.dailyRacePreviousRank().Value, 5);
    EXPECT_EQ(game.dailyRaceInterval().Value, 99);
    EXPECT_EQ(game.leaderboardPlayerName().Value, "Player");
    EXPECT_TRUE(game.isCoinPopUpOffered());
    // A component of a kind that cannot be stored is refused when the row is made, not when it is
    // first written.
    EXPECT_THROW(StoredValue(game, Is::LeaderboardWeeklyClaimStatus(), "claims"), std::logic_error);

    game.ReplaceDailyRaceInterval(3);
    game.ReplaceLeaderboardPlayerName("Ada");
    game.isCoinPopUpOffered(false);
    EXPECT_EQ(Preferences::getInt("interval"), 3);
    EXPECT_EQ(Preferences::getText("name"), "Ada");
    // The default of 1 makes sure that the 0 was stored and that the key is not merely missing.
    EXPECT_EQ(Preferences::getInt("offered", 1), 0);

    game.isCoinPopUpOffered(true);
    // These values are changed behind the game's back, and Loaded() is the signal to read them
    // again.
    Preferences::setInt("interval", 5);
    Preferences::setInt("offered", 0);
    UserData::Instance().Loaded();
    EXPECT_EQ(game.dailyRaceInterval().Value, 5);
    EXPECT_FALSE(game.isCoinPopUpOffered());

    rows.TearDown();
    // After TearDown neither this signal nor a change in the game may reach the store, so the 5
    // remains.
    UserData::Instance().Loaded();
    game.ReplaceDailyRaceInterval(4);
    EXPECT_EQ(Preferences::getInt("interval"), 5) << "the end of a game changes nothing that is stored";
}
