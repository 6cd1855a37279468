// The end of a promotion: what the new league pays jumps in, is paid, and only then is the player promoted.
// A popup that goes before that has changed nothing.
#pragma once

#include "engine/scene/template.h"
#include "features/meta/league/contest_popup.h"
#include "features/meta/league/league_service.h"

// Shows one reward, and pays it.
class LeaderboardRewardIconView final : public Behaviour {
public:
    Ref<UiRect> Inside;  // the part that jumps
    Ref<SceneObject> RewardAmountContainer;
    Ref<UiLabel> RewardAmountLabel, RewardNameLabel;
    Ref<UiImage> RewardIcon, Flare;
    std::shared_ptr<Sprite> CoinRewardIcon, PuzzleRewardIcon;
    std::string CoinRewardNameLocalizationKey, PuzzleRewardNameLocalizationKey;
    FIELDS(Behaviour, Inside, RewardAmountContainer, RewardAmountLabel, RewardNameLabel, RewardIcon, Flare,
           CoinRewardIcon, PuzzleRewardIcon, CoinRewardNameLocalizationKey, PuzzleRewardNameLocalizationKey)

    void Setup(LeaderboardReward reward);
    void PrepareAnimation();
    Tween ShowAnimation();
    void ClaimReward(bool shouldClaimCurrencyReward);

private:
    void show(std::shared_ptr<Sprite> icon, const std::string& nameKey);
    void ClaimCurrencyReward();
    void ClaimSkinReward();

    LeaderboardReward reward_;
};

// One icon for each reward.
class LeaderboardRewardGroupView final : public Behaviour {
public:
    TemplateOf<LeaderboardRewardIconView> CurrencyTemplate, PuzzleTemplate, SkinTemplate;
    Ref<SceneObject> Container;
    RefOrNone<LeaderboardRewardIconView> CustomReward;  // shows a reward of any other type itself
    FIELDS(Behaviour, CurrencyTemplate, PuzzleTemplate, SkinTemplate, Container, CustomReward)

    void Setup(const std::vector<LeaderboardReward>& rewards);
    void PrepareAnimation();
    void ShowAnimation(std::function<void()> onComplete);
    void ClaimReward(bool shouldClaimCurrencyReward);

private:
    LeaderboardRewardIconView* viewFor(LeaderboardRewardType type) const;

    std::vector<Ref<LeaderboardRewardIconView>> views_;
};

class LeaderboardRewardPopup : public ContestPopupView {
public:
    Ref<LeaderboardRewardGroupView> RewardView;
    Ref<UiLabel> LeagueLabel;
    Ref<UiImage> CupImage;
    Ref<UiButtonBase> ContinueButton;
    Ref<UiGroup> ContinueButtonCanvasGroup;
    bool ShouldClaimCurrencyReward = true;
    FIELDS(ContestPopupView, RewardView, LeagueLabel, CupImage, ContinueButton, ContinueButtonCanvasGroup,
           ShouldClaimCurrencyReward)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void AddListeners() override;
    void OnDestroyed(GameEntity& entity) override;

protected:
    static constexpr std::int32_t SkinFallback = 1000;  // coins, when there is no skin left to win

    // This game has no puzzles to collect, and one currency.
    virtual LeaderboardReward GetRandomPuzzlePiece(LeaderboardReward fallback) { return fallback; }
    virtual std::string GetCurrencyId() { return {}; }

    void enter(TweenSequence& entrance) override;

private:
    void SetupRewards();
    void AfterAnimation();
    void addToWeeksTotals();
};
