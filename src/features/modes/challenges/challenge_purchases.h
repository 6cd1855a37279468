// Challenges for money: the next few of a difficulty, or all of them for good.
#pragma once

#include "components/game_listeners.h"
#include "ecs/listener_entity.h"
#include "ecs/systems.h"
#include "features/shared/levels/challenge_records.h"
#include "monetization/iap_service.h"
#include "ui/controls/ui_button.h"

// What is delivered while the challenges aren't loaded is stored, and given when they are.
class UnlockChallengesIapProduct final : public ScriptableIapItem {
public:
    ChallengeDifficulty Difficulty = ChallengeDifficulty::Normal;
    bool UnlocksAll = false;
    FIELDS(ScriptableIapItem, Difficulty, UnlocksAll)

    void Grant() override;
    bool IsItemGranted() const override;
};

class ChallengeIAPFeature final : public Feature {
public:
    ChallengeIAPFeature();
};

// Its time runs from the first moment that the player sees it.
void beginChallengeOffer();

// The offer for the list that is shown.
class ChallengeIAPView final : public Behaviour,
                               public IAnyCurrentChallengeDifficultyListener,
                               public IAnyChallengeIAPBoughtListener {
public:
    Ref<UiButtonBase> ElementButton;
    Ref<UiButton> BuyButton;
    Ref<UiLabel> UnlockText, Timer;
    FIELDS(Behaviour, ElementButton, BuyButton, UnlockText, Timer)

    void OnAnyCurrentChallengeDifficulty(GameEntity&, ChallengeDifficulty) override { RefreshTexts(); }
    void OnAnyChallengeIAPBought(GameEntity&) override { RefreshTexts(); }

protected:
    void whenCreated() override;
    void whenEnabled() override;
    void whenDisabled() override { listener_.destroy(); }
    void eachStep() override;

private:
    void RefreshTexts();

    ListenerEntity<GameEntity> listener_;
};
