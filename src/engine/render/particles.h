// Many small things that fly: confetti, sparks, smoke, stars.
//
// They start around the object and fly off around its upward direction. In the scene they then live
// in the world, so a moving source leaves a trail; on a canvas they belong to their object and count in its
// units. What each one is like is drawn between two bounds. The material says what they look like; without
// one they are confetti.
#pragma once

#include "engine/graphics/gpu.h"
#include "engine/render/drawable.h"

class Mesh;

struct Particle {
    Vector3 position, velocity;
    Color color;
    float size = 1, angle = 0, spin = 0;  // the angle in degrees
    float age = 0, life = 1;
};

class ParticleEmitter : public Drawable {
public:
    ParticleEmitter();

    // When: a burst at the start, then so many a second while it lasts.
    bool playsAtStart = true, repeats = false;
    float duration = 1, rate = 0;
    int burst = 0, room = 200;  // never more than that at a time

    // How they begin.
    Vector2 life{1, 1.5f}, speed{4, 8}, size{0.3f, 0.5f}, spin{-180, 180};
    Vector3 area;               // how far around the object, to each side
    float spread = 180;         // how far from straight up, in degrees
    std::vector<Color> colors;  // one of them each; none: white

    // What becomes of them.
    Vector3 gravity;
    float drag = 0;                 // the part of the speed lost in a second
    float growth = 1, fade = 0.3f;  // the size at the end; the last part of the life, in which they vanish
    float stretch = 1;              // height by width

    void play();
    void stop();  // emits no more; those in the air fly on
    void clear() { particles_.clear(); }
    void emit(int count);
    void emit(int count, const Mesh& from, const Matrix4& place);  // spread over a body
    bool isPlaying() const { return left_ > 0 || !particles_.empty(); }
    std::vector<Particle>& particles() { return particles_; }

    Box bounds() override;
    void draw() override;

    FIELDS(Drawable, playsAtStart, repeats, duration, rate, burst, room, life, speed, size, spin, area,
           spread, colors, gravity, drag, growth, fade, stretch)

protected:
    void whenCreated() override;
    void whenEnabled() override;
    void eachStep() override;

private:
    friend class ParticlePaint;
    Particle born() const;
    Color colorOf(const Particle& particle) const;
    Vector2 sizeOf(const Particle& particle) const;  // half of it

    std::vector<Particle> particles_;
    float left_ = 0;  // of the duration
    float due_ = 0;   // parts of the next particle
    GpuMesh mesh_;
};
