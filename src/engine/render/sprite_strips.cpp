/*
 * Builds meshes that repeat a sprite, along a line of points or over a rectangle, and keeps them
 * until their shape changes. The line's points are in the world and are drawn without a matrix,
 * while the tiles fill a unit square that the object's matrix stretches. Both lay their vertices
 * out in pairs, which one function joins into quads.
 */
#include "engine/render/sprite_strips.h"

#include "engine/graphics/mesh.h"
#include "engine/render/drawing.h"

static std::shared_ptr<Material> flatMaterial() {
    static const auto flat = [] {
        auto material = std::make_shared<Material>();
        material->shader = Shader::Flat;
        return material;
    }();
    return flat;
}

// Each four vertices in a row make a quad; the next quad begins `stride` vertices on.
static void fill(GpuMesh& mesh, const std::vector<MeshVertex>& vertices, std::uint32_t stride) {
    std::vector<std::uint32_t> triangles;
    // With a stride of 2 neighboring quads share a pair: six vertices give quads from 0 to 3 and
    // from 2 to 5. With 4 each quad stands alone.
    for (std::uint32_t first = 0; first + 3 < vertices.size(); first += stride) {
        for (const std::uint32_t corner : {0, 1, 2, 2, 1, 3}) triangles.push_back(first + corner);
    }
    mesh.vertices(vertices.data(), vertices.size() * sizeof(MeshVertex));
    mesh.triangles(triangles);
}

LineView::LineView() : mesh_(MeshVertexLayout) { material(flatMaterial()); }

// A point on top of the one before it has no direction to give to the band.
void LineView::points(std::span<const Vector3> points) {
    std::vector<Vector3> apart;
    for (const Vector3 point : points) {
        // Measured from the last point kept, so that many tiny moves still add up to a new point.
        if (apart.empty() || distance(apart.back(), point) > 1e-3f) apart.push_back(point);
    }
    if (apart == points_) return;
    points_ = std::move(apart);
    isMeshStale_ = true;
}

Box LineView::bounds() {
    if (points_.empty()) return {};
    Vector3 low = points_.front(), high = low;
    for (const Vector3 point : points_) {
        low = lowest(low, point);
        high = highest(high, point);
    }
    return Box::between(low - One * width_, high + One * width_);
}

// At a gentle bend two pieces share their edge; at a corner each keeps its own, or the band would thin out.
void LineView::buildMesh() {
    constexpr float GentleBend = 0.8f;  // its cosine
    // The length along the band that one sprite takes at its own proportions: a width of 2 and a
    // sprite of 64 by 32 give 4. The caller must have made sure of a sprite and of two points.
    const float tileLength = width_ * sprite_->size().x / sprite_->size().y;
    std::vector<MeshVertex> vertices;
    float along = 0;
    const auto addEdge = [&](Vector3 point, Vector3 direction) {
        const Vector3 aside = normalized(cross(Forward, direction)) * (width_ / 2);
        vertices.push_back({point - aside, -Forward, {along / tileLength, 1}});
        vertices.push_back({point + aside, -Forward, {along / tileLength, 0}});
    };
    Vector3 before = normalized(points_[1] - points_[0]);
    addEdge(points_[0], before);
    for (std::size_t i = 1; i < points_.size(); ++i) {
        along += distance(points_[i - 1], points_[i]);
        // The last point has no piece after it; taking the one before again counts as no bend and
        // closes the band with a single edge.
        const Vector3 after = i + 1 < points_.size() ? normalized(points_[i + 1] - points_[i]) : before;
        // 0.8 is a bend of about 37 degrees. Below that the shared edge lies square to the middle
        // direction and narrows the band by 5 percent at most. At a sharper corner the two edges
        // at one point also get a quad between them, which fills the gap.
        if (dot(before, after) > GentleBend) {
            addEdge(points_[i], before + after);
        } else {
            addEdge(points_[i], before);
            addEdge(points_[i], after);
        }
        before = after;
    }
    fill(mesh_, vertices, 2);
}

void LineView::draw() {
    if (!sprite_ || points_.size() < 2) return;
    if (std::exchange(isMeshStale_, false)) buildMesh();
    // The picture's coordinate grows beyond 1 along the band, so the texture has to repeat.
    sprite_->texture().repeatSideways();
    Drawing::mesh(*this, mesh_, {}, color_, &sprite_->texture());
}

TiledSpriteView::TiledSpriteView() : mesh_(MeshVertexLayout) { material(flatMaterial()); }

Box TiledSpriteView::bounds() { return object().matrix() * Box{{}, {0.5f, 0.5f, 0}}; }

void TiledSpriteView::buildMesh() {
    const Vector2 count{float(tiles_.x), float(tiles_.y)};
    std::vector<MeshVertex> vertices;
    for (int row = 0; row < tiles_.y; ++row) {
        for (int column = 0; column < tiles_.x; ++column) {
            for (const Vector2 corner : {Vector2{0, 0}, {0, 1}, {1, 0}, {1, 1}}) {
                // Of four columns the second reaches from -0.25 to 0. Each tile has vertices of
                // its own, since the picture starts over at its edge.
                const Vector2 place = (Vector2{float(column), float(row)} + corner) / count;
                vertices.push_back({place - Vector2{0.5f, 0.5f}, -Forward, {corner.x, 1 - corner.y}});
            }
        }
    }
    fill(mesh_, vertices, 4);
}

void TiledSpriteView::draw() {
    if (!sprite_) return;
    // Tiles are never cut: a scale of 7 with tiles of 2 gives 3.5, so four tiles, each squeezed to
    // 1.75. A mirrored scale counts like a positive one, and at least one tile remains.
    const auto whole = [](float count) { return std::max(1, int(std::lround(std::abs(count)))); };
    const Vector2 fitting = object().scale().xy() / tileSize_;
    const Vector2Int tiles{whole(fitting.x), whole(fitting.y)};
    // While the count stays the same the matrix alone does the stretching, and the mesh is kept.
    if (std::exchange(tiles_, tiles) != tiles) buildMesh();
    Drawing::mesh(*this, mesh_, object().matrix(), color_, &sprite_->texture());
}
