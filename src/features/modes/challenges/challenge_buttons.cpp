/*
 * Keeps the menu's challenge buttons in step with the game. The opening buttons refresh when they
 * are enabled and when the gold balance changes, and the Coilvane one also on level events, since
 * these decide whether it is visible at all. The group button stores no challenge: it looks up the
 * next one each frame to draw it, and once more on a click to act on it.
 */
#include "features/modes/challenges/challenge_buttons.h"

#include "features/economy/coins/currency.h"
#include "features/modes/challenges/challenge_config.h"
#include "features/modes/challenges/challenge_flow.h"
#include "features/modes/challenges/challenges_service.h"
#include "features/shared/levels/unlock_service.h"
#include "features/shared/settings/coilvane_config.h"
#include "framework/saving/wallet.h"
#include "framework/text/localization.h"

namespace {

// The challenge to turn to in the current difficulty, with its place counted from 1: position 4
// gives number 5. It is empty when there is none or the difficulty is locked, so callers test the
// pointer first.
struct NextChallenge {
    GameEntity* challenge = nullptr;
    std::int32_t number = 0;

    static NextChallenge find() {
        const ChallengeDifficulty difficulty = ChallengesService::currentDifficulty();
        const ChallengesService::Challenges all = ChallengesService::inOrder(difficulty);
        const std::optional<std::size_t> position = ChallengesService::nextAmong(all);
        if (!position || ChallengesService::isLocked(difficulty)) return {};
        return {all[*position], std::int32_t(*position) + 1};
    }
};

}  // namespace

void OpenChallengesButton::whenCreated() {
    Button->AddClickListener([](UiButtonBase&) { ChallengeFlow::openScreen(); });
    Wallet::Instance().OnBalanceChanged += {this, &OpenChallengesButton::OnBalanceChanged};
}

void OpenChallengesButton::whenDestroyed() {
    // The wallet is shared and would otherwise go on calling a button that no longer exists.
    Wallet::Instance().OnBalanceChanged -= {this, &OpenChallengesButton::OnBalanceChanged};
}

void OpenChallengesButton::OnBalanceChanged(const std::string& currency, std::int32_t) {
    if (currency == CurrencyService::GoldCurrencyId) refresh();
}

void OpenChallengesButton::refresh() { Notification->Toggle(ChallengesService::AnyChallengeAffordable()); }

void CoilvaneOpenChallengesButton::whenCreated() {
    OpenChallengesButton::whenCreated();
    // Both listeners end in refresh, which can show the button again after it has hidden itself.
    listener_.create(game()).AddAnyStartLevelListener(*this);
    listener_->AddAnyCompletedLevelsListener(*this);
}

void CoilvaneOpenChallengesButton::refresh() {
    // The unlock level is compared only once the game has its completed levels.
    const bool isReached = game().hasCompletedLevels() &&
                           UnlockService::UnlockLevel() >= Configs::Coilvane->ChallengeEnableLevel;
    object().active(isReached && Configs::Challenge->ChallengeInMainMenuEnabled);
    if (object().active()) OpenChallengesButton::refresh();
}

// --- the next challenge ---

void ChallengeGroupButtonView::eachLateStep() {
    const NextChallenge next = NextChallenge::find();
    if (Parent) Parent->active(next.challenge != nullptr);
    if (next.challenge) show(*next.challenge, next.number);
}

void ChallengeGroupButtonView::show(const GameEntity& challenge, std::int32_t number) {
    using State = ChallengeState;
    const State state = challenge.challengeState().Value;
    const std::int32_t cost = challenge.challengeCosts().Value,
                       level = challenge.challengeUnlockLevel().Value;
    const bool isHard = challenge.challengeLevel().Difficulty == ChallengeDifficulty::Hard;
    const bool isClosed = state == State::Unavailable || state == State::Available,
               isLost = state == State::Failed;
    // A normal challenge that needs level 20 shows that level to a player at 12. At 25, if it is
    // still unavailable, it shows its price in the inactive colour instead. A hard one has no
    // level to wait for and shows its own text as long as it is unavailable.
    const bool isAhead = state == State::Unavailable && (isHard || UnlockService::UnlockLevel() < level);
    // Unlocked and failed challenges can be acted on at no price in coins; an available one needs
    // its full cost in the purse.
    const bool canAct =
        !isClosed || (state == State::Available && ChallengesService::IsChallengeAffordable(cost));

    LevelLabel->SetStaticText(Localization::ChallengeGroupVariantLevel(toText(number)));
    Reach->SetStaticText(isHard ? Localization::ChallengeGroupVariantReachHard(toText(number))
                                : Localization::ChallengeGroupVariantReach(toText(level)));
    CoinCostLabel->SetStaticText(toText(challenge.challengeReward().Value));
    CoinCostLabelOnButton->SetStaticText(toText(cost));
    Frame->sprite(isLost ? Failed : Normal);
    Button->color(!canAct ? ButtonInactive : isPressed_ ? ButtonActiveClick : ButtonActive);

    Reach->object().active(isAhead);
    // Starting an unlocked challenge has nothing at stake; the other states count as much.
    stake_ = state == State::Unlocked ? Stake::Nothing : Stake::Much;
    CoinParentOnButton->active(isClosed && !isAhead);
    CoinParent->active(!isClosed);
    for (const Ref<SceneObject>& part : {NewChallengeLabel, Locked}) part->active(isClosed);
    for (const Ref<SceneObject>& part : {PlayButton, Unlocked}) part->active(state == State::Unlocked);
    for (const Ref<SceneObject>& part : {FailedLabel, Smiley}) part->active(isLost);
    // A retry is marked either as costing a life or as costing a video, depending on the
    // configuration, so the two are not shown together.
    RetryParent->active(isLost && Configs::Challenge->LivesEnabled);
    RetryRewardedVideo->active(isLost && !Configs::Challenge->LivesEnabled);
}

void ChallengeGroupButtonView::OnPointerClick(const PointerEvent&) {
    GameEntity* challenge = NextChallenge::find().challenge;
    // This view takes raw pointer events, so it has to ask for itself whether the group around it
    // accepts input.
    if (!challenge || !UiGroup::allowsControls(object())) return;
    // Set before the state is looked at, so a click on an unavailable challenge is noted too.
    game().hasChallengeGroupUsedButton(true);
    switch (challenge->challengeState().Value) {
        case ChallengeState::Available: return challenge->isChallengeUnlock(true);
        case ChallengeState::Unlocked: return ChallengeFlow::play(*challenge);
        case ChallengeState::Failed: return ChallengeFlow::retry(*challenge);
        default: return;
    }
}
