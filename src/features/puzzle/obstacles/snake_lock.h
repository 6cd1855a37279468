// A rope that holds snakes, closed by one or more padlocks.
//
// Each padlock has a colour and one key of that colour, which rides on another snake. It opens when that
// snake starts to leave; with the last padlock the rope fades and the snakes are free. A padlock without a
// key could never be opened, so such a mistake of a level is left out, and a rope without padlocks holds
// nobody.
#pragma once

#include "components/coilvane.h"
#include "ecs/reactive_system.h"
#include "engine/render/mesh_view.h"
#include "engine/render/particles.h"
#include "engine/scene/template.h"
#include "engine/scene/tween.h"
#include "engine/sound/sound.h"
#include "features/puzzle/obstacles/rider.h"
#include "features/shared/levels/level_config.h"
#include "framework/config/config_catalog.h"

struct ScriptableKeyLockConfig : Config {
    float TweenDurationMultiplier = 0.8f;  // stretches the whole opening
    float OpenLockDelay = 0.25f;
    std::vector<Color> KeyLockPalette{Color::hex(0xffc53d), Color::hex(0xff5c8a), Color::hex(0x4cb8ff),
                                      Color::hex(0xb596ff), Color::hex(0x5fe08a), Color::hex(0xff8a3d)};
    std::shared_ptr<SoundAsset> OpenLockClip;
    FIELDS(Config, TweenDurationMultiplier, OpenLockDelay, OpenLockClip, KeyLockPalette)
};

namespace Configs {
inline constexpr ConfigOf<ScriptableKeyLockConfig> KeyLock{};
}

class SnakeKey final : public Rider {
public:
    Ref<Drawable> Renderer;
    FIELDS(Rider, Renderer)

    void vanish();  // into its padlock
};

// One padlock.
class LockAnimator final : public Behaviour {
public:
    Ref<SceneObject> Shackle, LockKeyTransform;  // its own key shows only while it opens
    Ref<Drawable> KeyMeshRenderer, LockBodyRenderer;
    RefOrNone<ParticleEmitter> OpenLockParticles;
    FIELDS(Behaviour, Shackle, LockKeyTransform, KeyMeshRenderer, LockBodyRenderer, OpenLockParticles)

    void SetLockColor(std::size_t number);
    void PlaceKey(SnakeKey& key, SnakeController& snake);
    void ShakeLock();
    void OpenLock();
    bool isOpen() const { return isOpen_; }
    std::int32_t keySnakeId() const { return key_ ? key_->snakeId() : -1; }

protected:
    void whenDestroyed() override;

private:
    Color color_;
    Ref<SnakeKey> key_;
    Tween shake_;
    bool isOpen_ = false;
};

class SnakeLock final : public Behaviour {
public:
    std::vector<Ref<SnakeController>> LockedSnakes;
    std::vector<Ref<LockAnimator>> Locks;
    Ref<Spline> Computer;
    Ref<MeshView> RopeRenderer;
    TemplateOf<SnakeKey> SnakeKeyPrefab;
    TemplateOf<LockAnimator> LockObject;  // a further padlock
    FIELDS(Behaviour, Computer, RopeRenderer, SnakeKeyPrefab, LockObject)

    void Setup(std::shared_ptr<SnakeLockConfig> config, const Snakes& snakes);
    void OpenLock(std::int32_t lockId);
    void OpenAllLock();
    void openIfAllHaveLeft();  // rockets and wings take snakes along that are still held
    void ShakeLockBodies();

    std::vector<std::int32_t> GetLockedSnakesIds() const;
    std::vector<std::int32_t> GetSnakesWithKey() const;  // by padlock
    std::span<const Ref<LockAnimator>> GetExtraLocks() const {
        return std::span(Locks).subspan(Locks.empty() ? 0 : 1);
    }

private:
    void ResetComputer();
    void addPadlock(LockAnimator& padlock, std::int32_t keySnakeId, const Snakes& snakes);
    void hold(SnakeController& snake);
    void release();

    std::shared_ptr<SnakeLockConfig> config_;
};

// A key that starts to leave the board opens its padlock, and the last snake that was held opens all.
struct SnakeWithKeyFreedReactiveSystem final : ReactiveSystem<CoilvaneEntity> {
    SnakeWithKeyFreedReactiveSystem();
    static void openLockOf(CoilvaneEntity& keySnake);

    void Execute(Entities snakes) override {
        for (CoilvaneEntity& snake : snakes) {
            if (snake.hasLockReference()) openLockOf(snake);
            if (snake.hasLockAttached()) snake.lockAttached().Value->openIfAllHaveLeft();
        }
    }
};
