// What makes a scene object do something.
//
// The hooks come in this order: whenCreated once, when the object is active for the first time, inside the
// call that made or activated it; whenEnabled with every activation; whenStarted once, before the first step;
// then a step each frame. An object that a step creates starts in the next frame. Behaviours are destroyed
// with their object, told in the order in which they were added. An exception that leaves a hook is logged
// and ends that hook alone.
#pragma once

#include "engine/base/log.h"
#include "engine/scene/scene_object.h"

class Collider;
class Routine;

class Behaviour : public Object {
public:
    // Whether it belongs on a canvas, so that a template gives its object a rectangle.
    virtual bool needsRect() const { return false; }

    SceneObject& object() const { return *object_; }
    UiRect& rect() const;  // throws when the object isn't one of the user interface
    template <class T>
    T* get() const {
        return object_->get<T>();
    }

    bool enabled() const { return enabled_; }
    void enabled(bool enabled);
    bool isRunning() const { return running_; }  // enabled on an active object

    // Takes the behaviour off its object; the object stays.
    void destroy();

    // Things done over several frames, as long as the object is active: see routine.h. What has ended by the
    // time start() returns comes back as false.
    Routine start(Routine routine);
    void stop(const Routine& routine);
    void stopAll();

protected:
    virtual void whenCreated() {}
    virtual void whenEnabled() {}
    virtual void whenStarted() {}
    virtual void whenDisabled() {}
    virtual void whenDestroyed() {}
    // The base operations note that there is nothing to call, so steps cost only those who take them.
    virtual void eachStep();
    virtual void eachLateStep();
    virtual void eachPhysicsStep();
    virtual void whenResized() {}  // the own rectangle has another size
    virtual void whenPaused(bool) {}
    virtual void whenFocused(bool) {}
    virtual void whenMemoryIsLow() {}
    virtual void whenQuitting() {}
    virtual void whenEntered(Collider&) {}  // another collider came into a trigger on this object

private:
    friend class SceneObject;
    friend class UiRect;
    friend class World;
    enum Step : std::uint8_t { Every = 1, Late = 2, Physics = 4 };

    void create();
    void updateRunning();
    template <class F>
    void hook(F&& call) {
        guarded(type().name, std::forward<F>(call));
    }

    Hold<SceneObject> holdsObject_;  // its own object outlives it, also for those who call it late
    SceneObject* object_ = nullptr;
    bool enabled_ = true;
    bool created_ = false;
    bool started_ = false;
    bool running_ = false;
    bool waitsToStart_ = false;
    bool enlisted_ = false;
    std::uint8_t steps_ = Every | Late | Physics;
};
