#include "engine/graphics/model.h"

#include <fstream>
#include <sstream>

#include "engine/base/log.h"
#include "engine/core/asset_library.h"

namespace {

constexpr int Sides = 32;
using Outline = std::vector<Vector2>;

// Collects triangles, then gives every corner a normal that is smooth over gentle edges and sharp over steep
// ones, so that no shape needs to think about normals.
class Sculptor {
public:
    void part(Vector3 at, Quaternion rotation, Vector3 scale, Color color) {
        place_ = Matrix4::placed(at, rotation, scale);
        color_ = bytesOf(color);
    }

    void color(Color color) { color_ = bytesOf(color); }

    void triangle(Vector3 a, Vector3 b, Vector3 c) {
        const Vector3 across = cross(place_.point(b) - place_.point(a), place_.point(c) - place_.point(a));
        if (length(across) < 1e-9f) return;
        for (const Vector3 p : {a, b, c}) {
            corners_.push_back({place_.point(p), across, {p.x + 0.5f, 0.5f - p.z}, color_});
        }
    }
    void quad(Vector3 a, Vector3 b, Vector3 c, Vector3 d) {
        triangle(a, b, c);
        triangle(a, c, d);
    }

    std::shared_ptr<Mesh> finish() {
        using Place = std::array<int, 3>;
        const auto placeOf = [](Vector3 p) {
            return Place{int(std::lround(p.x * 4096)), int(std::lround(p.y * 4096)),
                         int(std::lround(p.z * 4096))};
        };
        std::map<Place, std::vector<std::uint32_t>> meeting;
        for (std::uint32_t i = 0; i < corners_.size(); ++i)
            meeting[placeOf(corners_[i].position)].push_back(i);

        auto mesh = std::make_shared<Mesh>();
        std::map<std::pair<Place, Place>, std::uint32_t> known;  // by position and normal
        for (const MeshVertex& corner : corners_) {
            const Vector3 own = normalized(corner.normal * 1000);
            Vector3 sum;
            for (const std::uint32_t other : meeting[placeOf(corner.position)]) {
                const Vector3 normal = corners_[other].normal;  // longer for larger triangles
                if (corners_[other].color == corner.color && dot(normalized(normal * 1000), own) > 0.7f) {
                    sum += normal;
                }
            }
            MeshVertex vertex = corner;
            vertex.normal = normalized(sum * 1000);
            const auto [entry, isNew] = known.try_emplace({placeOf(vertex.position), placeOf(vertex.normal)},
                                                          std::uint32_t(mesh->vertices.size()));
            if (isNew) mesh->vertices.push_back(vertex);
            mesh->triangles.push_back(entry->second);
        }
        mesh->changed();
        return mesh;
    }

private:
    Matrix4 place_;
    std::array<std::uint8_t, 4> color_{};
    std::vector<MeshVertex> corners_;
};

// The outline runs from the top down; a closed one makes a ring.
void turn(Sculptor& to, const Outline& outline) {
    for (int side = 0; side < Sides; ++side) {
        const float a = 2 * Pi * float(side) / Sides, b = 2 * Pi * float(side + 1) / Sides;
        const auto at = [](Vector2 p, float angle) {
            return Vector3{p.x * std::cos(angle), p.y, p.x * std::sin(angle)};
        };
        for (std::size_t i = 1; i < outline.size(); ++i) {
            const Vector2 upper = outline[i - 1], lower = outline[i];
            to.quad(at(upper, a), at(upper, b), at(lower, b), at(lower, a));
        }
    }
}

Outline arc(Vector2 center, float radius, float fromDegrees, float toDegrees, int steps) {
    Outline result;
    for (int i = 0; i <= steps; ++i) {
        const float angle = lerp(fromDegrees, toDegrees, float(i) / float(steps)) * DegreesToRadians;
        result.push_back(center + Vector2{std::cos(angle), std::sin(angle)} * radius);
    }
    return result;
}

// The outline made smaller all around, by so much at its outermost sides.
Outline inset(Outline outline, float distance) {
    Vector2 reach;
    for (const Vector2 p : outline)
        reach = {std::max(reach.x, std::abs(p.x)), std::max(reach.y, std::abs(p.y))};
    const auto scale = [&](float reach) { return reach > distance ? 1 - distance / reach : 0; };
    for (Vector2& p : outline) p = p * Vector2{scale(reach.x), scale(reach.y)};
    return outline;
}

// A plate lies flat, its middle at the origin. Its faces are fans around their middle, so an outline must be
// seen from there as a whole.
void cut(Sculptor& to, const Outline& outline, float thickness, float bevel) {
    constexpr int Steps = 4;
    const auto at = [](Vector2 p, float height) { return Vector3{p.x, height, p.y}; };
    std::vector<std::pair<Outline, float>> levels;  // from the top down
    const float half = thickness / 2;
    bevel = std::min(bevel, half);
    for (int i = 0; i <= Steps; ++i) {
        const float angle = Pi / 2 * float(i) / Steps;
        levels.emplace_back(inset(outline, bevel * (1 - std::sin(angle))),
                            half - bevel * (1 - std::cos(angle)));
    }
    for (std::size_t i = levels.size(); i-- > 0;) levels.emplace_back(levels[i].first, -levels[i].second);
    const std::size_t count = outline.size();
    for (std::size_t i = 0; i < count; ++i) {
        const std::size_t next = (i + 1) % count;
        to.triangle({0, half, 0}, at(levels[0].first[i], half), at(levels[0].first[next], half));
        to.triangle({0, -half, 0}, at(levels[0].first[next], -half), at(levels[0].first[i], -half));
        for (std::size_t level = 1; level < levels.size(); ++level) {
            const auto& [upper, high] = levels[level - 1];
            const auto& [lower, low] = levels[level];
            to.quad(at(upper[i], high), at(lower[i], low), at(lower[next], low), at(upper[next], high));
        }
    }
}

// Facets that look up and to the left are lighter, the others darker, each a little unlike its neighbours.
void grind(Sculptor& to, const Outline& outline, float height, float table) {
    const std::size_t count = outline.size();
    const auto rim = [&](std::size_t i) { return Vector3{outline[i % count].x, 0, outline[i % count].y}; };
    const auto top = [&](std::size_t i) { return (rim(i) + rim(i + 1)) * (table / 2) + Up * height; };
    const auto facet = [&](Vector3 a, Vector3 b, Vector3 c, float lighter) {
        const Vector3 middle = a + b + c;
        const float light =
            0.4f * dot(normalized(Vector3{middle.x, 0, middle.z}), Vector3{-0.6f, 0, 0.8f}) + lighter;
        to.color(light > 0 ? Color{1, 1, 1, light} : Color{0, 0, 0.1f, -light / 2});
        to.triangle(a, b, c);
    };
    for (std::size_t i = 0; i < count; ++i) {
        facet(top(i), rim(i), rim(i + 1), -0.1f);
        facet(top(i), rim(i + 1), top(i + 1), 0.15f);
        to.color({1, 1, 1, 0.22f});
        to.triangle(Up * height, top(i), top(i + 1));
    }
}

Outline roundedRectangle(Vector2 size, float radius) {
    Outline result;
    const Vector2 inner = size / 2 - Vector2{radius, radius};
    const int steps = radius > 0 ? 8 : 0;
    for (const auto& [x, y, angle] :
         {std::array<float, 3>{-1, 1, 180}, {1, 1, 90}, {1, -1, 0}, {-1, -1, -90}}) {
        if (steps == 0) {
            result.push_back({inner.x * x, inner.y * y});
        } else {
            for (const Vector2 p : arc({inner.x * x, inner.y * y}, radius, angle, angle - 90, steps)) {
                result.push_back(p);
            }
        }
    }
    return result;
}

// Corners at two distances from the middle in turn, `width` of each step spent on the flat parts.
Outline toothed(int teeth, float inner, bool flat) {
    Outline result;
    for (int i = 0; i < teeth; ++i) {
        const float step = 2 * Pi / float(teeth), angle = Pi / 2 - step * float(i);
        const auto add = [&](float radius, float turn) {
            result.push_back(
                {std::cos(angle - step * turn) * radius, std::sin(angle - step * turn) * radius});
        };
        if (flat) {
            add(0.5f, -0.15f), add(0.5f, 0.15f), add(inner, 0.25f), add(inner, 0.75f);
        } else {
            add(0.5f, 0), add(inner, 0.5f);
        }
    }
    return result;
}

Outline heart() {
    Outline result;
    for (int i = 0; i < 48; ++i) {
        const float t = 2 * Pi * float(i) / 48;
        result.push_back(
            {0.5f * std::pow(std::sin(t), 3.0f),
             (13 * std::cos(t) - 5 * std::cos(2 * t) - 2 * std::cos(3 * t) - std::cos(4 * t)) / 32});
    }
    return result;
}

Vector3 vectorOf(const Json& json, Vector3 fallback) {
    if (json.isNumber()) return One * float(json.asNumber());
    if (json.isNull()) return fallback;
    return {float(json[0].asNumber()), float(json[1].asNumber()), float(json[2].asNumber())};
}

void add(Sculptor& to, const Json& part) {
    const std::string_view shape = part["shape"].asText();
    const auto number = [&](std::string_view name, float fallback) {
        return float(part[name].asNumber(fallback));
    };
    Vector3 size = vectorOf(part["size"], One);
    Color color{1, 1, 1, 0};
    if (part.has("color")) FieldReader().read(fieldType<Color>(), &color, part["color"]);
    Outline outline;
    for (const Json& point : part["outline"].items()) {
        outline.push_back({float(point[0].asNumber()), float(point[1].asNumber())});
    }
    // Plates are cut to their size, so that bevels stay round.
    const bool isCut = shape == "cut" || shape == "box" || shape == "plate" || shape == "star" ||
                       shape == "heart" || shape == "gear";
    to.part(vectorOf(part["at"], {}), Quaternion::euler(vectorOf(part["angles"], {})), isCut ? One : size,
            color);

    if (shape == "turned") return turn(to, outline);
    if (shape == "jewel") return grind(to, outline, number("thickness", 0.2f), number("table", 0.55f));
    if (shape == "ball") return turn(to, arc({}, 0.5f, 90, -90, Sides / 2));
    if (shape == "cylinder") return turn(to, {{0, 0.5f}, {0.5f, 0.5f}, {0.5f, -0.5f}, {0, -0.5f}});
    if (shape == "cone") return turn(to, {{0, 0.5f}, {0.5f, -0.5f}, {0, -0.5f}});
    if (shape == "ring") {
        const float radius = number("thickness", 0.2f) / 2;
        return turn(to, arc({0.5f - radius, 0}, radius, 180, -180, Sides / 2));
    }
    if (shape == "capsule") {
        outline = arc({0, 0.5f}, 0.5f, 90, 0, Sides / 4);
        for (const Vector2 p : arc({0, -0.5f}, 0.5f, 0, -90, Sides / 4)) outline.push_back(p);
        return turn(to, outline);
    }
    if (!isCut)
        throw JsonError("line " + std::to_string(part.line()) + ": there is no shape \"" +
                        std::string(shape) + "\"");
    if (shape == "star") outline = toothed(int(number("points", 5)), number("depth", 0.5f) / 2, false);
    if (shape == "gear") outline = toothed(int(number("points", 8)), 0.38f, true);
    if (shape == "heart") outline = heart();
    for (Vector2& p : outline) p = p * Vector2{size.x, size.z};
    if (shape == "box" || shape == "plate") outline = roundedRectangle({size.x, size.z}, number("radius", 0));
    const float thickness = number("thickness", shape == "box" ? size.y : 0.2f);
    cut(to, outline, thickness, number("bevel", 0));
}

// Each point of the side makes a row of eight vertices, once around from the right edge over the top.
void stuff(Mesh& mesh, const Json& recipe) {
    constexpr std::uint32_t Row = 8;
    constexpr float Shoulder = 0.7f;  // how far the normal leans outwards between the edge and the spine
    Outline side;
    for (const Json& point : recipe["pillow"].items())
        side.push_back({float(point[0].asNumber()), float(point[1].asNumber())});
    if (side.size() < 3) throw JsonError("a pillow needs three points");
    const float roundness = float(recipe["roundness"].asNumber(1)),
                height = float(recipe["height"].asNumber(1));
    const float pictureSize = float(recipe["picture"].asNumber(1)), back = side.front().y,
                front = side.back().y;

    const bool isOpen = side.front().x > 0;
    float radius = isOpen ? 0 : roundness;
    for (std::size_t i = 0; i < side.size(); ++i) {
        const Vector2 way =
            i == 0 ? (isOpen ? Vector2{0, 1} : Vector2{1, 0})
            : i + 1 == side.size()
                ? Vector2{-1, 0}
                : normalized(normalized(side[i + 1] - side[i]) + normalized(side[i] - side[i - 1]));
        radius = std::min(std::max(radius, side[i].x), roundness);
        const float top = std::min(radius * 1.03f, height), rise = std::sqrt(1 - Shoulder * Shoulder);
        const Vector3 edge{side[i].x, 0, side[i].y}, out{way.y, 0, -way.x};
        const Vector3 shoulder = edge - out * (radius * (1 - Shoulder)) + Up * (top * rise);
        const Vector3 spine{
            0, top,
            lerp(isOpen ? back : back + roundness, front - roundness, (edge.z - back) / (front - back))};
        const auto add = [&](Vector3 at, Vector3 normal, Vector3 mirror) {
            at = at * mirror;
            mesh.vertices.push_back({.position = at,
                                     .normal = normal * mirror,
                                     .uv = {0.5f + at.x / pictureSize, 0.5f - at.z / pictureSize},
                                     .radius = radius});
        };
        for (const float half : {1.0f, -1.0f}) {
            add(edge, out, {half, half, 1});
            add(shoulder, out * Shoulder + Up * rise, {half, half, 1});
            add(spine, Up, {half, half, 1});
            add(shoulder, out * Shoulder + Up * rise, {-half, half, 1});
        }
    }
    for (std::uint32_t a = 0; a + Row < mesh.vertices.size(); ++a) {
        const std::uint32_t b = a - a % Row + (a + 1) % Row;
        const auto quad = {a, b, a + Row, b, b + Row, a + Row};
        mesh.triangles.insert(mesh.triangles.end(), quad);
        if (a % Row < Row / 2) mesh.trianglesFromAbove.insert(mesh.trianglesFromAbove.end(), quad);
    }
    mesh.changed();
}

std::shared_ptr<Asset> readModel(const std::string& file, std::string_view) {
    std::stringstream text;
    text << std::ifstream(file).rdbuf();
    return buildModel(Json::parse(text.str()));
}

const bool isKnown = (AssetLibrary::add("Mesh", {"meshes", {".json"}, readModel}), true);

}  // namespace

std::shared_ptr<Mesh> buildModel(const Json& recipe) {
    if (recipe.has("pillow")) {
        auto mesh = std::make_shared<Mesh>();
        stuff(*mesh, recipe);
        return mesh;
    }
    Sculptor sculptor;
    for (const Json& part : recipe["parts"].items()) add(sculptor, part);
    return sculptor.finish();
}
