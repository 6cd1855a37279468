// What a town is made of: elements that grow in stages, a button for each, and the hand that shows the first.
//
// Their screen says whether they take part in the building. Those of a finished town only show its last
// stages: the element entities belong to another town then.
#pragma once

#include "components/game_listeners.h"
#include "ecs/listener_entity.h"
#include "engine/render/particles.h"
#include "ui/controls/ui_button.h"

class GenericCityElement final : public Behaviour, public ICityElementLevelListener {
public:
    using Objects = std::vector<Ref<SceneObject>>;
    Objects Stages;       // one for each level, from the empty plot on
    Objects ExtraStages;  // change along with those, elsewhere in the town
    std::int32_t ElementIndex = 0;
    FIELDS(Behaviour, Stages, ExtraStages, ElementIndex)

    void beginBuilding();
    void showFinished();

    std::int32_t Level() const;
    bool IsMaxLevel() const { return Level() >= std::ssize(Stages) - 1; }
    void OnCityElementLevel(GameEntity& entity, std::int32_t level) override;

protected:
    void whenDestroyed() override;

private:
    void showStage(std::int32_t level);
    void AnimateStage(const Objects& stages, std::int32_t level);

    bool isListening_ = false;
    std::int32_t shownLevel_ = 0;
    std::vector<Tween> fades_;
};

class GenericCityButton final : public Behaviour {
public:
    struct Look : Record {
        std::shared_ptr<Sprite> Face;
        std::shared_ptr<TextStyle> Text;
        FIELDS(Record, Face, Text)
    };

    Ref<UiButton> Button;
    Ref<GenericCityElement> Target;
    Ref<UiGroup> CanvasGroup;
    Ref<SceneObject> Coin;
    RefOrNone<ParticleEmitter> UpgradeParticles;
    std::vector<Ref<UiImage>> LevelIcons;  // a pip for each upgrade
    Ease UpgradeAnimationColorCurve = Ease::OutQuad;
    Look Affordable, TooDear, Finished;
    FIELDS(Behaviour, Button, Target, CanvasGroup, Coin, UpgradeParticles, LevelIcons,
           UpgradeAnimationColorCurve, Affordable, TooDear, Finished)

    void beginBuilding();
    void freeze();  // it stays as it is, whatever the coins and the prices do
    void showFinished();

protected:
    void whenCreated() override { restingScale_ = object().localScale(); }
    void whenEnabled() override;
    void whenDestroyed() override;

private:
    void OnBalanceChanged(const std::string& currency, std::int32_t balance);
    void TryToUpgrade(UiButtonBase& button);
    void CheckButtonState(bool animate);
    void showPips(bool animate);
    void wear(const Look& look, std::string text);

    Vector3 restingScale_ = One;
    Tween bounce_, fade_;
};

// Until the first upgrade only one button answers, and the player is given the coins for it.
class CityBuildingTutorial final : public Behaviour,
                                   public IAnyCityElementLevelListener,
                                   public IAnyCityViewModeListener {
public:
    Ref<UiGroup> CanvasGroup;
    Ref<UiRect> Pointer;
    Ref<GenericCityButton> TargetElement;
    FIELDS(Behaviour, CanvasGroup, Pointer, TargetElement)

    void begin();
    void OnAnyCityElementLevel(GameEntity& entity, std::int32_t level) override;
    void OnAnyCityViewMode(GameEntity& entity, CityViewMode mode, std::int32_t index) override;

protected:
    void whenDestroyed() override { listener_.destroy(); }

private:
    ListenerEntity<GameEntity> listener_;
    Tween fadeIn_;
};

class CityHandTutorialAnimation final : public Behaviour {
public:
    Ref<UiRect> Hand;
    float TutorialTime = 0.7f, TutorialPause = 0.5f;  // seconds of one pulse, and between two
    FIELDS(Behaviour, Hand, TutorialTime, TutorialPause)

protected:
    void whenStarted() override;
};
