// A running race outside its popups: the bar with its five racers, the entry on the map, the time left.
#pragma once

#include "ecs/listener_entity.h"
#include "features/modes/saga_map/map_entry.h"
#include "ui/screens/game_ui_view.h"

// A medal, and the number of its place on it.
class DailyRaceBadge final : public Behaviour {
public:
    Ref<UiImage> Image;
    Ref<TextBox> Number;
    std::vector<std::shared_ptr<Sprite>> RankSprites;  // by place
    FIELDS(Behaviour, Image, Number, RankSprites)

    void show(std::int32_t place);  // from 0
};

class DailyRaceBar final : public Behaviour {
public:
    Ref<UiLabel> RewardLabel;
    Ref<UiRect> PlayerNode;
    Ref<DailyRaceBadge> PlayerImage;
    // Taken from the last place up.
    std::vector<Ref<UiRect>> OtherPlayersNode;
    std::vector<Ref<DailyRaceBadge>> OtherPlayerImages;
    std::vector<Ref<UiImage>> OtherPlayerSnakes;
    std::vector<std::shared_ptr<Sprite>> RacerSprites;  // by id
    Vector2 BarLength;                                  // where the track begins and where it ends
    float RankOffset = 0;                               // keeps racers with as many levels apart
    FIELDS(Behaviour, RewardLabel, PlayerNode, PlayerImage, OtherPlayersNode, OtherPlayerImages,
           OtherPlayerSnakes, RacerSprites, BarLength, RankOffset)

    void UpdateRank();

private:
    void move(UiRect& marker, DailyRaceBadge& badge, const GameEntity& racer);
};

class DailyRaceBarView final : public DefaultGameUiView,
                               public IAnyDailyRaceNeedUpdateListener,
                               public IDailyRaceHighOffsetListener {
public:
    Ref<::DailyRaceBar> DailyRaceBar;
    Ref<UiGroup> CanvasGroup;
    Ref<UiButtonBase> Button, ButtonInLevel;
    Ref<DailyRaceBadge> PlaceInLevel;
    Ref<UiLabel> TimeLabel;
    FIELDS(DefaultGameUiView, DailyRaceBar, CanvasGroup, Button, ButtonInLevel, PlaceInLevel, TimeLabel)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnAnyDailyRaceNeedUpdate(GameEntity& entity) override;
    void OnDailyRaceHighOffset(GameEntity& entity, float value) override;

protected:
    void whenCreated() override;
    void eachStep() override;
    bool IsVisible() const override;
    void UpdateVisible() override;

private:
    bool isInPlace() const;
    void showPlaces();

    Tween fade_;
    float untilTick_ = 0;  // seconds
};

class DailyRaceButton final : public MapEntry, public IAnyLevelCompleteListener {
public:
    Ref<DailyRaceBadge> BadgeImage;
    FIELDS(MapEntry, BadgeImage)

    void OnAnyLevelComplete(GameEntity& entity) override;

protected:
    void whenCreated() override;
    void whenDestroyed() override { listener_.destroy(); }
    bool isShown() const override;
    void update() override;
    void open() override;

private:
    ListenerEntity<GameEntity> listener_;
};

// What is left of the race.
class DailyRaceTimer final : public Behaviour {
public:
    Ref<UiLabel> Timer;
    FIELDS(Behaviour, Timer)

protected:
    void whenEnabled() override { show(); }
    void eachStep() override;

private:
    void show();
};
