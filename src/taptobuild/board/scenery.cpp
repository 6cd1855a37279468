/*
 * Shows a board once it is loaded: the camera is sized, coloured and placed for it, the tiles are
 * instantiated with their cliffs and shores, and the banner's background takes the board's colour.
 * All this hangs on the LoadedBoard component, so another board replaces what was shown for the
 * last. Scrolling only moves the camera, through CameraScroll. Tiles that have a rim draw their
 * own edges by asking about their neighbours.
 */
#include "taptobuild/board/scenery.h"

#include "components/app.h"
#include "components/game.h"
#include "engine/platform/phone.h"
#include "engine/platform/window.h"
#include "engine/render/sprite_view.h"
#include "framework/helpers/assets.h"
#include "framework/services/oskeln_service.h"
#include "monetization/ad_service.h"
#include "taptobuild/board/board_data.h"
#include "taptobuild/board/grid_service.h"
#include "taptobuild/objects/object_config.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/shell/main_config.h"
#include "taptobuild/ui/moving.h"
#include "ui/controls/theme.h"

namespace TapToBuild {

namespace {

struct InitializeCameraSystem final : IInitializeSystem, ITearDownSystem {
    void Initialize() override {
        GameEntity& entity = game().CreateEntity();
        CreateLinkEntity(entity);
        auto& view = Assets::Instantiate<TapToBuildCameraView>("TapToBuild Camera");
        view.Link(Contexts::sharedInstance(), entity);
        entity.AddView(&view);
        // Locked areas and vine hits take the camera from here to set things against the screen.
        game().ReplaceCamera(view.Camera);
        useAppCamera(false);
    }
    // The app's camera comes back only if no game is active by then; otherwise it stays off.
    void TearDown() override { useAppCamera(!app().isActiveGame()); }

private:
    void useAppCamera(bool isUsed) {
        if (app().hasAppCamera() && app().appCamera().Value) app().appCamera().Value->object().active(isUsed);
    }
};

}  // namespace

CameraFeature::CameraFeature() { Add<InitializeCameraSystem>(); }

void TapToBuildCameraView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ZunderView::Link(contexts, entity);
    entity.AddAnyCameraScrollListener(*this);
    entity.AddAnyLoadedBoardListener(*this);
}

void TapToBuildCameraView::OnAnyLoadedBoard(TapToBuildEntity&, const std::shared_ptr<BoardMapData>& board,
                                            BoardType) {
    // Set before place(), which returns without placing while there is no scroll.
    mode().ReplaceCameraScroll(0);
    Camera->backgroundColor = board->Color;
    place();
}

void TapToBuildCameraView::eachStep() {
    // No component announces the window's size, so it is compared in each step. place() notes the
    // size only past its guard, so a placing that came too early is tried again.
    if (placedFor_ != Window::size() && isModeRunning()) place();
}

// Unscrolled, the free cells below row 0 end at the banner, which stands above the unsafe edge.
void TapToBuildCameraView::place() {
    if (!mode().hasLoadedBoard() || !mode().hasCameraScroll()) return;
    placedFor_ = Window::size();
    const float size = UiService::CameraOrthographicSize(*Camera);
    Camera->orthographicSize = size;
    // Counts half of the height outside the safe area, as if top and bottom shared it evenly: a
    // window 2400 high with 2280 safe gives 60 device pixels.
    const float unsafe =
        UiService::DevicePixelsToPoints(*Camera, (float(placedFor_.y) - Phone::safeArea().height) / 2);
    const float below = unsafe + UiService::ScreenPixelsToPoints(*Camera, BannerPixels) +
                        (Configs::TapToBuildBoard->GridBottomOffset + 0.5f) * CellSize;
    const float beside = (Configs::TapToBuildBoard->GridSideOffset + 0.5f) * CellSize;
    // The orthographic size is half the view's height, so the left edge lies at x = -beside and,
    // unscrolled, the lower edge at y = -below. With size 5, aspect 0.5 and beside 0.75, x is 2.5
    // - 0.75 = 1.75.
    object().position({size * Camera->aspect() - beside, mode().cameraScroll().Value + size - below,
                       object().position().z});
}

namespace {

struct CreateTileLayoutSystem final : IInitializeSystem {
    void Initialize() override { AddAsset(mode().CreateEntity(), "Base/TileLayout"); }
};

struct SetBannerBackgroundColorSystem final : UnfilteredReactiveSystem<TapToBuildEntity>, ITearDownSystem {
    SetBannerBackgroundColorSystem()
        : UnfilteredReactiveSystem(mode(), {TapToBuildMatcher::LoadedBoard().Added()}) {}

    void TearDown() override { paint(Configs::Theme->BannerBackgroundColor); }

    void Trigger() override {
        if (mode().hasLoadedBoard()) paint(loadedBoard().Color);
    }

private:
    static void paint(Color color) {
        if (const auto& ads = OskelnService::Instance().AdService) ads->SetBannerBackgroundColor(color);
    }
};

}  // namespace

SceneryFeature::SceneryFeature() {
    Add<CreateTileLayoutSystem>();
    Add<SetBannerBackgroundColorSystem>();
}

// The first board is announced in the pass in which this view is linked.
void TileLayoutView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ZunderView::Link(contexts, entity);
    entity.AddAnyLoadedBoardListener(*this);
}

void TileLayoutView::layOut() {
    // Tiles and rim pieces all hang below layout_, so destroying it clears the last board at once.
    if (layout_) layout_->destroy();
    layout_ = &SceneObject::create("Layout", &object());
    const auto& kinds = *mode().configMap().TileObjectConfigs;
    const auto tiles = TapToBuildMatcher::Tile().NoneOf(TapToBuildMatcher::Destroyed());
    for (const TapToBuildEntity& tile : mode().GetEntities(tiles)) {
        const auto kind = kinds.find(tile.tile().Value);
        if (kind == kinds.end()) continue;
        const Vector2Int cell = tile.tilePosition().Value;
        const float rise =
            Configs::TapToBuild->ElevationFactorForTiles * GridService::ElevationOffsetForTile(cell);
        SceneObject& drawn = Assets::Instantiate(
            Configs::TapToBuildBoard->TilesFolderPath + kind->second->AssetPath, layout_.get());
        drawn.position(GridService::GridToWorld(cell) + Up * rise);
        if (TileRim* rim = drawn.get<TileRim>()) rim->surround(cell);
    }
}

void TileRim::surround(Vector2Int cell) {
    struct Way {
        const char* name;
        Vector2Int step;
    };
    constexpr Way Sides[] = {{"n", {0, 1}}, {"s", {0, -1}}, {"w", {-1, 0}}, {"e", {1, 0}}};
    constexpr Way Corners[] = {{"nw", {-1, 1}}, {"ne", {1, 1}}, {"sw", {-1, -1}}, {"se", {1, -1}}};
    const auto isSea = [&](Vector2Int step) { return !GridService::IsTile(cell + step); };
    // A missing tile is no pond, so water at the board's end gets a shore on its own cell and a
    // cliff on the empty cell beside it.
    const auto isPond = [&](Vector2Int step) {
        const TapToBuildEntity* tile = GetEntityWithTilePosition(mode(), cell + step);
        return tile && Configs::TapToBuildBoardObject->Water.isWater(tile->tile().Value);
    };
    const std::string cliff = "cliff_" + Ground + "_", shore = "shore_" + Ground + "_";

    for (const auto& [name, step] : Sides) {
        if (isSea(step)) put(Cliff, cliff + "side_" + name, cell + step);
        if (isPond({}) && !isPond(step)) put(Shore, shore + name, cell);
    }
    for (const auto& [name, step] : Corners) {
        // For the north-east corner of cell {4, 2} these are {5, 2} and {4, 3}. If both are empty,
        // the cliff's corner goes to {5, 3}.
        const Vector2Int across{step.x, 0}, along{0, step.y};
        if (isSea(across) && isSea(along)) put(Cliff, cliff + "corner_" + name, cell + step);
        // Where just one of the two sides is water, the straight shore runs past the corner and
        // needs no piece. Two dry sides make an outer corner; two wet ones with a dry diagonal
        // make an inner one.
        if (!isPond({}) || isPond(across) != isPond(along)) continue;
        if (!isPond(across))
            put(Shore, shore + "outer_" + name, cell);
        else if (!isPond(step))
            put(Shore, shore + "inner_" + name, cell);
    }
}

// Corners lie over the sides that they join.
void TileRim::put(const TemplateOf<SpriteView>& kind, const std::string& drawing, Vector2Int cell) {
    SpriteView& piece = kind.instantiate(object().parent());
    piece.sprite(Assets::Load<Sprite>("taptobuild/ground/" + drawing));
    piece.object().position(GridService::GridToWorld(cell));
    // Names of sides end in one letter after an underscore, those of corners in two:
    // cliff_grass_side_n has '_' before its last letter, cliff_grass_corner_ne has 'n'.
    const bool isCorner = drawing[drawing.size() - 2] != '_';
    if (isCorner) piece.order(piece.order() + 1);
}

}  // namespace TapToBuild
