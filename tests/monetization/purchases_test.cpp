/*
 * Buys one product again and again from a scripted store and checks the message, the balance, the
 * recorded revenue and the reports. Granting the product adds 100 coins to the saved user data, so
 * the balance tells how many times it was granted. A test opens the shop, which also runs some
 * frames for the store to answer, then scripts an answer, buys and reads the outcome. The tests of
 * crashes and restarts open a new shop over the same data folder, where what was saved meets what
 * the store still holds.
 */
#include <sys/wait.h>
#include <unistd.h>

#include "device/device.h"
#include "engine/base/preferences.h"
#include "framework/app.h"
#include "framework/saving/user_data.h"
#include "monetization/iap_service.h"
#include "monetization/ltv_service.h"
#include "publisher/ltv_manager.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct Purchases : App {
    std::shared_ptr<OskelnIapService> shop;
    const std::shared_ptr<IapItem> coins = std::make_shared<IapItem>();
    // Runs inside the grant before the coins are written, so a hook that throws or ends the
    // process leaves the balance as it was.
    std::function<void()> beforeGrant = [] {};

    Purchases() {
        coins->ID = "com.game.Coins";
        coins->OnGrant = [this] {
            beforeGrant();
            UserData::Instance().SetInt("coins", balance() + 100);
        };
    }
    ~Purchases() override { close(); }

    void open(bool isGameReady = true) {
        shop = std::make_shared<OskelnIapService>(nullptr);
        shop->RegisterProduct(coins);
        shop->Initialize();
        // A paid purchase left from an earlier run is granted only once the game is ready, so
        // open(false) holds it back for the test to look at.
        GameStateService::Instance().IsGameReady(isGameReady);
        frames(10);
    }
    void close() {
        shop = nullptr;
        // The service is a singleton that outlives the shop; a flag left on would reach the next
        // run.
        GameStateService::Instance().IsGameReady(false);
    }
    void restart(bool isGameReady = true) {
        close();
        Device::forgetScript();
        Engine::start({.dataFolder = folder, .hasWindow = false}, Device::phone());
        open(isGameReady);
    }
    // Gives the message of the result, empty for success, or "pending" if the purchase hasn't
    // ended within 20 frames.
    std::string buy() {
        const Task<TransactionResult> purchase = shop->PurchaseProduct(coins, "store");
        frames(20);
        if (!purchase.isDone()) return "pending";
        const TransactionResult result = purchase.result();
        EXPECT_EQ(result.Success, result.Message.empty());
        return result.Message;
    }
    int balance() { return UserData::Instance().GetInt("coins"); }

    // A run of the game that dies inside the purchase.
    void dieWhile(const std::function<void()>& prepare) {
        // The child works on a copy of the memory, so only what it writes to files reaches the
        // parent. If buy() returns, the child ends with 1, which the check below catches.
        const pid_t game = ::fork();
        if (game == 0) {
            prepare();
            buy();
            ::_exit(1);
        }
        int end = 0;
        ::waitpid(game, &end, 0);
        // This is the raw wait status: 0 means that a hook called _exit(0), and neither another
        // exit code nor a signal ended the child.
        ASSERT_EQ(end, 0) << "it was to die before the end";
    }
};

}  // namespace

TEST_F(Purchases, EachEndsWithItsReason) {
    struct Case {
        const char* answer;
        std::string message;
        int balance;
    };
    open();
    // One shop serves all four cases, so the balance carries over: 100, unchanged through the two
    // refusals, then 200.
    for (const Case& each : {Case{"buy", "", 100}, Case{"cancel", "user_cancelled", 100},
                             Case{"PaymentDeclined", "payment_declined", 100}, Case{"buy", "", 200}}) {
        Device::script("store.buy", each.answer);
        EXPECT_EQ(buy(), each.message);
        EXPECT_EQ(balance(), each.balance);
    }
    EXPECT_EQ(UserData::Instance().GetFloat("Oskeln.Iap.Ltv"), 2 * 1.99f);
    EXPECT_EQ(shop->GetProductPrice(*coins), "$1.99");
}

TEST_F(Purchases, WhatTheStoreTellsOfOthersEndsNothing) {
    open();
    Device::script("store.buy", "buy", 3);
    const Task<TransactionResult> first = shop->PurchaseProduct(coins, "store");
    frames(3);
    EXPECT_EQ(buy(), "existing_purchase_pending");
    // A failure reported for another product must leave the open purchase alone.
    AppStore::failed()({.id = "com.game.Other"}, StoreFault::Unknown, "");
    frames(5);
    EXPECT_FALSE(first.isDone());
    frames(10, 0.5);
    ASSERT_TRUE(first.isDone());
    EXPECT_TRUE(first.result().Success);
    EXPECT_EQ(balance(), 100);
}

TEST_F(Purchases, OfThoseThatWaitForTheStoreTheLastCounts) {
    // Scripted before open(), since that is where the store starts.
    Device::script("store.start", "start", 3);
    open();
    const Task<TransactionResult> first = shop->PurchaseProduct(coins, "store");
    frames(3);
    const Task<TransactionResult> second = shop->PurchaseProduct(coins, "store");
    frames(20, 0.5);
    ASSERT_TRUE(first.isDone() && second.isDone());
    EXPECT_EQ(first.result().Message, "user_cancelled");
    EXPECT_TRUE(second.result().Success);
    EXPECT_EQ(balance(), 100);
}

TEST_F(Purchases, WhatWasPaidIsGivenOnceAlsoAfterACrash) {
    dieWhile([&] {
        // Set in the child only; the parent's own grant goes on as usual.
        beforeGrant = [] { ::_exit(0); };
        open();
    });
    // The parent's memory dates from before the fork, so it has to read what the child wrote.
    Preferences::load();
    restart(false);
    EXPECT_EQ(balance(), 0) << "the game isn't ready for it";
    GameStateService::Instance().IsGameReady(true);
    EXPECT_EQ(balance(), 100);

    // Given and saved, but the store hasn't heard of it.
    close();
    dieWhile([&] {
        open();
        // Lets the real handler grant and save, then dies before its verdict gets back to the
        // store. The old handler is captured first, as the assignment replaces it.
        AppStore::deliver() = [deliver = AppStore::deliver()](const StoreProduct& product) {
            deliver(product);
            ::_exit(0);
            return AppStore::Verdict::Pending;
        };
    });
    Preferences::load();
    restart();
    // 100 from the first purchase and 100 from the second; the repeated delivery adds nothing.
    EXPECT_EQ(balance(), 200);
    EXPECT_EQ(LtvManager::IapLifetimeRevenue(), 2 * 1.99f);
}

TEST_F(Purchases, WhatIsOwnedForGoodComesBackWhenTheGameHasLostIt) {
    coins->ProductType = ProductType::NonConsumable;
    open();
    EXPECT_EQ(buy(), "");
    restart();
    EXPECT_EQ(balance(), 100) << "and not otherwise";
    close();
    // With the coins and the record of the grant both gone, only the store still knows of the
    // purchase.
    for (const char* key : {"coins", "Oskeln.Iap.Granted"}) UserData::Instance().DeleteKey(key);
    Preferences::saveNow();
    restart();
    EXPECT_EQ(balance(), 100);
    EXPECT_EQ(LtvManager::IapLifetimeRevenue(), 1.99f) << "paid once";
    EXPECT_EQ(buy(), "duplicate_transaction");
}

TEST_F(Purchases, WhatCannotBeSavedStaysInTheStore) {
    open();
    Preferences::saveNow();
    // Nothing can be written where a folder stands.
    const std::string inTheWay = folder + "/preferences.txt.new";
    std::filesystem::create_directory(inTheWay);
    buy();
    open();  // the store delivers it again, to the same run
    EXPECT_EQ(balance(), 100);

    // Without the journal no trace of the grant is left on disk, so these 100 coins can come only
    // from the store, which was never told that the purchase was finished.
    Preferences::close();
    Files::remove("preferences.journal.txt");
    std::filesystem::remove(inTheWay);
    restart();
    EXPECT_EQ(balance(), 100);
}

TEST_F(Purchases, GoodsThatCannotBeGivenStayInTheStore) {
    open();
    beforeGrant = [] { throw std::runtime_error("no room"); };
    EXPECT_EQ(buy(), "unknown");
    beforeGrant = [] {};
    EXPECT_EQ(buy(), "existing_purchase_pending") << "nobody pays again for what he is still owed";
    restart();
    EXPECT_EQ(balance(), 100);
}

TEST_F(Purchases, AreReportedWithOneFunnel) {
    open();
    startTracking(false, false);
    // Clears what the start itself reported, leaving the purchase alone in the log.
    Telemetry::reset();
    buy();
    std::vector<std::string> names, funnels;
    for (const Report& report : Telemetry::log()) {
        if (report.to != Vendor::Analytics) continue;
        names.push_back(report.name);
        for (const auto& [name, value] : report.parameters) {
            if (name == "funnel_id") funnels.push_back(value.asText());
        }
    }
    EXPECT_THAT(names, ElementsAre("purchase_start", "purchase_end", "user_property", "user_ltv"));
    ASSERT_EQ(funnels.size(), 2u);
    EXPECT_EQ(funnels[0], funnels[1]);
    EXPECT_EQ(funnels[0].size(), 16u);
}

TEST_F(Purchases, WithoutAStoreNothingIsSold) {
    // open() meets a failing store and so does the first buy(). By the second buy() both failures
    // are used up, and it sells as usual.
    for (int i = 0; i < 2; ++i) Device::script("store.start", "fail");
    open();
    EXPECT_EQ(buy(), "store_initialization_failed");
    EXPECT_EQ(shop->GetProductPrice(*coins), "$???");
    EXPECT_EQ(buy(), "");
    EXPECT_EQ(shop->GetProductPrice(*coins), "$1.99");
}
