#include "app/lighting.h"

#include "components/app.h"
#include "components/game.h"
#include "engine/physics/physics.h"
#include "engine/physics/physics_2d.h"

void ApplyLightingConfigSystem::Initialize() {
    const PrefabLightingConfig& config = *Configs::Lighting;
    if (GameEntity* present = contexts_.game.directionalLightEntity()) {
        present->isDestroyed(true);
        present->isDirectionalLight(false);
    }
    if (const AppEntity* playing = contexts_.app.activeGameEntity(); playing && config.UseDirectionalLight) {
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

void ApplyPhysicsConfigSystem::Initialize() {
    ConfigCatalog::ConfigUpdated() += {this, &ApplyPhysicsConfigSystem::OnConfigUpdated};
    OnConfigUpdated(*Configs::Physics);
}

void ApplyPhysicsConfigSystem::TearDown() {
    ConfigCatalog::ConfigUpdated() -= {this, &ApplyPhysicsConfigSystem::OnConfigUpdated};
}

void ApplyPhysicsConfigSystem::OnConfigUpdated(Config& config) {
    const auto* physics = dynamic_cast<const PrefabPhysicsConfig*>(&config);
    if (!physics) return;
    PhysicsWorld::gravity(physics->Gravity3D);
    Physics2D::gravity(physics->Gravity2D);
}
