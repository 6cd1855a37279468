// What the benches of a frame have in common: a full board and a full screen.
#pragma once

#include "engine/canvas/layouts.h"
#include "engine/canvas/picture.h"
#include "engine/canvas/ui_canvas.h"
#include "engine/common.h"
#include "engine/physics/collider.h"
#include "engine/splines/spline_mesh.h"
#include "engine/splines/spline_positioner.h"

constexpr Layer Resting{1}, Moving{2};

// Sixty points, with a collider every two units, as the game lays them.
struct BenchSnake {
    Spline& path;
    SplineMesh& body;
    std::vector<SplinePositioner*> riders;
    double length, slid = 0;

    // Winds to and fro over the board.
    explicit BenchSnake(int index)
        : path(SceneObject::create("snake").add<Spline>()), body(path.object().add<SplineMesh>()) {
        // Side by side, each laid half over the next one.
        const Vector3 corner{float(index % 5) * 45, float(index % 2) * 2, float(index / 5) * 9};
        std::vector<SplinePoint> points;
        for (int i = 0; i < 60; ++i) {
            const int row = i / 12, column = row % 2 ? 11 - i % 12 : i % 12;
            points.push_back({corner + Vector3(3.5f * float(column), 0, 3.5f * float(row))});
        }
        path.points(points);
        body.spline(&path);
        length = path.length();
        SceneObject& colliders = SceneObject::create("colliders", &path.object());
        const int count = int(length / 2);
        for (int i = 0; i <= count; ++i) {
            SceneObject& object = SceneObject::create("collider", &colliders);
            object.layer(Resting);
            object.add<CapsuleCollider>();
            riders.push_back(&object.add<SplinePositioner>());
            riders.back()->spline(&path);
        }
        path.append({corner + Vector3(300, 0, 14)});
        place();
    }

    void place() {
        const double total = path.length(), from = slid / total, to = (slid + length) / total;
        body.clip(from, to);
        for (std::size_t i = 0; i < riders.size(); ++i) {
            riders[i]->place(double(i) / double(riders.size() - 1), from, to);
        }
    }
};

// Two hundred elements in twenty rows.
inline UiCanvas& benchScreen() {
    SceneObject& canvas = SceneObject::create("canvas");
    auto& sheet = canvas.add<UiCanvas>();
    canvas.add<ColumnLayout>();
    for (int i = 0; i < 20; ++i) {
        SceneObject& row = SceneObject::create("row", &canvas);
        row.add<UiRect>();
        row.add<RowLayout>();
        for (int j = 0; j < 9; ++j) {
            SceneObject& item = SceneObject::create("item", &row);
            item.add<UiRect>().sizeDelta({80, 80});
            item.add<Picture>();
        }
    }
    return sheet;
}
