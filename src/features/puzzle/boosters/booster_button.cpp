/*
 * Runs one slot of the booster bar, from its lock and count to what a press does. Board events and
 * the slot's own enabling both end in OnAnyBoosterCount and CheckHighlight, which redraw it. A
 * press either posts an ActivateBooster request on the board or offers more for coins or a video.
 * The flag activated_ links the two halves: a press or a refill sets it, and the next report of
 * the count uses it up.
 */
#include "features/puzzle/boosters/booster_button.h"

#include "components/game.h"
#include "features/economy/coins/currency.h"
#include "features/puzzle/snakes/snake_service.h"
#include "features/shared/levels/level_service.h"
#include "framework/helpers/assets.h"
#include "framework/helpers/rich_text.h"
#include "framework/text/localization.h"
#include "ui/modal/opening_views.h"
#include "ui/screens/game_ads.h"
#include "ui/views/flying_image.h"

static Tween punch(const Behaviour& target, float strength, float seconds, float elasticity) {
    // Running tweens are finished first, so that a quick second punch doesn't start from a half
    // changed scale.
    Tween::completeAll(target.object());
    return Tween::punchScale(target, One * strength, seconds, 5, elasticity);
}

std::int32_t BoosterButton::Cost() const {
    // The setting is a price for one piece: 300 each in packs of 3 makes 900.
    return ofSlot(Configs::Boosters->BoosterBuyIndividualCost) * ofSlot(Configs::Boosters->BoosterBuyAmount);
}

std::vector<std::string> BoosterButton::faults() const {
    const ScriptableBoostersConfig& config = *Configs::Boosters;
    // The shortest list counts, since ofSlot reads all three with the same Index. Sizes of 5, 5
    // and 4 allow the slots 0 to 3.
    const std::size_t slots =
        std::min({config.BoosterBuyAmount.size(), config.BoosterBuyIndividualCost.size(),
                  config.BoosterUnlockMainLevel.size()});
    // A negative Index turns into a huge number here and is reported as well.
    if (std::size_t(Index) < slots) return {};
    return {format("the boosters' settings end before slot {0}", Index)};
}

// --- what it shows ---

// The bar may appear for the first time when its level has begun already.
void BoosterButton::whenCreated() {
    Icon->sprite(BoosterService::Icon(Type));
    gameListener_.create(game()).AddAnyLevelTypeListener(*this);
    fitToLevel();
}

void BoosterButton::whenEnabled() {
    CostLabel->SetStaticText(RichTextUtils::GetCoinText(Cost()));
    LevelLockLabel->SetStaticText(
        Localization::GameMenuLevel(toText(ofSlot(Configs::Boosters->BoosterUnlockMainLevel))));
    Button->AddClickListener({this, &BoosterButton::OnClick});
    // Lives only while the slot is shown, unlike the game listener, so counts that change
    // meanwhile go unheard until the replay below.
    CoilvaneEntity& listener = boardListener_.create(board());
    listener.AddAnyBoosterCountListener(*this);
    if (Type == BoosterType::Wings) {
        listener.AddAnySnakeWingsReadyListener(*this);
        listener.AddAnySnakeWingsReadyRemovedListener(*this);
    }
    // Must come before CheckHighlight: this call clears activated_, which CheckHighlight then sets
    // again if the wings are ready.
    OnAnyBoosterCount(BoosterService::Inventory(Type), BoosterService::Count(Type));
    CheckHighlight();
    RefreshVisibleLocks();
}

void BoosterButton::whenDisabled() {
    Button->RemoveAllClickListeners();
    boardListener_.destroy();
}

void BoosterButton::fitToLevel() {
    if (Type == BoosterType::TimeFreeze) object().active(game().hasLevelTime());
    if (isRunning()) RefreshVisibleLocks();
}

void BoosterButton::RefreshVisibleLocks() {
    // The slot opens one short of its setting: with an unlock level of 10, a HighestLevel of 9 is
    // enough.
    const bool isOpen =
        !Unlockable || LevelService::HighestLevel() >= ofSlot(Configs::Boosters->BoosterUnlockMainLevel) - 1;
    UnlockedContainer->active(isOpen);
    LockedContainer->active(!isOpen);
    if (Unlockable && isOpen && !BoosterService::IsTutorialShown(Type)) introduce();
}

// The player has owned them all along; the slot only pretends to wait for them.
void BoosterButton::introduce() {
    // With zero as the last value, the true count looks like a rise when the popup has it reported
    // again, and the icon flies in.
    lastValue_ = 0;
    Count->SetStaticText("0");
    // Marked before the popup opens, so that another refresh can't introduce the same kind twice.
    BoosterService::SetTutorialShown(Type);
    CreateGamePopup(game(), "BoosterUnlockedPopup", true).AddBoosterParameter(Type);
}

void BoosterButton::OnAnyBoosterCount(CoilvaneEntity& entity, std::int32_t value) {
    // Each slot hears the counts of all kinds.
    if (entity.boosterType().Value != Type) return;
    const bool arrives = (activated_ && game().isBoosterJustBought()) || entity.isBoosterClaimed();
    // Used up here, or the next change of the count would pass for an arrival too.
    entity.isBoosterClaimed(false);
    if (arrives && lastValue_ < value) playArrival();
    // The old value is swapped out only after the comparison above has used it. A repeated report
    // of the same count gives no punch.
    if (std::exchange(lastValue_, value) != value) punch(*Count, 0.35f, 0.5f, 0.5f);
    activated_ = false;
    showCount(value);
}

void BoosterButton::showCount(std::int32_t count) {
    const bool isEmpty = count < 1, isForCoins = Configs::Boosters->BoostersForCoinsEnabled;
    // Exactly one of the three containers is on: the count if there is any, otherwise the price or
    // the video sign.
    CountContainer->active(!isEmpty);
    CostContainer->active(isEmpty && isForCoins);
    RvContainer->active(isEmpty && !isForCoins);
    // Whoever taps twice on the last one doesn't ask for more.
    Button->Stakes = isEmpty ? Stake::Much : Stake::Nothing;
    Count->SetStaticText(isEmpty ? "+" : toText(count));
}

void BoosterButton::playArrival() {
    const Ref<IView> canvas = game().gameCanvasEntity()->view().Value;
    CreateFlyingImage(Contexts::sharedInstance(), canvas, Icon->sprite(), canvas->object().position(),
                      Button->object().position(), Button->rect().size());
    punch(*Button, 0.25f, 0.25f, 0.5f).delay(1);
}

void BoosterButton::CheckHighlight() {
    // For the wings the flag means that they are ready, so it outlasts the press until they are
    // used or put away.
    activated_ = Type == BoosterType::Wings && board().areSnakeWingsReady();
    Highlight->object().active(activated_);
    if (activated_ && !description_) description_ = &Assets::Instantiate("BoosterWingsBubble", &object());
    if (!activated_ && description_) std::exchange(description_, nullptr)->destroy();
}

// --- a press ---

// Once the last snake or the last gem is on its way out, a tap was meant for the board.
void BoosterButton::OnClick(UiButtonBase&) {
    if (SnakeService::GetRemainingSnakesGroup().count() == 0 || game().isIgnoreNoMovesLeft()) return;
    if (BoosterService::BoosterAvailable(Type))
        use();
    else if (Configs::Boosters->BoostersForCoinsEnabled)
        offerForCoins();
    else
        offerForVideo();
}

void BoosterButton::use() {
    board().CreateEntity().AddActivateBooster(Type);
    // The first press swells the button; another one while activated_ still stands shrinks it, as
    // when ready wings are put away.
    punch(*Button, std::exchange(activated_, true) ? -0.15f : 0.15f, 0.3f, 0);
}

void BoosterButton::offerForCoins() const {
    // Set before the popup is created, because its Link reads the kind from the board.
    board().ReplaceBoosterPopupTarget(Type);
    CreateGamePopup(game(), "BoosterBuyMorePopup")
        .AddBoosterCostAndAmount(Cost(), ofSlot(Configs::Boosters->BoosterBuyAmount));
}

void BoosterButton::offerForVideo() {
    const std::string name = BoosterService::Name(Type);
    // Kind and name are captured by value, so the reward is paid even if the button is gone when
    // the video ends.
    ShowRewardedVideo(*Button, {"booster", name, ""}, [self = Ref<BoosterButton>(this), type = Type, name] {
        if (self) self->activated_ = true;
        // Both flags have to stand before the count changes, since OnAnyBoosterCount reads them to
        // tell a purchase from any other change.
        game().isBoosterJustBought(true);
        BoosterService::AddBoosters(type, 1);
        reportCurrencyReceived(name, "rewarded_video", 1, "", "Booster", 1);
    });
}
