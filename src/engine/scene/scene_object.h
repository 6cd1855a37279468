// A thing in the scene: a name, a place, children, and the behaviours that make it do something.
//
// Activity follows the hierarchy at once: an object is active when it and all above it are. Destroying marks
// the object and all below it; they leave every list now, hear of it at the end of the frame, and answer
// until then. Raw pointers to scene objects are for the moment; whoever keeps one keeps a Ref.
#pragma once

#include <string>
#include <vector>

#include "engine/core/object.h"

class Behaviour;
class Scene;
class UiRect;

// Cameras, rays and contacts tell 32 layers apart. What they mean is the game's business; whoever names none
// lies on the first.
enum class Layer : std::uint8_t;
constexpr std::uint32_t maskOf(Layer layer) { return 1u << unsigned(layer); }
constexpr std::uint32_t AllLayers = ~0u;

class SceneObject final : public Object {
public:
    // At the origin of its parent; without one, at the root of the active scene.
    static SceneObject& create(std::string name, SceneObject* parent = nullptr);
    // For whoever puts a tree together first: no hook runs until the object enters the scene.
    static SceneObject& offstage(std::string name);
    void enter(SceneObject* parent);

    const std::string& name() const { return name_; }
    void name(std::string name) { name_ = std::move(name); }
    const std::string& tag() const { return tag_; }
    void tag(std::string tag) { tag_ = std::move(tag); }
    Layer layer() const { return layer_; }
    void layer(Layer layer) { layer_ = layer; }

    bool active() const { return active_; }
    void active(bool active);
    bool activeInHierarchy() const { return activeInHierarchy_; }

    void destroy();
    // Tells everyone now instead of at the end of the frame.
    void destroyNow();

    SceneObject* parent() const { return parent_; }
    // Keeps the place in the world, or else the place relative to the parent.
    void parent(SceneObject* parent, bool keepWorldPlace = true);
    const std::vector<SceneObject*>& children() const { return children_; }
    SceneObject* child(std::string_view name) const;
    // The first one of that name below, nearest first.
    SceneObject* below(std::string_view name) const;
    int siblingIndex() const;
    void siblingIndex(int index);
    void makeLastSibling() { siblingIndex(-1); }
    void makeFirstSibling() { siblingIndex(0); }
    Scene* scene() const;
    bool isBelow(const SceneObject& other) const;  // or that object itself

    // Behaviours by class or interface.
    template <class T>
    T& add();
    Behaviour& add(const ClassInfo& info);
    template <class T>
    T* get() const {
        return static_cast<T*>(first(&cast<T>));
    }
    template <class T>
    T* getAbove() const {
        return static_cast<T*>(firstAbove(&cast<T>));
    }  // starts here
    template <class T>
    T* getBelow(bool withInactive = false) const {  // starts here
        return static_cast<T*>(firstBelow(&cast<T>, withInactive));
    }
    template <class T>
    std::vector<T*> all() const;
    template <class T>
    std::vector<T*> allBelow(bool withInactive = false) const;
    const std::vector<Behaviour*>& behaviours() const { return behaviours_; }
    // The rectangle of an object of the user interface; none for others.
    UiRect* rect() const { return rect_; }

    // The place. World values include everything above.
    Vector3 localPosition() const;
    void localPosition(Vector3 position);
    Quaternion localRotation() const { return localRotation_; }
    void localRotation(Quaternion rotation);
    Vector3 localScale() const { return localScale_; }
    void localScale(Vector3 scale);
    Vector3 position() const { return matrix().point({}); }
    void position(Vector3 position);
    Quaternion rotation() const;
    void rotation(Quaternion rotation);
    Vector3 localAngles() const { return localRotation_.euler(); }
    void localAngles(Vector3 degrees) { localRotation(Quaternion::euler(degrees)); }
    Vector3 angles() const { return rotation().euler(); }
    void angles(Vector3 degrees) { rotation(Quaternion::euler(degrees)); }
    Vector3 scale() const;
    Vector3 forward() const { return rotation() * Forward; }
    Vector3 up() const { return rotation() * Up; }
    Vector3 right() const { return rotation() * Right; }
    void lookAt(Vector3 target, Vector3 up = Up) { rotation(Quaternion::look(target - position(), up)); }
    void turn(Vector3 axis, float degrees, bool inWorld = false);

    const Matrix4& matrix() const;  // from own space to the world's
    Vector3 toWorld(Vector3 point) const { return matrix().point(point); }
    Vector3 toLocal(Vector3 point) const { return inverse(matrix()).point(point); }
    Vector3 directionToWorld(Vector3 direction) const { return rotation() * direction; }
    // Changes whenever the place in the world may have.
    std::uint32_t placeVersion() const { return placeVersion_; }
    // The same for the places of all objects together.
    static std::uint64_t placeVersions() { return placeVersions_; }

private:
    friend class UiRect;
    friend class World;
    using Cast = void* (*)(Behaviour*);

    explicit SceneObject(std::string name) : name_(std::move(name)) {}

    template <class T>
    static void* cast(Behaviour* behaviour) {
        return dynamic_cast<T*>(behaviour);
    }
    void* first(Cast cast) const;
    void* firstAbove(Cast cast) const;
    void* firstBelow(Cast cast, bool withInactive) const;
    void everyBelow(Cast cast, bool withInactive, std::vector<void*>& found) const;
    void attach(Behaviour& behaviour);

    std::vector<SceneObject*>& siblings() const;
    void leaveSiblings();
    void joinSiblings(SceneObject* parent);
    void updateActivity();
    void updateInUi();
    void moved();

    std::string name_, tag_;
    std::vector<Behaviour*> behaviours_;
    std::vector<SceneObject*> children_;
    SceneObject* parent_ = nullptr;
    Scene* scene_ = nullptr;  // of a root
    UiRect* rect_ = nullptr;
    Vector3 localPosition_, localScale_ = One;
    Quaternion localRotation_;
    mutable Matrix4 matrix_;
    mutable bool matrixIsStale_ = false;
    std::uint32_t placeVersion_ = 1;
    static std::uint64_t placeVersions_;
    Layer layer_{};
    bool active_ = true;
    bool activeInHierarchy_ = false;
    bool inUi_ = false;  // a rectangle stands here or above
};

template <class T>
T& SceneObject::add() {
    auto* behaviour = new T;
    attach(*behaviour);
    return *behaviour;
}

template <class T>
std::vector<T*> SceneObject::all() const {
    std::vector<T*> result;
    for (Behaviour* behaviour : behaviours_) {
        if (void* fitting = cast<T>(behaviour)) result.push_back(static_cast<T*>(fitting));
    }
    return result;
}

template <class T>
std::vector<T*> SceneObject::allBelow(bool withInactive) const {
    std::vector<void*> found;
    everyBelow(&cast<T>, withInactive, found);
    std::vector<T*> result;
    for (void* each : found) result.push_back(static_cast<T*>(each));
    return result;
}
