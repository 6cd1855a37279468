/*
 * Checks the way from SVG text to shapes, and the curve and cell arithmetic beside it. Small
 * helpers wrap a fragment in a document and hand it to SvgParser, whose SvgData is then compared
 * shape by shape. SVG counts y downwards and the result counts it upwards, so expected heights
 * have the opposite sign.
 */
#include "../../tools/svg_importer/point_sets.h"
#include "../../tools/svg_importer/svg_b_spline.h"
#include "../../tools/svg_importer/svg_parser.h"
#include "engine/content.h"

static SvgData drawing(const std::string& body, float pointsPerUnit = 1, float scaling = 1) {
    return SvgParser::Parse(R"(<?xml version="1.0"?><svg width="50%" height="20">)" + body + "</svg>",
                            pointsPerUnit, scaling);
}

static SvgPath path(const std::string& commands, float pointsPerUnit = 1) {
    return drawing("<path d='" + commands + "'/>", pointsPerUnit).Paths.at(0);
}

TEST(SvgImporter, FollowsAbsoluteCommands) {
    // A middle point on a straight run is dropped, as H5 is before H10, and so is a repeated one.
    // A start that equals the end is left out too. Of several pairs after one L the first counts,
    // relative commands and Q add no point, and the exponent in "1e3" is not read, which leaves 1.
    const std::pair<const char*, std::vector<Vector2>> cases[] = {
        {"M0 0 L10 0 L10 10 Z", {{0, 0}, {10, 0}, {10, -10}}},
        {" M0 0 H5 H10 V2", {{0, 0}, {10, 0}, {10, -2}}},
        {"M1-2L3,4 5,6", {{1, 2}, {3, -4}}},
        {"M0 0 l5 5 Q1 1 2 2 L7 1e3", {{0, 0}, {7, -1}}},
        {"M0 0 L4 0 L4 0 L4 4 L0 0", {{4, 0}, {4, -4}, {0, 0}}},
        {"M0 0 C0 0 0 0 0 0 L1 1", {{0, 0}, {1, -1}}},
    };
    for (const auto& [commands, points] : cases) EXPECT_EQ(path(commands).Points, points) << commands;
    EXPECT_TRUE(path("M0 0 L1 0 Z").IsClosed);
    EXPECT_FALSE(path("M0 0 L1 0").IsClosed);
    EXPECT_EQ(path("M0 0 C0.5 0 1.5 0 2 0", 1).Points.size(), 3);
    // The curve is 2 long, and more points per unit divide it more finely. Its points all lie on
    // one line and are kept nevertheless, unlike those of H and L.
    EXPECT_EQ(path("M0 0 C0.5 0 1.5 0 2 0", 10).Points.size(), 20);
}

TEST(SvgImporter, ScalesPlacesButNotSizes) {
    // The scaling of 2 applies to places: y = 3 becomes -6, while the size (4, 5) and the radius 3
    // stay. From the transform the angle is taken and the translation is not. A rectangle inside
    // clipPath is left out, but the path beside it is read.
    const SvgData data = drawing(R"svg(
        <clipPath><rect width="1" height="1"/><path d="M0 0 L1 1"/></clipPath>
        <g><rect id="wall" y="3" width="4" height="5" transform="translate(9 9) rotate(-22.5 1 1)"/></g>
        <circle cx="1" cy="2" r="3"/><ellipse cx="4" cy="5" rx="6" ry="7"/>)svg",
                                 1, 2);
    EXPECT_EQ(Vector2(data.Width, data.Height), Vector2(100, 20));
    EXPECT_EQ(data.Paths.at(0).Points.back(), Vector2(2, -2));
    ASSERT_EQ(data.Rects.size(), 1);
    EXPECT_EQ(data.Rects[0].Id, "wall");
    EXPECT_EQ(data.Rects[0].Position, Vector2(0, -6));
    EXPECT_EQ(data.Rects[0].Size, Vector2(4, 5));
    EXPECT_EQ(data.Rects[0].Rotation, -22.5f);
    EXPECT_EQ(data.Circles.at(0).Position, Vector2(2, -4));
    EXPECT_EQ(data.Circles[0].Radius, 3);
    EXPECT_EQ(data.Ellipses.at(0).RadiusY, 7);
}

TEST(SvgImporter, ReadsFillsAndStrokes) {
    const Content log({});
    // An alpha of 0.5 becomes 80 in hexadecimal, a stroke without a width gets 1, and what stands
    // in style wins over the attribute of the same name.
    const std::tuple<const char*, bool, const char*, float> cases[] = {
        {"fill='rgba(255,0,0,0.5)'", true, "FF000080", 0},
        {"fill='rgb(0, 16, 255)' stroke='red'", true, "0010FFFF", 1},
        {"fill='blue' stroke='none'", true, "0000FFFF", 0},
        {"fill='red' style='stroke-width:2.5px;fill:#0F0;stroke:#000'", true, "00FF00FF", 2.5f},
        {"fill='none' stroke-width='3'", false, "00000000", 3},
        {"fill='mauvish'", false, "000000FF", 0},
    };
    for (const auto& [attributes, hasFill, fill, strokeWidth] : cases) {
        SCOPED_TRACE(attributes);
        const SvgShape shape =
            drawing(std::string("<rect width='1' height='1' ") + attributes + "/>").Rects.at(0);
        EXPECT_EQ(shape.HasFill, hasFill);
        EXPECT_EQ(shape.HTMLFillColor, fill);
        EXPECT_EQ(shape.StrokeWidth, strokeWidth);
        EXPECT_EQ(shape.HasStroke, strokeWidth > 0);
    }
    // An unknown colour name costs one complaint and gives black without a fill, whereas a
    // malformed rgb() in the next test is an error.
    EXPECT_THAT(log.complaints,
                testing::ElementsAre("Color string: 'mauvish' could not be parsed. Returning black."));
}

TEST(SvgImporter, RefusesWhatItCannotRead) {
    for (const char* svg :
         {"", "<svg width='1'/>", "<svg width='1px' height='1'/>", "<svg width='1' height='1'>"})
        EXPECT_THROW(SvgParser::Parse(svg, 1, 1), SvgError) << svg;
    for (const char* body :
         {"<rect width='1'/>", "<path d='H1'/>", "<path d='m0 0'/>", "<path d='M0 0 C1 1'/>",
          "<path d='M0 0 C0 0 0 0 99999999 0'/>", "<rect width='1' height='1' fill='rgb(256,0,0)'/>",
          "<rect width='1' height='1' fill=' rgb(1,0,0)'/>"})
        EXPECT_THROW(drawing(body), SvgError) << body;
}

TEST(SvgImporter, WalksACurveByDistance) {
    // With three control points at the start the speed is uneven, so progress and distance differ.
    // Distance 1 is reached where 8 t³ = 1, at t = 0.5, and the tangent there is 24 t² = 6.
    const SvgBSpline curve({0, 0, 0}, {0, 0, 0}, {0, 0, 0}, {8, 0, 0});  // x = 8 t³
    EXPECT_NEAR(curve.Length(), 8, 0.001);
    EXPECT_NEAR(curve.DistanceToProgress(1), 0.5, 0.001);
    EXPECT_NEAR(curve.ProgressToDistance(0.5f), 1, 0.01);
    EXPECT_NEAR(curve.EvaluateFromDistance(1).Tangent.x, 6, 0.01);
    // Distances outside the curve are held at its ends.
    EXPECT_EQ(curve.DistanceToProgress(-1), 0);
    EXPECT_EQ(curve.EvaluatePositionFromDistance(9), Vector3(8, 0, 0));
    EXPECT_EQ(curve.GetBounds().max(), Vector3(8, 0, 0));
}

TEST(SvgImporter, MeasuresCells) {
    const Vector3Int cells[] = {{1, -2, 5}, {4, 0, 3}, {1, 5, 4}};
    // The second triple is the size, the plain difference of the extremes: 4 - 1, 5 + 2 and 5 - 3.
    EXPECT_EQ(GetBounds(cells), (BoxInt{{1, -2, 3}, {3, 7, 2}}));
    // This is the mean of the cells, (1 + 4 + 1) / 3 = 2 along x, not the middle of their bounds.
    EXPECT_EQ(GetCenter(cells), Vector3(2, 1, 4));
    EXPECT_EQ(GetCenter(std::span<const Vector2Int>()), Vector2());
}
