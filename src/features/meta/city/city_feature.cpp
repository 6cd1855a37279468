/*
 * Carries the towns' state from the save into the game context and back, and reacts when that
 * state changes. At the start the keys, the built elements and the index are put in place;
 * replacing the index then makes the price loader run, which also trims saved elements to what the
 * town sells. Changes raise shouldSaveCity, and one Cleanup at the end of the frame writes
 * everything. Other systems present the feature once, flag a completed town and keep a town behind
 * the menu where the settings ask for it.
 */
#include "features/meta/city/city_feature.h"

#include "components/game.h"
#include "device/debug_console.h"
#include "ecs/reactive_system.h"
#include "engine/platform/phone.h"
#include "features/economy/coins/currency.h"
#include "features/meta/city/city_config.h"
#include "features/meta/city/city_service.h"
#include "features/shared/settings/saga_map_config.h"
#include "framework/saving/user_data.h"
#include "ui/modal/modal_service.h"
#include "ui/modal/opening_views.h"

// The levels of the current town's elements, pair by pair.
struct CitySaveData : Record {
    // Position i in one list belongs to position i in the other: Indices {0, 3} with Levels {2, 1}
    // means element 0 at level 2 and element 3 at level 1.
    std::vector<std::int32_t> Indices, Levels;
    FIELDS(Record, Indices, Levels)
};

namespace {

using City = CityBuildingService;

constexpr const char* ElementsKey = "Coilvane.CityBuilding.ElementsSave";
constexpr const char* IndexKey = "Coilvane.CityBuilding.CityIndex";
constexpr const char* TutorialKey = "Coilvane.CityBuilding.TutorialCompleted";
constexpr const char* GiftKey = "Coilvane.CityBuilding.TutorialGoldAwarded";
constexpr const char* PopupKey = "CityBuilding.PopupShown";
// One below the largest value, so that adding 1 to an index, as the price loader and the play
// button's caption do, still fits into 32 bits.
constexpr std::int32_t LastIndex = INT32_MAX - 1;

struct InitializeCityBuildingSystem final : IInitializeSystem {
    void Initialize() override {
        game().ReplaceCityKeys(std::make_shared<std::vector<std::string>>(Configs::CityBuilding->keys()));
    }
};

// Saves after the frame's events: those pay gifts and rewards, and the wallet stores its coins at once.
struct CityBuildingUserDataSystem final : IInitializeSystem, ICleanupSystem {
    // The elements are loaded before the tutorial flag is set, because that flag also depends on
    // whether the town is empty.
    void Initialize() override {
        UserData& data = UserData::Instance();
        loadElements();
        game().ReplaceCityIndex(storedIndex());
        // Whoever has built is past the tutorial, whose one button might have nothing left to sell.
        game().isCityTutorialCompleted(data.GetBool(TutorialKey) || !City::IsCityEmpty());
        game().isCityTutorialGoldAwarded(data.GetBool(GiftKey));
    }

    // However many changes a frame brings, they share one flag and are written once. A frame that
    // hasn't raised it writes nothing.
    void Cleanup() override {
        if (!game().shouldSaveCity()) return;
        game().shouldSaveCity(false);
        UserData& data = UserData::Instance();
        data.SetObject(ElementsKey, builtElements());
        data.SetInt(IndexKey, City::CityIndex());
        data.SetBool(TutorialKey, game().isCityTutorialCompleted());
        data.SetBool(GiftKey, game().isCityTutorialGoldAwarded());
    }

private:
    // A negative index or one above LastIndex is logged and replaced with 0, the first town. The
    // upper end of the key list isn't tested here, since an index past it is how a player stands
    // who has finished every town.
    static std::int32_t storedIndex() {
        const std::int32_t index = UserData::Instance().GetInt(IndexKey);
        if (index >= 0 && index <= LastIndex) return index;
        logWarning("City", format("{0} holds no town", IndexKey));
        return 0;
    }

    static void loadElements() {
        CitySaveData stored;
        if (!UserData::Instance().GetObject(ElementsKey, stored)) return;
        bool isDamaged = stored.Indices.size() != stored.Levels.size();
        // Only complete pairs are read: three indices with two levels give two elements and a
        // warning.
        for (std::size_t i = 0; i < std::min(stored.Indices.size(), stored.Levels.size()); ++i) {
            // For a repeated index the first pair wins, as its entity exists by the time the
            // second is read: (4, 2) followed by (4, 3) leaves element 4 at level 2. A negative
            // level is passed over too. The rest of the save is still used.
            if (stored.Levels[i] < 0 || GetEntityWithCityElement(game(), stored.Indices[i]))
                isDamaged = true;
            else
                City::element(stored.Indices[i]).ReplaceCityElementLevel(stored.Levels[i]);
        }
        if (isDamaged) logWarning("City", format("Some of {0} can't be read", ElementsKey));
    }

    static CitySaveData builtElements() {
        CitySaveData built;
        for (const GameEntity& element : game().GetEntities(GameMatcher::CityElement())) {
            // An element marked as destroyed can still be in the group at this moment. Saving it
            // would bring it back at the next start.
            if (element.isDestroyed()) continue;
            built.Indices.push_back(element.cityElement().Value);
            built.Levels.push_back(element.cityElementLevel().Value);
        }
        return built;
    }
};

// Passes over towns that aren't there. That is stored only as the next one grows, so whoever gets a later
// version before still builds them. Without a next town the last one's prices stay.
struct CityBuildingLoadConfigSystem final : UnfilteredReactiveSystem<GameEntity> {
    CityBuildingLoadConfigSystem() : UnfilteredReactiveSystem(game(), {GameMatcher::CityIndex().Added()}) {}

    void Trigger() override {
        // Comes first because key() uses the index as a subscript into the list of keys.
        if (City::CheckIndexOverflowed()) return;
        while (key().empty()) game().ReplaceCityIndex(City::CityIndex() + 1);
        const AssetLoad load = Addressables::load<CityConfig>(CityConfig::address(key()));
        const std::shared_ptr<CityConfig> config = load.wait<CityConfig>();
        if (!config) return;
        // The former handle has to be fetched before the component is replaced, and is released
        // only once the new config is in place. On the first load there is none, and the default
        // handle isn't valid, so nothing is released.
        AssetLoad former = game().hasCityCurrentConfig() ? game().cityCurrentConfig().Handle : AssetLoad();
        game().ReplaceCityCurrentConfig(config, load);
        if (former.isValid()) former.release();
        fitElementsTo(*config);
    }

private:
    static const std::string& key() { return City::CityKeys()[std::size_t(City::CityIndex())]; }

    // An element or a level that the town hasn't would keep it from ever being finished.
    static void fitElementsTo(const CityConfig& config) {
        for (GameEntity& element : game().GetEntities(GameMatcher::CityElement())) {
            const std::int32_t index = element.cityElement().Value;
            const auto top = std::int32_t(config.costsOf(index).size());
            // Each price buys one level, so the number of prices is the highest level. With three
            // prices, levels 0 to 3 are kept and a saved 5 becomes 3. No prices at all means the
            // town doesn't sell this element, and it is destroyed.
            if (top > 0 && element.cityElementLevel().Value <= top) continue;
            logWarning("City", format("Element {0} doesn't fit its town", index));
            if (top > 0)
                element.ReplaceCityElementLevel(top);
            else
                element.isDestroyed(true);
        }
    }
};

// Presents the town once, to a player who comes from the end of a level: on the map, or as the next one
// starts, unless that one explains something: it would be covered.
struct CityBuildingUnlockedPopupSystem final : IInitializeSystem, IExecuteSystem {
    CityBuildingUnlockedPopupSystem() : starts_(game().GetGroup(GameMatcher::StartLevel())) {}

    void Initialize() override {
        UserData& data = UserData::Instance();
        game().isCityBuildingPopupShown(data.HasKey(PopupKey) && data.GetInt(PopupKey) == 1);
    }

    void Execute() override {
        if (!game().isLastLevelCompleted() || game().isCityBuildingPopupShown()) return;
        const bool isBeforeLevel = starts_.count() > 0 && !ModalService::Instance().HasAnyModalUi();
        // If another popup has been first, or the moment isn't right, nothing is marked. The test
        // simply runs again in the next frame.
        if (game().isFirstPopUpShown() || !(isBeforeLevel || game().isMainMenu())) return;
        if (Configs::CityBuilding->CityBuildingEnabled && City::IsCityBuildingUnlocked()) present();
    }

private:
    static void present() {
        // Marked and stored before the offer is looked at. With the offer off the player sees no
        // popup but still counts as presented to, so turning it on later doesn't bring the popup
        // up for them.
        game().isCityBuildingPopupShown(true);
        UserData::Instance().SetInt(PopupKey, 1);
        if (!Configs::CityBuilding->CityBuildingShowOffer) return;
        game().isFirstPopUpShown(true);
        CreateGamePopup(game(), "CityBuildingPresentationPopup");
    }

    const Group<GameEntity>& starts_;
};

// One element at its highest level only prompts the question; the flag is raised when the service
// finds the whole town completed. The town's screen listens for that and starts the celebration.
struct CityCompletedSystem final : UnfilteredReactiveSystem<GameEntity> {
    CityCompletedSystem() : UnfilteredReactiveSystem(game(), {GameMatcher::CityElementMaxLevel().Added()}) {}

    void Trigger() override {
        if (City::IsCityCompleted()) game().isCityCompleted(true);
    }
};

// Where the map shows no road, the town stands behind the menu.
struct CityMainMenuSystem final : UnfilteredReactiveSystem<GameEntity> {
    CityMainMenuSystem() : UnfilteredReactiveSystem(game(), {GameMatcher::MainMenu().AddedOrRemoved()}) {}

    // Runs both when the menu comes and when it goes. Asking whether a town is open keeps a second
    // one from being created on the way in, and a needless closing from happening on the way out.
    void Trigger() override {
        if (!Configs::SagaMap->SagaMapAlternativeView) return;
        if (game().isMainMenu() && !City::IsCityOpen()) City::CreateViewCurrentCity();
        if (!game().isMainMenu() && City::IsCityOpen()) City::CloseCityBuilder(false);
    }
};

struct CityBuildingCheats final : IInitializeSystem {
    void Initialize() override {
        const DebugOption options[] = {
            {"City", "OpenCity", City::OpenCityBuilder},
            {"City",
             "CityIndex",
             {},
             shownIndex,
             [](const std::string& typed) { goTo(DebugConsole::number(typed, 0)); }},
            {"City", "RestartCityIndex", [] { goTo(0); }},
            {"City", "ClearCityElement", clearElements},
            {"City", "ClearCityTutorial", clearTutorial},
            {"City", "ResetCityOfferPopup", [] { game().isCityBuildingPopupShown(false); }},
            {"City", "AddLotsOfMoney", [] { CurrencyService::AddGoldCurrency(1'000'000); }},
        };
        for (const DebugOption& option : options) DebugConsole::option(option);
    }

private:
    // Shows -1 as long as no index has been set.
    static std::string shownIndex() { return toText(game().hasCityIndex() ? City::CityIndex() : -1); }

    // An open screen would go on showing what was.
    static void goTo(std::int32_t index) {
        City::CloseCityBuilder(true);
        // Typed numbers are brought into range, so -5 leads to town 0.
        game().ReplaceCityIndex(std::clamp(index, 0, LastIndex));
        game().shouldSaveCity(true);
    }

    static void clearElements() {
        City::CloseCityBuilder(true);
        City::ClearCityElementsSaveData();
    }

    // The elements have to go as well, since a start with a built element counts the tutorial as
    // completed. goTo raises the save flag, and as saving waits for Cleanup, the tutorial flag
    // cleared after it is written along. The flag for the coins given isn't touched here.
    static void clearTutorial() {
        clearElements();
        goTo(0);
        game().isCityTutorialCompleted(false);
    }
};

}  // namespace

// The order counts: the keys come first, then the saved index that points into them, and then the
// loader that turns index and key into prices. The cheats are added in debug builds only.
CityBuildingFeature::CityBuildingFeature() {
    Add<InitializeCityBuildingSystem>();
    Add<CityBuildingUserDataSystem>();
    Add<CityBuildingLoadConfigSystem>();
    Add<CityBuildingUnlockedPopupSystem>();
    Add<CityCompletedSystem>();
    Add<CityMainMenuSystem>();
    if (Phone::isDebugBuild()) Add<CityBuildingCheats>();
}
