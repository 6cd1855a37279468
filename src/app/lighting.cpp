/*
 * Brings the scene's look and its gravity in line with the configs when a game's systems
 * initialize. The lighting half runs once: it swaps the directional light entity and copies
 * colours, fog and reflections into the current render settings. The physics half sets gravity for
 * the 3D and the 2D world and does so again at each update of its config, until it is torn down.
 */
#include "app/lighting.h"

#include "components/app.h"
#include "components/game.h"
#include "engine/physics/physics.h"
#include "engine/physics/physics_2d.h"

namespace {

// The light itself is the template "NAME Directional Light" of the game that plays.
struct ApplyLightingConfigSystem final : IInitializeSystem {
    explicit ApplyLightingConfigSystem(Contexts& contexts) : contexts_(contexts) {}

    void Initialize() override {
        const PrefabLightingConfig& config = *Configs::Lighting;
        // The old light gives up its flag here and does not wait for its destruction, so the new
        // entity below is the only one to bear it.
        if (GameEntity* present = contexts_.game.directionalLightEntity()) {
            present->isDestroyed(true);
            present->isDirectionalLight(false);
        }
        const AppEntity* playing = contexts_.app.activeGameEntity();
        // Without a playing game there is no name from which to build the template's, so no light
        // is made; the scene settings below apply all the same.
        if (playing && config.UseDirectionalLight) {
            GameEntity& light = contexts_.game.CreateEntity();
            light.isDirectionalLight(true);
            light.AddAssetString(playing->game().GameName + " Directional Light", true);
        }
        RenderSettings& scene = RenderSettings::current();
        scene.ambientColor = config.AmbientColor;
        scene.fog = config.Fog;
        scene.fogColor = config.FogColor;
        scene.fogKind = config.FogMode;
        scene.fogDensity = config.Density;
        scene.fogStart = config.FogStart;
        scene.fogEnd = config.FogEnd;
        scene.reflectionIntensity = config.ReflectionIntensity;
    }

private:
    Contexts& contexts_;
};

// Follows the setting for as long as its game plays.
struct ApplyPhysicsConfigSystem final : IInitializeSystem, ITearDownSystem {
    void Initialize() override {
        ConfigCatalog::ConfigUpdated() += {this, &ApplyPhysicsConfigSystem::OnConfigUpdated};
        // The event tells only of later updates, so the present values are applied by hand.
        OnConfigUpdated(*Configs::Physics);
    }
    void TearDown() override {
        ConfigCatalog::ConfigUpdated() -= {this, &ApplyPhysicsConfigSystem::OnConfigUpdated};
    }

private:
    void OnConfigUpdated(Config& config) {
        // The event carries configs of other types as well; those fail the cast and leave gravity
        // alone.
        const auto* physics = dynamic_cast<const PrefabPhysicsConfig*>(&config);
        if (!physics) return;
        PhysicsWorld::gravity(physics->Gravity3D);
        Physics2D::gravity(physics->Gravity2D);
    }
};

}  // namespace

LightingFeature::LightingFeature(Contexts& contexts) { Add<ApplyLightingConfigSystem>(contexts); }

PhysicsFeature::PhysicsFeature() { Add<ApplyPhysicsConfigSystem>(); }
