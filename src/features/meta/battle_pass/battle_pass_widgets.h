// Small parts that the pass's screens share, and its button on the map.
#pragma once

#include "components/battle_pass_listeners.h"
#include "ecs/listener_entity.h"
#include "features/meta/battle_pass/battle_pass_config.h"
#include "features/modes/saga_map/map_entry.h"

// The pass that a screen or popup was opened for; none, with a line in the log, when it wasn't told.
BattlePassEntity* bridgedPass(const GameEntity& view, std::string_view viewName);

// Hears of one pass from its setup on, also while it is hidden.
class BattlePassWidget : public Behaviour {
public:
    FIELDS(Behaviour)

protected:
    BattlePassEntity& watch(BattlePassEntity& pass);  // the entity to listen on
    void whenDestroyed() override { listener_.destroy(); }

    BattlePassEntity* pass_ = nullptr;

private:
    ListenerEntity<BattlePassEntity> listener_;
};

class BattlePassTimer : public BattlePassWidget {
public:
    Ref<TextBox> TimeRemaining;
    RefOrNone<SceneObject> BackgroundNormal, BackgroundUrgent;
    FIELDS(BattlePassWidget, TimeRemaining, BackgroundNormal, BackgroundUrgent)

protected:
    void show(const std::string& time, bool isUrgent);
};

class BattlePassButtonCountdown final : public BattlePassTimer,
                                        public IAnyBattlePassCountdownListener,
                                        public IAnyBattlePassActiveRemovedListener {
public:
    void Setup(BattlePassEntity& pass);
    void OnAnyBattlePassCountdown(BattlePassEntity& pass, double seconds) override;
    void OnAnyBattlePassActiveRemoved(BattlePassEntity& pass) override { OnAnyBattlePassCountdown(pass, 0); }
    FIELDS(BattlePassTimer)
};

class BattlePassTokensBoosterCountdown final : public BattlePassTimer,
                                               public IAnyBattlePassTokensBoosterCountdownListener {
public:
    void Setup(BattlePassEntity& pass);
    void OnAnyBattlePassTokensBoosterCountdown(BattlePassEntity& pass, double seconds) override;
    FIELDS(BattlePassTimer)
};

// "x2" while a booster runs. One that is forced to stay shows what a booster would bring.
class BattlePassTokensBoosterTag final : public BattlePassWidget,
                                         public IAnyBattlePassTokensBoosterListener,
                                         public IAnyBattlePassTokensBoosterRemovedListener {
public:
    Ref<TextBox> MultiplierText;
    bool ForceActive = false;
    FIELDS(BattlePassWidget, MultiplierText, ForceActive)

    void Setup(BattlePassEntity& pass);
    void OnAnyBattlePassTokensBooster(BattlePassEntity&, std::int32_t) override { Refresh(); }
    void OnAnyBattlePassTokensBoosterRemoved(BattlePassEntity&) override { Refresh(); }

private:
    void Refresh();
};

class BattlePassTokensBoosterActiveTooltip final : public Behaviour {
public:
    Ref<UiButtonBase> CloseButton;
    Ref<TextBox> MultiplierText;
    FIELDS(Behaviour, CloseButton, MultiplierText)

    void Setup(BattlePassEntity& pass) { pass_ = &pass; }

protected:
    void whenCreated() override;
    void whenEnabled() override;

private:
    BattlePassEntity* pass_ = nullptr;
};

// The tokens of the level that is played for.
class BattlePassProgressView final : public Behaviour {
public:
    Ref<Picture> TokenIcon, ProgressImage, LevelShineIcon;
    Ref<UiLabel> ProgressLabel, LevelLabel;
    FIELDS(Behaviour, TokenIcon, ProgressImage, LevelShineIcon, ProgressLabel, LevelLabel)

    void Setup(const BattlePassEntity& pass);
    void SetShineActive(bool active) { LevelShineIcon->object().active(active); }

private:
    void SetProgress(std::int32_t current, std::int32_t target);
};

class BattlePassShineEffect final : public Behaviour {
public:
    float RotationSpeedPerSec = 1;  // degrees
    RefOrNone<SceneObject> Target;  // or its own object
    FIELDS(Behaviour, RotationSpeedPerSec, Target)

protected:
    void eachStep() override;
};

class BattlePassButton final : public MapEntry {
public:
    std::shared_ptr<BattlePassIdReference> BattlePassId;
    Ref<UiAnimation> Notification;
    Ref<BattlePassButtonCountdown> Countdown;
    Ref<BattlePassTokensBoosterTag> TokensBoosterTag;
    Ref<SceneObject> NewIconContainer;
    std::shared_ptr<Sprite> ActiveTokensBoosterIconOverride;
    bool StandsInForMap = false;  // beside the board, while the map is switched off
    FIELDS(MapEntry, BattlePassId, Notification, Countdown, TokensBoosterTag, NewIconContainer,
           ActiveTokensBoosterIconOverride, StandsInForMap)

protected:
    bool isShown() const override;
    void update() override;
    void open() override;

private:
    BattlePassEntity* findPass() const;

    BattlePassEntity* pass_ = nullptr;  // from its first showing on
    std::shared_ptr<Sprite> defaultIcon_;
};
