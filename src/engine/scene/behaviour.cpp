/*
 * Works out from several conditions whether a behaviour runs, and calls its hooks when the answer
 * changes.
 */
#include "engine/scene/behaviour.h"

#include "engine/scene/world.h"

UiRect& Behaviour::rect() const {
    if (!object_->rect()) throw MissingObject("UiRect");
    return *object_->rect();
}

void Behaviour::enabled(bool enabled) {
    if (enabled_ == enabled) return;
    enabled_ = enabled;
    updateRunning();
}

void Behaviour::destroy() {
    if (!isDestroyed()) World::condemn(*this);
}

void Behaviour::create() {
    if (created_) return;
    // Set before the hook, so that a nested call can't create it twice.
    created_ = true;
    hook([this] { whenCreated(); });
}

void Behaviour::updateRunning() {
    const bool now = enabled_ && created_ && object_->activeInHierarchy() && !isDestroyed();
    if (running_ == now) return;
    // Noted before the hook, which may itself call enabled() and come back here.
    running_ = now;
    if (now) {
        World::enlist(*this);
        hook([this] { whenEnabled(); });
    } else {
        hook([this] { whenDisabled(); });
    }
}

// Clears one bit, 7 becoming 6, so an override mustn't call this.
void Behaviour::eachStep() { steps_ &= std::uint8_t(~Every); }
void Behaviour::eachLateStep() { steps_ &= std::uint8_t(~Late); }
void Behaviour::eachPhysicsStep() { steps_ &= std::uint8_t(~Physics); }
