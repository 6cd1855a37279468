/*
 * Drives the adventure mode's interface: the entry button, themed pictures, time left, map
 * scrolling, the menu around the map and the bar above a level. The views mostly keep no state of
 * their own about the mode; they read flags on the game entity and ask the adventure and level
 * services. AdventureNavigationMenu is the central flag: it shows the menu, permits scrolling and
 * guards the buttons. AdventureScrolled joins the scrolling to the menu: a touch sets it, and
 * closing the menu clears it.
 */
#include "features/modes/adventure/adventure_bars.h"

#include "components/game.h"
#include "features/flow/level/level_progress.h"
#include "features/modes/adventure/adventure_levels.h"
#include "features/modes/adventure/adventure_reports.h"
#include "features/modes/adventure/adventure_service.h"
#include "features/puzzle/board/camera_service.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/levels/limits_left.h"
#include "framework/text/localization.h"
#include "framework/text/time_formatter.h"
#include "ui/modal/go_back.h"

using Service = AdventureModeService;

// The index counts from 0, the player from 1: index 4 is shown as "5".
static std::string levelNumber() { return toText(LevelService::CurrentAdventureLevelIndex() + 1); }

bool AdventureButton::isShown() const {
    return Configs::AdventureMode->IsAdventureModeEnabled && Service::IsAdventureModeUnlocked();
}
void AdventureButton::update() { timer(Service::GetTimeDelta()); }
void AdventureButton::open() { Service::openMap(); }

void AdventureThemeView::whenEnabled() {
    // Once the adventure is completed, the theme comes from the ended one instead of the current
    // one. It is read on enabling, so a later change shows at the next enabling.
    const AdventureTheme& theme = game().isAdventureCompleted() ? *Service::endedAdventure().AdventureTheme
                                                                : Service::GetCurrentTheme();
    TopBackgroundImage->sprite(theme.TopBackgroundSprite);
    BottomBackgroundImage->sprite(theme.BottomBackgroundSprite);
    // The hat and the name are optional in a view; both backgrounds must be set.
    if (EmojiHat) EmojiHat->sprite(theme.EmojiHat);
    if (Name) Name->SetLocalizedText(theme.NameKey);
}

// An overdue adventure lasts until the next start, and has no time to show meanwhile.
void AdventureRemainingTimeController::eachStep() {
    const std::int64_t seconds = Service::GetTimeDelta();
    // Steps come far more often than the seconds change, so text and scale are touched just when
    // the number differs from the last one.
    if (std::exchange(shown_, seconds) == seconds) return;
    RemainingTime->SetStaticText(TimeFormatter::FormatTimeDynamic3Elements(seconds));
    // Hidden by a scale of zero, not by switching the object off, so this step goes on and can
    // bring it back when time is left again.
    object().localScale(seconds > 0 ? One : Vector3{});
}

// --- the finger ---

static ViewCamera& camera() { return *game().camera().Value; }
static float cameraPlace() { return camera().object().position().z; }
static bool isMapOpen() { return game().isAdventureNavigationMenu() && game().isAdventureLoaded(); }

// Limits a camera place along z so that the view stays between the first and last node. The camera
// stands back from what it looks at by an offset worked out from tilt and height: with an offset
// of 10 and nodes from 0 to 50, it may go from -10 to 40. The map must be loaded, and the node
// list must not be empty and must run towards larger z.
static float withinMap(float place) {
    const std::vector<Vector3>& nodes = *game().adventureSnakeEntity()->adventureNodePositions().Value;
    const float behind = CameraExtension::GetDistanceOffsetWithAngleAndHeight(
        camera(), Configs::AdventureMode->CameraInitialRotation.x, camera().object().position().y);
    return std::clamp(place, nodes.front().z - behind, nodes.back().z - behind);
}

static void placeCamera(float place) {
    Vector3 position = camera().object().position();
    position.z = withinMap(place);
    camera().object().position(position);
}

void AdventureScrollingController::OnPointerDown(const PointerEvent&) {
    if (!isMapOpen()) return;
    // Until a touch sets this flag, eachLateStep leaves the camera alone.
    game().isAdventureScrolled(true);
    pull_.begin();
    released_ = cameraPlace();
}

void AdventureScrollingController::OnDrag(const PointerEvent& event) {
    if (!pull_.isHeld() || !isMapOpen()) return;
    placeCamera(cameraPlace() - pull_.follow(event));
    // Read back from the camera, not computed, because placeCamera may have stopped at the edge. A
    // drag to 45 with a limit of 40 leaves 40 here, and the glide starts from there.
    released_ = cameraPlace();
}

void AdventureScrollingController::eachLateStep() {
    // Runs before the early return, so the pull is stepped in every frame, even while the finger
    // holds the map.
    pull_.step();
    if (pull_.isHeld() || !game().isAdventureScrolled() || !isMapOpen()) return;
    const float target = released_ + pull_.momentum() * Configs::AdventureMode->ScrollSpeed;
    // Covers a share of the remaining way equal to the frame time: from 10 towards 20, a frame of
    // 0.02 s leads to 10.2. The clamp keeps a frame longer than a second from overshooting the
    // target.
    placeCamera(lerp(cameraPlace(), target, clamp01(Clock::delta())));
}

// --- around the map ---

void AdventureNavigationUIView::whenCreated() {
    HomeButton->AddClickListener([this](UiButtonBase&) { GoHome(); });
    LevelButton->AddClickListener([this](UiButtonBase&) { PlayLevel(); });
}

void AdventureNavigationUIView::whenDestroyed() {
    // A running pulse also means that this view holds the back key, so it is handed back if the
    // view goes while the menu is open.
    if (LinkedEntity() && pulsing_) returnBackKey(app(), {this, &AdventureNavigationUIView::GoHome});
    CoilvaneGameUiView::whenDestroyed();
}

void AdventureNavigationUIView::Link(Contexts& contexts, GameEntity& entity) {
    CoilvaneGameUiView::Link(contexts, entity);
    entity.AddAnyAdventureNavigationMenuListener(*this);
    entity.AddAnyAdventureNavigationMenuRemovedListener(*this);
}

bool AdventureNavigationUIView::IsVisible() const { return game().isAdventureNavigationMenu(); }

void AdventureNavigationUIView::UpdateVisible() {
    CoilvaneGameUiView::UpdateVisible();
    // Written at each update, so the button names the present level when the menu comes back after
    // one was won.
    LevelButtonLabel->SetStaticText(Localization::AdventureNavigationUiButton(levelNumber()));
}

void AdventureNavigationUIView::OnAnyAdventureNavigationMenu(GameEntity&) {
    UpdateVisible();
    // The event may come again while the menu is open; the back key must not be taken twice.
    if (pulsing_) return;
    takeBackKey(app(), {this, &AdventureNavigationUIView::GoHome});
    // A killed pulse can leave any size between 1 and 1.06, so the new one starts from 1.
    Pulse->localScale(One);
    pulsing_ = Tween::scale(Pulse, 1.06f, 1).ease(Ease::InOutQuad).yoyo();
}

void AdventureNavigationUIView::OnAnyAdventureNavigationMenuRemoved(GameEntity&) {
    // The flag may have been set again before this notice arrives; then the menu simply stays.
    if (game().isAdventureNavigationMenu()) return;
    returnBackKey(app(), {this, &AdventureNavigationUIView::GoHome});
    game().isAdventureScrolled(false);
    pulsing_.kill();
    UpdateVisible();
}

void AdventureNavigationUIView::GoHome() {
    // Reached from both the button and the back key, and does nothing once the menu is closed.
    if (game().isAdventureNavigationMenu()) Service::goHome();
}

void AdventureNavigationUIView::PlayLevel() {
    if (!game().isAdventureNavigationMenu()) return;
    // Cleared first, so a second tap fails the test above and can't start the level twice.
    game().isAdventureNavigationMenu(false);
    game().ReplaceAdventureNodeOrigin(LevelService::CurrentAdventureLevelIndex());
    LevelService::StartCurrentAdventureLevel();
}

// --- above a level ---

// A level that is won or lost has its popup on the way, and that one leads on.
void AdventureMovesUiView::whenCreated() {
    BackButton->AddClickListener([](UiButtonBase&) {
        if (!LevelService::canBeGivenUp()) return;
        // Reported before openMap leaves the level.
        AdventureTracking::TrackAdventureLevelQuit();
        Service::openMap();
    });
}

void AdventureMovesUiView::Link(Contexts& contexts, GameEntity& entity) {
    CoilvaneGameUiView::Link(contexts, entity);
    entity.AddAnyLevelTypeListener(*this);
    entity.AddAnyLevelTypeRemovedListener(*this);
    entity.AddAnyAdventureLevelMovesListener(*this);
}

bool AdventureMovesUiView::IsVisible() const {
    return CoilvaneGameUiView::IsVisible() && LevelService::CurrentLevelType() == LevelKind::Adventure;
}

void AdventureMovesUiView::OnAnyLevelType(GameEntity&, const std::string& type) {
    // Comes before the test of the type, so the bar also hides when a level of another kind
    // begins.
    UpdateVisible();
    if (type != LevelKind::Adventure) return;
    CurrentLevelLabel->SetStaticText(Localization::AdventureGameUiTitle(levelNumber()));
    HardIdentifierUiElement->active(LevelService::GetCurrentLevelData().isHard());
    // A level without a move limit has no value here: the counter is hidden and set to 0.
    Moves->active(movesLeft().has_value());
    moves_.reveal(*RemainingMovesLabel, float(movesLeft().value_or(0)), HudCounter::Quick);
}

void AdventureMovesUiView::OnAnyAdventureLevelMoves(GameEntity&, std::int32_t moves) {
    moves_.change(float(moves));
}

std::string AdventureMovesUiView::textOf(float moves) {
    // The counter works in fractions, and the cast cuts them off: 7.9 reads as 7.
    return Localization::AdventureGameUiMoves(toText(std::int32_t(moves)));
}
