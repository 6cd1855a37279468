/*
 * Buys from the store screen against a scripted device and checks the coins, prices and cells that
 * follow. A test enters through enterStore, sets the device's next answer with Device::script and
 * taps a price. Tests about lasting effects play a second run on the same Profile, which sees only
 * what was saved. The last test changes the loaded screen template instead, and has to do so
 * before the store opens.
 */
#include "components/game.h"
#include "device/device.h"
#include "ecs/contexts.h"
#include "engine/scene/world.h"
#include "features/economy/coins/currency.h"
#include "features/economy/store/store_screen.h"
#include "features/shared/settings/coilvane_config.h"
#include "framework/helpers/assets.h"
#include "framework/services/oskeln_service.h"
#include "monetization/ad_service.h"
#include "play/player.h"

static std::int32_t coins() { return CurrencyService::GetGoldCurrencyBalance(); }

// Needs a level on the screen, since the way in is the plus beside the coins. The waits let the
// screen settle before the next tap. A failed ASSERT ends this helper but not the test that called
// it.
static void enterStore(Player& player) {
    ASSERT_TRUE(player.seesWithin(10, "PlusIcon"));
    player.wait(3);
    player.tap("PlusIcon");
    ASSERT_TRUE(player.seesWithin(1, "StoreMainScreen"));
    player.wait(1);
}

TEST(Store, TakesNoOtherOrderUntilAPurchaseHasEnded) {
    Profile profile;
    play(profile, [](Player& player) {
        enterStore(player);
        const std::int32_t before = coins();
        // The answer is held back for a second, so the blocker can be seen right after the tap and
        // must be gone two seconds later.
        Device::script("store.buy", "cancel", 1);
        player.tap("$1.99");
        EXPECT_TRUE(player.sees("TouchBlocker"));
        player.wait(2);
        EXPECT_FALSE(player.sees("TouchBlocker"));
        EXPECT_TRUE(player.sees("StoreMainScreen"));
        EXPECT_EQ(coins(), before);

        Device::script("store.buy", "buy", 1);
        player.tap("$1.99");
        EXPECT_TRUE(player.sees("TouchBlocker"));
        ASSERT_TRUE(player.waitUntil([&] { return coins() == before + 1200; }, 2));
        player.wait(0.2);
        EXPECT_FALSE(player.sees("TouchBlocker"));
        player.wait(2);
        EXPECT_FALSE(player.sees("StoreMainScreen")) << "back to the level";
        // Looked at again two seconds on, so that coins paid a second time would show.
        EXPECT_EQ(coins(), before + 1200);
    });
}

TEST(Store, LearnsItsPricesWhileItIsOpen) {
    Profile profile;
    play(profile, [](Player& player) {
        // The store's start is delayed beyond the time enterStore takes, so the screen opens
        // before any price is known and has to replace its placeholders while open.
        Device::script("store.start", "start", 20);
        enterStore(player);
        EXPECT_TRUE(player.sees("$???"));
        ASSERT_TRUE(player.seesWithin(20, "$1.99"));
        player.wait(0.1);
        EXPECT_FALSE(player.sees("$???"));
    });
}

TEST(Store, NamesItsGoodsInEveryLanguage) {
    play(Profile(), [](Player& player) {
        enterStore(player);
        const Json names = Device::content("texts/phone.json");
        for (const auto& item : Configs::Iap->Items) {
            // A missing key is no text, so an item added to the configuration without these
            // translations fails here under its name.
            for (const char* language : {"German", "French", "Japanese"})
                EXPECT_TRUE(names[item->ItemName][language].isText()) << item->ItemName;
        }
    });
}

TEST(Store, SellsNoAdsOnlyToThoseWhoSeeThem) {
    Profile profile;
    play(profile, [](Player& player) {
        enterStore(player);
        Device::script("store.buy", "buy", 1);
        player.tap(player.find("NoAdsCell")->child("Button")->position().xy());
        // Unlike a pack of coins, this purchase does not block the screen, even while its answer
        // is still a second away.
        EXPECT_FALSE(player.sees("TouchBlocker"));
        ASSERT_TRUE(player.seesWithin(2, "IapSuccessPopup"));
        EXPECT_TRUE(OskelnService::Instance().AdService->AdsDisabled());
    });
    play(profile, [](Player& player) {
        enterStore(player);
        EXPECT_FALSE(player.sees("NoAdsCell"));
        // Shows that the page has its goods, so the missing cell is not just an empty store.
        EXPECT_TRUE(player.sees("1 200"));
    });
}

// The game dies the moment it is handed the pack, or the moment it has answered.
TEST(Store, PaidCoinsArriveOnceWheneverTheGameIsKilled) {
    for (const bool hasAnswered : {false, true}) {
        Profile profile;
        play(profile, [&](Player& player) {
            enterStore(player);
            // The original handler is copied into the lambda before it is replaced; calling
            // AppStore::deliver() from inside would run the lambda again without end. With
            // hasAnswered the game handles the pack, but its verdict never gets back to the store.
            AppStore::deliver() = [&, deliver = AppStore::deliver()](const StoreProduct& pack) {
                if (hasAnswered) deliver(pack);
                // Ends the process on the spot, without destructors or exit handlers, so only what
                // is already saved survives. The return below is never reached but gives the
                // lambda its result type.
                std::_Exit(0);
                return AppStore::Verdict::Pending;
            };
            player.tap("$0.99");
            player.wait(1);
            FAIL() << "nothing was bought";
        });
        play(profile, [&](Player& player) {
            player.wait(5);
            // The pack holds 500 coins. A sum without them means the purchase was lost, one with
            // 1000 that it was paid twice.
            EXPECT_EQ(coins(), Configs::Coilvane->InitCurrency + 500) << hasAnswered;
        });
    }
}

TEST(Store, SlidesPastThePagesBetweenTwoTabs) {
    Profile profile;
    play(profile, [](Player& player) {
        // A reference into the template, so the screen built from it gets three tabs. The added
        // ones are copies of the first and lose InitScreen, which leaves the first as the page to
        // open on.
        auto& tabs = Assets::Load<Template>("StoreMainScreen")->get<StoreMainScreenView>()->ScreenData->Tabs;
        tabs.resize(3, tabs[0]);
        tabs[1].InitScreen = tabs[2].InitScreen = false;
        enterStore(player);
        SwipeableScreenManager& swipe = *World::findAll<SwipeableScreenManager>().at(0);
        const auto shownPages = [] { return World::findAll<StoreOfferPageView>().size(); };
        EXPECT_EQ(shownPages(), 1u);
        player.tap(swipe.Pagination->object().children().back()->position().xy());
        // The slide from the first page to the last passes the middle one, so all three are shown
        // meanwhile. After 0.22 seconds the content rests at -2160, two pages of 1080 each, and
        // only the last page remains.
        EXPECT_EQ(shownPages(), 3u);
        player.wait(0.22);
        EXPECT_EQ(swipe.Content->anchoredPosition().x, -2160);
        EXPECT_EQ(shownPages(), 1u);
    });
}
