// Behaviours that run stand in one list, in the order in which they started; each part of the frame walks it
// and calls those that take part. Whoever stops running or takes no step any more is dropped during the next
// walk. What dies in a frame keeps its memory until the frame's end, so plain pointers in these lists are
// safe meanwhile.

#include "engine/scene/world.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/scene/routine.h"
#include "engine/scene/tween.h"

namespace {

struct State {
    std::vector<std::unique_ptr<Scene>> scenes;
    Scene* active = nullptr;
    std::vector<Behaviour*> starting, stepping;
    std::vector<SceneObject*> condemnedObjects;
    std::vector<Behaviour*> condemnedBehaviours;
    std::vector<Object*> told;  // heard of their end; freed with the frame
};

State& state() {
    static State& instance = *new State;  // outlives every static object that may still touch the scene
    return instance;
}

}  // namespace

// --- scenes ---

Scene& World::activeScene() { return state().active ? *state().active : addScene("Start"); }

void World::activeScene(Scene& scene) { state().active = &scene; }

Scene& World::addScene(std::string name) {
    Scene& added = *state().scenes.emplace_back(std::make_unique<Scene>(std::move(name)));
    if (!state().active) state().active = &added;
    return added;
}

void World::removeScene(Scene& scene) {
    auto& scenes = state().scenes;
    if (scenes.empty() || scenes.front().get() == &scene) return;
    while (!scene.roots_.empty()) scene.roots_.back()->destroy();
    if (state().active == &scene) state().active = scenes.front().get();
    for (SceneObject* object : state().condemnedObjects) {
        if (object->scene_ == &scene) object->scene_ = nullptr;
    }
    std::erase_if(scenes, [&](const auto& each) { return each.get() == &scene; });
}

const std::vector<std::unique_ptr<Scene>>& World::scenes() { return state().scenes; }

void World::moveToScene(SceneObject& root, Scene& scene) {
    if (root.parent_) return;
    root.leaveSiblings();
    root.scene_ = &scene;
    scene.roots_.push_back(&root);
}

SceneObject* World::findObject(std::string_view name) {
    for (const auto& scene : scenes()) {
        for (SceneObject* root : scene->roots()) {
            if (root->name() == name) return root;
            if (SceneObject* found = root->below(name)) return found;
        }
    }
    return nullptr;
}

// --- steps ---

void World::enlist(Behaviour& behaviour) {
    if (!behaviour.started_) {
        if (!std::exchange(behaviour.waitsToStart_, true)) state().starting.push_back(&behaviour);
    } else if (behaviour.steps_ && !std::exchange(behaviour.enlisted_, true)) {
        state().stepping.push_back(&behaviour);
    }
}

// Newcomers of this walk wait for the next one.
template <class F>
static void walk(std::vector<Behaviour*>& all, F&& call) {
    const std::size_t count = all.size();
    for (std::size_t i = 0; i < count; ++i) call(*all[i]);
}

void World::physicsStep() {
    walk(state().stepping, [](Behaviour& each) {
        if (each.running_ && each.steps_ & Behaviour::Physics) each.hook([&] { each.eachPhysicsStep(); });
    });
}

void World::enter(const SceneObject& trigger, Collider& other) {
    for (std::size_t i = 0; i < trigger.behaviours_.size(); ++i) {
        Behaviour& each = *trigger.behaviours_[i];
        if (each.running_ && each.started_ && !each.isDestroyed())
            each.hook([&] { each.whenEntered(other); });
    }
}

void World::step() {
    std::vector<Behaviour*> starting;
    starting.swap(state().starting);
    for (Behaviour* each : starting) {
        each->waitsToStart_ = false;
        if (!each->running_) continue;  // starts when it runs again
        each->started_ = true;
        each->hook([&] { each->whenStarted(); });
        enlist(*each);
    }
    std::erase_if(state().stepping, [](Behaviour* each) {
        const bool leaves = !each->running_ || !each->steps_;
        if (leaves) each->enlisted_ = false;
        return leaves;
    });
    walk(state().stepping, [](Behaviour& each) {
        if (each.running_ && each.steps_ & Behaviour::Every) each.hook([&] { each.eachStep(); });
    });
}

void World::lateStep() {
    walk(state().stepping, [](Behaviour& each) {
        if (each.running_ && each.steps_ & Behaviour::Late) each.hook([&] { each.eachLateStep(); });
    });
}

// --- the end of things ---

// Marks the object and all below; from now on they are in no list and read as absent.
void World::condemn(SceneObject& object) {
    const auto mark = [](auto& self, SceneObject& each) -> void {
        each.life_->state = Life::Destroyed;
        Routine::stopAll(each);
        for (Behaviour* behaviour : each.behaviours_) behaviour->life_->state = Life::Destroyed;
        for (SceneObject* child : each.children_) self(self, *child);
    };
    mark(mark, object);
    object.leaveSiblings();
    UiRect::touch();
    state().condemnedObjects.push_back(&object);
}

void World::condemn(Behaviour& behaviour) {
    behaviour.life_->state = Life::Destroyed;
    UiRect::touch();
    Routine::stopAll(behaviour);
    state().condemnedBehaviours.push_back(&behaviour);
}

void World::tellDestroyed(Behaviour& behaviour) {
    if (std::exchange(behaviour.running_, false)) behaviour.hook([&] { behaviour.whenDisabled(); });
    if (std::exchange(behaviour.created_, false)) behaviour.hook([&] { behaviour.whenDestroyed(); });
}

// An object is told from the top down, its behaviours in the order in which they were added.
void World::tellDestroyed(SceneObject& object) {
    if (std::find(state().told.begin(), state().told.end(), &object) != state().told.end()) return;
    for (std::size_t i = 0; i < object.behaviours_.size(); ++i) tellDestroyed(*object.behaviours_[i]);
    for (SceneObject* child : object.children_) tellDestroyed(*child);
    object.activeInHierarchy_ = false;
    for (Behaviour* behaviour : object.behaviours_) state().told.push_back(behaviour);
    state().told.push_back(&object);
}

void World::bury() {
    State& s = state();
    if (s.condemnedObjects.empty() && s.condemnedBehaviours.empty()) return;
    Tween::endOrphans();
    // Hooks may destroy more.
    for (std::size_t i = 0; i < s.condemnedBehaviours.size(); ++i) {
        Behaviour& behaviour = *s.condemnedBehaviours[i];
        if (behaviour.object_->isDestroyed()) continue;  // goes with its object
        tellDestroyed(behaviour);
        std::erase(behaviour.object_->behaviours_, &behaviour);
        if (behaviour.object_->rect_ == &behaviour) behaviour.object_->rect_ = nullptr;
        s.told.push_back(&behaviour);
    }
    for (std::size_t i = 0; i < s.condemnedObjects.size(); ++i) tellDestroyed(*s.condemnedObjects[i]);
    s.condemnedBehaviours.clear();
    s.condemnedObjects.clear();

    const auto isDead = [](const Behaviour* each) { return each->isDestroyed(); };
    std::erase_if(s.starting, isDead);
    std::erase_if(s.stepping, isDead);
    std::vector<Object*> dead;
    dead.swap(s.told);
    for (Object* each : dead) {
        // An object that is still held keeps its place, but loses its parent, children and behaviours.
        if (auto* object = dynamic_cast<SceneObject*>(each)) {
            object->matrix();
            object->parent_ = nullptr;
            object->scene_ = nullptr;
            object->children_.clear();
            object->behaviours_.clear();
            object->rect_ = nullptr;
        }
    }
    for (Object* each : dead) each->release();
}

// --- signals to everyone ---

template <class F>
static void tellAll(F&& call) {
    for (Behaviour* behaviour : World::findAll<Behaviour>()) {
        if (!behaviour->isDestroyed()) call(*behaviour);
    }
}

void World::pause(bool paused) {
    tellAll([&](Behaviour& each) { each.hook([&] { each.whenPaused(paused); }); });
}
void World::focus(bool focused) {
    tellAll([&](Behaviour& each) { each.hook([&] { each.whenFocused(focused); }); });
}
void World::memoryIsLow() {
    tellAll([](Behaviour& each) { each.hook([&] { each.whenMemoryIsLow(); }); });
}
void World::quit() {
    tellAll([](Behaviour& each) { each.hook([&] { each.whenQuitting(); }); });
}

void World::clear() {
    for (const auto& scene : state().scenes) {
        while (!scene->roots_.empty()) scene->roots_.back()->destroy();
    }
    while (!state().condemnedObjects.empty()) bury();
}
