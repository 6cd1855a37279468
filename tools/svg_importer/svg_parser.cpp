/*
 * Expat first flattens the document into a list of elements, each with its attributes and its
 * parent's name, and the parser then turns those it knows into shapes by name. Path texts are cut
 * into commands, which are followed one by one into points. Fill, stroke and id are read the same
 * way for each kind of shape. A missing required attribute or a malformed number in the geometry
 * stops the whole drawing with SvgError, while an unknown colour name is only logged.
 */
#include "svg_parser.h"

#include <expat.h>

#include <cmath>
#include <map>
#include <regex>

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "svg_b_spline.h"

// The check comes after narrowing, so a number that is too large for a float, such as 1e39, is
// refused too.
std::optional<float> SvgParser::TryParseFloat(std::string_view text) {
    const std::optional<double> number = parseNumber(text);
    return number && std::isfinite(float(*number)) ? std::optional(float(*number)) : std::nullopt;
}

float SvgParser::ParseFloat(std::string_view text) {
    if (const std::optional<float> number = TryParseFloat(text)) return *number;
    throw SvgError(format("\"{0}\" is no number", text));
}

namespace {

// Cuts in front of every character for which `begins` holds.
template <class Predicate>
std::vector<std::string_view> cutBefore(std::string_view text, Predicate begins) {
    std::vector<std::string_view> pieces;
    while (!text.empty()) {
        // The search begins at the second character, so each piece has at least one and the loop
        // ends. The first piece needn't begin with a character that cuts.
        const auto length = std::size_t(std::find_if(text.begin() + 1, text.end(), begins) - text.begin());
        pieces.push_back(text.substr(0, length));
        text.remove_prefix(length);
    }
    return pieces;
}

bool isSeparator(char c) { return c == ',' || std::isspace(static_cast<unsigned char>(c)); }
bool isLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }
bool contains(std::string_view text, std::string_view part) { return text.find(part) != text.npos; }

// From behind the first `start` to the first of `ends`; empty without that start.
std::string_view textAfter(std::string_view text, std::string_view start, std::string_view ends) {
    if (!contains(text, start)) return {};
    text.remove_prefix(text.find(start) + start.size());
    // `ends` is a set of characters, not a word: with "px;" the text "2px;" stops at the p and
    // gives "2". Without any of them the rest of the text is taken.
    return text.substr(0, text.find_first_of(ends));
}

// --- the document ---

struct Element {
    // The list keeps no tree, so the parent's name is all that tells where an element stood.
    std::string name, parentName;
    std::map<std::string, std::string> attributes;

    bool has(const char* attribute) const { return attributes.contains(attribute); }
    // The view points into the map or at the fallback, so it must not outlive either.
    std::string_view text(const char* attribute, std::string_view fallback) const {
        return has(attribute) ? attributes.at(attribute) : fallback;
    }
    std::string_view text(const char* attribute) const {
        if (!has(attribute)) throw SvgError(format("<{0}> has no \"{1}\"", name, attribute));
        return attributes.at(attribute);
    }
    float number(const char* attribute) const { return SvgParser::ParseFloat(text(attribute)); }
};

// All of them in the order of the text, the root first.
std::vector<Element> elementsOf(std::string_view xml) {
    struct Reading {
        std::vector<Element> elements;
        // The names of the elements not yet closed. The empty one at the bottom is the root's
        // parent and keeps back() valid there.
        std::vector<std::string> open{""};
    } reading;
    const auto enter = [](void* data, const char* name, const char** attributes) {
        auto& [elements, open] = *static_cast<Reading*>(data);
        Element& element = elements.emplace_back(Element{name, open.back(), {}});
        // Expat hands over names and values in turn, with a null behind the last pair.
        for (; *attributes; attributes += 2) element.attributes[attributes[0]] = attributes[1];
        open.emplace_back(name);
    };
    const auto leave = [](void* data, const char*) { static_cast<Reading*>(data)->open.pop_back(); };

    // Owned by a pointer, so that the parser is also freed when an error is thrown below.
    const std::unique_ptr<XML_ParserStruct, void (*)(XML_Parser)> parser(XML_ParserCreate(nullptr),
                                                                         XML_ParserFree);
    XML_SetUserData(parser.get(), &reading);
    XML_SetElementHandler(parser.get(), enter, leave);
    // The text is handed over as the final piece, so an element left open is an error, and so is a
    // text without a root. A list that is returned therefore has at least one element.
    if (XML_Parse(parser.get(), xml.data(), int(xml.size()), true) != XML_STATUS_OK) {
        throw SvgError(format("line {0}: {1}", int(XML_GetCurrentLineNumber(parser.get())),
                              XML_ErrorString(XML_GetErrorCode(parser.get()))));
    }
    // A member of a local isn't moved on its own; without the move the whole list would be copied.
    return std::move(reading.elements);
}

// --- colours ---

// "rgb(255,0,0)" or "rgba(255,0,0,0.5)".
Color functionColor(std::string_view text) {
    const bool hasAlpha = contains(text, "rgba");
    const std::string_view start = hasAlpha ? "rgba(" : "rgb(";
    const SvgError error(format("\"{0}\" is no colour", text));
    std::vector<std::string_view> values =
        cutBefore(textAfter(text, start, ")"), [](char c) { return c == ','; });
    // Checked before any value is read, as the lines below index up to the third or fourth. The
    // start is checked as well, because the caller comes here for "rgb" anywhere in the text.
    if (!text.starts_with(start) || values.size() < (hasAlpha ? 4u : 3u)) throw error;
    // Each piece but the first still begins with its comma: "255,0,0" was cut into "255", ",0" and
    // ",0".
    for (std::size_t i = 1; i < values.size(); ++i) values[i].remove_prefix(1);

    const auto byte = [&](std::size_t i) {
        // What is no integer becomes -1 and fails the range check with the rest.
        const std::int64_t value = parseInteger(values[i]).value_or(-1);
        if (value < 0 || value > 255) throw error;
        return float(value) / 255;
    };
    // Alpha is rounded to a byte like the other channels: 0.5 becomes 127.5, then 128, and is
    // returned as 128 / 255.
    const long alpha = hasAlpha ? std::lrint(SvgParser::ParseFloat(values[3]) * 255) & 255 : 255;
    return {byte(0), byte(1), byte(2), float(alpha) / 255};
}

std::optional<Color> htmlColor(std::string text) {
    static const std::map<std::string, std::uint32_t> Names{
        {"aqua", 0x00ffff},    {"black", 0x000000},    {"blue", 0x0000ff},      {"brown", 0xa52a2a},
        {"cyan", 0x00ffff},    {"darkblue", 0x00008b}, {"fuchsia", 0xff00ff},   {"gray", 0x808080},
        {"green", 0x008000},   {"grey", 0x808080},     {"lightblue", 0xadd8e6}, {"lime", 0x00ff00},
        {"magenta", 0xff00ff}, {"maroon", 0x800000},   {"navy", 0x000080},      {"olive", 0x808000},
        {"orange", 0xffa500},  {"purple", 0x800080},   {"red", 0xff0000},       {"silver", 0xc0c0c0},
        {"teal", 0x008080},    {"white", 0xffffff},    {"yellow", 0xffff00}};
    if (text.starts_with('#')) return parseColor(text);
    // The names are matched in lower case. The cast is needed because std::tolower isn't defined
    // for negative characters.
    for (char& c : text) c = char(std::tolower(static_cast<unsigned char>(c)));
    return Names.contains(text) ? std::optional(Color::hex(Names.at(text))) : std::nullopt;
}

bool TryParseColor(std::string_view text, Color& color) {
    // There are three results: an empty text or "none" gives transparent and false, an unknown
    // colour gives opaque black and false, and a known one gives itself and true. A malformed
    // "rgb(" text throws instead.
    color = {0, 0, 0, 0};
    if (text.empty() || contains(text, "none")) return false;
    const std::optional<Color> found =
        contains(text, "rgb") ? functionColor(text) : htmlColor(std::string(text));
    if (!found)
        logWarning("SvgParser", format("Color string: '{0}' could not be parsed. Returning black.", text));
    color = found.value_or(Color{0, 0, 0, 1});
    return found.has_value();
}

void ReadShapeData(SvgShape& shape, const Element& element) {
    std::string_view fill = element.text("fill", ""), stroke = element.text("stroke", "");
    // Without a width of its own, a stroke that is given and isn't "none" is 1 wide, and otherwise
    // 0.
    std::string_view width =
        element.text("stroke-width", stroke.empty() || contains(stroke, "none") ? "0" : "1");
    // A style replaces all three values, including those that it doesn't mention, which become
    // empty.
    if (element.has("style")) {
        const std::string_view style = element.text("style");
        fill = textAfter(style, "fill:", ";");
        stroke = textAfter(style, "stroke:", ";");
        width = textAfter(style, "stroke-width:", "px;");
    }
    shape.HasFill = TryParseColor(fill, shape.FillColor);
    // Drops the first character and keeps eight: "#FF0000" would give "FF0000FF", while
    // "#FF000080" would keep its own alpha and lose the added FF.
    shape.HTMLFillColor = (toHex(shape.FillColor) + "FF").substr(1, 8);
    TryParseColor(stroke, shape.StrokeColor);
    // A width that can't be read counts as 0, and therefore as no stroke.
    shape.StrokeWidth = SvgParser::TryParseFloat(width).value_or(0);
    shape.HasStroke = shape.StrokeWidth > 0;
    if (element.has("id")) shape.Id = element.text("id");
}

// --- shapes ---

Vector2 placeOf(Vector2 point, float scaling) { return {point.x * scaling, -point.y * scaling}; }

// Of a run of steps along the same axis only the last one is kept.
std::vector<SvgCommand> commandsOf(std::string_view path) {
    std::vector<SvgCommand> commands;
    for (const std::string_view piece : cutBefore(path, isLetter)) {
        SvgCommand command = SvgCommand::Parse(piece);
        const bool isAlongAxis = command.Command == 'H' || command.Command == 'V';
        // "H5H9" keeps only H9: the coordinates are absolute, so the last one alone decides where
        // the run ends. A step along the other axis begins a new run.
        if (isAlongAxis && !commands.empty() && commands.back().Command == command.Command)
            commands.pop_back();
        commands.push_back(std::move(command));
    }
    return commands;
}

void appendCurve(std::vector<Vector2>& points, const SvgBSpline& curve, float pointsPerUnit) {
    constexpr float MostPoints = 1'000'000;
    // A curve of length 10 at 2 points a unit gets 20 samples, both ends included. The shortest
    // still gets three.
    const float count = std::nearbyint(curve.Length() * pointsPerUnit);
    // Written as a negation so that a count that is not a number is refused too, before it is
    // turned into a size.
    if (!(count <= MostPoints)) throw SvgError("A curve is too long for so many points a unit");
    std::vector<Vector3> samples(std::size_t(std::max(count, 3.0f)));
    curve.EvaluatePositions(samples);
    // The first sample repeats the point where the curve begins, which is already in the list;
    // withoutRepeats drops it later.
    for (const Vector3& sample : samples) points.push_back(sample.xy());
}

void follow(SvgPath& path, const SvgCommand& command, float pointsPerUnit) {
    const auto argument = [&](std::size_t i) {
        if (i >= command.Arguments.size()) throw SvgError("Too few arguments: " + command.ToString());
        return command.Arguments[i];
    };
    const auto point = [&](std::size_t i) { return Vector3{argument(i), argument(i + 1), 0}; };
    // H, V and C continue from the point before them, so they can't open a path.
    const auto last = [&] {
        if (path.Points.empty()) throw SvgError("A path can't begin with " + command.ToString());
        return Vector3{path.Points.back().x, path.Points.back().y, 0};
    };
    switch (command.Command) {
        case 'M':
        case 'L': path.Points.push_back(point(0).xy()); break;
        case 'H': path.Points.push_back({argument(0), last().y}); break;
        case 'V': path.Points.push_back({last().x, argument(0)}); break;
        // Two control points and then the end, six arguments in all.
        case 'C': appendCurve(path.Points, {last(), point(0), point(2), point(4)}, pointsPerUnit); break;
        // Closing adds no point. Letters without a case here, lower case ones among them, are
        // passed over.
        case 'Z': path.IsClosed = true; break;
        default: break;
    }
}

// The last point counts as the one before the first, so an outline that returns to its start has it once.
std::vector<Vector2> withoutRepeats(const std::vector<Vector2>& points) {
    std::vector<Vector2> kept;
    // Needs at least one point; the caller checks that first.
    Vector2 previous = points.back();
    for (const Vector2 point : points) {
        // Each point is compared with the one before it in the input, whether or not that one was
        // kept. For (0,0), (4,0), (4,4), (0,0) the first equals the last and goes, which leaves
        // three. A path of a single point ends up empty.
        if (distance(point, std::exchange(previous, point)) >= 0.00001f) kept.push_back(point);
    }
    return kept;
}

SvgPath GeneratePath(std::string_view text, float pointsPerUnit, float scaling) {
    SvgPath path;
    for (const SvgCommand& command : commandsOf(text)) follow(path, command, pointsPerUnit);
    if (path.Points.empty()) throw SvgError(format("The path \"{0}\" has no points", text));
    // Scaled only after the curves are sampled, so that pointsPerUnit refers to the drawing's
    // units. Repeats are then judged at the final scale.
    for (Vector2& point : path.Points) point = placeOf(point, scaling);
    path.Points = withoutRepeats(path.Points);
    return path;
}

float rotationOf(std::string_view transform) {
    // The plus sign is matched outside the captured number, so "rotate(+45.5 10 10)" passes on
    // just "45.5". The centre behind it is ignored.
    static const std::regex Rotate(R"(rotate\(\+?(-?\d+(\.\d+)?))");
    std::cmatch match;
    if (!std::regex_search(transform.data(), transform.data() + transform.size(), match, Rotate)) return 0;
    return SvgParser::ParseFloat(match.str(1));
}

SvgRect rectOf(const Element& element, float scaling) {
    SvgRect rect;
    // A corner may be left out and is then 0, but the size is required.
    const Vector2 corner{SvgParser::ParseFloat(element.text("x", "0")),
                         SvgParser::ParseFloat(element.text("y", "0"))};
    rect.Position = placeOf(corner, scaling);
    rect.Size = {element.number("width"), element.number("height")};
    rect.Rotation = rotationOf(element.text("transform", ""));
    return rect;
}

}  // namespace

SvgCommand SvgCommand::Parse(std::string_view text) {
    if (text.empty()) throw SvgError("A command is empty");
    SvgCommand command{text.front(), {}};
    // "10,-4" is cut into "10", "," and "-4", since a minus may follow a number without a
    // separator. A separator on its own is empty once it is removed, and is skipped.
    for (std::string_view piece :
         cutBefore(text.substr(1), [](char c) { return isSeparator(c) || c == '-'; })) {
        if (isSeparator(piece.front())) piece.remove_prefix(1);
        if (!piece.empty()) command.Arguments.push_back(SvgParser::ParseFloat(piece));
    }
    return command;
}

std::string SvgCommand::ToString() const {
    std::string arguments;
    for (const float argument : Arguments) arguments += (arguments.empty() ? "" : ", ") + toText(argument);
    return format("Command: {0}, Arguments: {1}", std::string(1, Command), arguments);
}

SvgData SvgParser::Parse(std::string_view svg, float pointsPerUnit, float scaling) {
    const std::vector<Element> elements = elementsOf(svg);
    const auto extent = [&root = elements.front()](const char* side) {
        // Any percentage counts as 100, whatever its number.
        return contains(root.text(side), "%") ? 100 : root.number(side);
    };
    SvgData data;
    data.Width = extent("width");
    data.Height = extent("height");
    for (const Element& element : elements) {
        // Takes any of the four lists: the shape is stored first, and its paint is then read into
        // the stored one.
        const auto add = [&](auto& shapes, auto shape) {
            ReadShapeData(shapes.emplace_back(std::move(shape)), element);
        };
        const auto centre = [&] { return placeOf({element.number("cx"), element.number("cy")}, scaling); };
        if (element.name == "path") add(data.Paths, GeneratePath(element.text("d"), pointsPerUnit, scaling));
        // A rectangle directly inside a clipPath only cuts other shapes and isn't drawn itself.
        if (element.name == "rect" && element.parentName != "clipPath")
            add(data.Rects, rectOf(element, scaling));
        if (element.name == "circle") add(data.Circles, SvgCircle{{}, centre(), element.number("r")});
        if (element.name == "ellipse")
            add(data.Ellipses, SvgEllipse{{}, centre(), element.number("rx"), element.number("ry")});
    }
    return data;
}
