/*
 * Keeps the tree of scene objects and what follows from a place in it: activity, transforms and
 * the search for behaviours. An object in the scene is listed either among its parent's children
 * or among its scene's roots, while the root of an offstage tree is in neither list. enter() and
 * parent() first join the new list, then refresh the interface flags and mark matrices stale;
 * activity comes last, because it runs hooks that may change the tree again. Setters only mark
 * matrices stale through moved(), and matrix() rebuilds them when asked.
 */
#include "engine/scene/scene_object.h"

#include <algorithm>

#include "engine/scene/routine.h"
#include "engine/scene/ui_rect.h"
#include "engine/scene/world.h"

std::uint64_t SceneObject::placeVersions_ = 0;

SceneObject& SceneObject::create(std::string name, SceneObject* parent) {
    SceneObject& object = offstage(std::move(name));
    object.enter(parent);
    return object;
}

SceneObject& SceneObject::offstage(std::string name) { return *new SceneObject(std::move(name)); }

void SceneObject::enter(SceneObject* parent) {
    joinSiblings(parent);
    updateInUi();
    moved();
    UiRect::touch();
    updateActivity();
}

// --- activity ---

void SceneObject::active(bool active) {
    if (active_ == active) return;
    active_ = active;
    updateActivity();
}

// Parents first; stops when a hook turns the activity round again.
void SceneObject::updateActivity() {
    // An offstage root has neither, so it stays inactive whatever active_ says, and so does all
    // below it.
    const bool isInScene = parent_ || scene_;
    const bool now = active_ && isInScene && (!parent_ || parent_->activeInHierarchy_) && !isDestroyed();
    if (activeInHierarchy_ == now) return;
    activeInHierarchy_ = now;
    UiRect::touch();
    if (!now) Routine::stopAll(*this);
    const auto isStillWanted = [&] { return activeInHierarchy_ == now; };
    // Every behaviour is created before the first is set running. The loops count by index because
    // a hook may add behaviours or children, and a vector that grows would invalidate iterators.
    for (std::size_t i = 0; now && isStillWanted() && i < behaviours_.size(); ++i) behaviours_[i]->create();
    for (std::size_t i = 0; isStillWanted() && i < behaviours_.size(); ++i) behaviours_[i]->updateRunning();
    for (std::size_t i = 0; isStillWanted() && i < children_.size(); ++i) children_[i]->updateActivity();
}

void SceneObject::destroy() {
    if (!isDestroyed()) World::condemn(*this);
}

void SceneObject::destroyNow() {
    if (isDestroyed()) return;
    World::condemn(*this);
    World::tellDestroyed(*this);
}

// --- the hierarchy ---

std::vector<SceneObject*>& SceneObject::siblings() const {
    // Needs a parent or a scene; an offstage root has neither, which is why leaveSiblings() asks
    // first.
    return parent_ ? parent_->children_ : scene_->roots_;
}

void SceneObject::leaveSiblings() {
    if (parent_ || scene_) std::erase(siblings(), this);
}

void SceneObject::joinSiblings(SceneObject* parent) {
    parent_ = parent;
    // Only roots carry a scene; others find theirs by climbing, so moving a tree changes one
    // pointer. A new root joins the active scene, even if it came from another.
    scene_ = parent ? nullptr : &World::activeScene();
    siblings().push_back(this);
}

// A destroyed object has left its siblings for good: nothing would take it out of their list again.
void SceneObject::parent(SceneObject* parent, bool keepWorldPlace) {
    // isBelow() counts the object itself, so neither it nor a descendant can become its parent and
    // close a loop. An offstage root already has a null parent and needs enter() to reach the
    // scene.
    if (isDestroyed() || parent == parent_ || (parent && parent->isBelow(*this))) return;
    // Read before the move, since both are worked out through the parent. Scale isn't kept: an
    // object that goes from an unscaled parent to one scaled by 2 doubles in size.
    const Vector3 position = this->position();
    const Quaternion rotation = this->rotation();
    leaveSiblings();
    joinSiblings(parent);
    updateInUi();
    moved();
    UiRect::touch();
    if (keepWorldPlace) {
        this->rotation(rotation);
        this->position(position);
    }
    updateActivity();
}

SceneObject* SceneObject::child(std::string_view name) const {
    for (SceneObject* child : children_) {
        if (child->name_ == name) return child;
    }
    return nullptr;
}

SceneObject* SceneObject::below(std::string_view name) const {
    // Direct children come first, then each child's whole branch in turn: with A/B/X and C/X, the
    // search for X gives the one under A.
    if (SceneObject* found = child(name)) return found;
    for (const SceneObject* child : children_) {
        if (SceneObject* found = child->below(name)) return found;
    }
    return nullptr;
}

int SceneObject::siblingIndex() const {
    const auto& all = siblings();
    return int(std::find(all.begin(), all.end(), this) - all.begin());
}

void SceneObject::siblingIndex(int index) {
    if (isDestroyed()) return;
    auto& all = siblings();
    std::erase(all, this);
    // Counted without the object itself: of four siblings three remain, so -1 and 7 both become 3,
    // the end.
    const int last = int(all.size());
    all.insert(all.begin() + (index < 0 || index > last ? last : index), this);
    UiRect::touch();
}

Scene* SceneObject::scene() const { return parent_ ? parent_->scene() : scene_; }

bool SceneObject::isBelow(const SceneObject& other) const {
    for (const SceneObject* object = this; object; object = object->parent_) {
        if (object == &other) return true;
    }
    return false;
}

// --- behaviours ---

Behaviour& SceneObject::add(const ClassInfo& info) {
    // A class without a maker yields null and ends in the same exception as one that is no
    // behaviour.
    auto* record = info.make ? info.make() : nullptr;
    auto* behaviour = dynamic_cast<Behaviour*>(record);
    if (!behaviour) {
        delete record;
        throw std::invalid_argument(std::string(info.name) + " is no behaviour that can be made");
    }
    attach(*behaviour);
    return *behaviour;
}

void SceneObject::attach(Behaviour& behaviour) {
    behaviour.object_ = this;
    behaviour.holdsObject_ = Hold<SceneObject>(this);
    behaviours_.push_back(&behaviour);
    if (auto* rect = dynamic_cast<UiRect*>(&behaviour)) {
        rect_ = rect;
        updateInUi();
    }
    if (inUi_) UiRect::touch();
    // On an inactive object the hooks wait until updateActivity() runs them.
    if (!activeInHierarchy_) return;
    behaviour.create();
    behaviour.updateRunning();
}

// A destroyed behaviour is found no more, unless its whole object goes: then siblings find each other to the
// last.
void* SceneObject::first(Cast cast) const {
    for (Behaviour* behaviour : behaviours_) {
        if (behaviour->isDestroyed() && !isDestroyed()) continue;
        if (void* found = cast(behaviour)) return found;
    }
    return nullptr;
}

void* SceneObject::firstAbove(Cast cast) const {
    for (const SceneObject* object = this; object; object = object->parent_) {
        if (void* found = object->first(cast)) return found;
    }
    return nullptr;
}

void* SceneObject::firstBelow(Cast cast, bool withInactive) const {
    // Activity needs an active parent, so the whole branch can be skipped.
    if (!withInactive && !activeInHierarchy_) return nullptr;
    if (void* found = first(cast)) return found;
    for (const SceneObject* child : children_) {
        if (void* found = child->firstBelow(cast, withInactive)) return found;
    }
    return nullptr;
}

void SceneObject::everyBelow(Cast cast, bool withInactive, std::vector<void*>& found) const {
    if (!withInactive && !activeInHierarchy_) return;
    for (Behaviour* behaviour : behaviours_) {
        if (behaviour->isDestroyed() && !isDestroyed()) continue;
        if (void* fitting = cast(behaviour)) found.push_back(fitting);
    }
    for (const SceneObject* child : children_) child->everyBelow(cast, withInactive, found);
}

// --- the place ---

// All objects below a stale one are stale already, so marking stops there.
void SceneObject::moved() {
    // Several setters in a row raise the versions once, until matrix() has been read again.
    if (matrixIsStale_) return;
    matrixIsStale_ = true;
    ++placeVersion_;
    ++placeVersions_;
    for (SceneObject* child : children_) child->moved();
}

void SceneObject::updateInUi() {
    // The children read this flag, so it must be set before going down.
    inUi_ = rect_ || (parent_ && parent_->inUi_);
    for (SceneObject* child : children_) child->updateInUi();
}

const Matrix4& SceneObject::matrix() const {
    // Rectangles settle before the stale flag is read, so that any move this causes still enters
    // the result. Other objects in the interface let their parent do so first.
    if (rect_)
        rect_->settle();
    else if (parent_ && parent_->inUi_)
        parent_->matrix();
    if (matrixIsStale_) {
        matrix_ = Matrix4::placed(localPosition_, localRotation_, localScale_);
        // Also refreshes everything above. A fresh matrix below a stale one would break the rule
        // by which moved() stops early, and later moves would not reach it.
        if (parent_) matrix_ = parent_->matrix() * matrix_;
        matrixIsStale_ = false;
    }
    return matrix_;
}

Vector3 SceneObject::localPosition() const {
    if (rect_) rect_->settle();
    return localPosition_;
}

void SceneObject::localPosition(Vector3 position) {
    if (rect_) rect_->placedAt(position);
    localPosition_ = position;
    moved();
}

void SceneObject::position(Vector3 position) {
    // Undoes the parent's whole matrix, scale included: under an unturned parent at x = 10 with
    // scale 2, world x = 14 becomes local x = 2.
    localPosition(parent_ ? parent_->toLocal(position) : position);
}

void SceneObject::localRotation(Quaternion rotation) {
    localRotation_ = rotation;
    moved();
}

Quaternion SceneObject::rotation() const {
    return parent_ ? parent_->rotation() * localRotation_ : localRotation_;
}

void SceneObject::rotation(Quaternion rotation) {
    // World rotation is the parent's times the local one, so the parent's inverse goes on the
    // left. Under a parent turned 90 degrees about Up, a wanted 120 about Up leaves 30.
    localRotation(parent_ ? inverse(parent_->rotation()) * rotation : rotation);
}

void SceneObject::localScale(Vector3 scale) {
    localScale_ = scale;
    moved();
}

Vector3 SceneObject::scale() const {
    const Matrix4& m = matrix();
    // Lengths have no sign, so a mirrored axis with scale -1 reads as 1.
    return {length(m.direction(Right)), length(m.direction(Up)), length(m.direction(Forward))};
}

void SceneObject::turn(Vector3 axis, float degrees, bool inWorld) {
    const Quaternion turn = Quaternion::about(axis, degrees);
    // Multiplied from the left, the turn goes about the world's axes; from the right, about the
    // object's own. Normalizing keeps rounding errors from piling up over many small turns.
    rotation(normalized(inWorld ? turn * rotation() : rotation() * turn));
}
