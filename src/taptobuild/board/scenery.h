// How the board is seen: the camera that fits its width and follows the scrolling, and the tiles.
#pragma once

#include "ecs/systems.h"
#include "engine/render/camera.h"
#include "engine/scene/template.h"
#include "taptobuild/ui/mode_views.h"

namespace TapToBuild {

class CameraFeature final : public Feature {
public:
    CameraFeature();
};

// The tiles, and the board's colour behind the advertisement banner.
class SceneryFeature final : public Feature {
public:
    SceneryFeature();
};

class TapToBuildCameraView final : public ZunderView,
                                   public IAnyCameraScrollListener,
                                   public IAnyLoadedBoardListener {
public:
    Ref<ViewCamera> Camera;
    FIELDS(ZunderView, Camera)

    using ZunderView::Link;
    void Link(Contexts& contexts, TapToBuildEntity& entity) override;
    void OnAnyCameraScroll(TapToBuildEntity&, float) override { place(); }
    void OnAnyLoadedBoard(TapToBuildEntity&, const std::shared_ptr<BoardMapData>& board, BoardType) override;

protected:
    void eachStep() override;

private:
    void place();

    Vector2Int placedFor_;  // the window's size
};

class TileLayoutView final : public ZunderView, public IAnyLoadedBoardListener {
public:
    FIELDS(ZunderView)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;
    void OnAnyLoadedBoard(TapToBuildEntity&, const std::shared_ptr<BoardMapData>&, BoardType) override {
        layOut();
    }

private:
    void layOut();

    Ref<SceneObject> layout_;
};

// On a tile's template: draws shores where its water meets land, and cliffs where the board ends.
class TileRim final : public Behaviour {
public:
    std::string Ground;  // of which the drawings are: "grass" for cliff_grass_side_n and shore_grass_n
    TemplateOf<SpriteView> Cliff, Shore;
    FIELDS(Behaviour, Ground, Cliff, Shore)

    void surround(Vector2Int cell);

private:
    void put(const TemplateOf<SpriteView>& kind, const std::string& drawing, Vector2Int cell);
};

}  // namespace TapToBuild
