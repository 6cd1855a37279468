// The popups of adventures: the one that presents a theme, those that end a level, and the one that ends it
// all.
#pragma once

#include "features/flow/popups/level_complete_popup.h"
#include "features/flow/popups/level_fail_popup.h"

class AdventureOfferPopupUiView final : public ChoicePopupView {
public:
    Ref<UiButtonBase> StartButton, HomeButton;
    Ref<UiRect> Panel, Rewards;
    FIELDS(ChoicePopupView, StartButton, HomeButton, Panel, Rewards)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void AddListeners() override;

protected:
    Delegate<> withoutWayBack() override { return {this, &AdventureOfferPopupUiView::GoMainMenu}; }

private:
    void GoMainMenu();
};

// --- a level is won ---

// Makes one of the usual popups pay an adventure's level, and lead on to the next one or to the adventure's
// end.
template <class UsualPopup>
class AdventureWinPopup : public UsualPopup {
public:
    Ref<SceneObject> HardIdentifierUiElement;

    void Link(Contexts& contexts, GameEntity& entity) override;

protected:
    std::int32_t GetReward() const override;
    void showRankAndGoOn();
    void goOn();
};

class AdventureLevelCompletePopupView final : public AdventureWinPopup<LevelCompleteCurrencyPopupView> {
public:
    FIELDS(LevelCompleteCurrencyPopupView, HardIdentifierUiElement)

    void Link(Contexts& contexts, GameEntity& entity) override;

protected:
    void Continue() override { showRankAndGoOn(); }
};

class AdventureLevelCompletePopupViewV2 final : public AdventureWinPopup<CoilvaneLevelCompletePopupView> {
public:
    FIELDS(CoilvaneLevelCompletePopupView, HardIdentifierUiElement)

protected:
    std::string GetTrackingSubLocation() const override { return "adventure"; }
    void Continue() override;
};

// --- a level is lost ---

// Once more, or back to the map; where a snake has died, a video or coins bring it back.
class AdventureLevelFailPopupView : public ChoicePopupView {
public:
    Ref<UiLabel> Title;
    Ref<UiButtonBase> ContinueButton, MapButton;
    Ref<SceneObject> Offers;
    Ref<UiButton> RvButton, CoinsButton;
    Ref<TextBox> CoinsLabel;
    FIELDS(ChoicePopupView, Title, ContinueButton, MapButton, Offers, RvButton, CoinsButton, CoinsLabel)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void AddListeners() override;

protected:
    // Under these names it asks for advertisements and reports coins.
    struct Places {
        const char *interstitial, *video, *spending;
    };

    virtual Places places() const { return {"adventure_level_fail", "adventure_level_fail_revive", "lives"}; }
    virtual void GrantRetryReward(std::int32_t amount);

private:
    void retry();
    void GoBack();
    void sell(std::int32_t amount);
};

class AdventureLevelFailMovesPopupView final : public AdventureLevelFailPopupView {
public:
    FIELDS(AdventureLevelFailPopupView)

    void Link(Contexts& contexts, GameEntity& entity) override;

protected:
    Places places() const override {
        return {"adventure_level_fail_moves", "adventure_level_fail_add_moves", "add_moves"};
    }
    void GrantRetryReward(std::int32_t moves) override;
};

class AdventureLevelFailPopupViewV2 final : public CoilvaneLevelFailPopupViewV2 {
public:
    FIELDS(CoilvaneLevelFailPopupViewV2)

protected:
    std::string CurrentLevelType() const override { return LevelKind::Adventure; }
    std::string GetCurrentLevel() const override;
    void RestartLevel() override;
    void Leave() override;
};

// --- the adventure is over ---

// Completed or expired. It comes again with each start until one of its buttons has paid.
class AdventureCompletedPopupUiView final : public ChoicePopupView {
public:
    Ref<UiButtonBase> StartButton, HomeButton;
    Ref<UiImage> GoldImage, HatImage, BackgroundLevelImage;
    Ref<UiLabel> CompletedLevels, RewardLabel, Subtitle;
    Ref<SceneObject> Rewards;  // the theme's hat and environment
    FIELDS(ChoicePopupView, StartButton, HomeButton, GoldImage, HatImage, BackgroundLevelImage,
           CompletedLevels, RewardLabel, Subtitle, Rewards)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void AddListeners() override;

private:
    void CreateRewardSequence(bool isCompleted);
    float ClaimReward();  // says how many seconds the coins fly
    void leave(bool goesHome);

    std::int32_t reward_ = 0;
};
