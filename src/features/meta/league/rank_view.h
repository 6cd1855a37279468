// The ladder after a won level: rivals slide down past the player, one for each place that was gained.
//
// A promotion passes up to a thousand of them in two seconds. So no tweens move the rows: the view steps
// through as many places as the frame has time for, and the rows that leave below come back on top.
#pragma once

#include "engine/scene/template.h"
#include "features/meta/league/contest_popup.h"

class LeaderboardRankElementView final : public Behaviour {
public:
    Ref<UiImage> OpponentBackground, PlayerBackground, FlagImage;
    Ref<TextBox> RankLabel, NameLabel;
    std::shared_ptr<TextStyle> PlayerRankStyle;
    FIELDS(Behaviour, OpponentBackground, PlayerBackground, FlagImage, RankLabel, NameLabel, PlayerRankStyle)

    std::int32_t Rank() const { return rank_; }
    void SetRank(std::int32_t rank);
    void IncreaseRank() { SetRank(rank_ - 1); }
    void DecreaseRank() { SetRank(rank_ + 1); }
    void SetName(std::string name) { NameLabel->text(std::move(name)); }
    void SetFlagIcon(std::shared_ptr<Sprite> flag) { FlagImage->sprite(std::move(flag)); }
    void SetElement(std::int32_t rank, std::string name, std::shared_ptr<Sprite> flag);
    void setAsRival(std::int32_t rank, std::int32_t playersRank);  // for the whole week the same person
    void SetAsPlayer();

private:
    std::int32_t rank_ = 0;
};

class LeaderboardRankupPopupView final : public ContestPopupView,
                                         public IAnyLeaderboardCloseActivePanelsListener {
public:
    Ref<UiButtonBase> ContinueButton;
    std::vector<Ref<UiImage>> LeagueCupImages;
    std::vector<Ref<UiImage>> LowerCups, HigherCups;  // of the neighbouring leagues, the nearest first
    Ref<UiImage> LeagueRibbonImage, BlockSkinImage;
    Ref<UiLabel> LeagueLabel, MoveCounterLabel;
    Ref<SceneObject> MoveCounterHolder, LeaderboardElementContainer;
    TemplateOf<LeaderboardRankElementView> RowTemplate;
    std::int32_t RankElementCount = 7, LastElementCountToSlowdown = 5;
    float RankElementSpacing = 15;
    float LeaderboardRankMoveDuration = 2.25f, SlowdownDuration = 0.25f;  // seconds
    FIELDS(ContestPopupView, ContinueButton, LeagueCupImages, LowerCups, HigherCups, LeagueRibbonImage,
           BlockSkinImage, LeagueLabel, MoveCounterLabel, MoveCounterHolder, LeaderboardElementContainer,
           RowTemplate, RankElementCount, LastElementCountToSlowdown, RankElementSpacing,
           LeaderboardRankMoveDuration, SlowdownDuration)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void AddListeners() override;
    void OnAnyLeaderboardCloseActivePanels(GameEntity&) override { exit(); }

protected:
    void enter(TweenSequence& entrance) override;
    void eachStep() override;

private:
    using Row = LeaderboardRankElementView;

    void showLeague();
    void buildLadder(std::int32_t rank);
    void prepareScroll();
    void beginStep();
    void endStep();
    void endScroll();
    void placeRivals(float partOfStep);
    void settleRows();
    void exit();

    std::vector<Ref<Row>> rivals_;  // from the top slot down
    Ref<Row> player_, covered_;     // the row for which the player's stands in, until it is needed on top
    float pitch_ = 0;               // from one row to the next
    bool animates_ = false, promotes_ = false, isScrolling_ = false;
    std::int32_t gain_ = 0, stepsLeft_ = 0;
    float stepSeconds_ = 0, elapsed_ = 0;
};
