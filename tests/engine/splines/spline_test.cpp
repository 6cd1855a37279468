/*
 * Checks that a spline is measured by its length rather than by its points, and that meshes,
 * positioners and followers stay in place on it as it changes. The fixture owns one path in the
 * world, and lay() gives it new points and a kind. Changes to points reach rebuilt handlers and
 * the things on the path only with a rebuild, so tests call rebuild() or rebuildChanged() before
 * they look at those. Where a mesh is involved, the path is rebuilt first and the mesh after it.
 */
#include "engine/splines/spline.h"

#include "engine/base/clock.h"
#include "engine/graphics/mesh.h"
#include "engine/splines/spline_follower.h"
#include "engine/splines/spline_mesh.h"

namespace {

struct SplineTest : testing::Test {
    ~SplineTest() override { World::clear(); }

    // The world owns the path, so the reference holds until the destructor clears the world.
    Spline& path = SceneObject::create("path").add<Spline>();

    void lay(std::initializer_list<Vector3> places, SplineKind kind = SplineKind::BSpline) {
        std::vector<SplinePoint> points;
        for (const Vector3& place : places) points.push_back({place});
        path.kind(kind);
        path.points(points);
    }
};

constexpr SplineKind Kinds[] = {SplineKind::CatmullRom, SplineKind::BSpline, SplineKind::Bezier,
                                SplineKind::Linear};

// The tolerance is a straight distance in space, not one for each axis.
MATCHER_P2(NearTo, place, tolerance, "") { return distance(arg, place) <= tolerance; }

}  // namespace

TEST_F(SplineTest, AFractionIsAFractionOfTheLength) {
    const float k = 0.5522847f;  // makes a quarter of a circle of a Bézier curve
    // For the corner, 5 of 7 units use up the first leg of 3 and 2 of the second, giving (3, 0,
    // 2). On the closed square, 0.875 of 20 is 17.5, half-way down the side back to the start.
    // Five Bézier points leave one over after the first cubic piece, and the path must still reach
    // it. Fractions past the end stay at the end, and paths without length must answer too.
    const struct {
        const char* what;
        std::vector<Vector3> points;
        SplineKind kind;
        bool isClosed;
        double length;
        double fraction;
        Vector3 place;
    } cases[] = {
        {"a line", {{0, 0, 0}, {0, 0, 10}}, SplineKind::BSpline, false, 10, 0.25, {0, 0, 2.5f}},
        {"uneven points",
         {{}, {0, 0, 1}, {0, 0, 2}, {0, 0, 800}},
         SplineKind::BSpline,
         false,
         800,
         0.5,
         {0, 0, 400}},
        {"the same",
         {{}, {0, 0, 1}, {0, 0, 2}, {0, 0, 800}},
         SplineKind::CatmullRom,
         false,
         800,
         0.001,
         {0, 0, 0.8f}},
        {"a corner", {{}, {3, 0, 0}, {3, 0, 4}}, SplineKind::Linear, false, 7, 5 / 7.0, {3, 0, 2}},
        {"a square",
         {{}, {5, 0, 0}, {5, 0, 5}, {0, 0, 5}},
         SplineKind::Linear,
         true,
         20,
         0.875,
         {0, 0, 2.5f}},
        {"an arc",
         {{9, 0, 0}, {9, 0, 9 * k}, {9 * k, 0, 9}, {0, 0, 9}},
         SplineKind::Bezier,
         false,
         14.1397,
         0.5,
         {6.364f, 0, 6.364f}},
        {"a Bézier rest",
         {{}, {0, 0, 3}, {0, 0, 6}, {0, 0, 9}, {0, 0, 12}},
         SplineKind::Bezier,
         false,
         12,
         0.5,
         {0, 0, 6}},
        {"beyond the end", {{}, {0, 0, 4}}, SplineKind::Linear, false, 4, 1.5, {0, 0, 4}},
        {"a point", {{1, 2, 3}}, SplineKind::BSpline, false, 0, 0.5, {1, 2, 3}},
        {"twice the same", {{1, 2, 3}, {1, 2, 3}}, SplineKind::BSpline, false, 0, 0.5, {1, 2, 3}},
        {"nothing", {}, SplineKind::BSpline, false, 0, 0.5, {}},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.what);
        std::vector<SplinePoint> points;
        for (const Vector3& place : each.points) points.push_back({place});
        path.kind(each.kind);
        // All cases share one path, so this is set each time; otherwise the square would leave the
        // later ones closed.
        path.isClosed(each.isClosed);
        path.points(points);
        EXPECT_NEAR(path.length(), each.length, 2e-3);
        EXPECT_THAT(path.at(each.fraction).position, NearTo(each.place, 5e-3f));
    }
}

TEST_F(SplineTest, EqualStepsAreEquallyLongOnEveryKind) {
    for (const SplineKind kind : Kinds) {
        lay({{0, 0, 0}, {3, 0, 1}, {5, 3, 5}, {5, 0, 9}, {-2, 0, 9}, {-2, 0, 30}, {9, 0, 31}}, kind);
        EXPECT_THAT(path.at(0).position, NearTo(Vector3(), 1e-4f));
        EXPECT_THAT(path.at(1).position, NearTo(Vector3(9, 0, 31), 1e-4f));
        const double step = path.length() / 1000;
        // These two kinds may turn abruptly at their points, so they get wider limits.
        const bool hasCorners = kind == SplineKind::Linear || kind == SplineKind::Bezier;
        for (int i = 1; i <= 1000; ++i) {
            const SplineSample a = path.at((i - 1) / 1000.0), b = path.at(i / 1000.0);
            // A chord across a corner is shorter than the way along it. For a right angle in the
            // middle of a step it is 0.71 of the step, within the third allowed.
            ASSERT_NEAR(distance(a.position, b.position), step, hasCorners ? step / 3 : 1e-3);
            ASSERT_NEAR(dot(b.forward, b.up), 0, 1e-4);
            // The point asked for lies a little off the path, and its nearest fraction may miss by
            // two steps at most.
            ASSERT_NEAR(path.nearest(b.position + b.up * 0.1f), i / 1000.0, 2e-3);
            // Guards against the up direction flipping between neighbouring samples; 0.98 allows a
            // turn of about eleven degrees.
            ASSERT_GT(dot(a.up, b.up), hasCorners ? 0 : 0.98f);
        }
    }
}

// A snake slides up to another one and back: the path grows by a point straight ahead, and only the window
// moves.
TEST_F(SplineTest, ABodySlidesOnAnExtendedPathAndComesBackToItsFirstPose) {
    for (const SplineKind kind : {SplineKind::BSpline, SplineKind::CatmullRom}) {
        lay({{0, 0, 0}, {0, 0, 3.5f}, {3.5f, 3, 3.5f}, {7, 0, 3.5f}, {7, 0, 7}, {7, 0, 10.5f}, {7, 0, 14}},
            kind);
        auto& body = path.object().add<SplineMesh>();
        Spline::rebuildChanged();
        SplineMesh::rebuildChanged();
        // A copy, because later rebuilds change the mesh it is compared with.
        const std::vector<MeshVertex> first = body.mesh().vertices;
        ASSERT_FALSE(first.empty());
        // A CatmullRom path turns more sharply here than the body is thick, which folds its inner side.
        for (std::size_t i = 0; kind == SplineKind::BSpline && i < body.mesh().triangles.size(); i += 3) {
            const MeshVertex &a = first[body.mesh().triangles[i]], &b = first[body.mesh().triangles[i + 1]],
                             &c = first[body.mesh().triangles[i + 2]];
            // The winding of a triangle must agree with its vertex normals. The small negative
            // limit lets triangles of almost no area pass.
            const Vector3 out = cross(b.position - a.position, c.position - a.position);
            ASSERT_GE(dot(out, a.normal + b.normal + c.normal), -1e-4f)
                << "triangle " << i / 3 << " looks inward";
        }
        const double own = path.length();
        std::vector<Vector3> pose;
        for (int i = 0; i <= 50; ++i) pose.push_back(path.at(i / 50.0).position);

        // The old path ends heading along z, so a point 17.5 further on adds just that length and
        // must not bend what was there.
        path.append({{7, 0, 14 + 17.5f}});
        const double total = path.length();
        EXPECT_NEAR(total, own + 17.5, 1e-3);
        for (int i = 0; i <= 50; ++i) {
            // Fractions now refer to the longer path, so an old one shrinks by own / total to mean
            // the same place.
            EXPECT_THAT(path.at(i / 50.0 * own / total).position, NearTo(pose[std::size_t(i)], 2e-3f));
        }
        // The vertical texture coordinate runs along the body, so its span from first to last
        // vertex serves as the body's length.
        const auto lengthOf = [](const std::vector<MeshVertex>& vertices) {
            return vertices.back().uv.y - vertices.front().uv.y;
        };
        // The window keeps the body's own length and is given as fractions of the whole path.
        const auto slideTo = [&](double along) {
            body.clip(along / total, (along + own) / total);
            SplineMesh::rebuildChanged();
        };
        Spline::rebuildChanged();
        for (double along = 0; along < 17.5; along += 0.5) {
            slideTo(along);
            EXPECT_NEAR(lengthOf(body.mesh().vertices), lengthOf(first), 1e-3) << along;
        }
        // The last window starts at 17 and ends at z = 31; the body's final vertex lies one unit
        // beyond that.
        EXPECT_THAT(body.mesh().vertices.back().position, NearTo(Vector3(7, 0, 14 + 17 + 1), 0.01f));
        slideTo(0);
        // Dropping the added point makes the old path whole again, so the full window must give
        // back the first vertices.
        path.keepFirst(7);
        path.rebuild();
        body.clip(0, 1);
        SplineMesh::rebuildChanged();
        ASSERT_EQ(body.mesh().vertices.size(), first.size());
        for (std::size_t i = 0; i < first.size(); ++i) {
            ASSERT_THAT(body.mesh().vertices[i].position, NearTo(first[i].position, 1e-4f));
        }
        // The next kind adds a body to the same object, so this one has to be gone first.
        body.destroy();
        World::bury();
    }
}

TEST_F(SplineTest, HandlersHearOfARebuildOnceAndMayExtendThePathAgain) {
    lay({{}, {0, 0, 5}});
    Spline::rebuildChanged();
    int heard = 0;
    path.rebuilt += [&] {
        // The first call appends a point at 6, the second one at 7, and the third adds nothing,
        // which ends the chain.
        if (++heard < 3) path.append({{0, 0, 5 + float(heard)}});
    };
    path.append({{0, 0, 5.5f}});
    path.point(1, {{0, 0, 4}});
    // Two changes have been made, but handlers wait for the rebuild.
    EXPECT_EQ(heard, 0);
    // A single call keeps going until no path is left changed, so it covers the two extensions
    // made by the handler.
    Spline::rebuildChanged();
    EXPECT_EQ(heard, 3);
    EXPECT_NEAR(path.length(), 7, 1e-3);
    Spline::rebuildChanged();
    EXPECT_EQ(heard, 3);
    // Asked for directly, a rebuild is announced even though nothing changed.
    path.rebuild();
    EXPECT_EQ(heard, 4);
}

TEST_F(SplineTest, RidersKeepTheirPlaceInTheWindow) {
    // The rider's parent is turned, yet its place and direction in the world must follow the
    // points as given.
    path.object().angles({0, 90, 0});
    lay({{}, {0, 0, 100}});
    auto& rider = SceneObject::create("bomb", &path.object()).add<SplinePositioner>();
    rider.spline(&path);
    // Half-way through the window from 0.2 to 0.4 is 0.3 of the path, so z is 30; once the path is
    // 200 long, the same fraction gives 60.
    rider.place(0.5, 0.2, 0.4);
    EXPECT_THAT(rider.object().position(), NearTo(Vector3(0, 0, 30), 1e-3f));
    EXPECT_THAT(rider.object().forward(), NearTo(Forward, 1e-3f));
    rider.offset({1, 2});
    EXPECT_THAT(rider.object().position(), NearTo(Vector3(1, 2, 30), 1e-3f));
    path.append({{0, 0, 200}});
    path.rebuild();
    EXPECT_THAT(rider.object().position(), NearTo(Vector3(1, 2, 60), 1e-3f));
    // Once let go, the rider stays put, even when the path loses all its points.
    rider.spline(nullptr);
    path.keepFirst(0);
    path.rebuild();
    EXPECT_THAT(rider.object().position(), NearTo(Vector3(1, 2, 60), 1e-3f));
}

TEST_F(SplineTest, FollowersStopAtOpenEndsAndRunRoundClosedPaths) {
    lay({{}, {10, 0, 0}, {10, 0, 10}, {0, 0, 10}}, SplineKind::Linear);
    auto& ball = SceneObject::create("ball").add<SplineFollower>();
    ball.spline(&path);
    const auto roll = [&](float speed) {
        ball.speed(speed);
        Clock::beginFrame(0.1);
        World::step();
        return ball.fraction();
    };
    World::step();
    // Three units of an open path of 30 make a tenth.
    EXPECT_NEAR(roll(30), 0.1, 1e-6);
    EXPECT_NEAR(roll(1000), 1, 1e-6);
    path.isClosed(true);
    // Closing adds a side of 10, for a length of 40. The ball keeps its fraction of 1, which is
    // also the start, so 10 units lead to 0.25, and 20 back from there pass the start to 0.75.
    EXPECT_NEAR(roll(100), 0.25, 1e-6);
    EXPECT_NEAR(roll(-200), 0.75, 1e-6);
}
