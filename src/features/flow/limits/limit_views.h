// What the player has left, on the screen above the board.
//
// Moves and time count up as a level begins, and give a knock with every change that matters. Each view is
// there as long as its limit is.
#pragma once

#include "components/game_listeners.h"
#include "ecs/listener_entity.h"
#include "engine/canvas/picture.h"
#include "engine/canvas/text_box.h"
#include "engine/scene/tween.h"

class Contexts;

// The last three moves warn.
void warnOfLastMoves(TextBox& amount, std::int32_t left);

class LimitView : public Behaviour, public IAnyStartLevelListener {
public:
    Ref<TextBox> Amount;

    void OnAnyStartLevel(GameEntity&, std::int32_t) override { countUp(); }

    FIELDS(Behaviour, Amount)

protected:
    void whenCreated() override;

    virtual void listen(GameEntity& listener) = 0;
    virtual std::optional<double> limit() const = 0;  // none: the level has no such limit
    virtual std::string textOf(double value) const = 0;
    virtual bool isWorthAKnock(double value) = 0;
    void countUp();
    void follow();  // the limit has changed

    virtual void show(double value) { Amount->text(textOf(value)); }

private:
    void knock(float seconds);

    ListenerEntity<GameEntity> listener_;
    Tween counting_, knocking_;
};

class LevelMovesView final : public LimitView,
                             public IAnyLevelMovesListener,
                             public IAnyLevelMovesRemovedListener {
public:
    void OnAnyLevelMoves(GameEntity&, std::int32_t) override { follow(); }
    void OnAnyLevelMovesRemoved(GameEntity&) override { follow(); }
    FIELDS(LimitView)

protected:
    void listen(GameEntity& listener) override;
    std::optional<double> limit() const override;
    std::string textOf(double value) const override;
    bool isWorthAKnock(double) override { return true; }
    void show(double value) override;
};

// The moves of an adventure's level.
class MovesLabel final : public Behaviour, public IAnyAdventureLevelMovesListener {
public:
    Ref<TextBox> Amount;
    void OnAnyAdventureLevelMoves(GameEntity&, std::int32_t moves) override { show(moves); }
    FIELDS(Behaviour, Amount)

protected:
    void whenCreated() override;

private:
    void show(std::int32_t moves);
    ListenerEntity<GameEntity> listener_;
};

// The last ten seconds knock. A frozen clock wears ice, which melts as the freeze runs out.
class LevelTimeView final : public LimitView,
                            public IAnyLevelTimeListener,
                            public IAnyLevelTimeRemovedListener,
                            public IAnyLevelTypeListener,
                            public IAnyTimeStopListener,
                            public IAnyTimeStopRemovedListener {
public:
    Ref<Picture> Ice;

    void OnAnyLevelTime(GameEntity&, float) override { follow(); }
    void OnAnyLevelTimeRemoved(GameEntity&) override { follow(); }
    void OnAnyLevelType(GameEntity& entity, const std::string& type) override;
    void OnAnyTimeStop(GameEntity& entity, float seconds) override;
    void OnAnyTimeStopRemoved(GameEntity& entity) override;
    FIELDS(LimitView, Ice)

protected:
    void listen(GameEntity& listener) override;
    std::optional<double> limit() const override;
    std::string textOf(double value) const override;
    bool isWorthAKnock(double value) override;

private:
    int lastSecond_ = -1;
    Tween melting_;
};

// One heart. When it is spent it shrinks and leaves its empty place.
class LiveElement final : public Behaviour {
public:
    Ref<Picture> HeartImage;
    FIELDS(Behaviour, HeartImage)

    void appear(float delay);
    void SpendLife();
    void RecoverLife();

private:
    Tween appearing_, changing_;
};

// Hearts in rows, as many as the level began with. It is as wide as its first row; the others hang below.
class LevelLivesView final : public Behaviour,
                             public IAnyLevelLivesListener,
                             public IAnyLevelLivesRemovedListener,
                             public IAnyCurrentLevelLivesCountListener {
public:
    Ref<LiveElement> Heart;  // the others are copies of it

    void OnAnyLevelLives(GameEntity&, std::int32_t lives) override { show(lives); }
    void OnAnyLevelLivesRemoved(GameEntity&) override { object().active(false); }
    void OnAnyCurrentLevelLivesCount(GameEntity&, std::int32_t count) override { setUp(count); }
    FIELDS(Behaviour, Heart)

protected:
    void whenCreated() override;

private:
    void setUp(std::int32_t count);
    void show(std::int32_t lives);

    ListenerEntity<GameEntity> listener_;
    std::vector<Ref<LiveElement>> hearts_;
    std::int32_t lives_ = 0;
};
