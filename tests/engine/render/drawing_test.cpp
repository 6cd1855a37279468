/*
 * Draws small scenes and reads back single pixels, triangle counts or whole pictures.
 * Drawing::picture() takes the scene as it stands, so a test changes objects, takes a picture and
 * compares; no World::step runs in between. The fixture's root holds the camera, bodies, lamps and
 * canvases, so destroying it clears the scene before the window size is restored. With the
 * camera's default view of ten units in height, a unit is 6.4 of the 64 pixels.
 */
#include "engine/render/drawing.h"

#include "engine/canvas/picture.h"
#include "engine/canvas/ui_canvas.h"
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/mesh_view.h"
#include "engine/render/sprite_view.h"
#include "engine/splines/spline_mesh.h"

namespace {

// A board seen from above, drawn into a small picture.
struct Board : testing::Test {
    Vector2Int before = Window::size();
    SceneObject& root = SceneObject::create("board");

    Board() {
        Window::size({64, 64});
        auto& camera = SceneObject::create("camera", &root).add<ViewCamera>();
        camera.isOrthographic = true;
        camera.object().position({0, 50, 0});
        camera.object().localAngles({90, 0, 0});
        camera.backgroundColor = {0, 0, 1};
        camera.lowerTint = {};
    }
    ~Board() override {
        root.destroyNow();
        Window::size(before);
    }

    // A box without sides: what lies below sees its underside, which throws the shadow.
    MeshView& add(float side, Vector3 position, Color color) {
        auto mesh = std::make_shared<Mesh>();
        // Eight corners, the top face first. For side 8 they lie at x and z of plus or minus 4 and
        // at y of plus or minus 0.5, since side and face are halved together.
        for (const Vector3 face : {Up, -Up}) {
            for (const Vector3 corner : {Vector3{-1, 0, 1}, {1, 0, 1}, {1, 0, -1}, {-1, 0, -1}})
                mesh->vertices.push_back({.position = (corner * side + face) / 2, .normal = face});
        }
        // Corners 4 to 7 repeat the order of the top, so the triangles of the bottom run the other
        // way round to face down.
        mesh->triangles = {0, 1, 2, 0, 2, 3, 4, 6, 5, 4, 7, 6};
        mesh->changed();
        auto& view = SceneObject::create("body", &root).add<MeshView>();
        view.mesh(mesh);
        view.ownMaterial().color("_BaseColor", color);
        view.object().position(position);
        return view;
    }

    void addInked(Vector3 from, Vector3 to, Color color) {
        SceneObject& body = SceneObject::create("body", &root);
        body.add<Spline>().points(std::vector<SplinePoint>{{from}, {to}});
        Material& material = body.add<MeshView>().ownMaterial();
        material.shader = Shader::Inked;
        material.color("_BaseColor", color);
        body.add<SplineMesh>().tailLength = 0;
        // Without a World::step the strip's mesh has to be built here, after points and tail are
        // set and before a picture is taken.
        SplineMesh::rebuildChanged();
    }

    static Color at(Pixels& picture, Vector2Int place) {
        const std::uint8_t* const pixel = picture.at(place.x, place.y);
        return {float(pixel[0]) / 255, float(pixel[1]) / 255, float(pixel[2]) / 255};
    }
};

TEST_F(Board, ShowsWhoLiesOnTop) {
    add(8, {0, 0, 0}, {0, 1, 0});
    Pixels alone = Drawing::picture();
    add(3, {0, 3, 0}, {1, 0, 0});
    Pixels both = Drawing::picture();

    EXPECT_GT(at(both, {32, 32}).r, 0.8f) << "the higher one";
    EXPECT_LT(at(both, {32, 32}).g, 0.5f);
    // The upper box ends 1.5 * 6.4 = 9.6 pixels from the middle, so 12 pixels away shows the lower
    // box close beside it, on the side away from the light.
    const Vector2Int lowerRight{32 + 12, 32 + 12};
    EXPECT_GT(at(alone, lowerRight).g, 0.8f);
    EXPECT_LT(at(both, lowerRight).g, 0.8f * at(alone, lowerRight).g) << "its shadow on the lower one";
    EXPECT_NEAR(at(both, {12, 12}).g, at(alone, {12, 12}).g, 0.02f) << "light comes from the upper left";
    EXPECT_GT(at(both, {2, 2}).b, 0.9f) << "the background";
}

TEST_F(Board, InkedBodiesShadeEachOtherMoreThanTheGround) {
    addInked({-9, 0, 0}, {9, 0, 0}, {0, 1, 0});
    addInked({0, 2.2f, -9}, {0, 2.2f, 9}, {1, 0, 0});
    Pixels picture = Drawing::picture();
    EXPECT_GT(at(picture, {32, 32}).r, 0.8f) << "the higher one";
    // The pixel centres lie at 23.5 and 40.5, both 8.5 from the middle at 32, so both sides of the
    // upper strip are tested alike. Column 58 shows the lower strip away from the crossing.
    for (const int beside : {32 - 9, 32 + 8}) {
        EXPECT_LT(at(picture, {beside, 32}).g, 0.55f * at(picture, {58, 32}).g) << "on the lower one";
        EXPECT_GT(at(picture, {beside, 6}).b, 0.7f) << "on the ground";
    }
}

TEST_F(Board, ALampLightsWhatItsConeReaches) {
    // Half red leaves room for the lamp to brighten it before the channel is full.
    add(9, {}, {0.5f, 0, 0});
    auto& lamp = SceneObject::create("lamp", &root).add<LampLight>();
    lamp.object().position({0, 4, 0});
    lamp.object().localAngles({90, 0, 0});
    const auto shownWith = [&](float range, float spotAngle) {
        lamp.range = range;
        lamp.spotAngle = spotAngle;
        Pixels picture = Drawing::picture();
        return std::pair(at(picture, {32, 32}).r, at(picture, {54, 32}).r);
    };
    const auto [middle, edge] = shownWith(3, 360);  // doesn't reach the box
    EXPECT_GT(shownWith(20, 360).first, middle + 0.2f);
    EXPECT_GT(shownWith(20, 360).second, edge + 0.05f);
    EXPECT_GT(shownWith(20, 40).first, middle + 0.2f);
    // Pixel 54 is about 3.5 units aside and the top of the box 3.5 below the lamp. That is about
    // 45 degrees off the axis, beyond the 20 degrees that a cone of 40 reaches to each side.
    EXPECT_FLOAT_EQ(shownWith(20, 40).second, edge);
}

TEST_F(Board, DrawsNeitherWhatIsUnchangedNorWhatIsHidden) {
    MeshView& body = add(1, {}, {0, 1, 0});
    auto& canvas = SceneObject::create("canvas", &root).add<UiCanvas>();
    auto& veil = SceneObject::create("veil", &canvas.object()).add<UiRect>().object().add<Picture>();
    veil.rect().size({4000, 4000});
    const auto trianglesDrawn = [] {
        const std::int64_t before = Gpu::triangles();
        Drawing::refresh();
        return Gpu::triangles() - before;
    };
    // Each step builds on the one before: the move behind the veil draws nothing only because the
    // veil was made opaque just before. The body has four triangles and the veil two, which gives
    // the lower bounds.
    const struct {
        const char* what;
        std::function<void()> change;
        std::int64_t least, most;
    } steps[] = {
        {"a veil that lets the scene through", [&] { veil.alpha(0.9f); }, 4, 99},
        {"nothing", [] {}, 0, 0},
        {"a move", [&] { body.object().position(Right); }, 4, 99},
        {"a colour", [&] { body.material()->color("_BaseColor", {1, 0, 0}); }, 4, 99},
        {"a mesh", [&] { body.mesh()->changed(); }, 4, 99},
        {"the veil alone", [&] { veil.alpha(1); }, 2, 2},
        {"a move behind it", [&] { body.object().position({}); }, 0, 0},
        {"a veil with a gap", [&] { veil.rect().size({500, 4000}); }, 4, 99},
    };
    for (const auto& step : steps) {
        step.change();
        EXPECT_THAT(trianglesDrawn(), testing::AllOf(testing::Ge(step.least), testing::Le(step.most)))
            << step.what;
    }
}

// A window of another size, for a moment, has everything drawn anew.
TEST_F(Board, WhatIsDrawnAgainInPartLooksAsIfDrawnAtOnce) {
    addInked({-20, 0, 12}, {20, 0, 12}, {0, 1, 0});
    addInked({0, 2.2f, -20}, {0, 2.2f, 20}, {1, 0, 0});
    MeshView& body = add(3, {-12, 0, 0}, {1, 1, 0});
    body.ownMaterial().shader = Shader::Flat;
    Pixels grass({50, 50});
    // The product wraps at 256, as 7 * 37 = 259 becomes 3, so neighbouring bytes differ and a
    // ground drawn slightly off shows in the comparison.
    for (std::size_t i = 0; i < grass.bytes.size(); ++i) grass.bytes[i] = std::uint8_t(i * 37);
    auto& ground = SceneObject::create("ground", &root).add<SpriteView>();
    ground.sprite(std::make_shared<Sprite>(std::move(grass)));
    ground.liesFlat = true;
    ground.order(-20);
    ground.object().localScale(One * 13);
    auto& canvas = SceneObject::create("canvas", &root).add<UiCanvas>();
    auto& mark = SceneObject::create("mark", &canvas.object()).add<UiRect>().object().add<Picture>();
    mark.rect().size({300, 300});
    // The changes add up, so each partial redraw starts from the full redraw of the state before
    // it.
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"nothing yet", [] {}},
        {"a move", [&] { body.object().position({-10, 0, -3}); }},
        {"a move onto others", [&] { body.object().position({0, 0, 12}); }},
        {"a mark over all", [&] { mark.rect().anchoredPosition({200, 400}); }},
        {"a see-through one", [&] { mark.alpha(0.5f); }},
        {"two far apart",
         [&] {
             mark.rect().anchoredPosition({-400, -800});
             body.object().position({12, 0, 12});
         }},
        {"an end", [&] { body.object().active(false); }},
        {"a strip that hides the lower half",
         [&] {
             // Opaque again after the see-through step, so that it hides what is below.
             mark.alpha(1);
             mark.rect().size({4000, 2000});
         }},
        {"no strip", [&] { mark.object().active(false); }},
        {"a ground that moves below bodies", [&] { ground.object().position({1.3f, 0, 0.4f}); }},
        {"a ground without bodies",
         [&] {
             for (MeshView* view : root.allBelow<MeshView>()) view->enabled(false);
         }},
        {"a ground that moves alone", [&] { ground.object().position({3, 0, 2}); }},
    };
    for (const auto& [what, change] : changes) {
        change();
        const Pixels inPart = Drawing::picture();
        Window::size({32, 64});
        Drawing::refresh();
        Window::size({64, 64});
        EXPECT_EQ(inPart.bytes, Drawing::picture().bytes) << what;
    }
}

TEST_F(Board, MaterialsAreSharedUntilOneIsOwned) {
    auto& first = add(2, {-3, 0, 0}, {1, 0, 0});
    auto& second = add(2, {3, 0, 0}, {});
    // Both views now hold one material, so the green written through the second also colours the
    // first.
    second.material(first.material());
    second.material()->color("_BaseColor", {0, 1, 0});
    Pixels picture = Drawing::picture();
    EXPECT_GT(at(picture, {13, 32}).g, 0.8f);
    EXPECT_GT(at(picture, {51, 32}).g, 0.8f);

    second.ownMaterial().color("_BaseColor", {1, 0, 0});
    // Own values count for one view only: the first turns see-through while the shared material
    // stays green.
    first.ownValues.set("_Alpha", 0);
    picture = Drawing::picture();
    EXPECT_GT(at(picture, {13, 32}).b, 0.9f) << "seen through";
    EXPECT_GT(at(picture, {51, 32}).r, 0.8f);
    EXPECT_EQ(first.material()->color("_BaseColor"), (Color{0, 1, 0}));
}

}  // namespace
