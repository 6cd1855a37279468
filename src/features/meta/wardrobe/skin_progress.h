// The popup of a won level while there are skins that fill. Each win adds a step; at 100 percent the skin is
// the player's for a video, or he lets it go. The level's coins come in after that.
#pragma once

#include "engine/canvas/layouts.h"
#include "features/flow/popups/level_complete_popup.h"

class SkinProgressView final : public Behaviour {
public:
    Ref<Picture> Fill, Icon;
    Ref<SceneObject> Flare, ImageGroup;
    Ref<TextBox> ProgressText, ButtonLabel;
    Ref<UiGroup> ShowOnComplete, ProgressTextCanvasGroup;
    Ref<UiButtonBase> GetSkinButton, LoseSkinButton;
    FIELDS(Behaviour, Fill, Icon, Flare, ImageGroup, ProgressText, ButtonLabel, ShowOnComplete,
           ProgressTextCanvasGroup, GetSkinButton, LoseSkinButton)

    // Chooses the skin and stores the step at once. Without a skin the view hides.
    void Setup();
    // Answers once: when the bar has run and, if it is full, the player has chosen.
    void Show(float delay, std::function<void()> onComplete);
    void Stop();

private:
    void showPercent(float percent);
    void CheckUnlock();
    void GetSkin(UiButtonBase&);
    void LoseSkin(UiButtonBase&);
    void showGranted();
    void allowChoice(bool isAllowed);
    void endChoice();

    std::shared_ptr<SkinData> skin_;
    std::int32_t oldProgress_ = 0, newProgress_ = 0;
    std::function<void()> onComplete_;
    Tween motion_;
};

class LevelCompleteSkinPopupView final : public LevelRewardPopupView {
public:
    Ref<SkinProgressView> SkinProgress;
    Ref<RowLayout> HorizontalLayoutGroup;  // the skin, and beside it the coins, which make their own room
    Ref<LayoutItem> CurrencyContainer;
    Ref<InteractiveCoinMultiplierView> Bar;
    FIELDS(LevelRewardPopupView, SkinProgress, HorizontalLayoutGroup, CurrencyContainer, Bar)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void Hide(Completed whenDone = {}) override;
    void OnDestroyed(GameEntity& entity) override;
    void AddListeners() override;

protected:
    void whenCreated() override;
    void enter(TweenSequence& entrance) override;
    void showReward() override;

private:
    void makeRoomForCoins(float part);
    void AfterSkinAnimation();
    void OnPaidByBar();

    float coinsWidth_ = 0, spacing_ = 0;
    bool isCoinRewardGiven_ = false;
    Tween arrival_;
};
