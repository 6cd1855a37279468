// The bar that appears over whatever is on the screen when tokens are earned, counts them level by level
// while they fly into it, and fades away.
#pragma once

#include <deque>

#include "components/battle_pass_listeners.h"
#include "ecs/listener_entity.h"
#include "engine/canvas/ui_group.h"
#include "engine/scene/routine.h"
#include "features/meta/battle_pass/battle_pass_service.h"
#include "framework/helpers/tween_helpers.h"
#include "ui/controls/ui_image.h"
#include "ui/controls/ui_label.h"
#include "ui/views/zunder_view.h"

class BattlePassTokenUiView final : public Behaviour {
public:
    Ref<TextBox> MoneyText;
    Ref<Picture> Icon;
    Ref<UiLabel> LevelLabel;
    Vector3StartEndTweenConfiguration PopTweenConfiguration;
    FIELDS(Behaviour, MoneyText, Icon, LevelLabel, PopTweenConfiguration)

    void SetCurrentLevel(std::string level) { LevelLabel->SetStaticText(std::move(level)); }
    void SetCurrentToken(std::int32_t tokens);
    Tween Pop();
    // Counts up, and shows that level when it is done.
    Tween UpdateAmount(std::int32_t from, std::int32_t to, std::string level);

protected:
    void whenEnabled() override;
    void whenDisabled() override;

private:
    std::int32_t shown_ = 0;
    Tween counting_, pop_, pulse_;
    std::deque<ListenerEntity<GameEntity>> targets_;  // of the flying tokens, one for each pass
};

class BattlePassTokenScreenView final : public ZunderView, public IAnyBattlePassTokensAwardedListener {
public:
    float FadeDuration = 0.25f, TimeActive = 1;  // seconds
    Ref<UiGroup> CanvasGroup;
    Ref<BattlePassTokenUiView> Bar;
    std::string MaxLevelText;  // or its key
    FIELDS(ZunderView, FadeDuration, TimeActive, CanvasGroup, Bar, MaxLevelText)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void Unlink() override;
    void OnAnyBattlePassTokensAwarded(BattlePassEntity& award,
                                      const std::shared_ptr<BattlePassAwardSteps>& steps,
                                      std::int32_t tokens) override;

private:
    Routine AwardTokens(std::int32_t tokens);
    void prepare(const BattlePassTokenAwardLevelStep& step);
    Routine play(BattlePassTokenAwardLevelStep step);

    ListenerEntity<BattlePassEntity> listener_;
    BattlePassEntity* pass_ = nullptr;  // of the latest award
    std::deque<BattlePassTokenAwardLevelStep> pending_;
    std::int32_t mostParticles_ = 0;
    Routine playing_;
};
