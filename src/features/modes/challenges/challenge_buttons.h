// The buttons that lead to the challenges, and the one that stands for the next of them.
#pragma once

#include "ecs/listener_entity.h"
#include "features/shared/levels/challenge_records.h"
#include "ui/controls/ui_button.h"
#include "ui/views/zunder_view.h"

// Its badge hops while a challenge can be unlocked with the coins at hand.
class OpenChallengesButton : public Behaviour {
public:
    Ref<UiButtonBase> Button;
    Ref<UiAnimation> Notification;
    FIELDS(Behaviour, Button, Notification)

protected:
    void whenCreated() override;
    void whenEnabled() override { refresh(); }
    void whenDestroyed() override;
    virtual void refresh();

private:
    void OnBalanceChanged(const std::string& currency, std::int32_t balance);
};

// Hidden until the player has come far enough.
class CoilvaneOpenChallengesButton final : public OpenChallengesButton,
                                           public IAnyStartLevelListener,
                                           public IAnyCompletedLevelsListener {
public:
    FIELDS(OpenChallengesButton)

    void OnAnyStartLevel(GameEntity&, std::int32_t) override { refresh(); }
    void OnAnyCompletedLevels(GameEntity&, std::int32_t) override { refresh(); }

protected:
    void whenCreated() override;
    void refresh() override;

private:
    ListenerEntity<GameEntity> listener_;
};

// Unlocks, starts or retries the challenge that the player should turn to, without the list.
class ChallengeGroupButtonView final : public Behaviour,
                                       public PointerDownHandler,
                                       public PointerUpHandler,
                                       public PointerClickHandler {
public:
    RefOrNone<SceneObject> Parent;  // hidden while there is no such challenge
    Color ButtonActive, ButtonActiveClick, ButtonInactive;
    std::shared_ptr<Sprite> Failed, Normal;
    Ref<UiImage> Frame, Button;
    Ref<UiLabel> LevelLabel, Reach, CoinCostLabel, CoinCostLabelOnButton;
    Ref<SceneObject> FailedLabel, NewChallengeLabel, CoinParent, CoinParentOnButton, Locked, Unlocked, Smiley,
        PlayButton;
    Ref<SceneObject> RetryParent, RetryRewardedVideo;
    FIELDS(Behaviour, Parent, ButtonActive, ButtonActiveClick, ButtonInactive, Failed, Normal, Frame, Button,
           LevelLabel, Reach, CoinCostLabel, CoinCostLabelOnButton, FailedLabel, NewChallengeLabel,
           CoinParent, CoinParentOnButton, Locked, Unlocked, Smiley, PlayButton, RetryParent,
           RetryRewardedVideo)

    void OnPointerDown(const PointerEvent&) override { isPressed_ = true; }
    void OnPointerUp(const PointerEvent&) override { isPressed_ = false; }
    void OnPointerClick(const PointerEvent& event) override;
    Stake stake() const override { return stake_; }

protected:
    // Any of the challenges, the tabs and the purse may change what it shows, so it looks every frame.
    void eachLateStep() override;

private:
    void show(const GameEntity& challenge, std::int32_t number);

    bool isPressed_ = false;
    Stake stake_ = Stake::Nothing;
};
