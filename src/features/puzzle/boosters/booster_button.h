// One slot of the booster bar: locked until its level, then with the number that the player owns, or with
// what more would cost. A kind introduces itself the first time its slot is seen open.
//
// The bar is hidden while popups are open, so the slot catches up whenever it is shown again.
#pragma once

#include "components/coilvane_listeners.h"
#include "components/game_listeners.h"
#include "ecs/listener_entity.h"
#include "engine/scene/checked_content.h"
#include "features/economy/rewards/booster_service.h"
#include "ui/controls/ui_button.h"

class BoosterButton final : public Behaviour,
                            public CheckedContent,
                            public IAnyBoosterCountListener,
                            public IAnySnakeWingsReadyListener,
                            public IAnySnakeWingsReadyRemovedListener,
                            public IAnyLevelTypeListener {
public:
    BoosterType Type = BoosterType::Wings;
    std::int32_t Index = 0;  // in the settings' lists
    bool Unlockable = true;  // false: never locked
    Ref<SceneObject> UnlockedContainer, LockedContainer, CountContainer, CostContainer, RvContainer;
    Ref<UiButtonBase> Button;
    Ref<UiImage> Icon, Highlight;
    Ref<UiLabel> Count, CostLabel, LevelLockLabel;
    FIELDS(Behaviour, Type, Index, Unlockable, UnlockedContainer, LockedContainer, CountContainer,
           CostContainer, RvContainer, Button, Icon, Highlight, Count, CostLabel, LevelLockLabel)

    std::vector<std::string> faults() const override;
    void OnAnyBoosterCount(CoilvaneEntity& entity, std::int32_t value) override;
    void OnAnySnakeWingsReady(CoilvaneEntity&) override { CheckHighlight(); }
    void OnAnySnakeWingsReadyRemoved(CoilvaneEntity&) override { CheckHighlight(); }
    void OnAnyLevelType(GameEntity&, const std::string&) override { fitToLevel(); }

protected:
    void whenCreated() override;
    void whenEnabled() override;
    void whenDisabled() override;

private:
    std::int32_t ofSlot(const std::vector<std::int32_t>& list) const { return list.at(std::size_t(Index)); }
    std::int32_t Cost() const;  // of one purchase

    void fitToLevel();
    void RefreshVisibleLocks();
    void introduce();
    void showCount(std::int32_t count);
    void playArrival();
    void CheckHighlight();

    void OnClick(UiButtonBase& button);
    void use();
    void offerForCoins() const;
    void offerForVideo();

    ListenerEntity<GameEntity> gameListener_;
    ListenerEntity<CoilvaneEntity> boardListener_;
    Ref<SceneObject> description_;  // while the wings are ready
    bool activated_ = false;        // pressed or refilled, and the count hasn't followed yet
    std::int32_t lastValue_ = 0;
};
