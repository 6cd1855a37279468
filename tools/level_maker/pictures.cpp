/*
 * Turns a drawing into pieces of snakes and a border, at the first scale that leaves enough room
 * inside. The strokes are read and rounded once; then, for one scale after another, they are laid
 * out in even strides and cut into pieces. Strokes around the figure also join into the border,
 * whose area decides whether the scale will do. The finished outline answers through holds which
 * points lie within that border.
 */
#include "pictures.h"

#include <array>
#include <fstream>
#include <optional>
#include <sstream>
#include <stdexcept>

namespace {

constexpr float Gap = 2.7f;           // between two pieces
constexpr float Margin = 1.1f;        // of the area along the outline, in which no other body can lie
constexpr int Shortest = strides(7);  // piece

// In the order in which a level file numbers them.
constexpr std::array Colors{"lime", "turquoise", "purple", "red",   "yellow",
                            "blue", "pink",      "orange", "green", "white"};

// The colour is an index into Colors, and read lets no stroke through with fewer than two corners;
// rounded and inStrides need at least one.
struct Stroke {
    int color;
    Path corners;
};
struct Drawing {
    std::vector<Stroke> around, beside;
};

Drawing read(const std::string& file) {
    std::ifstream lines(file);
    if (!lines) throw std::runtime_error("can't read " + file);
    Drawing drawing;
    std::vector<Stroke>* strokes = &drawing.around;
    for (std::string line; std::getline(lines, line);) {
        // From the first empty line on, strokes stand beside the figure; further empty lines
        // change nothing.
        if (line.empty()) strokes = &drawing.beside;
        if (line.empty() || line[0] == '#') continue;
        std::istringstream words(line);
        std::string color;
        words >> color;
        // An unknown colour gives the size of Colors, which the check below refuses.
        Stroke stroke{int(std::ranges::find(Colors, color) - Colors.begin()), {}};
        char comma;
        for (Vector2 corner; words >> corner.x >> comma >> corner.y;) stroke.corners.push_back(corner);
        if (stroke.color == int(Colors.size()) || stroke.corners.size() < 2)
            throw std::runtime_error("no stroke in " + file + ": " + line);
        strokes->push_back(std::move(stroke));
    }
    if (drawing.around.empty() && drawing.beside.empty()) throw std::runtime_error("no stroke in " + file);
    return drawing;
}

// Each round cuts the corners; the ends stay.
Path rounded(Path path) {
    // A round doubles the points, so 3 corners become 48. Between two equal corners the new points
    // fall on the same place, which keeps the curve going through it: that is why a corner named
    // twice stays sharp.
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

// Steps straight towards each point until it is less than a stride away, so neighbouring nodes are
// a stride apart and a shorter rest at the end is dropped.
Path inStrides(const Path& path, float scale) {
    Path nodes{path.front() * scale};
    for (const Vector2 point : path) {
        while (length(point * scale - nodes.back()) >= Stride)
            nodes.push_back(nodes.back() + normalized(point * scale - nodes.back()) * Stride);
    }
    return nodes;
}

// Into snakes of about that length, with so much left out at either end. False when it is too short for any.
bool cut(const Path& stroke, int color, float longest, float atTheEnds, Outline& outline) {
    // One gap is added because the last piece needs none behind it. With 100 nodes, 5 off either
    // end and gaps of 5, whole is 95; for a longest of 24 widths, 95 / 53 rounds to 2 pieces, of
    // 47 - 5 = 42 nodes each.
    const int end = strides(atTheEnds), gap = strides(Gap), whole = int(stroke.size()) - 2 * end + gap;
    const int pieces = std::max(1, int(float(whole) / float(strides(longest) + gap) + 0.5f));
    const int size = whole / pieces - gap;
    for (int i = 0; i < pieces && size >= Shortest; ++i) {
        const auto start = stroke.begin() + end + i * (size + gap);
        outline.pieces.push_back({{start, start + size}, color});
    }
    return size >= Shortest;
}

// None when a stroke is too short for a snake.
std::optional<Outline> draw(const Drawing& drawing, float scale, float longest) {
    constexpr float Corner = Gap * 0.9f;  // strokes meet in sharp corners
    Outline outline;
    for (const auto& [color, corners] : drawing.around) {
        const Path stroke = inStrides(corners, scale);
        outline.border.insert(outline.border.end(), stroke.begin(), stroke.end());
        // Gives up this scale; outlineOf goes on to a larger one.
        if (!cut(stroke, color, longest, Corner, outline)) return {};
    }
    for (const auto& [color, corners] : drawing.beside) {
        if (!cut(inStrides(corners, scale), color, longest, 0, outline)) return {};
    }
    return outline;
}

// The shoelace formula, whose sign depends on the way round, less a strip along the border. A
// square of 20 by 20 has 160 nodes: 400 - 160 * 0.5 * 1.1 = 312. Without a border it is 0.
float roomInside(const Path& border) {
    float area = 0;
    for (std::size_t i = 0; i < border.size(); ++i)
        area += dot(leftOf(border[i]), border[(i + 1) % border.size()]) / 2;
    return std::abs(area) - float(border.size()) * Stride * Margin;
}

}  // namespace

bool Outline::holds(Vector2 point) const {
    bool isInside = false;
    for (std::size_t i = 0; i < border.size(); ++i) {
        const Vector2 a = border[i], b = border[(i + 1) % border.size()];
        // Counts the edges to the right of the point; an odd number means inside. The first test
        // also rules out level edges, by which the second would divide by zero.
        if ((a.y > point.y) != (b.y > point.y) && point.x < lerp(a.x, b.x, (point.y - a.y) / (b.y - a.y)))
            isInside = !isInside;
    }
    return isInside;
}

Outline outlineOf(const Recipe& recipe) {
    if (recipe.picture.empty()) return {};
    Drawing drawing = read(recipe.picture);
    for (std::vector<Stroke>* strokes : {&drawing.around, &drawing.beside}) {
        for (Stroke& stroke : *strokes) stroke.corners = rounded(stroke.corners);
    }
    for (float scale = 0.05f;; scale *= 1.01f) {
        const std::optional<Outline> outline = draw(drawing, scale, float(recipe.longest));
        if (!outline) continue;
        const int inside = recipe.snakes - int(outline->pieces.size());
        // With 14 snakes, 6 of them pieces, and a room of 51, the inside must offer 408. Without a
        // border there is no room at all, so the scale grows until the strokes alone give at least
        // as many pieces as there are snakes.
        if (roomInside(outline->border) >= float(inside) * recipe.room) return *outline;
    }
}
