// Flat pictures that repeat: along a line, and over a rectangle. Both face back along z, as a SpriteView
// does.
#pragma once

#include <span>

#include "engine/render/drawable.h"

// A band through points of the world, wherever its object stands. The picture's height lies across it.
class LineView final : public Drawable {
public:
    LineView();

    const std::vector<Vector3>& points() const { return points_; }
    void points(std::span<const Vector3> points);

    Box bounds() override;
    void draw() override;

    FIELDS(Drawable, sprite_, color_, width_)

private:
    void buildMesh();

    std::shared_ptr<Sprite> sprite_;
    Color color_;
    float width_ = 0.1f;
    std::vector<Vector3> points_;
    GpuMesh mesh_;
    bool isMeshStale_ = true;
};

// Fills its object's unit square, at whatever scale, with as many whole tiles as fit best.
class TiledSpriteView final : public Drawable {
public:
    TiledSpriteView();

    Box bounds() override;
    void draw() override;

    FIELDS(Drawable, sprite_, color_, tileSize_)

private:
    void buildMesh();

    std::shared_ptr<Sprite> sprite_;
    Color color_;
    Vector2 tileSize_{1, 1};  // in the world
    Vector2Int tiles_;
    GpuMesh mesh_;
};
