// When the booster bar is there, and the words that appear above it.
#pragma once

#include "components/game_listeners.h"
#include "ecs/listener_entity.h"
#include "engine/scene/tween.h"
#include "features/economy/rewards/booster_service.h"
#include "ui/controls/ui_label.h"

// The bar of a special level: there while one is played.
class BoostersContainerView : public Behaviour,
                              public IAnyLevelTypeListener,
                              public IAnyLevelTypeRemovedListener {
public:
    FIELDS(Behaviour)

    void OnAnyLevelType(GameEntity&, const std::string&) final { RefreshVisibility(); }
    void OnAnyLevelTypeRemoved(GameEntity&) final { RefreshVisibility(); }

protected:
    void whenCreated() override;
    virtual bool suitsLevel() const { return true; }

private:
    void RefreshVisibility();

    ListenerEntity<GameEntity> listener_;
};

// That of normal levels, which spares the first ones.
class BoostersMainContainerView final : public BoostersContainerView {
public:
    FIELDS(BoostersContainerView)

protected:
    bool suitsLevel() const override;
};

// Names a booster and says in a word what to do with it, until the next touch.
class BoosterTutorialBubbleView final : public Behaviour {
public:
    Ref<UiLabel> Name, Description;
    FIELDS(Behaviour, Name, Description)

    void Setup(BoosterType type);

protected:
    void eachStep() override;

private:
    Tween opening_;
    bool isListening_ = false;
};
