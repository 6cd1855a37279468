/*
 * Builds meshes from JSON recipes as grids of vertices, laid down row by row and then joined into
 * triangles. A head is one egg followed by two mirrored balls for each entry, all in the same
 * mesh; a sheet is a single grid. joinRows() takes everything from a first vertex to the mesh's
 * end as one grid, so it has to run before the next body adds its vertices. changed() comes last,
 * when the mesh is complete.
 */
#include "engine/graphics/round_model.h"

namespace {

Vector3 vectorOf(const Json& json) {
    return {float(json[0].asNumber()), float(json[1].asNumber()), float(json[2].asNumber())};
}

// Rows of a grid, from the first vertex on.
void joinRows(Mesh& mesh, std::uint32_t first, std::uint32_t row) {
    for (std::uint32_t a = first; a + row < mesh.vertices.size(); ++a) {
        // The last vertex of a row has no neighbour to the right; joining it would tie it to the
        // next row.
        if ((a - first) % row == row - 1) continue;
        // With rows of 3, the first cell is 0, 1, 3 and 1, 4, 3. Both triangles wind the same way,
        // so the direction in which a row is walked decides which side is the outer one.
        const std::uint32_t b = a + 1, c = a + row, d = c + 1;
        mesh.triangles.insert(mesh.triangles.end(), {a, b, c, b, d, c});
    }
}

struct Slice {
    float z, width, height, lift;
};

// Smoothly between the slices that are given.
class Egg {
public:
    explicit Egg(const Json& slices) {
        for (const Json& slice : slices.items())
            given_.push_back({float(slice[0].asNumber()), float(slice[1].asNumber()),
                              float(slice[2].asNumber()), float(slice[3].asNumber(0))});
        if (given_.size() < 3) throw JsonError("an egg needs three slices");
    }

    // Places count slices: whole numbers hit the given ones, and this is the last.
    float end() const { return float(given_.size() - 1); }

    Slice slice(float place) const {
        // At most the last but one, so that the very end is reached with t = 1.
        const int i = std::clamp(int(place), 0, int(given_.size()) - 2);
        const float t = place - float(i);
        const auto mixed = [&](float Slice::* part) {
            const float a = near(i - 1).*part, b = near(i).*part, c = near(i + 1).*part,
                        d = near(i + 2).*part;
            // A Catmull-Rom curve, which passes through b at t = 0 and c at t = 1. Widths 0.8,
            // 1.5, 0 give about 1.24 at place 0.5, where a straight line would give 1.15.
            return b + 0.5f * t * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a)));
        };
        // The curve may swing below zero near a narrow end, and a negative size would turn the
        // ring inside out.
        return {mixed(&Slice::z), std::max(0.f, mixed(&Slice::width)), std::max(0.f, mixed(&Slice::height)),
                mixed(&Slice::lift)};
    }

    Vector3 point(float place, float angle) const {
        const Slice s = slice(place);
        // Angle 0 is the underside, and a quarter turn leads to +x.
        return {s.width * std::sin(angle), s.lift - s.height * std::cos(angle), s.z};
    }

    Vector3 normal(float place, float angle) const {
        constexpr float Near = 0.05f;
        // Stays short of the tip, where a slice without width would leave no direction around it.
        const float high = std::min(place + Near, end() - 0.001f), low = std::max(0.f, place - Near);
        const Vector3 ahead = point(high, angle) - point(low, angle);
        const Vector3 around =
            point(std::min(place, high), angle + Near) - point(std::min(place, high), angle - Near);
        return normalized(cross(around, ahead));
    }

private:
    // Beyond either end the outermost slice is repeated, which gives the curve its missing
    // neighbours.
    const Slice& near(int i) const { return given_[std::size_t(std::clamp(i, 0, int(given_.size()) - 1))]; }

    std::vector<Slice> given_;
};

void addEgg(Mesh& mesh, const Egg& egg) {
    constexpr int Sides = 12;
    const auto first = std::uint32_t(mesh.vertices.size());
    for (float place = 0; place <= egg.end(); ++place) {
        // The last vertex lies on the first again, 13 for 12 sides, so the ring closes without a
        // special case in joinRows().
        for (int side = 0; side <= Sides; ++side) {
            const float angle = 2 * Pi * float(side) / Sides;
            // The tip may be a mere point, so its normal is set by hand. The least radius keeps it
            // from counting as all outline in the shaders, which measure the line's distance in
            // radii.
            mesh.vertices.push_back({.position = egg.point(place, angle),
                                     .normal = place < egg.end() ? egg.normal(place, angle) : Forward,
                                     .uv = {0, 0},
                                     .radius = std::max(0.4f, egg.slice(place).width)});
        }
    }
    joinRows(mesh, first, Sides + 1);
}

void addBall(Mesh& mesh, const Json& ball, Vector3 mirror) {
    const float radius = float(ball["radius"].asNumber()),
                picture = float(ball["picture"].asNumber(0)) * DegreesToRadians;
    // A ball of one colour is just a six-sided cap of half a ball, rounded by its normals. One
    // with a picture reaches 126 degrees from where it looks, in finer steps.
    const int Sides = picture > 0 ? 12 : 6, Rows = picture > 0 ? 4 : 1;
    const Vector3 color = picture > 0 ? One : vectorOf(ball["color"]);
    const Vector3 at = vectorOf(ball["at"]) * mirror, way = normalized(vectorOf(ball["looks"]) * mirror);
    // Both are built from the mirrored direction, so the winding is the same on either side of the
    // head. "looks" must not run along Forward, or there is no side.
    const Vector3 side = normalized(cross(Forward, way)), ahead = cross(way, side);
    const auto first = std::uint32_t(mesh.vertices.size());
    for (int row = 0; row <= Rows; ++row) {
        const float lean = Pi * (picture > 0 ? 0.7f : 0.5f) * float(row) / float(Rows);
        for (int i = 0; i <= Sides; ++i) {
            // Backwards, since the rows lead away from the pole: that turns the triangles
            // outwards.
            const float angle = -2 * Pi * float(i) / float(Sides);
            const Vector2 spot{std::cos(angle), std::sin(angle)};
            const Vector3 out = way * std::cos(lean) + (side * spot.x + ahead * spot.y) * std::sin(lean);
            // With a picture of 80 degrees, the row at 31.5 lies 0.2 from the picture's middle,
            // and the one at 94.5 is held at 0.49, inside its border. The opacity of 0.2 with
            // white tells the shaders that this is a ball without a colour of its own.
            mesh.vertices.push_back({.position = at + out * radius,
                                     .normal = out,
                                     .uv = picture > 0
                                               ? Vector2{0.5f, 0.5f} + Vector2{spot.x, -spot.y} *
                                                                           std::min(lean / picture / 2, 0.49f)
                                               : Vector2{},
                                     .color = bytesOf({color.x, color.y, color.z, picture > 0 ? 0.2f : 1.0f}),
                                     .radius = radius});
        }
    }
    joinRows(mesh, first, std::uint32_t(Sides + 1));
}

}  // namespace

std::shared_ptr<Mesh> buildRoundHead(const Json& recipe) {
    auto mesh = std::make_shared<Mesh>();
    mesh->isRound = true;
    addEgg(*mesh, Egg(recipe["egg"]));
    for (const Json& ball : recipe["balls"].items()) {
        for (const float mirror : {1.0f, -1.0f}) addBall(*mesh, ball, {mirror, 1, 1});
    }
    mesh->changed();
    return mesh;
}

std::shared_ptr<Mesh> buildSheet(const Json& recipe) {
    // A straight direction needs no corners in between.
    const auto cellsFor = [](float bend) { return bend > 0 ? 8u : 1u; };
    // How far it gets, and how far it drops, on the way to a place on a bent line.
    const auto bent = [](float place, float bend) -> Vector2 {
        // Nearly straight lines would divide by almost nothing; this is what the arc comes to
        // there.
        if (std::abs(bend) < 0.01f) return {place, 0};
        return {std::sin(bend * place) / bend, (1 - std::cos(bend * place)) / bend};
    };
    // Doubled because the recipe counts from the middle to one edge: 60 makes 120 in all, and at
    // half the width the arc has turned by 60.
    const float sideways = 2 * float(recipe["sheet"][0].asNumber()) * DegreesToRadians,
                upwards = float(recipe["sheet"][1].asNumber()) * DegreesToRadians;
    const std::uint32_t columns = cellsFor(sideways), rows = cellsFor(upwards);
    auto mesh = std::make_shared<Mesh>();
    for (std::uint32_t row = 0; row <= rows; ++row) {
        for (std::uint32_t column = 0; column <= columns; ++column) {
            const Vector2 at{float(column) / float(columns), float(row) / float(rows)};
            const Vector2 side = bent(at.x - 0.5f, sideways), up = bent(at.y, upwards);
            mesh->vertices.push_back({.position = {side.x, up.x - 0.5f, side.y + up.y},
                                      .normal = -Forward,
                                      .uv = {at.x, 1 - at.y}});
        }
    }
    joinRows(*mesh, 0, columns + 1);
    mesh->changed();
    return mesh;
}
