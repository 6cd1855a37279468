/*
 * Checks the movement of a body during one step and the casts of rays and boxes in the plane. The
 * fixture creates shapes in the scene and clears the world after each test.
 */
#include "engine/physics/physics_2d.h"

namespace {

struct PlanePhysics : testing::Test {
    ~PlanePhysics() override { World::clear(); }

    template <class T>
    static T& collider(Vector2 position) {
        SceneObject& object = SceneObject::create("Shape");
        object.position(position);
        return object.add<T>();
    }
};

}  // namespace

TEST_F(PlanePhysics, AThinWallStopsAFastBody) {
    collider<BoxCollider2D>({1, 0}).size = {0.1f, 4};
    Body2D& body = collider<CircleCollider2D>({}).object().add<Body2D>();
    body.moveTo({1.9f, 0});
    Physics2D::step(0.02f);
    // The near face of the wall is at 1 - 0.05 = 0.95, and the circle of radius 0.5 stops at 0.45.
    // The target 1.9 lies clear beyond the wall, so checking the end position alone would miss it.
    EXPECT_NEAR(body.position().x, 0.45, 0.02);
    EXPECT_NEAR(body.position().y, 0, 0.001);
}

TEST_F(PlanePhysics, CastsMeetSolidsWhereTheyAreNowAndPassTriggers) {
    collider<CircleCollider2D>({2, 0}).isTrigger = true;
    BoxCollider2D& wall = collider<BoxCollider2D>({3.5f, 0});
    const Hit2D hit = Physics2D::castRay({}, {1, 0}, 10);
    EXPECT_EQ(hit.collider, &wall);
    // The trigger at 2 is passed over, and the wall of width 1 begins at 3.5 - 0.5 = 3.
    EXPECT_NEAR(hit.distance, 3, 0.001);
    EXPECT_EQ(hit.normal, (Vector2{-1, 0}));

    // No step follows the move. The wall now spans 0.4 to 1.4 in height: a ray at 0 passes below
    // it, but a box reaching up to 0.5 meets it after 5 - 0.5 = 4.5.
    wall.object().position({5.5f, 0.9f});
    EXPECT_FALSE(Physics2D::castRay({}, {1, 0}, 10));
    Hit2D hits[2];
    ASSERT_EQ(Physics2D::castBox({}, {1, 1}, {1, 0}, 10, hits), 1u);
    EXPECT_NEAR(hits[0].distance, 4.5, 0.03);
    EXPECT_NEAR(hits[0].normal.x, -1, 0.001);

    wall.enabled(false);
    EXPECT_EQ(Physics2D::castBox({}, {1, 1}, {1, 0}, 10, hits), 0u);
}
