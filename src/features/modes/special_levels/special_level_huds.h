// What stands above the board of a special level: its name, the way out, and what the player has left.
// Each is made once and shows itself while a level of its kind is played.
#pragma once

#include "features/flow/level/game_ui.h"
#include "features/modes/shared/hud_counter.h"
#include "features/modes/special_levels/special_level_kind.h"

class SpecialLevelHud : public CoilvaneGameUiView, public IAnyLevelTypeListener {
public:
    std::string Kind;
    Ref<UiLabel> TitleLabel;
    Ref<UiButtonBase> CancelButton;
    FIELDS(CoilvaneGameUiView, Kind, TitleLabel, CancelButton)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnAnyLevelType(GameEntity& entity, const std::string& type) override;

protected:
    void whenCreated() override;
    bool IsVisible() const override;
    virtual void setUp() = 0;  // for a level that has just begun
    virtual std::string title() const;
    virtual void giveUp(UiButtonBase& button);

private:
    const SpecialLevelKind& kind() const { return SpecialLevelKind::of(Kind); }
};

class BonusGameUiView final : public SpecialLevelHud,
                              public IAnyBonusTimeListener,
                              public IAnyBonusFreedSnakesListener {
public:
    Ref<UiLabel> RemainingTimeLabel, CoinAmountLabel;
    Ref<UiImage> CoinImage;
    FIELDS(SpecialLevelHud, RemainingTimeLabel, CoinAmountLabel, CoinImage)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnAnyBonusTime(GameEntity&, float seconds) override { time_.change(seconds); }
    void OnAnyBonusFreedSnakes(GameEntity& entity, std::int32_t snakes) override;

protected:
    void setUp() override;

private:
    HudCounter time_{HudCounter::Seconds};
    Tween knock_;
};

class BossGameUiView : public SpecialLevelHud, public IAnyBossMovesAndTimeListener {
public:
    Ref<UiLabel> RemainingMovesLabel, RemainingTimeLabel;
    FIELDS(SpecialLevelHud, RemainingMovesLabel, RemainingTimeLabel)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnAnyBossMovesAndTime(GameEntity& entity, std::int32_t moves, float time) override;

protected:
    void setUp() override;

private:
    HudCounter moves_{HudCounter::Moves}, time_{HudCounter::Seconds};
};

// On the very first such level a hand shows the drag, until the player has made one.
class Plexen3DGameUiView final : public SpecialLevelHud {
public:
    Ref<UiGroup> MovementTutorial;
    FIELDS(SpecialLevelHud, MovementTutorial)

protected:
    void setUp() override;
    void eachStep() override;

private:
    bool isHinting_ = false;
    Tween fading_;
};
