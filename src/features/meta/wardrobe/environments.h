// The place in which the board stands: a backdrop, and a theme for the interface that goes with it.
#pragma once

#include "engine/core/task.h"
#include "engine/render/backdrop.h"
#include "engine/scene/delayed_call.h"
#include "features/meta/wardrobe/wardrobe_feature.h"
#include "ui/views/zunder_view.h"

struct EnvironmentSelectedSystem final : SkinChoiceSystem {
    EnvironmentSelectedSystem();

    void LoadEnvironment();
    // The other way to show one: as a whole scene that bears its name. The game doesn't take it.
    static void TryToLoadEnvironment();

    void Execute(Entities) override { LoadEnvironment(); }

private:
    static Task<> LoadEnvironmentAsync();

    TimerHandle restyling_;
};

// Stays under the camera, and is away while the map or a level in space is shown.
class BaseEnvironmentView final : public ZunderView,
                                  public IPosition3Listener,
                                  public IAnyLevelTypeListener,
                                  public IAnyCameraMovedListener,
                                  public IAnyMainMenuListener {
public:
    FIELDS(ZunderView)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnPosition3(GameEntity&, const Vector3& position) override { object().position(position); }
    void OnAnyLevelType(GameEntity&, const std::string&) override { updateVisibility(); }
    void OnAnyCameraMoved(GameEntity&) override;
    void OnAnyMainMenu(GameEntity&) override { updateVisibility(); }

private:
    void updateVisibility();
};

// Its picture has scenery at both ends and is calm between them. What is too high for the window is squeezed
// in its middle, so that the scenery shows in every window and no snake lies on it.
class EnvironmentBackdrop final : public Backdrop {
public:
    FIELDS(Backdrop)

protected:
    void paint(Painting& painting, Vector2 window) override;
};
