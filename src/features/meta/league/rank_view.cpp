/*
 * Shows the ladder and plays the player's climb. Link builds it at the rank from before the gain,
 * and enter plans the steps and starts the first. From then on eachStep alternates endStep and
 * beginStep as time passes, while the player's row stays in the middle and a fixed set of rival
 * rows moves down behind it. endScroll then either lets the passed rivals settle or opens the
 * league-up screen, whose closing closes this view too.
 */
#include "features/meta/league/rank_view.h"

#include "components/game.h"
#include "features/meta/league/league_service.h"
#include "features/meta/league/rival_names.h"
#include "features/shared/skins/skin_service.h"
#include "framework/helpers/random_service.h"
#include "framework/services/taptic_feedback_service.h"
#include "framework/text/localization.h"

void LeaderboardRankElementView::SetRank(std::int32_t rank) {
    rank_ = rank;
    RankLabel->text(toText(rank));
}

void LeaderboardRankElementView::SetElement(std::int32_t rank, std::string name,
                                            std::shared_ptr<Sprite> flag) {
    SetRank(rank);
    SetName(std::move(name));
    SetFlagIcon(std::move(flag));
}

// Rivals keep their order: one whom the player passes is the same person one rank lower.
void LeaderboardRankElementView::setAsRival(std::int32_t rank, std::int32_t playersRank) {
    constexpr std::int64_t Places = 10'000, Leagues = HighestLeague + 1;  // more places than there are
    // The place leaves the player out of the count. With the player at 50, the rival at 49 has
    // place 49; once the player takes 49, that rival has rank 50 and place 50 - 1 = 49 again, so
    // the seed and the person stay the same.
    const std::int64_t place = rank < playersRank ? rank : rank - 1;
    const std::int64_t week = LeaderboardService::startOfWeek().ticks() / TimeSpan::Day;
    const std::int64_t league = std::int64_t(LeaderboardService::currentLeague());
    Random person(std::uint64_t((week * Leagues + league) * Places + place));
    // Name and flag come from one generator, so the order of the draws is part of who a rival is.
    // Swapping them or adding a draw in between would change the people on the ladder.
    const std::string name = LeaderboardNameGenerator::GetName(person);
    SetElement(rank, name, Configs::Leaderboard->FlagGenerator->GetRandomCountryFlag(person));
}

void LeaderboardRankElementView::SetAsPlayer() {
    OpponentBackground->object().active(false);
    PlayerBackground->object().active(true);
    RankLabel->style(PlayerRankStyle);
}

// --- as it opens ---

void LeaderboardRankupPopupView::Link(Contexts& contexts, GameEntity& entity) {
    ContestPopupView::Link(contexts, entity);
    entity.AddAnyLeaderboardCloseActivePanelsListener(*this);
    // The request holds for one opening, so it is read and cleared together. Without it the gain
    // counts as 0 and the ladder stands still; a negative gain is treated the same way.
    animates_ = game().showLeaderboardRank();
    game().showLeaderboardRank(false);
    gain_ = animates_ ? std::max(game().leaderboardRankIncreaseAmount().Value, 0) : 0;
    showLeague();
    // Starts where the player stood before: with a current rank of 40 and a gain of 5 the ladder
    // is built around 45, and the scroll brings it to 40.
    buildLadder(game().leaderboardCurrentRank().Value + gain_);
}

static void showNeighbours(const std::vector<Ref<UiImage>>& cups, std::int32_t direction) {
    auto league = std::int32_t(LeaderboardService::currentLeague());
    for (const Ref<UiImage>& cup : cups) {
        // Each cup lies one league further out than the last. From league 1 downwards the first
        // cup shows league 0, and the second would be -1 and is hidden. Only visible cups look up
        // a specification, since the lookup throws for an unknown league.
        league += direction;
        cup->object().active(league >= 0 && league <= HighestLeague);
        if (cup->object().active())
            cup->sprite(LeaderboardService::GetLeagueSpecification(LeaderboardLeagueType(league)).CupSprite);
    }
}

void LeaderboardRankupPopupView::showLeague() {
    const auto& look = LeaderboardService::GetLeagueSpecification(LeaderboardService::currentLeague());
    for (const Ref<UiImage>& cup : LeagueCupImages) cup->sprite(look.CupSprite);
    showNeighbours(LowerCups, -1);
    showNeighbours(HigherCups, 1);
    LeagueRibbonImage->color(look.RibbonColor);
    LeagueLabel->SetStaticText(LeaderboardService::heading(look.LeagueType));
    std::string moves = Localization::find("League.Moves");
    fillPlaceholder(moves, "moves", toText(game().leaderboardTotalMoveAmount().Value));
    MoveCounterLabel->SetStaticText(moves);
    // Without a worn skin the image keeps the sprite it already has.
    if (const GameEntity* skin = SkinService::worn(SkinType::SnakeSkin))
        BlockSkinImage->sprite(skin->skinData().Value->Icon);
}

void LeaderboardRankupPopupView::buildLadder(std::int32_t rank) {
    const float height = RowTemplate->rect().sizeDelta().y;
    // Fills the table that placeRivals and GetRankElementPosition read below, so it has to come
    // first.
    LeaderboardService::GetPositions(RankElementCount, height, RankElementSpacing);
    pitch_ = height + RankElementSpacing;
    for (const std::int32_t rivalsRank : LeaderboardService::GetRanks(rank, RankElementCount)) {
        rivals_.push_back(&RowTemplate.instantiate(LeaderboardElementContainer.get()));
        rivals_.back()->setAsRival(rivalsRank, rank);
    }
    const std::int32_t middle = LeaderboardService::GetPlayerIndex(RankElementCount);
    // The middle rival has the player's own rank. It must be known before placeRivals, which hides
    // it; it still takes part in the scroll, so the slots stay evenly filled.
    covered_ = rivals_[std::size_t(middle)];
    placeRivals(0);

    // The player's row isn't in rivals_, so neither the rotation nor placeRivals moves it.
    player_ = &RowTemplate.instantiate(LeaderboardElementContainer.get());
    player_->object().name("PlayerRow");
    player_->rect().anchoredPosition(LeaderboardService::GetRankElementPosition(middle));
    player_->SetAsPlayer();
    player_->SetElement(rank, game().leaderboardPlayerName().Value, LeaderboardService::playerFlag());
}

void LeaderboardRankupPopupView::enter(TweenSequence& entrance) {
    constexpr float Lifted = 0.25f, Lift = 0.2f, Usable = 0.5f;  // seconds
    promotes_ = game().isLeaderboardReadyToLeagueUp();
    if (gain_ == 0 && !promotes_) return;
    // Must run before the callback at 0.45 seconds, because beginStep relies on stepsLeft_ and
    // stepSeconds_.
    prepareScroll();
    ContinueButton->object().active(false);
    entrance.insert(Lifted, Tween::punchScale(MoveCounterHolder, One * 0.2f, 0.2f, 1))
        .insert(Lifted, Tween::scale(player_, 1.15f, Lift))
        .callAt(Lifted + Lift, [this] { beginStep(); })
        .callAt(Usable, [this] { ContinueButton->object().active(!promotes_); });
}

void LeaderboardRankupPopupView::AddListeners() {
    on(*ContinueButton, [this] { exit(); });
}

void LeaderboardRankupPopupView::exit() {
    // An opening without the climb leaves the amounts alone, so a later one can still show them.
    if (animates_) {
        game().ReplaceLeaderboardRankIncreaseAmount(0);
        game().ReplaceLeaderboardRankDecreaseAmount(0);
    }
    Close();
}

// --- the scroll ---

// Before a promotion it runs on to some place among the first hundred.
void LeaderboardRankupPopupView::prepareScroll() {
    stepsLeft_ = gain_;
    if (promotes_) {
        const std::int32_t goal = LeaderboardService::PromotionRank - RandomService::Game.integer(0, 75);
        // From rank 600 with a gain of 30 and a goal of 80 this makes max(30, 520) = 520 steps.
        // The larger number wins, so the scroll isn't shorter than the real gain.
        stepsLeft_ = std::max(gain_, player_->Rank() - goal);
    }
    // With the default fields, 10 steps take 2.25 / 25 = 0.09 seconds each, and 520 steps take
    // 2.25 / 515, or about 0.004. The floor of 25 keeps a short climb from crawling.
    stepSeconds_ = LeaderboardRankMoveDuration / float(std::max(25, stepsLeft_ - LastElementCountToSlowdown));
    SlowdownDuration = stepSeconds_ + 0.25f;
}

void LeaderboardRankupPopupView::beginStep() {
    if (stepsLeft_ == 0) return endScroll();
    if (stepsLeft_ <= LastElementCountToSlowdown) {
        // Eases off over the last steps, up to SlowdownDuration. With 0.09 seconds a step and a
        // limit of 0.34, a single step left gives 0.09 + 1 / 5 = 0.29, while five left reach the
        // limit at once. stepsLeft_ is above zero here, so the divisor is too.
        const float mostChange = float(stepsLeft_) / float(LastElementCountToSlowdown);
        stepSeconds_ = std::min(SlowdownDuration, stepSeconds_ + mostChange);
    }
    player_->IncreaseRank();
    // The first step also switches eachStep on; the later pulses come from there.
    if (!std::exchange(isScrolling_, true)) TapticFeedbackService::Instance().Impact(ImpactFeedback::Light);
}

void LeaderboardRankupPopupView::eachStep() {
    if (!isScrolling_ || isClosing()) return;
    const std::int32_t rank = player_->Rank();
    // One frame may finish several steps. Time left over carries into the next step, whose length
    // beginStep may have changed, and endScroll ends the loop by clearing isScrolling_.
    for (elapsed_ += Clock::delta(); isScrolling_ && elapsed_ >= stepSeconds_;) {
        elapsed_ -= stepSeconds_;
        endStep();
        beginStep();
    }
    // endScroll has already put the rows in their final places; placing them by the leftover time
    // would shift them again.
    if (!isScrolling_) return;
    placeRivals(elapsed_ / stepSeconds_);
    if (player_->Rank() != rank) TapticFeedbackService::Instance().Impact(ImpactFeedback::Light);
}

void LeaderboardRankupPopupView::endStep() {
    --stepsLeft_;
    // After a full step each row stands one slot lower, so the bottom row moves to the front and
    // the others match their slots again. With ranks 42 to 48 the row of 48 becomes 48 - 7 = 41.
    // Once the covered row comes round, it is an ordinary rival.
    std::ranges::rotate(rivals_, rivals_.end() - 1);
    Row& top = *rivals_.front();
    top.setAsRival(top.Rank() - std::int32_t(rivals_.size()), player_->Rank());
    if (rivals_.front() == covered_) covered_ = nullptr;
}

void LeaderboardRankupPopupView::placeRivals(float partOfStep) {
    for (std::int32_t slot = 0; const Ref<Row>& row : rivals_) {
        const Vector2 place = LeaderboardService::GetRankElementPosition(slot++);
        row->rect().anchoredPosition(place - Vector2{0, pitch_ * partOfStep});
        // Also hides the slots above rank 1, which have nobody to show.
        row->object().active(row != covered_ && row->Rank() >= 1);
    }
}

void LeaderboardRankupPopupView::endScroll() {
    isScrolling_ = false;
    if (isClosing()) return;
    placeRivals(0);
    if (promotes_)
        LeaderboardService::ShowLeagueUpScreen(whileOpen([this] { Close(); }));
    else
        settleRows();
}

// Those whom the player has passed make room, down to where he stood.
void LeaderboardRankupPopupView::settleRows() {
    Tween::scale(player_, 1, 0.25f).ease(Ease::OutBounce);
    TapticFeedbackService::Instance().Impact(ImpactFeedback::Medium);
    for (const Ref<Row>& row : rivals_) {
        // Starting at 45 with a gain of 2, the player ends at 43 and the covered row still holds
        // 45. The rivals at 43 and 44 become 44 and 45 and slide down one row, while 46 stays.
        // Once the covered row has been reused, all rows from the player's rank down move.
        if (row->Rank() < player_->Rank() || (covered_ && row->Rank() >= covered_->Rank())) continue;
        row->DecreaseRank();
        Tween::moveAnchored(row, {0, -pitch_}, 0.15f).relative().ease(Ease::OutQuint);
    }
}
