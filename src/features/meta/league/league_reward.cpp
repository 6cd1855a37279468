/*
 * Works out what a promotion pays, shows it and pays it. Linking the popup draws the rewards once
 * and stores them as the game's reward result; the entrance builds one icon for each from that
 * result, and the week's totals are later added up from it too. Payment waits until the last icon
 * has finished its animation. Until then the current league is still the old one, and reports,
 * tracking and the totals rely on that. The result is removed when the popup is destroyed.
 */
#include "features/meta/league/league_reward.h"

#include "components/game.h"
#include "engine/base/preferences.h"
#include "features/economy/coins/currency.h"
#include "features/shared/skins/skin_service.h"
#include "framework/helpers/random_service.h"
#include "framework/helpers/text_helpers.h"

// Names the league that the player is leaving, since the current league has not changed yet while
// the popup pays and reports.
static std::string leagueInReports() { return lowerCase(nameOf(LeaderboardService::currentLeague())); }

// --- one reward ---

void LeaderboardRewardIconView::Setup(LeaderboardReward reward) {
    // Stored before the switch, because show reads the type and amount from reward_, and
    // ClaimReward pays from it later.
    reward_ = std::move(reward);
    switch (reward_.RewardType) {
        // Leaves the view as it was laid out in the scene.
        case LeaderboardRewardType::None: return;
        case LeaderboardRewardType::Currency: return show(CoinRewardIcon, CoinRewardNameLocalizationKey);
        case LeaderboardRewardType::Puzzle: return show(PuzzleRewardIcon, PuzzleRewardNameLocalizationKey);
        case LeaderboardRewardType::Skin:
            return show(SkinService::find(reward_.Id)->skinData().Value->Icon, "League.Reward.Skin");
    }
}

void LeaderboardRewardIconView::show(std::shared_ptr<Sprite> icon, const std::string& nameKey) {
    RewardIcon->sprite(std::move(icon));
    RewardNameLabel->SetLocalizedText(nameKey);
    // The amount is shown for coins alone. A skin also carries an amount, 1, but its "x1" stays
    // hidden.
    RewardAmountContainer->active(reward_.RewardType == LeaderboardRewardType::Currency);
    RewardAmountLabel->SetStaticText(format("x{0}", reward_.Amount));
}

// Has to run before ShowAnimation, which grows the icon from zero. Without it the icon would stand
// at full size until the first tween starts at 0.2 seconds.
void LeaderboardRewardIconView::PrepareAnimation() {
    Inside->object().localScale({});
    Flare->alpha(0);
}

Tween LeaderboardRewardIconView::ShowAnimation() {
    // The looping spin is kept out of the returned sequence, because the payment waits for that
    // sequence to complete.
    Tween::spin(Flare, {0, 0, 360}, 5).ease(Ease::Linear).loops();
    // The icon grows from 0.2 to 0.7 seconds, and meanwhile rises by 80 until 0.4 and falls back
    // by 0.6. The sequence therefore ends at 0.7 seconds.
    return TweenSequence(this)
        .insert(0.2f, Tween::scale(Inside, 1, 0.5f))
        .insert(0.2f, Tween::fade(Flare, 1, 0.3f))
        .insert(0.2f, Tween::moveAnchored(Inside, {0, 80}, 0.2f).ease(Ease::OutQuad))
        .insert(0.4f, Tween::moveAnchored(Inside, {0, 0}, 0.2f).ease(Ease::InQuad));
}

// A skin is unlocked whatever the argument says; the argument holds back coins only. Other types
// pay nothing here.
void LeaderboardRewardIconView::ClaimReward(bool shouldClaimCurrencyReward) {
    if (reward_.RewardType == LeaderboardRewardType::Skin) ClaimSkinReward();
    if (reward_.RewardType == LeaderboardRewardType::Currency && shouldClaimCurrencyReward)
        ClaimCurrencyReward();
}

void LeaderboardRewardIconView::ClaimCurrencyReward() {
    payAndReport(reward_.Amount, RewardIcon->object().position().xy(), "dozazav_" + leagueInReports(), "",
                 "coins");
}

void LeaderboardRewardIconView::ClaimSkinReward() {
    GameEntity& skin = *SkinService::find(reward_.Id);
    // The skin may have been drawn from the pool of another unlock type. It is marked as a league
    // skin before the unlock, so the unlock already sees the new type.
    skin.skinData().Value->UnlockType = SkinUnlockType::Leaderboard;
    SkinService::unlock(skin);
}

// --- all of them ---

LeaderboardRewardIconView* LeaderboardRewardGroupView::viewFor(LeaderboardRewardType type) const {
    // Each call for one of the three known types creates a new view in the container, so call it
    // once for each reward. Other types share CustomReward, which may be absent and then gives
    // null.
    switch (type) {
        case LeaderboardRewardType::Currency: return &CurrencyTemplate.instantiate(Container.get());
        case LeaderboardRewardType::Puzzle: return &PuzzleTemplate.instantiate(Container.get());
        case LeaderboardRewardType::Skin: return &SkinTemplate.instantiate(Container.get());
        default: return CustomReward.get();
    }
}

void LeaderboardRewardGroupView::Setup(const std::vector<LeaderboardReward>& rewards) {
    for (const LeaderboardReward& reward : rewards) {
        LeaderboardRewardIconView* view = viewFor(reward.RewardType);
        // A reward without a view is left out of views_, and so is neither animated nor claimed.
        if (!view) continue;
        view->Setup(reward);
        views_.push_back(view);
    }
}

void LeaderboardRewardGroupView::PrepareAnimation() {
    for (const auto& view : views_) view->PrepareAnimation();
}

void LeaderboardRewardGroupView::ShowAnimation(std::function<void()> onComplete) {
    // The callbacks outlive this call, so they share a counter on the heap. With three views it
    // goes 3, 2, 1, 0, and onComplete runs once, after the slowest. An empty group would not call
    // onComplete; SetupRewards prevents that by always adding a coin entry.
    const auto running = std::make_shared<std::size_t>(views_.size());
    for (const auto& view : views_) {
        view->ShowAnimation().whenCompleted([running, onComplete] {
            if (--*running == 0) onComplete();
        });
    }
}

void LeaderboardRewardGroupView::ClaimReward(bool shouldClaimCurrencyReward) {
    for (const auto& view : views_) view->ClaimReward(shouldClaimCurrencyReward);
}

// --- the popup ---

void LeaderboardRewardPopup::Link(Contexts& contexts, GameEntity& entity) {
    ContestPopupView::Link(contexts, entity);
    const LeaderboardLeagueType next = DozAzavService::GetNextLeaderboardLeagueType();
    LeagueLabel->SetStaticText(LeaderboardService::heading(next));
    CupImage->sprite(LeaderboardService::GetLeagueSpecification(next).CupSprite);
    // Must come before enter, which reads the stored result without checking that it exists.
    SetupRewards();
    LeaderboardService::report(leagueInReports() + "_levelup");
}

// Gives null both when the league names no unlock type and when no skin of that type is still
// locked. The caller pays coins instead in either case.
static std::shared_ptr<SkinData> drawSkin(const TrevandReward& special) {
    const std::optional<SkinUnlockType> unlockType = special.unlockType();
    if (!unlockType) return nullptr;
    const SkinService::Skins locked = SkinService::GetLockedSkins(*unlockType);
    return locked.empty() ? nullptr : RandomService::Game.pick(locked);
}

void LeaderboardRewardPopup::SetupRewards() {
    // Needs a current league below the highest. The leagues popup checks this before it starts a
    // promotion.
    const auto next = LeaderboardLeagueType(std::int32_t(LeaderboardService::currentLeague()) + 1);
    const LeaderboardLeagueAttributes league = Configs::Leaderboard->attributesOf(next);
    const std::string location = "leaderboard_" + leagueInReports();
    const auto rewards = std::make_shared<std::vector<LeaderboardReward>>();
    // Grows by SkinFallback when no skin can be drawn: a league that pays 500 coins then pays
    // 1500.
    std::int32_t coins = league.CoinRewardAmount;

    if (league.SpecialReward.RewardType == LeaderboardRewardType::Skin) {
        if (const std::shared_ptr<SkinData> skin = drawSkin(league.SpecialReward))
            rewards->push_back({LeaderboardRewardType::Skin, skin->Id, 1});
        else
            coins += SkinFallback;
    }
    // Skipped when there are neither coins nor a skin, so that a puzzle piece on its own can set
    // its own tracking below.
    if (coins > 0 || !rewards->empty())
        game().ReplaceLeaderboardRewardTracking("leaderboard", location, location, "specific");
    if (league.SpecialReward.RewardType == LeaderboardRewardType::Puzzle) {
        const LeaderboardReward piece = GetRandomPuzzlePiece({});
        // The base GetRandomPuzzlePiece just hands back the default reward passed in, so the type
        // tells whether a piece was really drawn.
        if (piece.RewardType == LeaderboardRewardType::Puzzle) {
            rewards->push_back(piece);
            // With coins in the result, the tracking set above stays in place.
            if (coins <= 0) game().ReplaceLeaderboardRewardTracking(location, "", "", "specific");
        }
    }
    // Added even when coins is zero. The result is then not empty, and the animation has at least
    // one view whose end can trigger the payment.
    rewards->push_back({LeaderboardRewardType::Currency, GetCurrencyId(), coins});
    game().ReplaceLeaderboardRewardResult(rewards);
}

void LeaderboardRewardPopup::enter(TweenSequence& entrance) {
    RewardView->Setup(*game().leaderboardRewardResult().Value);
    RewardView->PrepareAnimation();
    ContinueButtonCanvasGroup->alpha(0);
    // The button stays out of use until AfterAnimation brings it in, so it cannot close the popup
    // before the rewards are paid.
    ContinueButtonCanvasGroup->interactable(false);
    entrance.call([this] { RewardView->ShowAnimation(whileOpen([this] { AfterAnimation(); })); });
}

void LeaderboardRewardPopup::AfterAnimation() {
    // Payment and totals come before the promotion is recorded, since both still read the old
    // league.
    RewardView->ClaimReward(ShouldClaimCurrencyReward);
    addToWeeksTotals();
    game().isLeaderboardReadyToLeagueUp(false);
    game().isLeaderboardLeagueUpped(true);
    // The rules promote in the next frame. A kill before that must not find the promotion still due.
    Preferences::setInt(LeaderboardService::LeagueKey,
                        std::int32_t(DozAzavService::GetNextLeaderboardLeagueType()));
    // The new league starts from the default rank. It is written beside the league, so a restart
    // does not pair the new league with the old rank.
    Preferences::setInt(LeaderboardService::RankKey, LeaderboardService::DefaultRank);

    EntranceStep button;
    button.Part = ContinueButtonCanvasGroup;
    button.At = 0.2f;
    // The button can be pressed as soon as it begins to appear, not after its entrance has ended.
    button.UsableAt = button.At;
    TweenSequence sequence(this);
    Entrance->Add(sequence, button);
}

void LeaderboardRewardPopup::addToWeeksTotals() {
    // A copy, so the totals held by the game stay untouched until the new ones replace them as a
    // whole.
    LeaderboardClaimedRewards totals = *game().leaderboardWeeklyClaimStatus().ClaimedRewards;
    for (const LeaderboardReward& reward : *game().leaderboardRewardResult().Value) {
        if (reward.RewardType == LeaderboardRewardType::Currency) totals.CoinAmount += reward.Amount;
        if (reward.RewardType == LeaderboardRewardType::Puzzle) ++totals.PuzzlePieces;
        // Only the first skin of the week is kept. A later one is still unlocked but does not
        // replace it in the summary.
        if (reward.RewardType == LeaderboardRewardType::Skin && totals.SkinId.empty())
            totals.SkinId = reward.Id;
    }
    // Records the league just reached as the last one paid: leaving league 2 stores 3.
    game().ReplaceLeaderboardWeeklyClaimStatus(std::make_shared<LeaderboardClaimedRewards>(totals),
                                               std::int32_t(LeaderboardService::currentLeague()) + 1);
}

void LeaderboardRewardPopup::AddListeners() {
    on(*ContinueButton, [this] {
        // An open leagues popup listens for this flag and closes itself.
        game().isLeaderboardCloseActivePanels(true);
        Close();
    });
}

void LeaderboardRewardPopup::OnDestroyed(GameEntity& entity) {
    // Runs however the popup ends. The check covers a popup that goes before a result was stored.
    if (game().hasLeaderboardRewardResult()) game().RemoveLeaderboardRewardResult();
    ContestPopupView::OnDestroyed(entity);
}
