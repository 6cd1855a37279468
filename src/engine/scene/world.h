// All scene objects, and the walk over their hooks.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/scene/behaviour.h"

// A named set of root objects that comes and goes together.
class Scene {
public:
    explicit Scene(std::string name) : name_(std::move(name)) {}

    const std::string& name() const { return name_; }
    const std::vector<SceneObject*>& roots() const { return roots_; }

private:
    friend class SceneObject;
    friend class World;
    std::string name_;
    std::vector<SceneObject*> roots_;
};

class World {
public:
    // New roots land in the active scene; the first one is always there and never unloaded.
    static Scene& activeScene();
    static void activeScene(Scene& scene);
    static Scene& addScene(std::string name);
    static void removeScene(Scene& scene);  // destroys what is in it
    static const std::vector<std::unique_ptr<Scene>>& scenes();
    static void moveToScene(SceneObject& root, Scene& scene);

    // The first living one anywhere, active objects only unless asked for more.
    template <class T>
    static T* find(bool withInactive = false);
    template <class T>
    static std::vector<T*> findAll(bool withInactive = false);
    static SceneObject* findObject(std::string_view name);

    // Tells the behaviours around a trigger, once they have started, of who came in.
    static void enter(const SceneObject& trigger, Collider& other);

    // The parts of a frame.
    static void physicsStep();
    static void step();  // first-run hooks, then steps
    static void lateStep();
    static void bury();  // tells what was destroyed, and frees it

    static void pause(bool paused);
    static void focus(bool focused);
    static void memoryIsLow();
    static void quit();   // every quit hook
    static void clear();  // destroys everything, at the very end

private:
    friend class Behaviour;
    friend class SceneObject;
    static void enlist(Behaviour& behaviour);
    static void condemn(SceneObject& object);
    static void condemn(Behaviour& behaviour);
    static void tellDestroyed(SceneObject& object);
    static void tellDestroyed(Behaviour& behaviour);
};

template <class T>
T* World::find(bool withInactive) {
    for (const auto& scene : scenes()) {
        for (const SceneObject* root : scene->roots()) {
            if (!withInactive && !root->activeInHierarchy()) continue;
            if (T* found = root->getBelow<T>(withInactive)) return found;
        }
    }
    return nullptr;
}

template <class T>
std::vector<T*> World::findAll(bool withInactive) {
    std::vector<T*> result;
    for (const auto& scene : scenes()) {
        for (const SceneObject* root : scene->roots()) {
            if (!withInactive && !root->activeInHierarchy()) continue;
            for (T* found : root->allBelow<T>(withInactive)) result.push_back(found);
        }
    }
    return result;
}
