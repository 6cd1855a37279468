// The geometry of an SVG drawing, for tools that turn drawings into data.
//
// Places are scaled and mirrored so that y points up; sizes and radii stay in the drawing's units. Of paths
// only the absolute commands M, L, H, V, C and Z are understood, and of transforms only a rectangle's
// rotation: export drawings flattened.
#pragma once

#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"

struct SvgError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

struct SvgShape {
    std::optional<std::string> Id;
    bool HasFill = false, HasStroke = false;
    Color FillColor, StrokeColor;
    std::string HTMLFillColor;  // RRGGBBAA
    float StrokeWidth = 0;
};

struct SvgPath : SvgShape {
    std::vector<Vector2> Points;
    bool IsClosed = false;
};

struct SvgRect : SvgShape {
    Vector2 Position, Size;
    float Rotation = 0;  // degrees
};

struct SvgCircle : SvgShape {
    Vector2 Position;
    float Radius = 0;
};

struct SvgEllipse : SvgShape {
    Vector2 Position;
    float RadiusX = 0, RadiusY = 0;
};

struct SvgData {
    std::vector<SvgPath> Paths;
    std::vector<SvgCircle> Circles;
    std::vector<SvgEllipse> Ellipses;
    std::vector<SvgRect> Rects;
    float Width = 0, Height = 0;
};

// One step of a path: "L10,-4".
struct SvgCommand {
    char Command = 0;
    std::vector<float> Arguments;

    static SvgCommand Parse(std::string_view text);
    std::string ToString() const;
};

// What can't be read throws SvgError.
struct SvgParser {
    // Curves get so many points for each unit of their length in the drawing.
    static SvgData Parse(std::string_view svg, float pointsPerUnit, float scaling);
    static float ParseFloat(std::string_view text);
    static std::optional<float> TryParseFloat(std::string_view text);
};
