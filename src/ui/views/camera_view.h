// The camera above the game wears the theme's colour, and goes back to where it began whenever the player is
// at home.
#pragma once

#include "components/game_listeners.h"
#include "ecs/listener_entity.h"
#include "engine/render/camera.h"

struct Config;

class CameraView final : public Behaviour, public IAnyMainMenuListener {
public:
    FIELDS(Behaviour)

    void OnAnyMainMenu(GameEntity&) override;

protected:
    void whenCreated() override;
    void whenDestroyed() override;

private:
    void OnConfigUpdated(Config& config);

    ListenerEntity<GameEntity> listener_;
    Vector3 position_;
    Quaternion rotation_;
    float fieldOfView_ = 0;
};
