// Gems ride on snakes. A snake that starts to leave frees its gem, which flies up to the counter; with the
// last one the level is won, whoever may still lie on the board.
#pragma once

#include "components/coilvane.h"
#include "components/game.h"
#include "ecs/reactive_system.h"
#include "engine/render/particles.h"
#include "engine/render/sprite_view.h"
#include "features/puzzle/obstacles/obstacle_effects.h"
#include "features/puzzle/obstacles/rider.h"
#include "features/shared/levels/level_config.h"
#include "framework/config/config_catalog.h"

struct GemData final : Record {
    ::GemType GemType = ::GemType::Sapphire;
    std::shared_ptr<Sprite> GemIconSprite;
    ::Color Color;
    FIELDS(Record, GemType, GemIconSprite, Color)
};

struct ScriptableGemsConfig : Config {
    std::vector<GemData> GemsCatalog;
    SoundClips CollectedGemClips;
    Vector2 MinMaxVolume{0.4f, 0.5f}, MinMaxPitch{0.9f, 1.2f};
    // How a freed gem travels: first up, wobbling, then to the counter.
    Vector3 RotationEmphasisVector{0, 0, 1};
    float RotationEmphasisAmount = 40;
    float GoUpTime = 0.45f, GoUpDistance = 30, TravellingToTopTime = 0.4f;
    Ease TravellingToTopCurve = Ease::InQuad;
    float EndLevelDelay = 0.6f;  // before the level is won
    Color BlockedUiElementColor = ::Color::hex(0xffffff, 0.6f);
    FIELDS(Config, GemsCatalog, CollectedGemClips, MinMaxVolume, MinMaxPitch, RotationEmphasisVector,
           RotationEmphasisAmount, GoUpTime, GoUpDistance, TravellingToTopTime, TravellingToTopCurve,
           EndLevelDelay, BlockedUiElementColor)

    float flightTime() const { return GoUpTime + TravellingToTopTime; }
    const GemData* find(::GemType type) const;
};

namespace Configs {
inline constexpr ConfigOf<ScriptableGemsConfig> Gems{};
}

class GemView final : public Rider {
public:
    ::GemType GemType = ::GemType::Sapphire;
    Ref<SpriteView> Renderer;
    RefOrNone<SpriteView> Ring;  // sets it off from the snake
    RefOrNone<ParticleEmitter> TrailParticles, ExplosionParticles, GemExplosionParticles;
    FIELDS(Rider, GemType, Renderer, Ring, TrailParticles, ExplosionParticles, GemExplosionParticles)

    void Setup(std::shared_ptr<GemConfig> config, const Snakes& snakes);
    void CollectGem();
    std::int32_t GetSnakeId() const { return snakeId(); }

private:
    void arrive();
};

// A new level counts the gems on its board.
struct GemsLevelCleanUp final : ReactiveSystem<GameEntity> {
    GemsLevelCleanUp();

    bool Filter(GameEntity& entity) override;
    void Execute(Entities entities) override;
};

struct FreeSnakeWithGemSystem final : ReactiveSystem<CoilvaneEntity> {
    FreeSnakeWithGemSystem();
    static void freeGemOf(CoilvaneEntity& snake);

    void Execute(Entities snakes) override {
        for (CoilvaneEntity& snake : snakes) {
            if (snake.hasGem()) freeGemOf(snake);
        }
    }
};
