/*
 * Lets the Life note outlive its object: the object counts as one reference, and whoever drops the
 * last one frees the note.
 */
#include "engine/core/object.h"

#include <string>

MissingObject::MissingObject(std::string_view className)
    : std::runtime_error("A " + std::string(className) + " was called that is not there (any more)") {}

Object::Object() {
    static std::uint32_t lastId = 0;
    life_ = new Life{this, ++lastId};
}

Object::~Object() {
    life_->object = nullptr;
    life_->state = Life::Gone;
    if (--life_->references == 0) delete life_;
}

void Object::release() {
    life_->state = Life::Gone;
    if (life_->holds == 0) delete this;
}

LifeLink::LifeLink(const Object* object) : life_(object ? object->life_ : nullptr) {
    if (life_) ++life_->references;
}

void LifeLink::letGo() {
    // This link's own reference keeps life_ valid while the object's destructor drops its one.
    if (life_ && --life_->holds == 0 && life_->state == Life::Gone) delete life_->object;
}
