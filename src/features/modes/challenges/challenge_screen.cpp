/*
 * Builds the list that the player scrolls through, and starts it again from nothing when the
 * difficulty changes. A click on a tab replaces the difficulty in the game state; the screen hears
 * of that as a listener and begins a new list. beginList clears what the last list left and
 * decides whether the lock takes its place. Then addCards makes the first batch and eachStep the
 * later ones, until challenges_ is empty again, which is the sign that no batches are due. The
 * groups and the short preview also start with beginList, but are made in one go.
 */
#include "features/modes/challenges/challenge_screen.h"

#include "engine/base/clock.h"
#include "engine/base/format.h"
#include "engine/scene/delayed_call.h"
#include "features/modes/challenges/challenge_config.h"
#include "features/modes/challenges/challenge_purchases.h"
#include "features/modes/challenges/challenges_service.h"
#include "features/modes/challenges/lives.h"
#include "features/shared/settings/coilvane_config.h"
#include "framework/text/localization.h"

using enum ChallengeState;

// Where each list starts from; the preview copies these and changes only the bottom.
static constexpr Margins GridMargins{.left = 30, .top = 20};

static std::int32_t completedNormal() {
    return ChallengesService::completedCount(ChallengeDifficulty::Normal);
}

static void destroyChildren(const SceneObject& parent) {
    // The loop runs over a copy, so it doesn't depend on the parent's own list while the children
    // are destroyed.
    for (SceneObject* child : std::vector(parent.children())) child->destroy();
}

// --- the parts ---

void TabGroupView::whenCreated() {
    for (std::size_t index = 0; index < TabButtons.size(); ++index) {
        TabButtons[index]->Button->AddClickListener([this, index](UiButtonBase&) {
            show(index);
            game().ReplaceCurrentChallengeDifficulty(index == 0 ? ChallengeDifficulty::Normal
                                                                : ChallengeDifficulty::Hard);
        });
    }
    // The value of the difficulty serves as the index of its tab, so TabButtons must stand in the
    // order of the enum.
    show(std::size_t(ChallengesService::currentDifficulty()));
}

void TabGroupView::show(std::size_t selected) {
    for (std::size_t index = 0; index < TabButtons.size(); ++index) {
        TabButtons[index]->ActiveGroup->active(index == selected);
        TabButtons[index]->DeactiveGroup->active(index != selected);
    }
    // The remainder lets the tabs share sprites: with a single one, both selections show it.
    if (!ActiveTabs.empty()) TabImage->sprite(ActiveTabs[selected % ActiveTabs.size()]);
}

void ChallengeProgressView::Setup() {
    const std::int32_t completed = completedNormal(), needed = Configs::Challenge->HardChallengeUnlockLevel;
    ChallengeProgress->alpha(ChallengesService::currentDifficulty() == ChallengeDifficulty::Normal ? 0 : 1);
    ProgressLabel->SetStaticText(
        Localization::ChallengeScreenCompletedProgress(toText(completed), toText(needed)));
    // At least 1 in the divisor keeps an unlock level of 0 from dividing by zero; 15 of 20 fills
    // 0.75.
    ProgressImage->fill(float(completed) / float(std::max(needed, 1)));
    // Uses the same comparison as ChallengesService::isLocked, so the view hides itself once
    // enough are completed.
    object().active(completed < needed);
}

void ChallengeTooltipView::Show(const SceneObject& place, const std::string& text) {
    Label->SetStaticText(text);
    object().active(true);
    object().makeLastSibling();
    object().position(place.position());
    // The timer of an earlier call would hide the new text too soon: shown at 0 and again at 1.5,
    // it would go at 2 instead of 3.5.
    hiding_.kill();
    hiding_ = callLater(this, 2, [this] { object().active(false); });
}

void ChallengeGroupView::SetData(const std::string& title, std::int32_t completed, std::int32_t all,
                                 bool hasNews) {
    Title->SetStaticText(title);
    if (PercentText)
        PercentText->SetStaticText(
            Localization::ChallengeGroupVariantBarLabel(toText(completed), toText(all)));
    // Needs all above zero, which holds because addGroup is given groups of at least one
    // challenge.
    if (Bar) Bar->fill(float(completed) / float(all));
    if (Notification) Notification->Toggle(hasNews);
}

// Expects fewer completed than PreviewLevels, as GenerateChallengeGroups ensures. With 2 of 5 the
// bar fills 0.4, the label reads "2 / 5" and the lock text gets the 3 that are left.
void FakeChallengeView::SetProgress(std::int32_t completed) {
    const std::int32_t needed = Configs::Challenge->PreviewLevels;
    ProgressBar->fill(float(completed) / float(std::max(needed, 1)));
    ProgressLabel->SetStaticText(format("{0} / {1}", completed, needed));
    LockLabel->SetStaticText(Localization::ChallengeGroupVariantUnlockAll(toText(needed - completed)));
}

// --- the screen ---

void GroupChallengeUiView::Link(Contexts& contexts, GameEntity& entity) {
    ModalUiScreen::Link(contexts, entity);
    entity.AddAnyCurrentChallengeDifficultyListener(*this);
    entity.AddAnyChallengeIAPBoughtListener(*this);
    if (StoreButton) StoreButton->AddClickListener([](UiButtonBase&) { Lives::openStore(); });
    const PrefabChallengeConfig& config = *Configs::Challenge;
    TabArea->active(config.HardChallengesEnabled);
    ChallengeTitle->active(!config.HardChallengesEnabled);
    LifeContainer->active(config.LivesEnabled);
    // Comes last, as the first batch of cards is made within this call.
    GenerateChallengeElements();
}

// Whoever opens the screen sets the difficulty in the same frame, and that list is under way already.
void GroupChallengeUiView::OnAnyCurrentChallengeDifficulty(GameEntity&, ChallengeDifficulty difficulty) {
    // Both halves are needed: another difficulty in the same frame must still rebuild, and so must
    // the same one in a later frame, unless a batch was made just then.
    const bool isFresh = difficulty == difficulty_ && builtInFrame_ == Clock::frame();
    if (!isClosing() && !isFresh) GenerateChallengeElements();
}

void GroupChallengeUiView::eachStep() {
    // The frame check keeps a list begun in this frame from getting a second batch in it.
    if (!challenges_.empty() && !isClosing() && Clock::frame() > builtInFrame_) addCards();
}

// Takes the last list away. False when the lock stands in the place of the next one.
bool GroupChallengeUiView::beginList(bool isGrouped) {
    // Set before anything else, because RefreshChallengeIAPAvailability and the lock below go by
    // difficulty_ and not by the game state.
    difficulty_ = ChallengesService::currentDifficulty();
    // Stops the batches of a list that is still being built; otherwise eachStep would add its
    // cards to the new one. When the list is locked it stays empty, so nothing follows.
    challenges_.clear();
    // A glide still running would go on moving the new list.
    glide_.kill();
    game().hasChallengeGroupUsedButton(false);
    Tooltip->object().active(false);
    ChallengeElement->active(!isGrouped);
    GroupElement->active(isGrouped);
    destroyChildren(ChallengeContentGrid->object());
    destroyChildren(ScrollGroups->Content->object());
    // Takes back the wide bottom margin that the preview may have left.
    ChallengeContentGrid->margins(GridMargins);
    RefreshChallengeIAPAvailability();
    (isGrouped ? ScrollGroups : ScrollElemets)->verticalPosition(1);

    const bool isLocked = ChallengesService::isLocked(difficulty_);
    HardTabLock->active(ChallengesService::isLocked(ChallengeDifficulty::Hard));
    HardLock->object().active(isLocked);
    if (isLocked) HardLock->Setup();
    return !isLocked;
}

// Runs for each new list and again after a purchase, when fewer challenges may be left to sell. A
// locked difficulty gets no offer, even if its challenges could be sold.
void GroupChallengeUiView::RefreshChallengeIAPAvailability() {
    const bool isOffered =
        ChallengesService::IsChallengeIAPAvailable(difficulty_) && !ChallengesService::isLocked(difficulty_);
    if (isOffered) beginChallengeOffer();
    ChallengeIAPContainer->active(isOffered);
    if (Configs::Coilvane->ChallengeIAPButtonOnScreenTop)
        ChallengeIAPContainer->makeFirstSibling();
    else
        ChallengeIAPContainer->makeLastSibling();
}

// --- cards ---

void GroupChallengeUiView::GenerateChallengeElements(std::optional<std::size_t> target) {
    if (!beginList(false)) return;
    challenges_ = ChallengesService::inOrder(difficulty_);
    built_ = 0;
    // Without a target from the caller, addCards fills this in with the first challenge that is
    // neither unavailable nor completed.
    target_ = target;
    addCards();
}

// Makes up to 20 cards and notes the frame; 45 challenges take three calls with 20, 20 and 5.
// built_ carries the position from one call to the next.
void GroupChallengeUiView::addCards() {
    constexpr std::size_t CardsAFrame = 20;
    builtInFrame_ = Clock::frame();
    for (const std::size_t end = std::min(built_ + CardsAFrame, challenges_.size()); built_ < end; ++built_) {
        GameEntity& challenge = *challenges_[built_];
        addCard(challenge);
        const ChallengeState state = challenge.challengeState().Value;
        if (!target_ && state != Unavailable && state != ChallengeState::Completed) target_ = built_;
    }
    if (built_ < challenges_.size()) return;
    // Must come before the list is cleared, since the glide divides by the number of challenges.
    glideToTarget();
    challenges_.clear();
}

void GroupChallengeUiView::addCard(GameEntity& challenge) {
    const std::string& type = challenge.challengeType().Value;
    TemplateOf<ChallengeUiView> look;
    if (type == ChallengeMode::Moves) look = ChallengeElementMoves;
    if (type == ChallengeMode::Time) look = ChallengeElementTime;
    if (type == ChallengeMode::MovesAndTime) look = ChallengeElementMovesAndTime;
    // A type without a template costs only its own card; the rest of the list is still built.
    if (!look) return logWarning("Challenge", "No Element for " + type + " assigned");
    ChallengeUiView& card = look.instantiate(&ChallengeContentGrid->object());
    card.OnShowTooltip = [this](const SceneObject& place, const std::string& text) {
        Tooltip->Show(place, text);
    };
    card.Setup(contexts(), challenge);
}

void GroupChallengeUiView::glideToTarget() {
    ScrollElemets->verticalPosition(1);
    // Position 1 is the top and 0 the bottom. Target 10 of 50 gives 1 - 0.2 + 0.01 = 0.81, so the
    // list halts slightly above the plain fraction.
    const float position = target_ ? 1 - float(*target_) / float(challenges_.size()) + 0.01f : 1;
    // Target 0 gives 1.01 and ends here, as does a list without a target; both stay at the top.
    if (position >= 0.99f) return;
    glide_ =
        Tween::value<float>(this, 1, position, 1, [this](float at) { ScrollElemets->verticalPosition(at); });
}

// --- groups ---

void GroupChallengeUiView::GenerateChallengeGroups() {
    // A beginner in the normal list gets the preview instead of groups.
    if (ChallengesService::currentDifficulty() == ChallengeDifficulty::Normal &&
        completedNormal() < Configs::Challenge->PreviewLevels)
        return GenerateLowLevelElements();
    if (!beginList(true)) return;
    const ChallengesService::Challenges all = ChallengesService::inOrder(difficulty_);
    const std::optional<std::size_t> next = ChallengesService::nextAmong(all);
    const auto size = std::size_t(Configs::Challenge->groupSize());
    // Cuts the ordered list into runs: 25 challenges by 10 make 0 to 9, 10 to 19 and 20 to 24. The
    // size must be above zero, as it is also the step.
    for (std::size_t first = 0; first < all.size(); first += size) {
        const std::size_t end = std::min(first + size, all.size());
        addGroup({all.begin() + std::ptrdiff_t(first), all.begin() + std::ptrdiff_t(end)}, first);
        // Goes right below the one group that holds the next challenge; when all are completed
        // there is no next one, and no such element.
        if (next && *next >= first && *next < end) BuyElement.instantiate(&ScrollGroups->Content->object());
    }
    ScrollGroups->verticalPosition(1);
}

void GroupChallengeUiView::addGroup(const std::vector<GameEntity*>& group, std::size_t first) {
    const auto count = [&](ChallengeState state) {
        return std::int32_t(std::ranges::count(
            group, state, [](const GameEntity* each) { return each->challengeState().Value; }));
    };
    const bool canBuy = std::ranges::any_of(group, [](const GameEntity* each) {
        return each->challengeState().Value == Available &&
               ChallengesService::IsChallengeAffordable(each->challengeCosts().Value);
    });
    const auto size = std::int32_t(group.size());
    // Only a group that is wholly unavailable looks locked, and only one wholly completed looks
    // done; any mixture takes the unlocked look.
    const auto& look = count(Unavailable) == size                 ? LockedElement
                       : count(ChallengeState::Completed) == size ? DoneElement
                                                                  : UnlockedElement;
    ChallengeGroupView& row = look.instantiate(&ScrollGroups->Content->object());
    // The title counts from 1, so first = 10 with ten challenges reads 11 to 20. News means
    // something to do: a challenge the player can pay for now, or one that is open and not yet
    // won.
    row.SetData(
        Localization::ChallengeGroupVariantGroupLabel(toText(first + 1), toText(first + group.size())),
        count(ChallengeState::Completed), size, canBuy || count(Unlocked) + count(Failed) > 0);
    if (row.Button)
        row.Button->AddClickListener([this, first](UiButtonBase&) { GenerateChallengeElements(first); });
}

void GroupChallengeUiView::GenerateLowLevelElements() {
    // The result can be passed over, because this is reached for the normal difficulty only, which
    // is never locked.
    beginList(false);
    std::int32_t left = Configs::Challenge->PreviewLevels;
    for (GameEntity* challenge : ChallengesService::inOrder(difficulty_)) {
        // The count goes down for each challenge, shown or not. If one of the first five is of
        // MovesAndTime, a preview of five has four cards.
        if (left-- > 0 && challenge->challengeType().Value != ChallengeMode::MovesAndTime)
            addCard(*challenge);
    }
    FakeElement.instantiate(&ChallengeContentGrid->object()).SetProgress(completedNormal());
    Margins margins = GridMargins;
    margins.bottom = 600;
    ChallengeContentGrid->margins(margins);
    ScrollElemets->verticalPosition(1);
}
