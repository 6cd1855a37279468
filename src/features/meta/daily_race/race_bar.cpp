/*
 * Shows the state that DailyRaceService holds and keeps none of the race itself. DailyRaceBarView
 * decides whether the bar is visible and redraws it when the race reports a change, and
 * DailyRaceBar places the markers by levels and rank. The map button and the timer ask the service
 * for the same status, place and time.
 */
#include "features/meta/daily_race/race_bar.h"

#include "components/game.h"
#include "features/flow/saga/saga_map_service.h"
#include "features/meta/daily_race/race_service.h"
#include "framework/helpers/scene_helpers.h"

void DailyRaceBadge::show(std::int32_t place) {
    Image->sprite(RankSprites.at(std::size_t(place)));
    Number->text(toText(place + 1));
}

// --- the bar ---

void DailyRaceBar::UpdateRank() {
    RewardLabel->SetStaticText(Configs::DailyRace->rewardText(0));
    std::vector<GameEntity*> racers = DailyRaceService::racersByPlace();
    std::ranges::reverse(racers);  // the leader is drawn last
    // Only rivals advance the index, so their markers have no gap where the player stands. With
    // the player third of five, markers 0 and 1 take the fifth and fourth place, 2 and 3 the
    // second and first.
    for (std::size_t rival = 0; const GameEntity* racer : racers) {
        if (racer->isDailyRaceSelf()) {
            move(*PlayerNode, *PlayerImage, *racer);
            continue;
        }
        move(*OtherPlayersNode.at(rival), *OtherPlayerImages.at(rival), *racer);
        OtherPlayerSnakes.at(rival)->sprite(RacerSprites.at(std::size_t(racer->dailyRacePlayerId().Value)));
        ++rival;
    }
}

void DailyRaceBar::move(UiRect& marker, DailyRaceBadge& badge, const GameEntity& racer) {
    // At least 1, because it divides the length of the track below. Levels beyond the goal are cut
    // off, so a marker passes the end by its rank offset at most.
    const std::int32_t goal = std::max(Configs::DailyRace->DailyRaceGoalLevels, 1);
    const std::int32_t levels = std::min(racer.dailyRaceLevelAmount().Value, goal);
    // Ranks count from 0. On a track from 0 to 500 with a goal of 10, an offset of 8 and five
    // racers, the leader with 4 levels stands at 200 + 4 * 8 = 232, and the last one with as many
    // levels at 200.
    const std::int32_t racersBehind = ScriptableDailyRaceConfig::Racers - 1 - racer.dailyRaceRank().Value;
    const float x = BarLength.x + (BarLength.y - BarLength.x) / float(goal) * float(levels) +
                    RankOffset * float(racersBehind);
    // An earlier move may still be running and would pull the marker towards its old place.
    Tween::killAll(marker.object());
    Tween::moveAnchored(marker, {x, 0}, 0.5f).onlyX();
    // Each marker goes on top of those moved before it, which is why the order of the calls in
    // UpdateRank matters.
    marker.object().makeLastSibling();
    badge.show(racer.dailyRaceRank().Value);
}

void DailyRaceBarView::whenCreated() {
    CanvasGroup->alpha(0);
    for (const auto& button : {Button, ButtonInLevel})
        button->AddClickListener([](UiButtonBase&) { DailyRaceService::open(); });
}

void DailyRaceBarView::Link(Contexts& contexts, GameEntity& entity) {
    DefaultGameUiView::Link(contexts, entity);
    entity.AddAnyDailyRaceNeedUpdateListener(*this);
    entity.AddDailyRaceHighOffsetListener(*this);
    showPlaces();
}

void DailyRaceBarView::showPlaces() {
    DailyRaceBar->UpdateRank();
    PlaceInLevel->show(DailyRaceService::playersPlace());
}

// With RaceInSaga the bar belongs on the map alone, without it everywhere but there. Comparing the
// two flags covers both cases.
bool DailyRaceBarView::isInPlace() const {
    const bool isOnMap = SagaMapService::SagaMapEnabled() && game().isMainMenu();
    return Configs::DailyRace->RaceInSaga == isOnMap;
}

bool DailyRaceBarView::IsVisible() const {
    return DefaultGameUiView::IsVisible() && isInPlace() && DailyRaceService::isOn();
}

// For a popup it fades, for a level it goes at once.
void DailyRaceBarView::UpdateVisible() {
    const bool isVisible = IsVisible(), isForMap = Configs::DailyRace->RaceInSaga;
    Button->object().active(isForMap);
    ButtonInLevel->object().active(!isForMap);
    fade_.kill();
    fade_ = Tween::fade(CanvasGroup, isVisible ? 1 : 0, isInPlace() ? 0.5f : 0).realTime();
    CanvasGroup->catchesTouches(isVisible);
    // This also tells eachStep whether the time is worth updating.
    Button->IsInteractable = isVisible;
    // Brings the time up to date in the next step, not up to a second later.
    untilTick_ = 0;
}

// The bar is never switched off, so its time can't wait for the next time that it is switched on.
void DailyRaceBarView::eachStep() {
    untilTick_ -= Clock::delta();
    if (untilTick_ > 0 || !Button->IsInteractable) return;
    untilTick_ = 1;
    TimeLabel->SetStaticText(DailyRaceService::timeLeftText());
}

void DailyRaceBarView::OnAnyDailyRaceNeedUpdate(GameEntity&) {
    UpdateVisible();
    showPlaces();
}

void DailyRaceBarView::OnDailyRaceHighOffset(GameEntity&, float value) {
    // The value is a share of the screen's height and adds to the present position: 0.1 on a
    // height of 1920 lifts the bar by 192, and -0.1 later brings it back.
    object().position(object().position() + Up * value * screenSize().y);
}

// --- the entry ---

void DailyRaceButton::whenCreated() {
    MapEntry::whenCreated();
    // The button has no entity of its own to listen with, so it makes one, and whenDestroyed must
    // take it away again.
    listener_.create(game()).AddAnyLevelCompleteListener(*this);
}

// Shown for a race that can be started and for one that is running, but not for an unstarted race
// that is still locked.
bool DailyRaceButton::isShown() const {
    const bool isOffered =
        DailyRaceService::status() == DailyRaceStatus::None && DailyRaceService::isUnlocked();
    return isOffered || DailyRaceService::isOn();
}

void DailyRaceButton::update() {
    const bool isOn = DailyRaceService::isOn();
    BadgeImage->object().active(isOn);
    BadgeImage->show(DailyRaceService::playersPlace());
    // The mark stands for an offer. Once the race runs, the place and the time left take over.
    badge(isOn ? "" : "!");
    caption(isOn ? DailyRaceService::timeLeftText() : "");
}

void DailyRaceButton::open() { DailyRaceService::open(); }

void DailyRaceButton::OnAnyLevelComplete(GameEntity&) { Tween::punchScale(Button, One * 0.1f, 0.4f, 1); }

// An offer that was declined goes with the figure that it had.
void DailyRaceTimer::eachStep() {
    if (DailyRaceService::status() != DailyRaceStatus::RewardCollected) show();
}

void DailyRaceTimer::show() { Timer->SetStaticText(DailyRaceService::timeLeftText()); }
