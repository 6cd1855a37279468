// The level's star and bar above the board, and the numbers that fly to them.
#pragma once

#include "engine/scene/delayed_call.h"
#include "taptobuild/ui/mode_views.h"

namespace TapToBuild {

// Lets "+3" hop out of a place on the screen and then fly to another. Any number may be under way.
class FlyingXpView final : public Behaviour {
public:
    Ref<UiLabel> ParticleObject;  // is copied
    float CurveDistance = 0.5f;   // how far the way bends, as a part of its length
    float Delay = 0.5f, Duration = 1.5f, SpawnDuration = 1;
    // From, to: by what the screen's width is divided.
    Vector2 SpawnXDistance{12, 24}, SpawnYDistance{8, 12}, SpawnYOffset{16, 24};
    FIELDS(Behaviour, ParticleObject, CurveDistance, Delay, Duration, SpawnDuration, SpawnXDistance,
           SpawnYDistance, SpawnYOffset)

    void Play(Vector2 from, Vector2 to, int amount);
    float secondsToArrive() const { return SpawnDuration + Delay + Duration; }

private:
    UiLabel& takeNumber();

    std::vector<Ref<UiLabel>> unused_;
};

// Shows the old level, turns it into the new one and lets that fly. One at a time.
class FlyingLevelView final : public Behaviour {
public:
    Ref<UiLabel> ParticleObject;
    float CurveDistance = 0.5f, Delay = 0.5f, Duration = 1.5f;
    Vector2 SpawnYOffset{4, 5};
    FIELDS(Behaviour, ParticleObject, CurveDistance, Delay, Duration, SpawnYOffset)

    void Play(Vector2 from, Vector2 to, int level, std::function<void()> whenLanded);

private:
    TimerHandle motion_;
};

// The bar and the figures follow the state only when the flying numbers have arrived.
class PlayerLevelView final : public IndependentGameListenerView,
                              public IAnyPlayerXpAnimationListener,
                              public IAnyPlayerLevelAnimationListener,
                              public IAnyLoadedBoardListener,
                              public IAnyBeaconOrderListener {
public:
    Ref<SceneObject> Content, LevelNode;
    Ref<UiLabel> LevelLabel, XpLabel;
    Ref<UiImage> Progress;
    Ref<FlyingXpView> FlyingXp, FlyingXpBoosted;
    Ref<FlyingLevelView> FlyingLevel;
    FIELDS(IndependentGameListenerView, Content, LevelNode, LevelLabel, XpLabel, Progress, FlyingXp,
           FlyingXpBoosted, FlyingLevel)

    void OnAnyPlayerXpAnimation(TapToBuildEntity&, std::int32_t amount, const Vector3& source,
                                XpAnimationType type) override;
    void OnAnyPlayerLevelAnimation(TapToBuildEntity&, const Vector3& source) override;
    void OnAnyLoadedBoard(TapToBuildEntity&, const std::shared_ptr<BoardMapData>&, BoardType) override;
    void OnAnyBeaconOrder(TapToBuildEntity&, const std::string&, OrderStatus status,
                          const std::shared_ptr<std::vector<std::string>>&) override;

protected:
    void whenCreated() override;
    void whenStarted() override { refresh(); }

private:
    void refresh();
    void showLevel();
    void showXp();
    void moveBar();
    static float fill();

    Tween punch_;
    TimerHandle bar_;
};

}  // namespace TapToBuild
