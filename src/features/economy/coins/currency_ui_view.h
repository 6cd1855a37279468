// The coin counter: it counts up while coins fly to it, and gives a little as each one arrives.
//
// One with a group is unseen until it is shown or has something to count; one without is always there. Coins
// fly to the counter that became active last.
#pragma once

#include "components/game_listeners.h"
#include "ecs/listener_entity.h"
#include "engine/canvas/picture.h"
#include "engine/canvas/text_box.h"
#include "engine/canvas/ui_group.h"
#include "engine/scene/tween.h"

class CurrencyUiView final : public Behaviour, public IAnyFlyingParticleEndedListener {
public:
    Ref<TextBox> Amount;
    Ref<Picture> Icon;
    RefOrNone<UiGroup> Group;
    bool StaysVisibleAfterGain = true;

    void Visible(bool visible);
    void Show(float duration, float delay) { fade(true, duration, delay); }
    void Hide(float duration, float delay) { fade(false, duration, delay); }

    void OnAnyFlyingParticleEnded(GameEntity& entity) override;

    FIELDS(Behaviour, Amount, Icon, Group, StaysVisibleAfterGain)

protected:
    void whenCreated() override;
    void whenEnabled() override;
    void whenDisabled() override;

private:
    void OnBalanceChanged(const std::string& id, std::int32_t balance);
    float countingTime(std::int32_t balance) const;
    void show(std::int32_t value);
    void fade(bool visible, float duration, float delay);
    Vector2 place() const;

    ListenerEntity<GameEntity> listener_;
    std::int32_t shown_ = 0;
    bool isVisible_ = false;
    Tween counting_, fading_;
};
