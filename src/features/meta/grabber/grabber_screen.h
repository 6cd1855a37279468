// What stands around the grabber's levels: camera, background, and the canvas with its play area.
#pragma once

#include "ecs/listener_entity.h"
#include "engine/render/camera.h"
#include "framework/config/config.h"
#include "ui/controls/ui_button.h"
#include "ui/views/zunder_view.h"

namespace Grabber {

// Follows the hand up the level, and a little to the sides.
class GrabberCameraView final : public ZunderView, public IAnyLevelBoundsListener {
public:
    Ref<ViewCamera> Camera;

    void Link(Contexts& contexts, GameEntity& entity) override;
    void Unlink() override;
    void OnAnyLevelBounds(GameEntity& entity, const Box& bounds) override;

    FIELDS(ZunderView, Camera)

private:
    void OnConfigUpdated(Config& config);
    void eachStep() override;

    Vector3 initialPosition_;
    float bottomPosition_ = 0, topPosition_ = 0;
    float topLine_ = 0;  // as high as a level's top may stand on the screen, before the camera has moved
};

// Grows with the level's height.
class Background final : public Behaviour, public IAnyLevelBoundsListener {
public:
    void OnAnyLevelBounds(GameEntity& entity, const Box& bounds) override;
    FIELDS(Behaviour)

private:
    void whenCreated() override;
    void whenDestroyed() override { listener_.destroy(); }

    ListenerEntity<GameEntity> listener_;
};

// The play area: each step of a drag becomes a GrabberInput.
class InputHandle final : public Behaviour, public DragHandler, public PointerClickHandler {
public:
    void OnDrag(const PointerEvent& event) override;
    void OnPointerClick(const PointerEvent& event) override;
    FIELDS(Behaviour)
};

class GrabberUI final : public Behaviour {
public:
    FIELDS(Behaviour, backButton_, restartButton_)

private:
    void whenCreated() override;
    void whenDestroyed() override;
    void Back();
    void Restart(UiButtonBase&);

    Ref<UiImageButton> backButton_, restartButton_;
};

class GrabberLevelView final : public Behaviour, public IAnyGrabberLevelListener {
public:
    void OnAnyGrabberLevel(GameEntity& entity, std::int32_t value) override;
    FIELDS(Behaviour, levelText_)

private:
    void whenCreated() override;
    void whenEnabled() override;
    void whenDestroyed() override { listener_.destroy(); }

    Ref<UiLabel> levelText_;
    ListenerEntity<GameEntity> listener_;
};

// The coins of this level, and the place that they fly to while the purse is hidden.
class CoinCounter final : public Behaviour {
public:
    FIELDS(Behaviour, label_, icon_)

private:
    void whenCreated() override;
    void whenDestroyed() override { target_.destroy(); }
    void eachStep() override;

    Ref<UiLabel> label_;
    Ref<SceneObject> icon_;
    ListenerEntity<GameEntity> target_;
};

class StartGrabberButton final : public Behaviour {
public:
    FIELDS(Behaviour, button_)

private:
    void whenCreated() override;
    void whenDestroyed() override;
    void StartGrabber(UiButtonBase&);

    Ref<UiImageButton> button_;
};

}  // namespace Grabber
