/*
 * Keeps the camera, background, input and labels in step with the grabber's level. Level bounds
 * reach the camera and the background as an event, which sets how far the one may climb and how
 * tall the other stands; the camera then moves step by step towards the hand. Drags and clicks
 * turn into input entities, buttons call GrabberService or post a start request, and the coin
 * label is polled from the level's record. Listener entities made on creation are destroyed with
 * their owner.
 */
#include "features/meta/grabber/grabber_screen.h"

#include "components/game.h"
#include "engine/base/clock.h"
#include "engine/base/format.h"
#include "engine/platform/window.h"
#include "features/meta/grabber/grabber_data.h"
#include "features/meta/grabber/grabber_service.h"
#include "framework/text/localization.h"
#include "ui/modal/go_back.h"

namespace Grabber {

void GrabberCameraView::Link(Contexts& contexts, GameEntity& entity) {
    ZunderView::Link(contexts, entity);
    initialPosition_ = object().position();
    bottomPosition_ = topPosition_ = initialPosition_.y;
    topLine_ = Camera->screenToWorld({0, 0.8f * float(Window::size().y), 0}).y;
    ConfigCatalog::ConfigUpdated() += {this, &GrabberCameraView::OnConfigUpdated};
    entity.AddAnyLevelBoundsListener(*this);
    // The event tells only of later changes, so the theme in force is applied by hand.
    OnConfigUpdated(*Configs::Theme);
}

// The entity stays: it holds whichever camera the game has.
void GrabberCameraView::Unlink() {
    if (GameEntity* entity = LinkedEntity(); entity && entity->hasAnyLevelBoundsListener())
        entity->RemoveAnyLevelBoundsListener(*this);
    ConfigCatalog::ConfigUpdated() -= {this, &GrabberCameraView::OnConfigUpdated};
    ZunderView::Unlink();
}

void GrabberCameraView::OnConfigUpdated(Config& config) {
    // A config of another type fails the cast and changes nothing.
    if (const auto* theme = dynamic_cast<const PrefabThemeConfig*>(&config))
        Camera->backgroundColor = theme->CameraBackgroundColor;
}

// Each new level puts the camera back at its start and sets the ceiling anew. With a start height
// of 0 and topLine_ at 4, bounds up to 12 allow a climb of 8, and bounds up to 3 allow none. The
// max also keeps topPosition_ from falling below bottomPosition_, which std::clamp in eachStep
// requires.
void GrabberCameraView::OnAnyLevelBounds(GameEntity&, const Box& bounds) {
    object().position(initialPosition_);
    topPosition_ = bottomPosition_ + std::max(0.0f, bounds.max().y - topLine_);
}

void GrabberCameraView::eachStep() {
    constexpr float DeadZone = 2.5f, Sway = 2;  // to each side
    if (!LinkedEntity() || !game().hasHandPosition()) return;
    const Vector3 hand = game().handPosition().Value, now = object().position();
    const float part = clamp01(Configs::Grabber->CameraFollowSpeed * Clock::delta());
    // What is left of hand.x beyond the dead zone: 2 gives 0, 3 gives 0.5 and -4 gives -1.5. A
    // hand at 6 gives 3.5, and the clamp below holds the camera at 2.
    const float aside = hand.x - std::clamp(hand.x, -DeadZone, DeadZone);
    object().position({std::clamp(lerp(now.x, aside, part), -Sway, Sway),
                       std::clamp(lerp(now.y, hand.y, part), bottomPosition_, topPosition_), now.z});
}

void Background::whenCreated() { listener_.create(game()).AddAnyLevelBoundsListener(*this); }

void Background::OnAnyLevelBounds(GameEntity&, const Box& bounds) {
    constexpr float LeastSize = 20;
    // Bounds up to 64 give a centre and a height scale of 30; bounds up to 24 give a centre of 10,
    // and LeastSize keeps the scale at 20.
    const float middle = (bounds.max().y - 4) / 2;
    object().localScale({LeastSize, std::max(middle, LeastSize), 1});
    object().localPosition({0, middle, 10});
}

void InputHandle::OnDrag(const PointerEvent& event) {
    // The segment runs from where the pointer was before this movement to where it is now.
    game().CreateEntity().AddGrabberInput(event.position - event.movement, event.position);
}

void InputHandle::OnPointerClick(const PointerEvent& event) {
    // A click has no movement, so both ends are the same point.
    game().CreateEntity().AddGrabberInput(event.position, event.position);
}

void GrabberUI::whenCreated() {
    backButton_->AddClickListener([this](UiButtonBase&) { Back(); });
    restartButton_->AddClickListener({this, &GrabberUI::Restart});
    takeBackKey(app(), {this, &GrabberUI::Back});
}

// Names the same object and method as whenCreated, so that the key taken there is the one given
// back.
void GrabberUI::whenDestroyed() { returnBackKey(app(), {this, &GrabberUI::Back}); }
void GrabberUI::Back() { GrabberService::Instance().Stop(); }
void GrabberUI::Restart(UiButtonBase&) { game().CreateEntity().isStartGrabberRequest(true); }

void GrabberLevelView::whenCreated() { listener_.create(game()).AddAnyGrabberLevelListener(*this); }

void GrabberLevelView::whenEnabled() {
    // The listener hears changes, so a level that was set before this was enabled is read here.
    if (GameEntity* level = game().grabberLevelEntity())
        OnAnyGrabberLevel(*level, level->grabberLevel().Value);
}

void GrabberLevelView::OnAnyGrabberLevel(GameEntity&, std::int32_t value) {
    // Levels count from 0 and are shown from 1.
    levelText_->Text(Localization::GameMenuLevel(toText(value + 1)));
}

void CoinCounter::whenCreated() {
    // The lambda holds its own reference to the icon, and falls back to the origin when the icon
    // has gone.
    target_.create(game()).AddTargetFlyingParticles(
        {"Currency"}, [icon = icon_] { return icon ? icon->position().xy() : Vector2{}; });
}

// A new level resets the count without an event. Outside a level the record is an old one, or gone.
void CoinCounter::eachStep() {
    if (!game().isGrabberLevelActive()) return;
    const std::string count = toText(GrabberLevelData::current().CoinsCollected());
    if (label_->Text() != count) label_->Text(count);
}

void StartGrabberButton::whenCreated() {
    button_->AddClickListener({this, &StartGrabberButton::StartGrabber});
}

void StartGrabberButton::whenDestroyed() {
    // The button may be destroyed before this object is.
    if (button_) button_->RemoveClickListener({this, &StartGrabberButton::StartGrabber});
}

void StartGrabberButton::StartGrabber(UiButtonBase&) { GrabberService::Instance().Start(); }

}  // namespace Grabber
