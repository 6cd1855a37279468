/*
 * Compares a camera's conversions between world, viewport and screen, and its visibility test,
 * with positions worked out by hand. The fixture sets the global window size and a downward view,
 * and its destructor restores the size.
 */
#include "engine/render/camera.h"

#include "engine/platform/window.h"

namespace {

struct Camera : testing::Test {
    Vector2Int before = Window::size();
    ViewCamera& camera = SceneObject::create("camera").add<ViewCamera>();

    Camera() {
        Window::size({1000, 2000});
        camera.fieldOfView = 90;
        camera.object().position({0, 100, 0});
        camera.object().localAngles({90, 0, 0});
    }
    ~Camera() override {
        camera.object().destroyNow();
        Window::size(before);
    }
};

MATCHER_P(Near, expected, "") { return distance(arg, expected) < 0.01f; }

// The board is seen from above with +x on the right and +z up; a mirrored board would be unplayable.
TEST_F(Camera, LooksDownOnTheBoard) {
    // At depth 100 a field of 90 degrees reaches 100 up and down, and half that sideways in a
    // window half as wide as high. Viewport y 0.15 gives z = (2 * 0.15 - 1) * 100 = -70.
    EXPECT_THAT(camera.viewportToWorld({0, 0.15f, 100}), Near(Vector3{-50, 0, -70}));
    EXPECT_THAT(camera.viewportToWorld({1, 1, 100}), Near(Vector3{50, 0, 100}));
    EXPECT_THAT(camera.worldToScreen({25, 0, 50}), Near(Vector3{750, 1500, 100}));
    const Ray ray = camera.screenRay({750, 1500});
    EXPECT_THAT(ray.at(-ray.origin.y / ray.direction.y), Near(Vector3{25, 0, 50}));
    const Vector3 drawn = (camera.projection() * camera.view()).project({25, 0, 50});
    EXPECT_NEAR(drawn.x, 0.5f, 1e-4f);
    EXPECT_NEAR(drawn.y, 0.5f, 1e-4f);
}

TEST_F(Camera, KnowsWhatItSees) {
    EXPECT_TRUE(camera.sees({{0, 0, 0}, One}));
    EXPECT_TRUE(camera.sees({{51, 0, 0}, One * 2}));
    EXPECT_FALSE(camera.sees({{53, 0, 0}, One}));
    EXPECT_TRUE(camera.sees({{51.5f, 0, 0}, {}}, 2));
    // Height 101 is behind the camera, which stands at 100.
    EXPECT_FALSE(camera.sees({{0, 101, 0}, {}}));
    camera.isOrthographic = true;
    camera.orthographicSize = 10;
    EXPECT_TRUE(camera.sees({{0, 0, 9}, {}}));
    EXPECT_FALSE(camera.sees({{0, 0, 11}, {}}));
    // Half the height is 10, so half the width is 5 and x = 6 falls outside.
    EXPECT_FALSE(camera.sees({{6, 0, 0}, {}}));
}

}  // namespace
