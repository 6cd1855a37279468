// The way from the snakes into the building mode: its tab on the map, and a reminder now and then for those
// who have never been there.
#pragma once

#include "ecs/systems.h"
#include "features/flow/popups/choice_popup.h"
#include "features/modes/saga_map/map_entry.h"

class TapToBuildIntegrationFeature final : public Feature {
public:
    TapToBuildIntegrationFeature();
};

// Wears a mark until the player has been in the mode.
class OpenGameButton final : public MapEntry {
public:
    FIELDS(MapEntry)

protected:
    bool isShown() const override;
    void update() override;
    void open() override;
};

class TapToBuildOfferPopupUiView final : public ChoicePopupView {
public:
    Ref<UiButtonBase> StartButton;
    FIELDS(ChoicePopupView, StartButton)

    void AddListeners() override;
};
