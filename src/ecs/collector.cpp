/*
 * Listens to the watched groups and lists the entities that they report. The collector's own hold
 * on an entity doubles as the mark that it is listed, so collecting and releasing must go
 * together.
 */
#include "ecs/collector.h"

#include "engine/base/log.h"

Collector::Collector(std::vector<Watched> watched) : watched_(std::move(watched)) { Activate(); }

Collector::~Collector() {
    guarded("Collector", [this] { Deactivate(); });
}

void Collector::Activate() {
    const IGroup::Changed::Handler handler{this, &Collector::addEntity};
    for (const auto& [group, event] : watched_) {
        if (event != GroupEvent::Removed) {
            group->OnEntityAdded -= handler;  // whoever activates twice still hears once
            group->OnEntityAdded += handler;
        }
        if (event != GroupEvent::Added) {
            group->OnEntityRemoved -= handler;
            group->OnEntityRemoved += handler;
        }
    }
}

void Collector::Deactivate() {
    const IGroup::Changed::Handler handler{this, &Collector::addEntity};
    for (const auto& [group, event] : watched_) {
        group->OnEntityAdded -= handler;
        group->OnEntityRemoved -= handler;
    }
    ClearCollectedEntities();
}

void Collector::addEntity(IGroup&, Entity& entity, int, IComponent&) {
    // The hold answers this without a search through the list.
    if (entity.findHold(*this)) return;
    entity.Retain(*this);
    collected_.push_back(&entity);
}

void Collector::ClearCollectedEntities() {
    // The size is read again on each pass, since a release can run listeners whose changes collect
    // further entities.
    for (std::size_t i = 0; i < collected_.size(); ++i) collected_[i]->Release(*this);
    collected_.clear();
}

bool Collector::stillHolds(const Entity& entity) const {
    // One matching watch is enough: Added wants the entity inside the group, Removed wants it
    // outside, and AddedOrRemoved accepts both.
    return std::ranges::any_of(watched_, [&](const Watched& each) {
        return each.event == GroupEvent::AddedOrRemoved ||
               each.group->ContainsEntity(entity) == (each.event == GroupEvent::Added);
    });
}

std::string Collector::toString() const {
    std::string text = "Collector(";
    const char* separator = "";
    for (const Watched& each : watched_) {
        text += separator + each.group->toString();
        separator = ", ";
    }
    return text + ")";
}
