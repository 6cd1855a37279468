/*
 * Checks casts, overlaps, triggers and hinged bodies in space. Tests place colliders with the
 * fixture's helper and ask PhysicsWorld directly, which has to see changes without a frame in
 * between. Triggers and bodies need frame(), which advances the physics by one step, then runs the
 * behaviours and then buries the destroyed objects. A Trap writes down who entered its trigger.
 */
#include "engine/physics/physics.h"

#include "engine/physics/physics_body.h"

using testing::ElementsAre;

namespace {

constexpr Layer Resting{1}, Moving{2}, Trigger{3};

// Whatever a test put into the scene goes with it.
struct Physics : testing::Test {
    ~Physics() override { World::clear(); }

    template <class T>
    static T& collider(std::string name, Vector3 position, Layer layer = Resting) {
        SceneObject& object = SceneObject::create(std::move(name));
        object.position(position);
        object.layer(layer);
        return object.add<T>();
    }
    static void frame() {
        PhysicsWorld::advance(PhysicsWorld::stepTime());
        World::step();
        World::bury();
    }
};

struct Trap : Behaviour {
    std::vector<std::string> caught;
    FIELDS(Behaviour)
    void whenEntered(Collider& other) override { caught.push_back(other.object().name()); }
};

}  // namespace

TEST_F(Physics, RaysMeetShapesWhereTheyAre) {
    auto& ball = collider<SphereCollider>("ball", {0, 0, 100});
    ball.radius(1);
    // The largest scale counts, and the ball stays round: its radius becomes 2, also along the
    // unscaled axis of the ray, so it is met at 98.
    ball.object().localScale({2, 1, 1});
    auto& box = collider<BoxCollider>("box", {100, 0, 0});
    box.size({2, 10, 10});
    box.object().angles({0, 45, 0});
    auto& capsule = collider<CapsuleCollider>("capsule", {0, 0, -1000});
    capsule.radius(1);
    capsule.height(6);

    const struct {
        const char* what;
        Ray ray;
        float radius;
        Collider* hit;
        float distance;
    } cases[] = {
        {"a scaled ball", {{}, Forward}, 0, &ball, 98},
        {"its side", {{1.99f, 0, 0}, Forward}, 0, &ball, 99.8f},
        {"past it", {{2.01f, 0, 0}, Forward}, 0, nullptr, 0},
        {"past it with a thick ray", {{2.5f, 0, 0}, {0, 0, 5}}, 1, &ball, 98.3417f},
        {"the edge of a turned box", {{0, 0, 0}, Right}, 0, &box, 100 - std::sqrt(2.f)},
        {"the tip of a capsule", {{}, -Forward}, 0, &capsule, 997},
        {"its side", {{0, 50, -1001}, -Up}, 0, &capsule, 49},
        {"away from all", {{}, Up}, 0, nullptr, 0},
        {"out of a shape", {{0, 0, 99}, Forward}, 0, nullptr, 0},
        {"nowhere", {{}, {}}, 0, nullptr, 0},
    };
    // The thick ray passes 2.5 from the centre with radii 2 + 1 = 3, so it stops sqrt(9 - 6.25) =
    // 1.6583 before 100. The box turned by 45 degrees is met 1 / cos 45 = sqrt(2) before its
    // centre. The capsule lies along Forward, 3 to either side of its centre. A ray that starts
    // inside a shape does not hit it, and one without a direction hits nothing.
    for (const auto& each : cases) {
        SCOPED_TRACE(each.what);
        const RayHit hit = PhysicsWorld::castSphere(each.ray, each.radius);
        EXPECT_EQ(hit.collider, each.hit);
        EXPECT_NEAR(hit.distance, each.distance, 2e-3);
    }
    // The ball begins at 98, just beyond this reach.
    EXPECT_FALSE(PhysicsWorld::castRay({{}, Forward}, AllLayers, 97.9f));
    EXPECT_FALSE(PhysicsWorld::castRay({{}, Forward}, ~maskOf(Resting)));
}

TEST_F(Physics, AllHitsComeNearestFirst) {
    for (const char* name : {"5", "2", "9", "3"}) {
        collider<SphereCollider>(name, {0, 0, float(std::atoi(name)) * 10});
    }
    RayHit hits[3];
    // Four balls lie on the ray but the array holds three, so the farthest, at 90, is the one left
    // out.
    ASSERT_EQ(PhysicsWorld::castRay({{}, Forward}, hits), 3u);
    EXPECT_EQ(hits[0].collider->object().name(), "2");
    EXPECT_EQ(hits[1].collider->object().name(), "3");
    EXPECT_EQ(hits[2].collider->object().name(), "5");
    Collider* near[4];
    EXPECT_EQ(PhysicsWorld::overlapSphere({0, 0, 25}, 5, near), 2u);
}

// One call moves a snake, puts it on another layer and probes; then a trap is switched on over it.
TEST_F(Physics, QuestionsSeeWhatTheSameCallChangedAndTriggersCountEachVisitorOnce) {
    auto& body = collider<CapsuleCollider>("snake", {0, 0, 20});
    auto& trigger = collider<SphereCollider>("trap", {50, 0, 0}, Trigger);
    trigger.isTrigger(true);
    auto& trap = trigger.object().add<Trap>();
    trigger.enabled(false);
    frame();

    const Ray ahead{{}, Forward};
    const std::uint32_t resting = maskOf(Resting);
    EXPECT_TRUE(PhysicsWorld::castRay(ahead, resting));
    // The casts that follow have to see the new place, and then the new layer, before the next
    // frame.
    body.object().position({50, 0, 0});
    EXPECT_FALSE(PhysicsWorld::castRay(ahead, resting));
    EXPECT_TRUE(PhysicsWorld::castRay({{50, 9, 0}, -Up}, resting));
    body.object().layer(Moving);
    EXPECT_FALSE(PhysicsWorld::castRay({{50, 9, 0}, -Up}, resting));

    frame();
    EXPECT_THAT(trap.caught, ElementsAre());
    trigger.enabled(true);
    // The snake was there before the trigger was switched on and still counts as entering. Staying
    // for more frames or changing its layer does not count again.
    for (int i = 0; i < 3; ++i) frame();
    body.object().layer(Resting);
    frame();
    EXPECT_THAT(trap.caught, ElementsAre("snake"));
    body.object().active(false);
    EXPECT_FALSE(PhysicsWorld::castRay({{50, 9, 0}, -Up}, resting));
    // A frame passes without the snake, so its return is a new entrance and the trap lists it
    // twice.
    frame();
    body.object().active(true);
    frame();
    EXPECT_THAT(trap.caught, ElementsAre("snake", "snake"));
    body.object().destroy();
    // The destroyed snake is out of the casts at once, before a frame has buried it.
    EXPECT_FALSE(PhysicsWorld::castRay({{50, 9, 0}, -Up}, resting));
}

TEST_F(Physics, ABoxFeelsWhatLiesAcrossIt) {
    auto& arm = collider<BoxCollider>("arm", {});
    arm.size({8, 3, 0.8f});
    arm.isTrigger(true);
    auto& trap = arm.object().add<Trap>();
    const auto lay = [](const char* name, Vector3 position, float angle) {
        auto& capsule = collider<CapsuleCollider>(name, position);
        capsule.height(8);
        capsule.object().angles({0, angle, 0});
    };
    // The arm reaches 4 along x and 0.4 along z from its centre. "across" runs along z at x = 3
    // and cuts through it. The slanting one follows x - z = 4.5 and passes the corner (4, -0.4) at
    // about 0.07, less than its radius. The other two run past the side and the end.
    lay("across", {3, 0, 2}, 0);
    lay("beside", {0, 0, 1}, 90);
    lay("slanting to its corner", {6.5f, 0, 2}, 45);
    lay("beyond its end", {5, 0, 0}, 0);
    frame();
    frame();
    EXPECT_THAT(trap.caught, testing::UnorderedElementsAre("across", "slanting to its corner"));
}

TEST_F(Physics, AChainOfBodiesFliesAndHoldsTogether) {
    std::vector<PhysicsBody*> bones;
    for (int i = 0; i < 20; ++i) {
        SceneObject& object = SceneObject::create("bone");
        object.position({0, 0, 3.5f * float(i)});
        bones.push_back(&object.add<PhysicsBody>());
        // Each bone hangs on the one before it, so the chain needs the earlier bone to exist
        // already.
        if (i > 0) bones[std::size_t(i)]->hingeTo(*bones[std::size_t(i - 1)]);
    }
    bones.back()->push({0, 80, 20});
    for (int i = 0; i < 100; ++i) {
        frame();
        for (std::size_t k = 1; k < bones.size(); ++k) {
            const float gap = distance(bones[k]->object().position(), bones[k - 1]->object().position());
            // The bones start 3.5 apart, so a joint may stretch by 0.7, or a fifth, at worst.
            ASSERT_LT(gap, 4.2f) << "after step " << i << " at bone " << k;
        }
    }
    // Together they go where a single body of their weight would.
    Vector3 middle;
    for (const PhysicsBody* bone : bones) middle += bone->object().position() / 20;
    // The centre starts at 3.5 * 9.5 = 33.25. The push of 20 shared by 20 bones gives a speed of
    // 1, which makes 2 in the 2 seconds of 100 steps.
    EXPECT_NEAR(middle.z, 33.25f + 2, 0.3f);
    // The push of 80 gives a speed of 4 upward, and the fall over 2 seconds is 9.81 * 2 * 2 / 2.
    EXPECT_NEAR(middle.y, 4 * 2 - 9.81f * 2, 2);
    bones[7]->object().destroy();
    frame();
    // Bones 8 and 6 were both hinged to the bone that is already gone; removing one and switching
    // off the other must still work.
    bones[8]->object().destroy();
    bones[6]->object().active(false);
    frame();
}
