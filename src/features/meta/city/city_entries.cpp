/*
 * Decides when the two ways into the town are shown, what they say and where a tap leads. Both
 * work through CityBuildingService, which answers how far the player has come and opens or closes
 * the town's screen. The popups hook up their one button in AddListeners; a tap settles the
 * choice, steers the town's screen and then closes the popup.
 */
#include "features/meta/city/city_entries.h"

#include "components/game.h"
#include "features/meta/city/city_config.h"
#include "features/meta/city/city_service.h"
#include "features/shared/settings/saga_map_config.h"
#include "framework/text/localization.h"
#include "ui/modal/modal_service.h"

using City = CityBuildingService;

bool CityBuildingButton::isShown() const {
    const ScriptableCityBuildingConfig& config = *Configs::CityBuilding;
    if (!config.CityBuildingEnabled || !City::IsCityBuildingUnlocked()) return false;
    if (Configs::SagaMap->SagaMapEnabled && Configs::SagaMap->SagaMapAlternativeView) return false;
    // With the offer turned on, the tab waits until the presentation is marked as shown; with it
    // off, unlocking is enough.
    return !config.CityBuildingShowOffer || game().isCityBuildingPopupShown();
}

void CityBuildingButton::update() {
    const bool invites =
        City::IsCityBuildingAvailable() && (City::IsCityEmpty() || City::IsUpgradePossible());
    badge(invites ? "!" : "");
}

void CityBuildingButton::open() {
    if (City::IsCityBuildingAvailable())
        City::OpenCityBuilder();
    else
        City::HandleCityNoMoreContent();
}

bool CityPlayButton::isShown() const { return Configs::SagaMap->SagaMapAlternativeView; }

void CityPlayButton::update() {
    CityBuildingButton::update();
    // The index counts from 0, so the first town is shown as number 1.
    caption(format(Localization::find("CityBuilding.Label.Number"), City::GetNormalizedCityIndex() + 1));
}

// After a challenge or a day of the calendar their screen is open, and the town would lie beneath it.
void CityBuildingOfferPopupUiView::AddListeners() {
    on(*StartButton, [this] {
        settle();
        ModalService::Instance().CloseAllScreens();
        City::OpenCityBuilder();
        Close();
    });
}

void CityBuildingNoMoneyPopupUiView::AddListeners() {
    on(*ContinueButton, [this] {
        settle();
        City::CloseCityBuilder(false);
        Close();
    });
}
