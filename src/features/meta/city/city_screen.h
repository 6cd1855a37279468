// A town on the screen, and the celebration that covers it when its last stage is built.
#pragma once

#include "engine/scene/checked_content.h"
#include "features/economy/coins/currency_ui_view.h"
#include "features/meta/city/city_elements.h"
#include "ui/views/zunder_view.h"

// Shows a reward that is paid already, and leads on: to the next town, to the history, or back.
class GenericCityCompletedUi final : public Behaviour {
public:
    // Each public reference also stands in the FIELDS list below, behind the base class. Keep the
    // two in step when a field is added.
    Ref<ParticleEmitter> CompletedParticles;
    Ref<UiGroup> CanvasGroup;
    Ref<UiLabel> ContentCompletedLabel, GoldRewardLabel;
    Ref<UiButton> NextCityButton;
    FIELDS(Behaviour, CompletedParticles, CanvasGroup, ContentCompletedLabel, GoldRewardLabel, NextCityButton)

    void Show(std::int32_t reward);
    void Hide() { object().active(false); }

protected:
    void whenDisabled() override;

private:
    void celebrate();
    void OnNextButton(UiButtonBase& button);
};

// CityBuildingService::CreateCity makes this view for one town and then sets the mode. A town that
// is open already isn't made anew: it moves between the background and the front by a change of
// mode alone.
class GenericCityView final : public ZunderView,
                              public IAnyCityCompletedListener,
                              public IAnyCityViewModeListener,
                              public CheckedContent {
public:
    Ref<UiImageButton> CloseButton, HistoryButton;
    Ref<UiGroup> Controls;
    Ref<UiRect> TopUiContainer;
    Ref<UiLabel> CityTitle;
    Ref<CurrencyUiView> Coins;
    Ref<GenericCityCompletedUi> CityCompletedUi;
    // The one reference here that may stay empty, so test it before use.
    RefOrNone<CityBuildingTutorial> Tutorial;
    FIELDS(ZunderView, CloseButton, HistoryButton, Controls, TopUiContainer, CityTitle, Coins,
           CityCompletedUi, Tutorial)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void Unlink() override;
    // Follows the flag that CreateCity clears before it makes a town, so that the completion of an
    // earlier town doesn't reach the next view.
    void OnAnyCityCompleted(GameEntity& entity) override;
    // Comes for the first mode and for later ones, so each change has to work from the state that
    // the mode before left behind.
    void OnAnyCityViewMode(GameEntity& entity, CityViewMode mode, std::int32_t index) override;
    std::vector<std::string> faults() const override;

protected:
    void eachStep() override;

private:
    void beginBuilding();
    void showFinished();
    void standBeneathModalViews();
    void showButtons();
    void slideControls(bool isComing);
    void answerBackKey(bool answers);
    bool mayLeave() const;
    bool awaitsFirstUpgrade() const;
    void Leave();
    CityViewMode mode() const;

    bool isBuilding_ = false, hasBackKey_ = false;
    Vector2 topBarPlace_, closeButtonPlace_;
    Tween slide_;
};
