/*
 * Runs an emitter through frames of 0.05 seconds and checks how many particles live: a burst at
 * once, then a steady rate up to its room.
 */
#include "engine/render/particles.h"

#include "engine/base/clock.h"

TEST(ParticleEmitter, EmitsForItsDurationAndDies) {
    auto& emitter = SceneObject::create("sparks").add<ParticleEmitter>();
    emitter.burst = 5;
    emitter.rate = 10;
    emitter.room = 12;
    emitter.life = {2, 2};
    emitter.gravity = {0, -10, 0};
    emitter.play();
    EXPECT_EQ(emitter.particles().size(), 5);
    emitter.particles()[0].velocity = {};

    const auto run = [](int frames) {
        while (frames-- > 0) {
            Clock::beginFrame(0.05);
            World::step();
        }
    };
    // Half a second adds 10 * 0.5 = 5 to the burst of 5, and gravity gives the stopped particle a
    // speed of -5.
    run(10);
    EXPECT_NEAR(double(emitter.particles().size()), 10, 1);
    EXPECT_NEAR(emitter.particles()[0].velocity.y, -5, 0.01) << "what is written stays";
    // At 1.5 seconds 5 + 15 = 20 would have been emitted, but the room ends at 12.
    run(20);
    EXPECT_EQ(emitter.particles().size(), 12) << "never more than there is room for";
    EXPECT_TRUE(emitter.isPlaying());
    run(40);
    EXPECT_FALSE(emitter.isPlaying());
    emitter.object().destroyNow();
}
