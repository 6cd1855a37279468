// The race's offer, its standings and its result. When their parts come in, their templates tell.
#pragma once

#include "features/meta/daily_race/race_bar.h"
#include "features/meta/league/contest_popup.h"

class DailyRaceStartPopupView final : public ContestPopupView {
public:
    Ref<UiLabel> DescriptionLabel, RewardLabel;
    Ref<UiButtonBase> FreeButton, RewardVideoButton, CancelButton;
    Ref<UiGroup> ButtonGroup;
    FIELDS(ContestPopupView, DescriptionLabel, RewardLabel, FreeButton, RewardVideoButton, CancelButton,
           ButtonGroup)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void AddListeners() override;

private:
    void OnFreeButtonClicked();
};

// One row of the standings.
class DailyRaceRankBarView final : public Behaviour {
public:
    Ref<UiGroup> Group;
    Ref<DailyRaceBadge> Badge;
    Ref<UiImage> RaceLevelSlider, Racer;
    Ref<UiLabel> NameLabel, LevelLabel, LevelDescLabel, RewardLabel;
    Ref<SceneObject> RewardNode, SelfArrow;
    std::vector<std::shared_ptr<Sprite>> RacerSprites;  // by id
    std::shared_ptr<Sprite> PlayerFill;
    FIELDS(Behaviour, Group, Badge, RaceLevelSlider, Racer, NameLabel, LevelLabel, LevelDescLabel,
           RewardLabel, RewardNode, SelfArrow, RacerSprites, PlayerFill)

    void show(const GameEntity& racer, std::int32_t place);
    void slideIn(TweenSequence& entrance, std::int32_t place);

private:
    float progress_ = 0;
};

class DailyRaceDetailPopupView final : public ContestPopupView {
public:
    Ref<UiLabel> DescLabel;
    std::vector<Ref<DailyRaceRankBarView>> Rows;  // five, from the top
    Ref<UiButtonBase> ContinueButton;
    FIELDS(ContestPopupView, DescLabel, Rows, ContinueButton)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void AddListeners() override;

protected:
    void enter(TweenSequence& entrance) override;
};

// A prize waits until it is collected: if this goes before that, it comes again.
class DailyRaceEndPopupView final : public ContestPopupView {
public:
    Ref<UiLabel> DescLabel, RewardLabel;
    Ref<SceneObject> GoodRewards, BadRewards, CoinIcon, LightImage;
    Ref<DailyRaceBadge> TrophyImage, BadgeImage;
    Ref<UiButtonBase> CollectButton, ContinueButton;
    Ref<UiGroup> RewardCanvasGroup;
    Vector2 RewardTargetPos;          // how far across the trophy and the coins come to stand
    std::vector<std::string> Suffix;  // by place: the key of what follows its number
    FIELDS(ContestPopupView, DescLabel, RewardLabel, GoodRewards, BadRewards, CoinIcon, LightImage,
           TrophyImage, BadgeImage, CollectButton, ContinueButton, RewardCanvasGroup, RewardTargetPos, Suffix)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void AddListeners() override;

protected:
    void enter(TweenSequence& entrance) override;

private:
    void OnCollectButtonClicked();
    void leave();

    bool hasPrize_ = false;
};
