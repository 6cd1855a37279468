/*
 * Moves scene objects as spheres of one Bullet world that all enabled bodies share. whenEnabled
 * makes the world if there is none and adds a sphere at the object's place; push and hingeTo act
 * on that sphere. stepAll advances the world and writes the new places back to the objects. The
 * last body to be disabled takes the world with it.
 */
#include "engine/physics/physics_body.h"

#include <btBulletDynamicsCommon.h>

#include "engine/physics/physics.h"

namespace {

// Made for the first body of the game; most levels never see one.
struct Simulation {
    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher{&configuration};
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
    btDiscreteDynamicsWorld world{&dispatcher, &broadphase, &solver, &configuration};
    std::vector<PhysicsBody*> bodies;
};

std::unique_ptr<Simulation>& simulation() {
    static auto& instance = *new std::unique_ptr<Simulation>;
    return instance;
}

btVector3 toBullet(Vector3 v) { return {v.x, v.y, v.z}; }
Vector3 fromBullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }

btTransform place(const SceneObject& object) {
    const Quaternion q = object.rotation();
    return btTransform({q.x, q.y, q.z, q.w}, toBullet(object.position()));
}

btVector3 inertia(btCollisionShape& shape, float mass) {
    btVector3 result;
    shape.calculateLocalInertia(mass, result);
    return result;
}

}  // namespace

struct PhysicsBody::Simulated {
    Simulated(float mass, float radius) : shape(radius), body(mass, nullptr, &shape, inertia(shape, mass)) {}

    // Must stand before body, which takes its address and its inertia while being built.
    btSphereShape shape;
    btRigidBody body;
};

PhysicsBody::PhysicsBody() = default;
PhysicsBody::~PhysicsBody() = default;

void PhysicsBody::whenEnabled() {
    auto& all = simulation();
    if (!all) all = std::make_unique<Simulation>();
    simulated_ = std::make_unique<Simulated>(mass_, radius_);
    btRigidBody& body = simulated_->body;
    body.setWorldTransform(place(object()));
    body.setDamping(drag_, drag_);
    // An impulse doesn't wake a sleeping body in Bullet, so none may fall asleep.
    body.setActivationState(DISABLE_DEACTIVATION);
    // The mask 0 matches no group, so no contacts arise.
    all->world.addRigidBody(&body, btBroadphaseProxy::DefaultFilter, 0);
    all->bodies.push_back(this);
}

void PhysicsBody::whenDisabled() {
    auto& all = simulation();
    btRigidBody& body = simulated_->body;
    // Removing a hinge takes it off the lists of both bodies, so index 0 is the next one until
    // none is left.
    while (body.getNumConstraintRefs() > 0) {
        const std::unique_ptr<btTypedConstraint> hinge(body.getConstraintRef(0));
        all->world.removeConstraint(hinge.get());
    }
    all->world.removeRigidBody(&body);
    simulated_.reset();
    std::erase(all->bodies, this);
    if (all->bodies.empty()) all.reset();
}

void PhysicsBody::push(Vector3 impulse) {
    if (simulated_) simulated_->body.applyCentralImpulse(toBullet(impulse));
}

void PhysicsBody::hingeTo(PhysicsBody& other) {
    if (!simulated_ || !other.simulated_) return;
    btRigidBody &a = simulated_->body, &b = other.simulated_->body;
    const btVector3 middle = (a.getWorldTransform().getOrigin() + b.getWorldTransform().getOrigin()) / 2;
    // Each body gets the middle in its own frame: unturned at x = 0 and x = 4 they meet at 2,
    // which is +2 for a and -2 for b.
    auto* hinge = new btPoint2PointConstraint(a, b, a.getWorldTransform().inverse() * middle,
                                              b.getWorldTransform().inverse() * middle);
    // With this flag Bullet lists the hinge in both bodies, and whenDisabled finds what it must
    // delete by that list.
    constexpr bool BodiesKnowIt = true;
    simulation()->world.addConstraint(hinge, BodiesKnowIt);
}

void PhysicsBody::stepAll(float seconds) {
    auto& all = simulation();
    if (!all) return;
    all->world.setGravity(toBullet(PhysicsWorld::gravity()));
    // With 0 substeps Bullet takes one step of exactly these seconds, not slices of a fixed
    // length.
    all->world.stepSimulation(seconds, 0);
    for (PhysicsBody* each : all->bodies) {
        const btTransform& at = each->simulated_->body.getWorldTransform();
        const btQuaternion turn = at.getRotation();
        each->object().position(fromBullet(at.getOrigin()));
        each->object().rotation({turn.x(), turn.y(), turn.z(), turn.w()});
    }
}
