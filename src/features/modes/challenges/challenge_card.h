// A challenge on the screen: its number, its reward or best result, and the one thing that can be done with
// it.
//
// Which parts a state shows is the template's to say. The card follows its challenge and the purse by itself.
#pragma once

#include "components/game_listeners.h"
#include "engine/scene/tween.h"
#include "features/shared/levels/challenge_records.h"
#include "ui/controls/ui_button.h"
#include "ui/views/entity_cells.h"

// Answers also while it is switched off, so that it can tell why it is.
class UiButtonWithTooltip final : public UiButton {
public:
    FIELDS(UiButton)

    void OnPointerClick(const PointerEvent& event) override;
    bool hears() const override { return UiGroup::allowsControls(object()); }
};

struct ChallengeStateConfig : Record {
    ChallengeState State = ChallengeState::Unavailable;
    ::Color Color;
    std::vector<Ref<SceneObject>> Objects;
    FIELDS(Record, State, Color, Objects)
};

class ChallengeUi final : public Behaviour {
public:
    std::vector<ChallengeStateConfig> StateConfigs;
    std::vector<Ref<Graphic>> ColoredImages;
    std::vector<Ref<TextBox>> RewardAmount;
    Ref<TextBox> ChallengeLevelLabel, ReplayRewardAmountLabel, ScoreLabel, UnlockCostsLabel, UnavailableLabel;
    RefOrNone<TextBox> HardScoreLabel;
    Ref<UiButtonBase> UnlockButton, PlayButton, PlayAgainButton, RetryButton;
    std::vector<Ref<SceneObject>> LifeIcons, AdIcons;  // what a further try costs
    Ref<SceneObject> TooltipPosition;
    FIELDS(Behaviour, StateConfigs, ColoredImages, RewardAmount, ChallengeLevelLabel, ReplayRewardAmountLabel,
           ScoreLabel, UnlockCostsLabel, UnavailableLabel, HardScoreLabel, UnlockButton, PlayButton,
           PlayAgainButton, RetryButton, LifeIcons, AdIcons, TooltipPosition)

    void SetState(ChallengeState state);
};

class ChallengeUiView : public Behaviour,
                        public ICell,
                        public IChallengeStateListener,
                        public IChallengeRewardClaimedListener,
                        public IChallengeRewardClaimedRemovedListener,
                        public IChallengeScoreListener,
                        public IHardChallengeScoreListener {
public:
    Ref<ChallengeUi> Ui;
    FIELDS(Behaviour, Ui)

    std::function<void(const SceneObject& place, const std::string& text)> OnShowTooltip;

    void Setup(Contexts& contexts, GameEntity& challenge) override;
    void ClearData();

    void OnChallengeState(GameEntity&, ChallengeState) override { refresh(); }
    void OnChallengeRewardClaimed(GameEntity&) override { refresh(); }
    void OnChallengeRewardClaimedRemoved(GameEntity&) override { refresh(); }
    void OnChallengeScore(GameEntity&, std::int32_t) override { refresh(); }
    void OnHardChallengeScore(GameEntity&, std::int32_t, std::int32_t) override { refresh(); }

protected:
    virtual void showScore(const GameEntity& challenge) = 0;
    void whenCreated() override;
    void whenDestroyed() override;

private:
    GameEntity* challenge() const;
    void refresh();
    void OnBalanceChanged(const std::string& currency, std::int32_t balance);
    void UpdateUnlockInteractable(const GameEntity& challenge);
    void UnlockButtonClicked(UiButtonBase& button);

    std::optional<std::int32_t> row_;
    ChallengeDifficulty difficulty_ = ChallengeDifficulty::Normal;
    Tween pulse_;
};

class ChallengeUiViewMoves final : public ChallengeUiView {
public:
    FIELDS(ChallengeUiView)

protected:
    void showScore(const GameEntity& challenge) override;
};

class ChallengeUiViewTime final : public ChallengeUiView {
public:
    FIELDS(ChallengeUiView)

protected:
    void showScore(const GameEntity& challenge) override;
};

class ChallengeUiViewMovesAndTime final : public ChallengeUiView {
public:
    FIELDS(ChallengeUiView)

protected:
    void showScore(const GameEntity& challenge) override;
};

// For lists that use their cells again. It keeps a card of each type that it has shown.
class ChallengeUiViewCell final : public Behaviour, public ICell {
public:
    FIELDS(Behaviour)

    void Setup(Contexts& contexts, GameEntity& challenge) override;

private:
    std::map<std::string, Ref<ChallengeUiView>> cards_;
};
