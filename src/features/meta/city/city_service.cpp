/*
 * Keeps the progress of the current town as data on game(): an index, a config, and an entity with
 * a level for each element. TryToUpgradeCityElement trades coins for levels, and finishCity pays
 * the reward and moves the index on. The screen is a separate entity that carries the isCity flag:
 * CreateCity makes it or changes its mode, and DestroyCity takes it away. The index may run past
 * the keys, so the current town is shown and named through GetNormalizedCityIndex. Upgrading and
 * clearing both raise shouldSaveCity.
 */
#include "features/meta/city/city_service.h"

#include "components/game.h"
#include "features/economy/coins/currency.h"
#include "features/flow/saga/saga_map_service.h"
#include "features/meta/city/city_config.h"
#include "features/meta/city/city_history.h"
#include "features/shared/levels/unlock_service.h"
#include "features/shared/settings/saga_map_config.h"
#include "framework/helpers/text_helpers.h"
#include "framework/reports/tracking.h"
#include "framework/text/localization.h"
#include "ui/modal/modal_service.h"
#include "ui/modal/opening_views.h"
#include "ui/screens/game_ui_view.h"

static std::int32_t keyCount() { return std::int32_t(CityBuildingService::CityKeys().size()); }

// While no config is set, a default one stands in, so that callers can ask for costs and rewards
// without a check. It is static because a reference to it is returned.
static const CityConfig& currentConfig() {
    static const CityConfig none;
    return game().hasCityCurrentConfig() ? *game().cityCurrentConfig().Value : none;
}

// Clearing a town only marks its elements as destroyed, and they can still be in the group
// afterwards. Leaving them out keeps the old town's levels from counting for the next one.
static std::vector<GameEntity*> elements() {
    std::vector<GameEntity*> living;
    for (GameEntity& element : game().GetEntities(GameMatcher::CityElement())) {
        if (!element.isDestroyed()) living.push_back(&element);
    }
    return living;
}

static std::int32_t levelOf(const GameEntity* element) { return element->cityElementLevel().Value; }

std::int32_t CityBuildingService::CityIndex() { return game().cityIndex().Value; }
const std::vector<std::string>& CityBuildingService::CityKeys() { return *game().cityKeys().Value; }
// With 10 keys and an index of 10, this gives 9. Without keys it gives -1, so a caller that looks
// up a key needs at least one town.
std::int32_t CityBuildingService::GetNormalizedCityIndex() { return std::min(CityIndex(), keyCount() - 1); }
bool CityBuildingService::CheckIndexOverflowed() { return CityIndex() >= keyCount(); }

bool CityBuildingService::IsCityBuildingUnlocked() {
    return UnlockService::UnlockLevel() >= Configs::CityBuilding->CityUnlockLevel;
}

static std::string nameOf(const std::string& key) {
    return Localization::find("CityBuilding.Label.City" + key + "Name");
}

std::string CityBuildingService::GetCitySimpleName(std::int32_t index) {
    return nameOf(CityKeys().at(std::size_t(index)));
}

std::string CityBuildingService::GetCityName(std::int32_t index) {
    return format("{0}. {1}", index + 1, GetCitySimpleName(index));
}

// There is no key for such a town, so its index takes the key's place: 12 looks up
// "CityBuilding.Label.City12Name" and shows it behind the number 13.
std::string CityBuildingService::GetFutureCityName(std::int32_t index) {
    return format("{0}. {1}", index + 1, nameOf(toText(index)));
}

// --- building ---

GameEntity& CityBuildingService::element(std::int32_t index) {
    if (GameEntity* known = GetEntityWithCityElement(game(), index)) return *known;
    GameEntity& made = game().CreateEntity();
    made.AddCityElement(index);
    made.AddCityElementLevel(0);
    return made;
}

// The level is the place of the next price in the list. With three costs, levels 0 to 2 have a
// price and level 3 has none, which marks the top. The level must not be negative.
std::optional<std::int32_t> CityBuildingService::costOf(std::int32_t element, std::int32_t level) {
    const std::span<const std::int32_t> costs = currentConfig().costsOf(element);
    if (level >= std::ssize(costs)) return {};
    return costs[std::size_t(level)];
}

bool CityBuildingService::IsCityEmpty() {
    return std::ranges::none_of(elements(), [](const GameEntity* element) { return levelOf(element) > 0; });
}

bool CityBuildingService::IsUpgradePossible() {
    return std::ranges::any_of(elements(), [](const GameEntity* element) {
        const std::optional<std::int32_t> cost = costOf(element->cityElement().Value, levelOf(element));
        return cost && *cost <= CurrencyService::GetGoldCurrencyBalance();
    });
}

bool CityBuildingService::IsCityCompleted() {
    const std::vector<GameEntity*> all = elements();
    // all_of is true for an empty list, so a town whose elements aren't made yet has to be ruled
    // out first.
    return !all.empty() && std::ranges::all_of(all, [](const GameEntity* element) {
        return element->isCityElementMaxLevel();
    });
}

// Levels built over all upgrades in the config: two elements of three stages each, at levels 2 and
// 1, give 3 / 6 = 0.5. The sum runs over the config and not over the entities, so elements that
// aren't made yet count as unbuilt.
float CityBuildingService::GetCurrentCityProgress() {
    std::int32_t built = 0;
    std::size_t upgrades = 0;
    for (const GameEntity* element : elements()) built += levelOf(element);
    for (const auto& element : currentConfig().ElementConfigs) upgrades += element.upgradeCosts.size();
    return upgrades > 0 ? float(built) / float(upgrades) : 0;
}

bool CityBuildingService::TryToUpgradeCityElement(std::int32_t index) {
    GameEntity& target = element(index);
    const std::int32_t level = levelOf(&target);
    const std::optional<std::int32_t> cost = costOf(index, level);
    // The cost is tested first, so no coins are taken for an element at the top. From here on they
    // are paid, and nothing below may fail.
    if (!cost || !CurrencyService::TryTakeGoldCurrency(*cost)) return false;
    // The reports carry the level before the upgrade: the first stage of element 3 is
    // "city_upgrade_3_0".
    reportCurrencySpent("city", lowerCase(GetCitySimpleName()), *cost,
                        format("city_upgrade_{0}_{1}", index, level));
    CityTrackingExtension::TrackCityElementUpgrade(GetNormalizedCityIndex(), index, level, *cost);
    // The element is at its top when the new level has no price: with three costs, the step from 2
    // to 3 sets the flag. It goes before the level, so that whoever reacts to the new level finds
    // the flag right.
    target.isCityElementMaxLevel(!costOf(index, level + 1));
    target.ReplaceCityElementLevel(level + 1);
    game().shouldSaveCity(true);
    return true;
}

std::int32_t CityBuildingService::finishCity() {
    // The reward and the reported name belong to the finished town, so both are read before the
    // index moves on.
    const std::int32_t reward = currentConfig().CityReward;
    reportCurrencyReceived("city", lowerCase(GetCitySimpleName()), reward);
    ClearCityElementsSaveData();
    game().ReplaceCityIndex(CityIndex() + 1);
    CurrencyService::AddGoldCurrency(reward);
    return reward;
}

void CityBuildingService::ClearCityElementsSaveData() {
    for (GameEntity* element : elements()) element->isDestroyed(true);
    game().shouldSaveCity(true);
}

// --- the screens ---

bool CityBuildingService::IsCityOpen() { return game().isCity(); }

void CityBuildingService::OpenCityBuilder() {
    if (CityIndex() > keyCount())
        OpenCityHistory(false);
    else
        CreateCurrentCity();
}

static bool staysBehindMenu() {
    return SagaMapService::SagaMapEnabled() && Configs::SagaMap->SagaMapAlternativeView &&
           game().isMainMenu() &&
           game().cityViewMode().Index == CityBuildingService::GetNormalizedCityIndex();
}

void CityBuildingService::CloseCityBuilder(bool forceClose) {
    // Only the current town can stay behind the menu. One visited from the history has another
    // index and is destroyed.
    if (IsCityOpen() && !forceClose && staysBehindMenu())
        game().ReplaceCityViewMode(CityViewMode::BackgroundView, GetNormalizedCityIndex());
    else
        DestroyCity();
    // Needed on both ways out, since CreateCity blocks the default UI for a town in front.
    blockDefaultGameUi(game(), SagaMapService::CityUIBlocker(), false);
}

void CityBuildingService::HandleCityNoMoreContent() {
    if (Configs::CityBuilding->CityBuildingHistoryEnabled)
        OpenCityHistory(false);
    else
        OpenMoreContentSoonPopup();
    CityTrackingExtension::TrackCityNoContent(CityIndex());
}

// While the history slides in, the buttons beneath it still answer.
void CityBuildingService::OpenCityHistory(bool enterCityEnabled) {
    if (ModalService::Instance().HasModal<CityBuildingHistoryUiView>()) return;
    game().isCityEnterEnabled(enterCityEnabled);
    CreateGameScreen(game(), "CityBuildingHistoryScreen");
}

void CityBuildingService::OpenMoreContentSoonPopup() {
    CreateGamePopup(game(), "CityBuildingIncomingContent", true);
}

void CityBuildingService::CreateCity(std::int32_t index, CityViewMode mode, bool forceCompleted) {
    // One town at a time: a request for another one is dropped while a town is open, so callers
    // that want to switch must close it first.
    if (IsCityOpen() && index != GetNormalizedCityIndex()) return;
    if (mode != CityViewMode::BackgroundView) blockDefaultGameUi(game(), SagaMapService::CityUIBlocker());
    // For a town that is open already, only the mode below changes, and forceCompleted has no
    // effect.
    if (!IsCityOpen()) {
        game().isCityCompleted(false);
        const std::string& key = CityKeys().at(std::size_t(index));
        GameEntity& city = CreateGameCanvasView(game(), CityConfig::viewAddress(key));
        city.isCity(true);
        city.isCityForceCompleted(forceCompleted);
    }
    game().ReplaceCityViewMode(mode, index);
}

void CityBuildingService::CreateCurrentCity() {
    // Past the last key, finishCity has cleared the elements already, so their levels can't tell
    // that the last town is built. The third argument says so instead.
    CreateCity(GetNormalizedCityIndex(), CityViewMode::Build, CheckIndexOverflowed());
}

void CityBuildingService::CreateViewCurrentCity() {
    CreateCity(GetNormalizedCityIndex(), CityViewMode::BackgroundView, CheckIndexOverflowed());
}

void CityBuildingService::CreateViewCompletedCity(std::int32_t index) {
    // Without this, CreateCity would refuse the visit while the current town is open, even behind
    // the menu. It also lifts the block on the default UI, which CreateCity then sets again.
    CloseCityBuilder(true);
    CreateCity(index, CityViewMode::View, true);
}

// Works within one call because DestroyCity drops the isCity flag at once, and CreateCity sees no
// open town.
void CityBuildingService::ClearAndCreateNextCity() {
    DestroyCity();
    CreateCurrentCity();
}

// The unique flags go at once, because the next town may come in this frame.
void CityBuildingService::DestroyCity() {
    GameEntity* city = game().cityEntity();
    if (!city) return;
    city->isDestroyed(true);
    city->isCityForceCompleted(false);
    city->isCity(false);
}

// --- reports ---

void CityTrackingExtension::TrackCityStarted(std::int32_t cityIndex) {
    logDebug("Tracking", format("TrackCityStarted(Current city: {0})", cityIndex));
    track("city_started", 1, {{"city", cityIndex + 1}});
}

// The log shows the town's index from 0, the event counts it from 1. Element and level start at 0
// in both.
void CityTrackingExtension::TrackCityElementUpgrade(std::int32_t cityIndex, std::int32_t element,
                                                    std::int32_t level, std::int32_t cost) {
    logDebug("Tracking",
             format("TrackCityElementUpgrade(Current city: {0}, Element: {1}, Level; {2}, Cost: {3})",
                    cityIndex, element, level, cost));
    track("city_upgrade", 1,
          {{"city", cityIndex + 1}, {"level", level}, {"element", element}, {"cost", cost}});
}

// Takes the index as it is, not the normalized one: with 10 towns, all built, the event says 11.
void CityTrackingExtension::TrackCityNoContent(std::int32_t cityIndex) {
    logDebug("Tracking", format("TrackCityNoContent(Current city: {0})", cityIndex));
    track("city_no_content", 1, {{"city", cityIndex + 1}});
}
