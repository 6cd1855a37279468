// The ways into the town, and its popups.
#pragma once

#include "features/flow/popups/choice_popup.h"
#include "features/modes/saga_map/map_entry.h"

// The tab at the foot of the map. Its badge tells of an untouched town, or of an upgrade that can be paid.
class CityBuildingButton : public MapEntry {
public:
    FIELDS(MapEntry)

protected:
    bool isShown() const override;
    void update() override;
    void open() override;
};

// Takes the tab's place where the town stands behind the menu.
class CityPlayButton final : public CityBuildingButton {
public:
    FIELDS(CityBuildingButton)

protected:
    bool isShown() const override;
    void update() override;
};

class CityBuildingOfferPopupUiView final : public ChoicePopupView {
public:
    Ref<UiButton> StartButton;
    FIELDS(ChoicePopupView, StartButton)

    void AddListeners() override;
};

// Where there is no store to send the player to.
class CityBuildingNoMoneyPopupUiView final : public ChoicePopupView {
public:
    Ref<UiButton> ContinueButton;
    FIELDS(ChoicePopupView, ContinueButton)

    void AddListeners() override;
};
