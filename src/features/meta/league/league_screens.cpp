/*
 * Fills the league's views from the game's components: the map entry, the timer, the ladder, the
 * cup change and the week's summary. In a promotion the cup popup opens the leagues popup, which
 * moves the marker one entry up and opens the reward screen. Neither of them changes the current
 * league; they show the next one beside it, so the league must stay the old one until the reward
 * popup has paid. The week's summary reads the claimed totals as it opens, and its button asks for
 * a new week.
 */
#include "features/meta/league/league_screens.h"

#include "components/game.h"
#include "features/meta/league/league_service.h"
#include "features/shared/skins/skin_service.h"
#include "framework/helpers/assets.h"
#include "framework/helpers/random_service.h"
#include "framework/helpers/scene_helpers.h"
#include "framework/helpers/text_helpers.h"
#include "framework/text/localization.h"
#include "ui/modal/opening_views.h"

// Looked up afresh on each call, so it follows a change of league.
static const LeaderboardLeagueSpesification& currentLook() {
    return LeaderboardService::GetLeagueSpecification(LeaderboardService::currentLeague());
}

static void showName(UiLabel& label, const LeaderboardLeagueSpesification& look) {
    label.SetStaticText(upperCase(LeaderboardService::localizedName(look.LeagueType)));
    label.color(look.TextColor);
}

// --- on the map ---

bool LeaderboardEntryButtonView::isShown() const {
    return DozAzavService::IsFeatureEnabled() && DozAzavService::IsUnlockLevelReached();
}

void LeaderboardEntryButtonView::update() {
    // Once the week is over, the badge turns from the move count, say "37", into "!" and the time
    // left disappears.
    const bool isOver = LeaderboardService::isWeekOver();
    badge(isOver ? "!" : toText(game().leaderboardTotalMoveAmount().Value));
    BadgeImage->color(currentLook().RibbonColor);
    caption(isOver ? "" : LeaderboardService::formatTimeLeft(LeaderboardService::timeLeft()));
}

void LeaderboardEntryButtonView::open() {
    // Checked again at the tap, as the week can end while the button is on screen.
    if (LeaderboardService::isWeekOver())
        LeaderboardService::openWeekEnd();
    else
        LeaderboardService::CreateLeaderboardLeagueScreenPopup();
}

void LeaderboardTimer::show() {
    const TimeSpan left = LeaderboardService::timeLeft();
    Timer->SetStaticText(LeaderboardService::formatTimeLeft(left));
    // The background is optional. Exactly zero time left already counts as over and gives the red
    // one.
    if (Background) Background->sprite(left > TimeSpan{} ? GreenBg : RedBg);
}

// --- the leagues ---

void LeaderboardLeagueElementView::Initialize(const LeaderboardLeagueSpesification& specification,
                                              std::int32_t leagueIdx, std::int32_t playerIdx,
                                              std::shared_ptr<Sprite> giftSprite) {
    // The player's own league counts as reached. In league 2 the entries 0 to 2 are marked
    // complete, and those from 3 on show a lock and a gift.
    const bool isReached = playerIdx >= leagueIdx;
    CupImage->sprite(specification.CupSprite);
    showName(*LeagueText, specification);
    GiftImage->sprite(std::move(giftSprite));
    GiftImage->object().active(!isReached);
    LockImage->active(!isReached);
    CompletedImage->active(isReached);
}

void LeaderboardLeagueElementView::ActivateShine() { SetAllActive(StrongerShines, true); }

void LeaderboardLeaguesPopupView::Link(Contexts& contexts, GameEntity& entity) {
    ContestPopupView::Link(contexts, entity);
    entity.AddAnyLeaderboardCloseActivePanelsListener(*this);
    entity.AddAnyLeaderboardPlayerFlagIdListener(*this);
    // Read before the ladder and percentage are built, since both use it. It then stays fixed, so
    // later steps do not depend on when the league changes.
    league_ = std::int32_t(LeaderboardService::currentLeague());
    // In the highest league there is nothing to climb to. The check also keeps the index of the
    // next entry within entries_.
    isPromotion_ = game().isLeaderboardReadyToLeagueUp() && league_ < HighestLeague;
    buildLadder();
    showPercentage();
    PlayerFlag->sprite(LeaderboardService::playerFlag());
    // Both buttons are hidden during a promotion, so they cannot interrupt the climb.
    ProfileButton->object().active(!isPromotion_);
    BackButton->object().active(!isPromotion_);
}

void LeaderboardLeaguesPopupView::buildLadder() {
    for (std::int32_t league = 0; league <= HighestLeague; ++league) {
        LeaderboardLeagueElementView& entry = LeagueTemplate.instantiate(LeagueElementHolder.get());
        // This turns the order around in the scene only. entries_ stays in league order, so a
        // league's number is also its index there.
        entry.object().makeFirstSibling();  // the highest on top
        entry.Initialize(LeaderboardService::GetLeagueSpecification(LeaderboardLeagueType(league)), league,
                         league_, league == HighestLeague ? SpecialGiftSprite : BasicGiftSprite);
        entries_.push_back(&entry);
    }
    putMarker(league_, {0, 0});
    // The cast avoids an integer division, which would give 0 below the top. If the highest league
    // is 5, league 2 fills 0.4 of the bar.
    ProgressBar->fill(float(league_) / HighestLeague);
}

void LeaderboardLeaguesPopupView::putMarker(std::int32_t league, Vector2 place) {
    // The new parent comes first, because the anchored position is relative to it.
    PlayerPointer->object().parent(entries_[std::size_t(league)]->PlayerHolder.get(), false);
    PlayerPointer->anchoredPosition(place);
}

// The figure stays as long as it fits the league.
void LeaderboardLeaguesPopupView::showPercentage() {
    const Vector2Int range =
        Configs::Leaderboard->attributesOf(LeaderboardLeagueType(league_)).MinMaxPlayerPercentage;
    const std::int32_t stored = game().leaderboardPlayerPercentage().Value;
    // The upper bound does not belong to the range. For 10 to 20, a stored 10 or 19 is kept, while
    // 20 draws a new figure, so the player sees the same number on each visit.
    if (stored < range.x || stored >= range.y)
        game().ReplaceLeaderboardPlayerPercentage(RandomService::Game.integer(range.x, range.y));
    std::string text = Localization::find("League.Percentage");
    fillPlaceholder(text, "percent", toText(game().leaderboardPlayerPercentage().Value));
    PercentagePlayersLabel->SetStaticText(text);
}

void LeaderboardLeaguesPopupView::enter(TweenSequence& entrance) {
    if (!isPromotion_) return;
    constexpr float Start = 0.25f, EntryHeight = 221;
    const std::int32_t next = league_ + 1;
    // The marker already belongs to the next entry but is set one entry lower, over the old one,
    // and so seems to start there. EntryHeight has to match the spacing of the entries.
    putMarker(next, {0, -EntryHeight});
    const auto unlock = [entry = entries_[std::size_t(next)]] {
        entry->Unlock();
        entry->ActivateShine();
    };
    const auto reward = [this] { closeWith(LeaderboardService::openRewardScreen()); };
    // Not before the reward covers it, or the old cup would show.
    const auto vanish = [this] { group().alpha(0); };
    // With LeagueUpDuration at 1, marker and bar move from 0.25 to 1.25 seconds, the entry unlocks
    // at 1.25, the reward opens at 2 and this popup vanishes at 2.5.
    entrance.insert(Start, Tween::moveAnchored(PlayerPointer, {0, 0}, LeagueUpDuration))
        .insert(Start, Tween::fill(ProgressBar, float(next) / HighestLeague, LeagueUpDuration))
        .callAt(LeagueUpDuration + Start, unlock)
        .callAt(LeagueUpDuration + 1, whileOpen(reward))
        .callAt(LeagueUpDuration + 1.5f, whileOpen(vanish));
}

void LeaderboardLeaguesPopupView::AddListeners() {
    on(*ProfileButton, [] { CreateGameScreen(game(), "LeaderboardProfilePopup"); });
}

void LeaderboardLeaguesPopupView::OnAnyLeaderboardPlayerFlagId(GameEntity&, const std::string&) {
    // The flag is looked up again through the service, as in Link, so the value passed in is not
    // needed.
    PlayerFlag->sprite(LeaderboardService::playerFlag());
}

void LeaderboardLeaguesPopupView::goBack() {
    // Reached from the back button and from the signal to close panels. Clearing the flag keeps a
    // popup opened later from starting the climb, unless the flag is set again.
    game().isLeaderboardReadyToLeagueUp(false);
    Close();
}

// --- the cup ---

void LeaderboardLeagueRankUpPopupView::enter(TweenSequence& entrance) {
    constexpr float Start = 0.25f;
    PrevLeagueCupImage->sprite(currentLook().CupSprite);
    PrevLeagueCupImage->fill(1);
    NextLeagueCupImage->sprite(
        LeaderboardService::GetLeagueSpecification(DozAzavService::GetNextLeaderboardLeagueType()).CupSprite);
    // Starts empty against the full old cup. Both fills run over the same time, so one drains as
    // the other rises.
    NextLeagueCupImage->fill(0);
    const auto climb = [this] { closeWith(LeaderboardService::CreateLeaderboardLeagueScreenPopup()); };
    // With AnimationDuration at 1, the fills run from 0.25 to 1.25 seconds and the leagues popup
    // opens at 1.5. That popup starts its climb only if the promotion is still flagged as due.
    entrance.insert(Start, Tween::fill(PrevLeagueCupImage, 0, AnimationDuration))
        .insert(Start, Tween::fill(NextLeagueCupImage, 1, AnimationDuration))
        .callAt(AnimationDuration + 0.5f, whileOpen(climb));
}

// --- the end of the week ---

void LeaderboardNumberedRewardView::Setup(std::shared_ptr<Sprite> sprite, std::string text) {
    RewardImage->sprite(std::move(sprite));
    RewardLabel->SetStaticText(std::move(text));
}

void LeaderboardSkinRewardView::Setup(std::shared_ptr<Sprite> icon, bool showSkinTooltip) {
    Icon->sprite(std::move(icon));
    Tooltip->active(showSkinTooltip);
}

void LeaderboardSkinRewardView::Setup(const AssetReference& icon, bool showSkinTooltip) {
    // Loads the sprite first and then shares the other overload, so both fill the view in the same
    // way.
    Setup(Assets::Load<Sprite>(icon.address()), showSkinTooltip);
}

void LeaderboardLeagueWeekEndPopupView::Link(Contexts& contexts, GameEntity& entity) {
    ContestPopupView::Link(contexts, entity);
    showName(*LeagueLabel, currentLook());
    CupImage->sprite(currentLook().CupSprite);
    const LeaderboardClaimedRewards& claimed = *game().leaderboardWeeklyClaimStatus().ClaimedRewards;
    addAmount(CoinSprite, claimed.CoinAmount);
    addAmount(PuzzleSprite, claimed.PuzzlePieces);
    addSkin(claimed.SkinId);
    // The same tests decide above whether an item is added, so a week without rewards hides the
    // caption along with the container.
    const bool hasRewards = claimed.CoinAmount > 0 || claimed.PuzzlePieces > 0 || !claimed.SkinId.empty();
    RewardsCaption->active(hasRewards);
    RewardsContainer->active(hasRewards);
}

void LeaderboardLeagueWeekEndPopupView::addAmount(const std::shared_ptr<Sprite>& sprite,
                                                  std::int32_t amount) {
    // An amount of zero adds no item, so the summary does not list a "0".
    if (amount > 0) NumberedRewardTemplate.instantiate(RewardsContainer.get()).Setup(sprite, toText(amount));
}

void LeaderboardLeagueWeekEndPopupView::addSkin(const std::string& id) {
    if (id.empty()) return;
    const GameEntity* skin = SkinService::find(id);
    // An id that no longer leads to a skin is logged and left out, and the coins and pieces
    // already added remain.
    if (!skin || !skin->hasSkinData()) return logError("League", "invalid skinId for milestone reward " + id);
    SkinRewardTemplate.instantiate(RewardsContainer.get()).Setup(skin->skinData().Value->Icon, true);
}

void LeaderboardLeagueWeekEndPopupView::AddListeners() {
    on(*ContinueButton, [this] {
        settle();
        // The amounts were turned into text in Link, so a reset of the totals does not alter what
        // is still on screen.
        game().isLeaderboardStartNewWeek(true);
        Close();
    });
}
