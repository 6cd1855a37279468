// A row of the pass's track: the level's number between its free and its premium reward.
//
// A free reward is claimed with a tap, a premium one with a video.
#pragma once

#include "components/battle_pass_listeners.h"
#include "engine/canvas/layouts.h"
#include "engine/scene/delayed_call.h"
#include "engine/scene/template.h"
#include "features/meta/battle_pass/battle_pass_config.h"
#include "ui/controls/ui_button.h"

// What a reward is: its picture and its name. A plug-in may bring one of its own.
class BattlePassRewardContentView : public Behaviour {
public:
    Ref<ColumnLayout> LayoutGroup;
    Ref<UiImage> Icon;
    Ref<UiGroup> RewardCanvasGroup;
    RefOrNone<SceneObject> RewardBackground, RewardFrame;
    Ref<UiLabel> RewardLabel;
    Ref<LayoutItem> RewardLabelLayoutElement;
    Ref<SceneObject> CollectedMark;
    float NormalAlpha = 1, ClaimedAlpha = 0.8f;
    float ClaimableContentLayoutPaddingBottom = 0;  // room for the word that invites the tap
    float ClaimedContentLayoutPaddingTop = 0;
    // Insets from the edges; a negative one lets the label reach beyond its edge. They are applied
    // in the claimed state alone.
    float ClaimedRewardLabelMarginTop = -20, ClaimedRewardLabelMarginBottom = 5;
    float ClaimedRewardLabelPreferredHeight = 60;
    FIELDS(Behaviour, LayoutGroup, Icon, RewardCanvasGroup, RewardBackground, RewardFrame, RewardLabel,
           RewardLabelLayoutElement, CollectedMark, NormalAlpha, ClaimedAlpha,
           ClaimableContentLayoutPaddingBottom, ClaimedContentLayoutPaddingTop, ClaimedRewardLabelMarginTop,
           ClaimedRewardLabelMarginBottom, ClaimedRewardLabelPreferredHeight)

    void show(const InitializeBattlePassRewardData& reward, RewardState state,
              const RewardStateDisplayConfig& look);

protected:
    // Lets go of the picture's load, finished or not; a load that ends later finds the view
    // destroyed and leaves Icon alone.
    void whenDestroyed() override { iconLoad_.release(); }

private:
    void layOut(RewardState state);
    Task<> SetRewardIconAsync(AssetReference icon);

    // The latest load, kept for releasing it and for telling whether a finished one is still
    // wanted.
    AssetLoad iconLoad_;
};

// One side of a row. Setup ties it to a reward and registers for the tutorial's events, so a
// second call would register again. State changes from elsewhere don't reach it by themselves: the
// owner has to call UpdateToCurrentEntityState.
class BattlePassRewardButtonView final : public Behaviour,
                                         public IBattlePassTutorialTargetListener,
                                         public IBattlePassTutorialTargetRemovedListener {
public:
    Ref<SceneObject> Locked, Unlocked, Shine, AdIcon, TutorialFinger, ContentViewContainer;
    Ref<UiImage> Background;
    Ref<UiButtonBase> Button;
    // Instantiated when the reward brings no view of its own.
    TemplateOf<BattlePassRewardContentView> DefaultContentView;
    Ref<UiGroup> Notification;
    Ref<UiLabel> NotificationLabel;
    // How far the notice travels from its resting place while fading in; it goes back the same
    // way.
    Vector2 NotificationOffset{0, 55};
    float NotificationDuration = 0.2f;  // seconds, in and again out
    FIELDS(Behaviour, Locked, Unlocked, Shine, AdIcon, TutorialFinger, ContentViewContainer, Background,
           Button, DefaultContentView, Notification, NotificationLabel, NotificationOffset,
           NotificationDuration)

    void Setup(BattlePassEntity& reward);  // once
    void UpdateToCurrentEntityState();

    // Both events lead to the same refresh, which reads the target mark from the reward, so it
    // doesn't matter which one came.
    void OnBattlePassTutorialTarget(BattlePassEntity&) override { RefreshTutorialFinger(); }
    void OnBattlePassTutorialTargetRemoved(BattlePassEntity&) override { RefreshTutorialFinger(); }

protected:
    void whenCreated() override;
    void whenEnabled() override { RefreshTutorialFinger(); }
    // Stops a finger that is still waiting; whenEnabled starts the wait over if the reward is
    // still the target.
    void whenDisabled() override { fingerDelay_.kill(); }
    void whenDestroyed() override;

private:
    const RewardStateDisplayConfig& look() const;
    void RefreshRewardContentView(const Ref<BattlePassRewardContentView>& custom);
    void Claim(UiButtonBase&);
    void ClickFeedback();
    void SendNotification(const std::string& key);
    void RefreshTutorialFinger();

    // Null until Setup, and for good on a side without a reward.
    BattlePassEntity* reward_ = nullptr;
    // The view in place, custom or default. The button destroys it on replacing it, so a custom
    // instance belongs to the button once handed over.
    Ref<BattlePassRewardContentView> content_;
    bool isContentCustom_ = false;
    Vector2 noticePlace_;
    // Kept so that each can be killed before its successor starts; two at once would write to the
    // same property.
    Tween pulse_, flash_, notice_, fingerDelay_;
};

class BattlePassRewardLevelView final : public Behaviour {
public:
    Ref<UiLabel> LevelLabel;
    std::vector<Ref<SceneObject>> Reached, Unreached;  // what shows when the level is passed, and until then
    FIELDS(Behaviour, LevelLabel, Reached, Unreached)

    void Setup(BattlePassEntity& pass, std::int32_t level);
    // Needs Setup first, as it reads pass_ without a check.
    void UpdateToCurrentEntityState();

private:
    BattlePassEntity* pass_ = nullptr;
    // The level plus 1: both the number on the label and the pass level from which the row counts
    // as reached.
    std::int32_t number_ = 0;
};

// Joins a level with its two rewards. The level is taken from the free reward, so that entity is
// needed even when its content is empty and its side hidden.
class BattlePassRewardUiViewCell final : public Behaviour {
public:
    Ref<SceneObject> LineToFreemium, LineToPremium;
    Ref<BattlePassRewardLevelView> LevelView;
    Ref<BattlePassRewardButtonView> FreemiumView, PremiumView;
    FIELDS(Behaviour, LineToFreemium, LineToPremium, LevelView, FreemiumView, PremiumView)

    void Setup(BattlePassEntity& pass, BattlePassEntity& free, BattlePassEntity& premium);
    // Call after Setup and again whenever the pass or a reward has changed, since Setup alone
    // draws no states.
    void UpdateToCurrentEntityState();
};
