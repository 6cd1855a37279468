// Closed chests: the player opens one for free and each further one for a video. While there is a skin to be
// won from chests, one of them holds it; all others hold coins.
#pragma once

#include "features/flow/popups/choice_popup.h"

// "Coilvane LevelCompletePopup" for "LevelCompletePopup".
std::string popupOfActiveGame(std::string_view popup);

class ChestView final : public Behaviour {
public:
    Ref<Picture> ChestLid;  // the closed chest, which tips back and gives way to the open one
    Ref<Picture> Opened;
    FIELDS(Behaviour, ChestLid, Opened)

    void Setup();
    void Open();

private:
    Tween motion_;
};

// Lies over a chest: takes the tap, and shows what was in it.
class ChestContentView final : public Behaviour, public PointerClickHandler {
public:
    Ref<Picture> Flare, SkinReward;
    Ref<SceneObject> CoinReward;
    Ref<TextBox> CoinLabel;
    Ref<UiButtonBase> RewardedButton;
    Ref<UiRect> Inside;
    FIELDS(Behaviour, Flare, SkinReward, CoinReward, CoinLabel, RewardedButton, Inside)

    Delegate<> OnOpen;

    void Setup(std::int32_t index);
    void SetCoins(std::int32_t amount);
    void SetSkinReward(std::shared_ptr<Sprite> icon);
    void Open();
    void EnableRewarded();  // the free chest is taken
    void OnPointerClick(const PointerEvent&) override;

private:
    void TriggerRewardedOpen(UiButtonBase& button);

    std::int32_t index_ = 0;
    bool isFree_ = true, isOpen_ = false;
    Tween flareLoop_, reveal_;
};

class ChestsPopupView final : public ModalUiPopup, public IModalDelegate {
public:
    std::vector<Ref<ChestView>> Chests;
    std::vector<Ref<ChestContentView>> ChestUiViews;  // one for each chest
    Ref<SceneObject> BestReward;
    Ref<Picture> BestRewardIcon;
    Ref<UiGroup> ContinueButtonCanvasGroup, InfoLabelCanvasGroup;
    Ref<UiButtonBase> ContinueButton;
    FIELDS(ModalUiPopup, Chests, ChestUiViews, BestReward, BestRewardIcon, ContinueButtonCanvasGroup,
           InfoLabelCanvasGroup, ContinueButton)

    static void open();

    void Link(Contexts& contexts, GameEntity& entity) override;
    void AddListeners() override;
    void RemoveListeners() override;

private:
    void OpenChest(std::size_t index);
    void Continue(UiButtonBase&);

    std::optional<std::size_t> bestRewardIndex_;
};
