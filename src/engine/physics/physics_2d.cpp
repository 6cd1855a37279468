// Box2D does the work. Its bodies are made when they are first needed and made anew when their object's
// colliders change, so the order in which behaviours come and go doesn't matter.
#include "engine/physics/physics_2d.h"

#include <box2d/b2_distance.h>
#include <box2d/box2d.h>

namespace {

b2Vec2 toBox(Vector2 v) { return {v.x, v.y}; }
Vector2 fromBox(b2Vec2 v) { return {v.x, v.y}; }

// attach() puts the collider's plain pointer into the fixture. Disabling a collider destroys the
// body in remake(), which takes that pointer out of the world.
Collider2D& colliderOf(b2Fixture& fixture) {
    return *reinterpret_cast<Collider2D*>(fixture.GetUserData().pointer);
}
bool stopsCasts(b2Fixture& fixture) { return !fixture.IsSensor() && !colliderOf(fixture).isDestroyed(); }

// A null body means that settle() has yet to make one. The mover is set only in make() and cleared
// together with the body, so whoever finds a mover finds a body too.
struct Simulated {
    Ref<SceneObject> object;
    Ref<Body2D> mover;
    b2Body* body = nullptr;
    std::uint32_t seenPlace = 0;
};

struct BegunContact {
    Ref<Collider2D> own;
    Contact2D contact;
    bool isTrigger;
};

// The world is locked while it steps, so contacts are only noted then.
struct Plane final : b2ContactListener {
    b2World world{{0, -9.81f}};
    std::map<std::uint32_t, Simulated> objects;  // by their ids, so that every run goes the same way
    std::vector<BegunContact> begun;

    Plane() {
        world.SetAllowSleeping(false);
        world.SetContactListener(this);
    }

    // Box2D's normal runs from A to B, while each side wants the one leading away from the other,
    // so A gets it reversed. For a floor A under a ball B it points up, and the ball gets it as it
    // is. Sensors have no manifold points, so their contacts carry none.
    void BeginContact(b2Contact* contact) override {
        Collider2D& a = colliderOf(*contact->GetFixtureA());
        Collider2D& b = colliderOf(*contact->GetFixtureB());
        b2WorldManifold manifold;
        contact->GetWorldManifold(&manifold);
        Contact2D ofA{&b, {}}, ofB{&a, {}};
        for (int i = 0; i < contact->GetManifold()->pointCount; ++i) {
            ofA.points.push_back({-fromBox(manifold.normal), manifold.separations[i]});
            ofB.points.push_back({fromBox(manifold.normal), manifold.separations[i]});
        }
        begun.push_back({&a, std::move(ofA), a.isTrigger || b.isTrigger});
        begun.push_back({&b, std::move(ofB), a.isTrigger || b.isTrigger});
    }
};

Plane& plane() {
    static Plane& instance = *new Plane;  // the last objects still find it
    return instance;
}

// Only drops the old body and blanks the entry; the next settle() builds the new one. Several
// colliders enabled before that cost a single build.
void remake(SceneObject& object) {
    Simulated& simulated = plane().objects[object.id()];
    if (simulated.body) plane().world.DestroyBody(simulated.body);
    simulated = {&object};
}

// In radians about z, from where the right axis points: (0, 1) gives pi / 2.
float angleOf(const SceneObject& object) { return std::atan2(object.right().y, object.right().x); }

void attach(Collider2D& collider, b2Body& body) {
    const Vector3 scale = collider.object().scale();
    b2CircleShape circle;
    b2PolygonShape box;
    b2FixtureDef fixture;
    if (const auto* round = dynamic_cast<const CircleCollider2D*>(&collider)) {
        circle.m_radius = round->radius * std::max(std::abs(scale.x), std::abs(scale.y));
        fixture.shape = &circle;
    } else {
        const Vector2 half = dynamic_cast<const BoxCollider2D&>(collider).size * scale.xy() / 2;
        // SetAsBox() takes half sizes: a size of 1 by 1 under a scale of 2 by 1 gives 1 and 0.5.
        // Mirrored scales count by their amount, and a flat box keeps a little thickness, since
        // Box2D needs a polygon with an area.
        box.SetAsBox(std::max(std::abs(half.x), b2_linearSlop), std::max(std::abs(half.y), b2_linearSlop));
        fixture.shape = &box;
    }
    fixture.isSensor = collider.isTrigger;
    fixture.friction = collider.friction;
    fixture.density = 1;
    fixture.userData.pointer = reinterpret_cast<std::uintptr_t>(&collider);
    // Box2D copies the shape here, so the shapes above may live on the stack.
    body.CreateFixture(&fixture);
}

void make(Simulated& simulated) {
    const SceneObject& object = *simulated.object;
    b2BodyDef body;
    body.position = toBox(object.position().xy());
    body.angle = angleOf(object);
    // Without a running Body2D the type stays b2BodyDef's default, static.
    if (Body2D* mover = object.get<Body2D>(); mover && mover->isRunning()) {
        simulated.mover = mover;
        body.type = mover->isKinematic ? b2_kinematicBody : b2_dynamicBody;
        body.fixedRotation = mover->locksRotation;
        body.gravityScale = mover->gravityScale;
        body.linearDamping = mover->drag;
    }
    simulated.body = plane().world.CreateBody(&body);
    for (Collider2D* collider : object.all<Collider2D>()) {
        if (collider->isRunning()) attach(*collider, *simulated.body);
    }
}

// Brings the bodies to where their objects are.
void settle() {
    std::erase_if(plane().objects, [](const auto& each) { return !each.second.object && !each.second.body; });
    for (auto& [id, simulated] : plane().objects) {
        const SceneObject* object = simulated.object.get();
        if (!object) continue;
        if (!simulated.body)
            make(simulated);
        else if (simulated.seenPlace != object->placeVersion())
            simulated.body->SetTransform(toBox(object->position().xy()), angleOf(*object));
        simulated.seenPlace = object->placeVersion();
    }
}

// For one step the body has just the speed that takes it there, and nothing else acts on it but solids.
void send(b2Body& body, Vector2 destination, float seconds) {
    // Half a unit in a step of 0.02 seconds takes a speed of 25. Damping would shorten that way
    // and gravity would bend it, so both are off. As a bullet the body is also checked along its
    // path against other moving bodies.
    body.SetLinearVelocity(toBox((destination - fromBox(body.GetPosition())) / seconds));
    body.SetLinearDamping(0);
    body.SetGravityScale(0);
    body.SetBullet(true);
}

// Without this the body would fly on at the speed from send(). It continues from rest, with the
// drag and gravity scale its Body2D has now.
void halt(b2Body& body, const Body2D& mover) {
    body.SetLinearVelocity({0, 0});
    body.SetLinearDamping(mover.drag);
    body.SetGravityScale(mover.gravityScale);
    body.SetBullet(false);
}

void placeObject(Simulated& simulated) {
    SceneObject& object = *simulated.object;
    const b2Body& body = *simulated.body;
    object.position({body.GetPosition().x, body.GetPosition().y, object.position().z});
    // The plane knows only the turn about z, so the other two angles become 0. With fixed rotation
    // the object keeps its angles.
    if (!body.IsFixedRotation()) object.angles({0, 0, body.GetAngle() * RadiansToDegrees});
    // Read after both writes, or settle() would take the step's own result for a move from
    // outside.
    simulated.seenPlace = object.placeVersion();
}

void tellContacts() {
    for (const BegunContact& begun : std::exchange(plane().begun, {})) {
        // A handler called earlier in this loop may have destroyed either side, which empties its
        // Ref.
        if (!begun.own || !begun.contact.other) continue;
        ContactHandler2D* handler = begun.own->object().getAbove<ContactHandler2D>();
        if (!handler) continue;
        guarded(begun.own->object().name(), [&] {
            if (begun.isTrigger)
                handler->OnTriggerEnter(begun.contact);
            else
                handler->OnCollisionEnter(begun.contact);
        });
    }
}

struct NearestHit final : b2RayCastCallback {
    Hit2D hit;

    float ReportFixture(b2Fixture* fixture, const b2Vec2& point, const b2Vec2& normal, float part) override {
        constexpr float PassOver = -1;
        if (!stopsCasts(*fixture)) return PassOver;
        hit = {&colliderOf(*fixture), fromBox(point), fromBox(normal)};
        // Cuts the ray off at this hit. Fixtures are reported in no order of distance, but after
        // this only nearer ones can follow, so the last hit kept is the nearest.
        return part;
    }
};

}  // namespace

void Collider2D::whenEnabled() { remake(object()); }
void Collider2D::whenDisabled() { remake(object()); }
void Body2D::whenEnabled() { remake(object()); }
void Body2D::whenDisabled() { remake(object()); }

Hit2D Physics2D::castRay(Vector2 origin, Vector2 direction, float distance) {
    const Vector2 end = origin + normalized(direction) * distance;
    // Box2D asserts that a ray has some length.
    if (end == origin) return {};
    settle();
    NearestHit nearest;
    plane().world.RayCast(&nearest, toBox(origin), toBox(end));
    if (nearest.hit) nearest.hit.distance = length(nearest.hit.point - origin);
    return nearest.hit;
}

std::size_t Physics2D::castBox(Vector2 center, Vector2 size, Vector2 direction, float distance,
                               std::span<Hit2D> hits) {
    settle();
    b2PolygonShape box;
    box.SetAsBox(size.x / 2, size.y / 2);
    b2ShapeCastInput cast;
    // The asked box is shape B, which moves; each fixture is shape A, which rests. b2ShapeCast()
    // gives false for two that overlap at the start, so those are passed over.
    cast.proxyB.Set(&box, 0);
    cast.transformB.Set(toBox(center), 0);
    cast.translationB = toBox(normalized(direction) * distance);

    std::vector<Hit2D> found;
    for (b2Body* body = plane().world.GetBodyList(); body; body = body->GetNext()) {
        for (b2Fixture* fixture = body->GetFixtureList(); fixture; fixture = fixture->GetNext()) {
            cast.proxyA.Set(fixture->GetShape(), 0);
            cast.transformA = body->GetTransform();
            b2ShapeCastOutput met;
            if (!stopsCasts(*fixture) || !b2ShapeCast(&met, &cast)) continue;
            // lambda is the part of the way covered until they meet: 0.25 of a distance of 8 is 2.
            found.push_back(
                {&colliderOf(*fixture), fromBox(met.point), fromBox(met.normal), met.lambda * distance});
        }
    }
    // Sorted before it is cut, so a short buffer gets the nearest: 5, 1 and 3 with room for two
    // leave 1 and 3.
    std::ranges::sort(found, {}, &Hit2D::distance);
    found.resize(std::min(found.size(), hits.size()));
    std::ranges::copy(found, hits.begin());
    return found.size();
}

void Physics2D::gravity(Vector2 gravity) { plane().world.SetGravity(toBox(gravity)); }

void Physics2D::step(float seconds) {
    constexpr int VelocityIterations = 8, PositionIterations = 3;
    if (plane().objects.empty()) return;
    // Must precede the loop: send() works out its speed from the body's position, which has to
    // match the object's first.
    settle();
    for (auto& [id, simulated] : plane().objects) {
        const Body2D* mover = simulated.mover.get();
        if (!mover) continue;
        if (mover->destination_) send(*simulated.body, *mover->destination_, seconds);
        // 9 degrees are 0.157 radians, which in 0.02 seconds takes 7.85 radians per second.
        if (mover->turn_ != 0) simulated.body->SetAngularVelocity(mover->turn_ * DegreesToRadians / seconds);
    }
    plane().world.Step(seconds, VelocityIterations, PositionIterations);
    for (auto& [id, simulated] : plane().objects) {
        Body2D* mover = simulated.mover.get();
        if (!mover) continue;
        // A request lasts for one step: it is cleared here along with the speed it caused, even
        // when a solid stopped the body short.
        if (std::exchange(mover->destination_, std::nullopt)) halt(*simulated.body, *mover);
        if (std::exchange(mover->turn_, 0) != 0) simulated.body->SetAngularVelocity(0);
        placeObject(simulated);
    }
    // Comes last, when the world is unlocked and the objects are placed: a handler may switch
    // colliders on or off, which destroys bodies.
    tellContacts();
}
