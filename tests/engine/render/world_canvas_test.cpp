/*
 * Checks that canvases placed in the world are drawn and touched in the same order, also together
 * with canvases over the screen. Pixels of fresh pictures show what is drawn, and UiCanvas::hit
 * tells what is touched. Pictures count y from the top and hits from the bottom, which matters
 * away from the middle line.
 */
#include "engine/render/world_canvas.h"

#include "engine/canvas/picture.h"
#include "engine/canvas/picture_line.h"
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "engine/render/drawing.h"

namespace {

// A unit of the world is ten pixels; its origin lies in the middle of the picture.
struct CanvasInScene : testing::Test {
    Vector2Int before = Window::size();
    // Declared before the camera, which is created under it.
    SceneObject& root = SceneObject::create("scene");
    ViewCamera& camera = SceneObject::create("camera", &root).add<ViewCamera>();

    CanvasInScene() {
        Window::size({100, 100});
        camera.isOrthographic = true;
        camera.object().position({0, 0, -10});
        camera.backgroundColor = {0, 0, 0};
    }
    ~CanvasInScene() override {
        root.destroyNow();
        Window::size(before);
    }

    // Four units wide and high.
    SceneObject& sheet(Vector3 place, int order) {
        SceneObject& object = SceneObject::create("sheet", &root);
        object.add<UiRect>().sizeDelta({200, 200});
        object.localScale(One * 0.02f);
        object.position(place);
        object.add<WorldCanvas>().order(order);
        return object;
    }

    SceneObject& overScreen(int order) {
        SceneObject& object = SceneObject::create("screen", &root);
        object.add<UiCanvas>().order(order);
        // Fully transparent, yet still found by a touch.
        object.add<Picture>().color({0, 0, 0, 0});
        return object;
    }

    static int redAt(Vector2Int fromTopLeft) {
        return Drawing::picture().at(fromTopLeft.x, fromTopLeft.y)[0];
    }
};

}  // namespace

TEST_F(CanvasInScene, IsSeenAndTouchedByItsOrderWhereverTheCameraGoes) {
    // Red covers pixels 20 to 60 across and green 40 to 80, so they overlap at 50, only green is
    // at 75 and neither is at 85.
    SceneObject &red = sheet({-1, 0, 0}, 2), &green = sheet({1, 0, 0}, 1), &beneath = overScreen(-1);
    red.add<Picture>().color({1, 0, 0});
    green.add<Picture>().color({0, 1, 0});
    EXPECT_EQ(redAt({50, 50}), 255);
    EXPECT_EQ(UiCanvas::hit({50, 50}), &red);
    EXPECT_EQ(UiCanvas::hit({75, 50}), &green);
    EXPECT_EQ(UiCanvas::hit({85, 50}), &beneath);

    green.get<WorldCanvas>()->order(3);
    EXPECT_EQ(redAt({50, 50}), 0);
    EXPECT_EQ(UiCanvas::hit({50, 50}), &green);

    // Three units up for the camera move the sheets 30 pixels down: green's centre goes from (60,
    // 50) to (60, 20) and its top to 40.
    camera.object().position({0, 3, -10});
    EXPECT_EQ(UiCanvas::hit({50, 50}), &beneath);
    EXPECT_LT(length(green.rect()->screenRect().center() - Vector2{60, 20}), 0.01f);
    // Order 0 over the screen is hit before order 3 in the world, while order -1 lay behind both
    // sheets.
    const SceneObject& above = overScreen(0);
    EXPECT_EQ(UiCanvas::hit({60, 20}), &above);
}

TEST_F(CanvasInScene, ALineRunsThroughItsPoints) {
    auto& line = sheet({}, 0).add<PictureLine>();
    line.color({1, 0, 0});
    line.object().localScale(One * 0.1f);
    // At scale 0.1 and ten pixels a unit the points lie at (20, 80), (50, 50) and (80, 50) from
    // the top left, so (90, 50) is past the end.
    line.points({{-30, -30}, {0, 0}, {30, 0}});
    EXPECT_EQ(redAt({35, 65}), 255);
    EXPECT_EQ(redAt({70, 50}), 255);
    EXPECT_EQ(redAt({35, 35}), 0);
    EXPECT_EQ(redAt({90, 50}), 0);
}
