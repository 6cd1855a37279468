/*
 * Registers the level container with the game and paints a frame around the level. layFloor passes
 * the size to FramedBoard and enables it only for a size other than zero; each paint then works
 * out the frame from that size and the camera's height.
 */
#include "features/puzzle/board/level_container_view.h"

#include "components/game.h"
#include "ecs/contexts.h"
#include "engine/render/camera.h"
#include "features/puzzle/board/camera_service.h"

// In coarse steps, so that the frame keeps its size while the camera trembles.
Vector2 FramedBoard::pixelsOfLevel() const {
    constexpr float Margin = 4.4f;  // for a head on either side
    constexpr float Step = 0.02f;   // of the window's height; more than a tremble changes
    // Without a camera the needed size is zero, and paint falls back on its usual scale.
    if (!game().hasCamera() || !game().camera().Value) return {};
    const ViewCamera& camera = *game().camera().Value;
    const float seen =
        CameraExtension::GetFrustumHeightFromDistance(camera, std::max(camera.object().position().y, 1.0f));
    const auto pixels = [&](float units) {
        // For 11 units with 40 in sight, 15.4 / 40 = 0.385 is 19.25 steps, rounded to 19: 0.38 of
        // the height, or 380 pixels of 1000.
        return std::round((units + Margin) / seen / Step) * Step * camera.pixelArea().height;
    };
    return {pixels(levelSize.x), pixels(levelSize.z)};
}

void FramedBoard::whenEnabled() {
    Backdrop::whenEnabled();
    Frame->expect();
}

void FramedBoard::paint(Painting& painting, Vector2 window) {
    Backdrop::paint(painting, window);
    const float usual = std::min(window.x / 1080, window.y / 1920);
    const Vector2 needed = pixelsOfLevel() / Inside;
    // Width and height grow separately, and only where the level needs more than the usual scale.
    const Vector2 size = Frame->size() * Vector2{std::max(usual, needed.x), std::max(usual, needed.y)};
    const Vector2 corner = (window - size) / 2;
    painting.picture({corner.x, corner.y, size.x, size.y}, Frame->texture(), {0, 0, 1, 1}, {}, {});
}

void LevelContainerView::whenCreated() { game().ReplaceLevelContainer(this); }

void LevelContainerView::whenDestroyed() {
    // A newer container may already have taken this one's place, and its entry must stay.
    if (game().hasLevelContainer() && game().levelContainer().Value == Ref<LevelContainerView>(this))
        game().RemoveLevelContainer();
}

void LevelContainerView::layFloor(Vector3 levelSize) {
    Floor->levelSize = levelSize;
    Floor->enabled(levelSize != Vector3{});
}
