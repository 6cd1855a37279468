// The weekly league. There is no server and there are no rivals: every snake that leaves the board brings the
// player's rank from about 1000 towards 100, where the next league begins. A new week begins in Bronze.
#pragma once

#include "ecs/systems.h"

// The league for any game, which may replace four of its steps.
class LeaderboardFeature : public Feature {
public:
    void addSystems();  // no constructor could reach the replaced steps

protected:
    virtual void AddCheckLeaderboardIsReadyToLeagueUpSystem();
    virtual void AddUpdateLeaderboardMoveAmountSystem();
    virtual void AddLeaderboardShowOnLevelCompleteSystem();
    virtual void AddLeaderboardShowRewardPopupSystem();
};

// Here a move is a snake that leaves, and a promotion is earned in the middle of a level.
class CustomLeaderboardFeature final : public LeaderboardFeature {
public:
    CustomLeaderboardFeature();

protected:
    void AddCheckLeaderboardIsReadyToLeagueUpSystem() override {}
    void AddUpdateLeaderboardMoveAmountSystem() override;
};

// Everything that the league keeps between two runs.
class LeaderboardSavesFeature final : public Feature {
public:
    LeaderboardSavesFeature();
};
