/*
 * Answers which modals are open from a group of entities that have a category and aren't flagged
 * as destroyed. Closing one only sets that flag, which takes it out of the group. Before Init
 * there is no group, and the questions find nothing.
 */
#include "ui/modal/modal_service.h"

#include "components/game.h"
#include "framework/services/timers.h"

void ModalService::Init(Contexts& contexts) {
    modals_ = &contexts.game.GetGroup(
        GameMatcher::AllOf(GameMatcher::ModalCategory()).NoneOf(GameMatcher::Destroyed()));
    TimerService::Instance().IsModalUiOpen = [this] { return HasAnyModalUi(); };
}

bool ModalService::HasAnyModalUi() const { return modals_ && modals_->count() > 0; }

// Each stack may have a top one. The first entity is only taken when no other is on top.
GameEntity* ModalService::GetTopModalEntity() const {
    if (!HasAnyModalUi()) return nullptr;
    const EntitySnapshot<GameEntity> all = modals_->GetEntities();
    for (std::size_t i = 1; i < all.size(); ++i) {
        if (all[i].isTopModal()) return &all[i];
    }
    return &all[0];
}

GameEntity* ModalService::find(std::optional<ModalCategory> category, bool (*fits)(IView*)) const {
    if (!modals_) return nullptr;
    for (GameEntity& entity : modals_->GetEntities()) {
        if (category && entity.modalCategory().Value != *category) continue;
        // An entity whose view isn't there yet can't be told by its type and is passed over.
        if (entity.hasView() && fits(entity.view().Value.get())) return &entity;
    }
    return nullptr;
}

void ModalService::close(GameEntity* entity) {
    if (entity) entity->isDestroyed(true);
}

void ModalService::CloseAllModals(ModalCategory category) const {
    if (!modals_) return;
    // The flag changes the group's membership, so the loop goes over a snapshot.
    for (GameEntity& entity : modals_->GetEntities()) {
        if (entity.modalCategory().Value == category) entity.isDestroyed(true);
    }
}
