// What stands above the board of a challenge: its number, the way out, and the counters of its mode.
#pragma once

#include "ecs/listener_entity.h"
#include "features/modes/shared/hud_counter.h"
#include "ui/screens/game_ui_view.h"

// Shown only while a challenge is played. Both listeners merely have the visibility worked out
// again, so it doesn't matter which level type came or went.
class ChallengeGameUiView final : public GameUiView,
                                  public IAnyLevelTypeListener,
                                  public IAnyLevelTypeRemovedListener {
public:
    FIELDS(GameUiView)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnAnyLevelType(GameEntity&, const std::string&) override { UpdateVisible(); }
    void OnAnyLevelTypeRemoved(GameEntity&) override { UpdateVisible(); }

protected:
    bool IsVisible() const override;
};

// Listens through an entity of its own that lives from whenEnabled to whenDisabled, so a disabled
// label isn't called.
class CurrentChallengeView final : public Behaviour, public IAnyCurrentLevelListener {
public:
    Ref<UiLabel> Label;
    FIELDS(Behaviour, Label)

    void OnAnyCurrentLevel(GameEntity&, std::int32_t row) override { show(row); }

protected:
    void whenEnabled() override;
    void whenDisabled() override { listener_.destroy(); }

private:
    void show(std::int32_t row);

    ListenerEntity<GameEntity> listener_;
};

// The tap marks the loss, but the way out waits for the advertisement and is dropped if the
// challenge has ended or is as good as won by then.
class ChallengeCancelButton final : public Behaviour {
public:
    Ref<UiButtonBase> Button;
    FIELDS(Behaviour, Button)

protected:
    void whenCreated() override;
};

// Link reveals the moves left at that moment, if there are any to read; later numbers go to the
// same counter as changes.
class ChallengeMovesView final : public GameUiView, public IAnyChallengeRemainingMovesListener {
public:
    Ref<UiLabel> RemainingMovesLabel;
    FIELDS(GameUiView, RemainingMovesLabel)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnAnyChallengeRemainingMoves(GameEntity&, std::int32_t moves) override {
        // HudCounter takes floats, as it counts seconds as well as moves.
        moves_.change(float(moves));
    }

protected:
    bool IsVisible() const override;

private:
    HudCounter moves_{HudCounter::Moves};
};

// Has no HudCounter: the text is written directly each time the remaining time is announced.
class ChallengeTimerView final : public GameUiView, public IAnyChallengeRemainingTimeListener {
public:
    Ref<UiLabel> RemainingTimeLabel;
    FIELDS(GameUiView, RemainingTimeLabel)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnAnyChallengeRemainingTime(GameEntity&, float seconds) override;
};

// Both numbers arrive in one call, so neither is shown with an outdated partner.
class ChallengeMovesAndTimeView final : public GameUiView, public IAnyChallengeRemainingMovesAndTimeListener {
public:
    Ref<UiLabel> RemainingMovesLabel, RemainingTimeLabel;
    FIELDS(GameUiView, RemainingMovesLabel, RemainingTimeLabel)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnAnyChallengeRemainingMovesAndTime(GameEntity&, std::int32_t moves, float seconds) override;

private:
    // Two counters, because moves and seconds are different kinds and each runs on from its own
    // last value.
    HudCounter moves_{HudCounter::Moves}, time_{HudCounter::Seconds};
};
