/*
 * Shows a timed event from its announcement to its rewards. The head-up button opens a popup and
 * hands it the event's key as VisualAsset, by which the popup finds the configuration; times and
 * claimed points come from the mode's TimedEvent component. That component is absent when no event
 * is scheduled, so callers must make sure of it before they use hasOpened or timeLeftText.
 * Entering and leaving an event both select a board first and then load it.
 */
#include "taptobuild/progress/event_views.h"

#include "framework/helpers/assets.h"
#include "framework/helpers/sequences.h"
#include "framework/text/localization.h"
#include "taptobuild/board/board_loading.h"
#include "taptobuild/currency/currencies.h"
#include "taptobuild/objects/number_texts.h"
#include "taptobuild/player/player_level.h"
#include "taptobuild/shell/clock.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/shell/main_config.h"
#include "taptobuild/ui/texts.h"

namespace TapToBuild {

bool areEventsUnlocked() {
    const ScriptableTapToBuildEventsConfig& config = *Configs::TapToBuildEvents;
    return config.TimedEventsEnabled && playerLevel() >= config.TimedEventsUnlockLevel;
}

// Null without an event, and also if the configuration has none under the stored key.
static const TimedEventConfig* currentEvent() {
    return mode().hasTimedEvent() ? timedEvents().GetTimedEvent(mode().timedEvent().Value) : nullptr;
}

static bool hasOpened() { return TotalSeconds() >= mode().timedEvent().StartTime; }

// Until it opens, and then until it ends.
static std::string timeLeftText() {
    const TimedEventComponent& event = mode().timedEvent();
    // With a start at 1000 and an end at 5000, the time 400 gives 600 seconds to the opening, and
    // 1000 already gives 4000 to the end.
    return ToLongTimer((hasOpened() ? event.EndTime : event.StartTime) - TotalSeconds());
}

static void travelToWorld() {
    // The selection has to come first, since loading takes whichever board is selected.
    BoardService::selectLastWorldBoard();
    BoardService::LoadSelectedBoardWithClouds();
}

bool TimedEventButtonView::isShown() const {
    // Also keeps the read of timedEvent below from running without the component.
    if (!mode().hasLoadedBoard() || !mode().hasTimedEvent() || !areEventsUnlocked()) return false;
    return TotalSeconds() < mode().timedEvent().EndTime;
}

void TimedEventButtonView::refresh() {
    // Rewrites the labels only when the second has changed, however often it is called.
    if (std::exchange(shownSecond_, TotalSeconds()) == TotalSeconds()) return;
    TextLabel->Text(
        Localization::find(hasOpened() ? "TapToBuild.Event.ClosesIn" : "TapToBuild.Event.OpensIn"));
    TimerLabel->Text(timeLeftText());
}

void TimedEventButtonView::OnClick() {
    CreateGamePopup("TimedEventsProgressPopup").AddVisualAsset(mode().timedEvent().Value);
}

void TimedEventsProgressCellView::Setup(const TimedEventRewardConfig& reward, bool isCollected) {
    Points->Text(std::to_string(reward.Points));
    Reward->Text("+" + reward.Amount);
    CurrencyIcon->sprite(GetCurrencyConfig(reward.Type).Icon);
    RewardNode->active(!isCollected);
    Checkmark->active(isCollected);
    EverythingButTheCheckmark->alpha(isCollected ? 0.5f : 1);
}

void TimedEventsProgressView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ModalUiPopup::Link(contexts, entity);
    const TimedEventConfig* event = timedEvents().GetTimedEvent(entity.visualAsset().Value);
    // Leaves before the button is connected, so nothing can be entered from a popup without an
    // event.
    if (!event) return Close();
    Title->SetLocalizedText(event->Name);
    Description->SetLocalizedText(event->Description);
    Icon->sprite(Assets::Load<Sprite>(event->Icon.address()));

    // Claimed points belong to the current event; a popup of another one shows nothing as
    // collected.
    const int claimed = event == currentEvent() ? mode().timedEvent().PointsClaimed : 0;
    const UiRect* lastCollected = nullptr;
    for (const TimedEventRewardConfig& reward : event->Rewards) {
        TimedEventsProgressCellView& cell = TemplateCell.instantiate(&ScrollList->Content->object());
        cell.Setup(reward, claimed >= reward.Points);
        // Ends up as the last collected cell: with 50 claimed and rewards at 20, 50 and 100, the
        // list scrolls to 50.
        if (claimed >= reward.Points) lastCollected = &cell.rect();
    }
    if (lastCollected) ScrollList->show(*lastCollected);
    on(*EnterButton, [this] { changeBoard(); });
    // Fills the timer and sets the button at once, not only with the next step.
    eachStep();
}

void TimedEventsProgressView::eachStep() {
    // The event may end while the popup is open, and its times would be gone.
    if (!isModeRunning() || !mode().hasTimedEvent()) return;
    const bool isOpen = hasOpened();
    TimerDescription->Text(
        Localization::find(isOpen ? "TapToBuild.Event.Started" : "TapToBuild.Event.NotStarted"));
    Timer->Text(timeLeftText());
    EnterButton->object().active(isOpen && isOnWorldBoard());
}

void TimedEventsProgressView::changeBoard() {
    if (isOnEventBoard()) {
        travelToWorld();
    } else if (hasOpened()) {
        mode().ReplaceSelectedBoard(mode().timedEvent().Value, BoardType::Event);
        BoardService::LoadSelectedBoardWithClouds();
    }
    Close();
}

void TimedEventsRewardView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ModalUiPopup::Link(contexts, entity);
    const TimedEventConfig* event = currentEvent();
    // VisualAsset must hold a whole number, as stoi throws otherwise.
    const auto* reward =
        event ? GetAtIndexClamped(event->Rewards, std::stoi(entity.visualAsset().Value)) : nullptr;
    // Copied because OnDestroyed needs it later, when the event may be over.
    if (reward) reward_ = *reward;
    Points->Text(filledText("TapToBuild.Event.Reward.Points", "points", reward_.Points));
    Amount->Text("+" + reward_.Amount);
    Image->sprite(GetCurrencyConfig(reward_.Type).Icon);
    on(*Button, [this] { Close(); });
}

void TimedEventsRewardView::OnDestroyed(GameEntity& entity) {
    // The reward flies only once the popup goes, and not when the mode itself is shutting down.
    if (isModeRunning()) flyAfterPopup(reward_.Type, reward_.IntAmount());
    ModalUiPopup::OnDestroyed(entity);
}

void TimedEventsRecapView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ModalUiPopup::Link(contexts, entity);
    Percent->Text(format(Localization::find("Number.Percent"), entity.visualAsset().Value));
    // An asset of "75" fills 0.75 of the bar.
    Progress->fill(std::stof(entity.visualAsset().Value) / 100);
    on(*Button, [this] { Close(); });
}

void PlayerEventPointsView::whenCreated() {
    IndependentGameListenerView::whenCreated();
    Listener->AddAnyLoadedBoardListener(*this);
    Listener->AddAnyPlayerEventPointsAnimationListener(*this);
}

void PlayerEventPointsView::showPoints() {
    const TimedEventConfig* event = isModeRunning() ? currentEvent() : nullptr;
    if (!event) return;
    const int points = mode().playerEventPoints().Value;
    // Strictly above, so a reward reached exactly is passed. With 30 points and rewards at 20 and
    // 50 the next is 50 and the bar shows 0.6, counted from 0 and not from 20. Beyond the last
    // reward it is full.
    const auto next =
        std::ranges::find_if(event->Rewards, [&](const auto& each) { return each.Points > points; });
    Points->Text(std::to_string(points));
    Progress->fill(next == event->Rewards.end() ? 1 : float(points) / float(next->Points));
}

void PlayerEventPointsView::OnAnyPlayerEventPointsAnimation(TapToBuildEntity&, std::int32_t amount,
                                                            const Vector3& source, PointsAnimationType type) {
    if (!isRunning()) return;
    FlyingXpView& flying = type == PointsAnimationType::Multiplied ? *FlyingPtsBoosted : *FlyingPts;
    flying.Play(source.xy(), Points->rect().screenRect().center(), amount);
    // Finishes a punch still under way, so that two don't scale the label at once.
    punch_.complete();
    punch_ =
        Tween::punchScale(Points, One * 0.25f, 0.3f).delay(flying.secondsToArrive()).whenCompleted([this] {
            // Reads the present total instead of adding the amount, so gains that overlap still
            // end at the right figure.
            showPoints();
        });
}

void BackToWorldButtonView::OnClick() { travelToWorld(); }

bool UiBoardTypeSwitchView::isShown() const {
    return mode().hasLoadedBoard() && mode().loadedBoard().Type == VisibleOn;
}

}  // namespace TapToBuild
