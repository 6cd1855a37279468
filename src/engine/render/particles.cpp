/*
 * Gives birth to particles, moves them and shows them, either as quads in the scene or through a
 * helper graphic on a canvas. Playing sets the time left and emits the burst; each step then emits
 * what the rate owes, moves what flies and drops what has outlived its life. Both ways of showing
 * read the same list and share the calculations of color and size. What differs is the space:
 * positions are in the world in a scene, but relative to the object on a canvas.
 */
#include "engine/render/particles.h"

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/canvas/graphic.h"
#include "engine/graphics/mesh.h"
#include "engine/render/drawing.h"

// Shows the particles of the emitter beside it on a canvas.
class ParticlePaint final : public Graphic {
public:
    ParticlePaint() : Graphic(false) {}
    Ref<ParticleEmitter> emitter;

protected:
    void paint(Painting& painting) override;
};

static Vector2 turned(Vector2 v, float degrees) {
    const float sine = std::sin(degrees * DegreesToRadians), cosine = std::cos(degrees * DegreesToRadians);
    return {v.x * cosine - v.y * sine, v.x * sine + v.y * cosine};
}

ParticleEmitter::ParticleEmitter() : mesh_(MeshVertexLayout) {
    // One material serves all emitters that bring none of their own, so a change made to it
    // through one of them shows in the others.
    static const auto confetti = [] {
        auto material = std::make_shared<Material>();
        material->shader = Shader::Particle;
        material->number("_Shape", 3);
        return material;
    }();
    material(confetti);
}

void ParticleEmitter::whenCreated() {
    particles_.reserve(std::size_t(std::max(room, 0)));
    if (object().rect()) object().add<ParticlePaint>().emitter = this;
}

void ParticleEmitter::whenEnabled() {
    Drawable::whenEnabled();
    if (playsAtStart) play();
}

// Starts the duration anew and leaves the particles in the air alone, so playing again adds a
// burst as far as there is room.
void ParticleEmitter::play() {
    left_ = duration;
    emit(burst);
}

void ParticleEmitter::stop() { left_ = 0; }

Particle ParticleEmitter::born() const {
    Random& random = Random::global();
    const auto between = [&](Vector2 bounds) { return random.real(bounds.x, bounds.y); };
    Particle particle;
    const float away = random.real(0, spread), around = random.real(0, 360);
    // On a canvas the direction swings to either side of up within the plane, and the object's
    // rotation and position are left out. In the scene it is tilted away from up, swung around it,
    // and then taken into the world.
    const bool isFlat = object().rect() != nullptr;
    Vector3 direction = isFlat ? Vector3(turned({0, 1}, random.real(-spread, spread)))
                               : Quaternion::about(Up, around) * (Quaternion::about(Right, away) * Up);
    // The cube root fills the ball evenly. Without it half of the particles would crowd into the
    // inner half of the radius, which holds only an eighth of the volume.
    Vector3 start =
        (isFlat ? Vector3(random.inCircle()) : random.onSphere() * std::cbrt(random.real())) * area;
    if (!isFlat) {
        direction = object().rotation() * direction;
        start = object().position() + object().rotation() * start;
    }
    particle.position = start;
    particle.velocity = direction * between(speed);
    particle.size = between(size);
    particle.angle = random.real(0, 360);
    particle.spin = between(spin);
    // Color and size divide by the life, so it must not be zero.
    particle.life = std::max(between(life), 0.01f);
    if (!colors.empty()) particle.color = random.pick(colors);
    return particle;
}

// What finds no room is dropped and not made up for later.
void ParticleEmitter::emit(int count) {
    for (int i = 0; i < count && int(particles_.size()) < room; ++i) particles_.push_back(born());
}

// Evenly over the surface: a straight stretch of a body has few corners, but as much skin as any other.
void ParticleEmitter::emit(int count, const Mesh& from, const Matrix4& place) {
    const auto corner = [&](std::size_t triangle, std::size_t i) {
        return from.vertices[from.triangles[3 * triangle + i]].position;
    };
    std::vector<float> areaUpTo(from.triangles.size() / 3);
    if (areaUpTo.empty()) return;
    float whole = 0;
    // A running sum of the triangles' areas, each doubled, which does no harm as the draw is
    // scaled by the same sum. Doubled areas of 1 and 3 give 1 and 4; a draw of 0.5 becomes 2 and
    // picks the second triangle, which gets three particles in four.
    for (std::size_t i = 0; i < areaUpTo.size(); ++i)
        areaUpTo[i] = whole += length(cross(corner(i, 1) - corner(i, 0), corner(i, 2) - corner(i, 0)));

    Random& random = Random::global();
    while (count-- > 0 && int(particles_.size()) < room) {
        const auto i =
            std::size_t(std::ranges::lower_bound(areaUpTo, random.real() * whole) - areaUpTo.begin());
        const Vector3 onEdge = lerp(corner(i, 1), corner(i, 2), random.real());
        // Speed, size and the rest come from the usual birth; only the position is replaced. The
        // square root keeps the spread even, since a triangle grows wider away from its first
        // corner.
        particles_.push_back(born());
        particles_.back().position = place.point(lerp(corner(i, 0), onEdge, std::sqrt(random.real())));
    }
}

void ParticleEmitter::eachStep() {
    const float time = Clock::delta();
    if (left_ > 0) {
        // The fraction is carried over, or a low rate would never emit. At 30 a second and steps
        // of 0.02 seconds, 0.6 is due at first and none comes; then 1.2, so one comes and 0.2
        // remains. The last step counts only the time that was left.
        due_ += rate * std::min(time, left_);
        emit(int(due_));
        due_ -= std::floor(due_);
        left_ -= time;
        // A repeat goes through play() and so brings the burst again.
        if (left_ <= 0 && repeats) play();
    }
    for (Particle& particle : particles_) {
        particle.age += time;
        // The exponential makes the slowing independent of the length of the steps: a drag of 1
        // leaves about 37 percent of the speed after a second, however it is divided.
        particle.velocity = particle.velocity * std::exp(-drag * time) + gravity * time;
        particle.position += particle.velocity * time;
        particle.angle += particle.spin * time;
    }
    // Asked before the dead are removed, so that the canvas is also painted once more when the
    // last one vanishes.
    const bool showed = !particles_.empty();
    std::erase_if(particles_, [](const Particle& particle) { return particle.age >= particle.life; });
    if (showed && object().rect()) {
        if (auto* const paint = get<ParticlePaint>()) paint->repaint();
    }
}

Color ParticleEmitter::colorOf(const Particle& particle) const {
    // With a fade of 0.3 a particle is opaque until 30 percent of its life is left, and half as
    // opaque at 15 percent. A fade of 0 keeps it opaque to the end.
    const float left = 1 - particle.age / particle.life;
    return particle.color.withAlpha(particle.color.a * (fade > 0 ? clamp01(left / fade) : 1));
}

Vector2 ParticleEmitter::sizeOf(const Particle& particle) const {
    // A size of 0.4 with a growth of 2 gives 0.3 at half its life: 0.2 to each side, times 1.5.
    const float size = particle.size / 2 * lerp(1.0f, growth, clamp01(particle.age / particle.life));
    return {size, size * stretch};
}

Box ParticleEmitter::bounds() {
    if (particles_.empty()) return {object().position(), {}};
    Vector3 low = particles_[0].position, high = low;
    for (const Particle& particle : particles_) {
        low = lowest(low, particle.position);
        high = highest(high, particle.position);
    }
    const Box box = Box::between(low, high);
    return {box.center, box.extents + One * (std::max(size.x, size.y) * std::max(growth, 1.0f) * stretch)};
}

void ParticleEmitter::draw() {
    if (particles_.empty()) return;
    // Shared by all emitters to reuse their memory, so they must be emptied first. The quads are
    // built at each drawing because they turn toward the camera that looks.
    static std::vector<MeshVertex> vertices;
    static std::vector<std::uint32_t> triangles;
    vertices.clear();
    triangles.clear();
    const Quaternion eye = Drawing::eyeRotation();
    for (const Particle& particle : particles_) {
        const Color color = colorOf(particle);
        const Vector2 half = sizeOf(particle);
        const auto first = std::uint32_t(vertices.size());
        for (const Vector2 corner : {Vector2{-1, -1}, Vector2{-1, 1}, Vector2{1, 1}, Vector2{1, -1}}) {
            // The particle's own turn comes first, in the flat, and then the camera's; the other
            // way round it would tilt out of the picture's plane.
            const Vector3 offset = eye * Vector3(turned(corner * half, particle.angle));
            vertices.push_back({particle.position + offset,
                                eye * -Forward,
                                {corner.x / 2 + 0.5f, 0.5f - corner.y / 2},
                                bytesOf(color)});
        }
        for (const std::uint32_t corner : {0, 1, 2, 0, 2, 3}) triangles.push_back(first + corner);
    }
    mesh_.vertices(vertices.data(), vertices.size() * sizeof(MeshVertex));
    mesh_.triangles(triangles);
    // The vertices are in the world already, so the object's matrix must not be applied again.
    Drawing::mesh(*this, mesh_, {});
}

void ParticlePaint::paint(Painting& painting) {
    if (!emitter) return;
    const std::shared_ptr<Material>& material = emitter->material();
    const float shape = material ? material->number("_Shape") : 0;
    for (const Particle& particle : emitter->particles_) {
        const Vector2 half = emitter->sizeOf(particle), center = particle.position.xy();
        const Color color = emitter->colorOf(particle) * this->color();
        const Rect rect{center.x - half.x, center.y - half.y, half.x * 2, half.y * 2};
        const std::size_t first = painting.vertices().size();
        if (material && material->sprite) {
            painting.picture(rect, material->sprite->texture(), {0, 0, 1, 1}, color, color);
        } else {
            // The smaller half size bounds the rounding: with halves of 10 and 5, shape 3 gets
            // corners of 1.5 and the others 5, which rounds the short sides fully.
            const float least = std::min(half.x, half.y);
            painting.box(rect, {.top = color,
                                .bottom = color,
                                .radius = shape == 3 ? least * 0.3f : least,
                                .blur = shape == 2 || shape == 4 ? least : 0,
                                .ring = shape == 5 ? least * 0.2f : 0});
        }
        // The rectangle was painted upright, so the vertices added since `first` are turned around
        // the particle's center. Those of earlier particles must stay as they are.
        for (std::size_t i = first; i < painting.vertices().size(); ++i) {
            Vector2& position = painting.vertices()[i].position;
            position = center + turned(position - center, particle.angle);
        }
    }
}
