/*
 * Builds meshes from JSON recipes and registers itself as the reader for them. A pillow is built
 * by walking its right side from back to front: each point yields a ring of eight vertices, and
 * neighbouring rings are joined by quads. The left side and the underside are mirror images, so
 * the recipe gives only a quarter of the body.
 */
#include "engine/graphics/model.h"

#include <fstream>
#include <sstream>

#include "engine/base/log.h"
#include "engine/core/asset_library.h"
#include "engine/graphics/round_model.h"

// Each point of the side makes a row of eight vertices, once around from the right edge over the top.
static std::shared_ptr<Mesh> buildPillow(const Json& recipe) {
    constexpr std::uint32_t Row = 8;
    constexpr float Shoulder = 0.7f;  // how far the normal leans outwards between the edge and the spine
    std::vector<Vector2> side;
    for (const Json& point : recipe["pillow"].items())
        side.push_back({float(point[0].asNumber()), float(point[1].asNumber())});
    if (side.size() < 3) throw JsonError("a pillow needs three points");
    const float roundness = float(recipe["roundness"].asNumber(1)),
                height = float(recipe["height"].asNumber(1));
    const float pictureSize = float(recipe["picture"].asNumber(1)), back = side.front().y,
                front = side.back().y;

    auto mesh = std::make_shared<Mesh>();
    // A side that starts off the axis leaves a hole at the back, as no triangles close the first
    // ring.
    const bool isOpen = side.front().x > 0;
    float radius = isOpen ? 0 : roundness;
    for (std::size_t i = 0; i < side.size(); ++i) {
        const Vector2 way =
            i == 0 ? (isOpen ? Vector2{0, 1} : Vector2{1, 0})
            : i + 1 == side.size()
                ? Vector2{-1, 0}
                : normalized(normalized(side[i + 1] - side[i]) + normalized(side[i] - side[i - 1]));
        // The radius grows with the width but never shrinks again, and stops at the roundness.
        // With the sample in model.h it is 0.7, then 1.3, and stays 1.3 at the tip though x is 0
        // there; top is 0.721, then 0.9 twice.
        radius = std::min(std::max(radius, side[i].x), roundness);
        const float top = std::min(radius * 1.03f, height), rise = std::sqrt(1 - Shoulder * Shoulder);
        const Vector3 edge{side[i].x, 0, side[i].y}, out{way.y, 0, -way.x};
        const Vector3 shoulder = edge - out * (radius * (1 - Shoulder)) + Up * (top * rise);
        // The spine is shorter than the outline, by the roundness at the front and at a closed
        // back. In the sample, sides from -2 to 2 give a spine from -2 to 0.7.
        const Vector3 spine{
            0, top,
            lerp(isOpen ? back : back + roundness, front - roundness, (edge.z - back) / (front - back))};
        const auto add = [&](Vector3 at, Vector3 normal, Vector3 mirror) {
            at = at * mirror;
            mesh->vertices.push_back({.position = at,
                                      .normal = normal * mirror,
                                      .uv = {0.5f + at.x / pictureSize, 0.5f - at.z / pictureSize},
                                      .radius = radius});
        };
        // Right edge, upper right, top, upper left; then the same turned half around the long
        // axis, which gives left edge, lower left, bottom, lower right. This order closes the ring
        // and makes the first four quads the upper half.
        for (const float half : {1.0f, -1.0f}) {
            add(edge, out, {half, half, 1});
            add(shoulder, out * Shoulder + Up * rise, {half, half, 1});
            add(spine, Up, {half, half, 1});
            add(shoulder, out * Shoulder + Up * rise, {-half, half, 1});
        }
    }
    for (std::uint32_t a = 0; a + Row < mesh->vertices.size(); ++a) {
        // The next vertex in the same ring, back to its start after the last: 14 leads to 15, but
        // 15 to 8.
        const std::uint32_t b = a - a % Row + (a + 1) % Row;
        const auto quad = {a, b, a + Row, b, b + Row, a + Row};
        mesh->triangles.insert(mesh->triangles.end(), quad);
        if (a % Row < Row / 2) mesh->trianglesFromAbove.insert(mesh->trianglesFromAbove.end(), quad);
    }
    mesh->changed();
    return mesh;
}

// The first key that is found decides, so a recipe with both "egg" and "sheet" becomes a head.
std::shared_ptr<Mesh> buildModel(const Json& recipe) {
    if (recipe.has("egg")) return buildRoundHead(recipe);
    if (recipe.has("sheet")) return buildSheet(recipe);
    return buildPillow(recipe);
}

static std::shared_ptr<Asset> readModel(const std::string& file, std::string_view) {
    std::stringstream text;
    text << std::ifstream(file).rdbuf();
    return buildModel(Json::parse(text.str()));
}

static const bool isKnown = (AssetLibrary::add("Mesh", {"meshes", {".json"}, readModel}), true);
