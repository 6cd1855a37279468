#include "pictures.h"

namespace {

constexpr float Gap = 2.7f;     // between two pieces
constexpr float Margin = 1.1f;  // of the area along the outline, in which no other body can lie
constexpr int Red = 3, Turquoise = 1, Purple = 2, Orange = 7;

struct Drawing {
    struct Line {
        Path corners;
        int pieces;
    };
    std::vector<Line> lines;  // one after the other around the figure
    int color;
};

Path mirrored(Path path) {
    std::ranges::reverse(path);
    for (Vector2& point : path) point.x = -point.x;
    return path;
}

Drawing heart() {
    const Path half{{0, 0.42f},     {0.16f, 0.86f}, {0.6f, 1},  {1, 0.72f},
                    {1.04f, 0.14f}, {0.55f, -0.5f}, {0, -1.08f}};
    return {{{half, 2}, {mirrored(half), 2}}, Red};
}

Drawing star() {
    Drawing drawing{{}, Orange};
    const auto corner = [](int tenth, float radius) {
        return heading(FullTurn * (0.25f - float(tenth) / 10)) * radius;
    };
    for (int tip = 0; tip < 10; tip += 2) {
        const Vector2 from = corner(tip, 1), notch = corner(tip + 1, 0.5f), to = corner(tip + 2, 1);
        drawing.lines.push_back({{from, lerp(notch, from, 0.3f), notch, lerp(notch, to, 0.3f), to}, 1});
    }
    return drawing;
}

// It leaps, which suits a board that is taller than wide.
Drawing fish() {
    const Path side{{0, 1.1f},      {0.42f, 0.82f}, {0.62f, 0.3f}, {0.46f, -0.2f},
                    {0.06f, -0.5f}, {0.4f, -0.68f}, {0.56f, -1.1f}};
    Drawing drawing{{{side, 2}, {{side.back(), {0, -0.92f}, mirrored(side).front()}, 1}, {mirrored(side), 2}},
                    Turquoise};
    const Vector2 up = heading(FullTurn * 0.14f);
    for (Drawing::Line& line : drawing.lines) {
        for (Vector2& point : line.corners) point = up * point.y - leftOf(up) * point.x;
    }
    return drawing;
}

// Each round cuts the corners; the ends stay.
Path rounded(Path path) {
    for (int round = 0; round < 4; ++round) {
        Path softer{path.front()};
        for (std::size_t i = 1; i < path.size(); ++i) {
            softer.push_back(lerp(path[i - 1], path[i], 0.25f));
            softer.push_back(lerp(path[i - 1], path[i], 0.75f));
        }
        softer.push_back(path.back());
        path = std::move(softer);
    }
    return path;
}

Path inStrides(const Path& path) {
    Path nodes{path.front()};
    for (const Vector2 point : path) {
        while (length(point - nodes.back()) >= Stride)
            nodes.push_back(nodes.back() + normalized(point - nodes.back()) * Stride);
    }
    return nodes;
}

// Lines meet in sharp corners, so more is left out at their ends.
void cut(const Path& line, int pieces, std::vector<Path>& all) {
    const int corner = strides(Gap * 0.9f), gap = strides(Gap);
    const int each = (int(line.size()) - 2 * corner + gap) / pieces;
    for (int i = 0; i < pieces; ++i) {
        const auto start = line.begin() + corner + i * each;
        all.emplace_back(start, start + each - gap);
    }
}

Outline spiral(const Recipe& recipe) {
    constexpr float Pitch = 4.4f, Innermost = 2.2f;
    const float wanted = float(recipe.snakes) * (float(recipe.longest) + Gap);
    Path line;
    for (float angle = 0; float(line.size()) * Stride < wanted;) {
        const float radius = Innermost + Pitch * angle / FullTurn;
        line.push_back(heading(angle) * radius);
        angle += Stride / radius;
    }
    Outline outline{.color = Purple};
    cut(line, recipe.snakes, outline.pieces);
    return outline;
}

}  // namespace

bool Outline::holds(Vector2 point) const {
    bool isInside = false;
    for (std::size_t i = 0; i < border.size(); ++i) {
        const Vector2 a = border[i], b = border[(i + 1) % border.size()];
        if ((a.y > point.y) != (b.y > point.y) && point.x < lerp(a.x, b.x, (point.y - a.y) / (b.y - a.y)))
            isInside = !isInside;
    }
    return isInside;
}

Outline outlineOf(const Recipe& recipe) {
    if (recipe.picture == Picture::None) return {};
    if (recipe.picture == Picture::Spiral) return spiral(recipe);
    Drawing drawing = recipe.picture == Picture::Heart  ? heart()
                      : recipe.picture == Picture::Star ? star()
                                                        : fish();

    int inside = recipe.snakes;
    float area = 0, perimeter = 0;
    for (auto& [corners, pieces] : drawing.lines) {
        inside -= pieces;
        corners = rounded(corners);
        for (std::size_t i = 1; i < corners.size(); ++i) {
            area += dot(leftOf(corners[i]), corners[i - 1]) / 2;
            perimeter += length(corners[i] - corners[i - 1]);
        }
    }
    float scale = 1;
    while (area * scale * scale - perimeter * scale * Margin < float(inside) * recipe.room) scale *= 1.01f;

    Outline outline{.color = drawing.color};
    for (auto& [corners, pieces] : drawing.lines) {
        for (Vector2& point : corners) point *= scale;
        const Path line = inStrides(corners);
        outline.border.insert(outline.border.end(), line.begin(), line.end());
        cut(line, pieces, outline.pieces);
    }
    return outline;
}
