/*
 * Draws over the game whatever Device and AdMediation say is on the screen, and sends taps and the
 * back key back to them. update() runs once in each step of the device: it makes the screen from
 * its template when first needed, then sets the banner, the dialog and the advertisement anew from
 * their present state. The screen's own clock times the arrival of dialogs and the motion of the
 * advertisement's actors.
 */
#include "device/phone_screen.h"

#include <numbers>

#include "device/ad_mediation.h"
#include "device/device.h"
#include "engine/base/format.h"
#include "engine/canvas/awareness.h"
#include "engine/canvas/user_input.h"
#include "engine/core/asset_library.h"
#include "engine/engine.h"
#include "engine/platform/phone.h"
#include "engine/scene/template.h"

static constexpr double DialogSeconds = 0.2;
static constexpr float DialogRise = 80;
// Choices that decide nothing; a question without one can't be backed out of.
static constexpr std::string_view WaysOut[] = {"cancel", "later", "not now", "close"};

static Ref<PhoneScreen> screen;

// A script says "buy", a button "Buy".
static std::string labelFor(std::string choice) {
    if (!choice.empty() && choice[0] >= 'a' && choice[0] <= 'z') choice[0] = char(choice[0] - 'a' + 'A');
    return Device::translated(choice);
}

static void showOnly(const UiRect& parent, std::string_view name) {
    for (SceneObject* child : parent.object().children()) child->active(child->name() == name);
}

static void say(TextBox& box, const std::string& english) {
    box.object().active(!english.empty());
    box.text(Device::translated(english));
}

// A rewarded one may be left early; the others must run out.
static bool mayClose(const AdOnScreen& ad) { return ad.secondsLeft <= 0 || ad.kind == AdKind::Rewarded; }

void AdActor::pose(double time) {
    // The resting place is noted once, because the lines below move it; read anew each time, the
    // sway would add up.
    if (!place_) place_ = rect().anchoredPosition();
    // With Seconds 2 and Phase 0, time 0 gives the full tilt at the resting place, and time 0.5
    // the full sway and swell with no tilt.
    const double angle = 2 * std::numbers::pi * (time / Seconds + Phase);
    rect().anchoredPosition(*place_ + Sway * float(std::sin(angle)));
    object().localAngles({0, 0, Tilt * float(std::cos(angle))});
    object().localScale(One * (1 + Swell * float(std::sin(angle))));
}

void PhoneScreen::update(double seconds) {
    const DeviceDialog* dialog = Device::dialog();
    const AdOnScreen* ad = AdMediation::onScreen();
    if (!screen && (dialog || ad || AdMediation::isBannerVisible())) {
        if (const auto made = AssetLibrary::load<Template>("PhoneScreen"))
            screen = made->instantiate().get<PhoneScreen>();
    }
    if (!screen) return;

    screen->time_ += seconds;
    screen->showBanner();
    screen->Dialog->object().active(dialog);
    // Without a dialog the mark follows the clock, so it stands at the last frame before one
    // appears. A dialog that follows another directly doesn't slide in again.
    if (dialog)
        screen->showDialog(*dialog);
    else
        screen->dialogSince_ = screen->time_;
    // A length of 0 is not drawn; showAd() divides by it.
    screen->Ad->object().active(ad && ad->length > 0);
    if (ad && ad->length > 0) screen->showAd(*ad);
}

bool PhoneScreen::coversGame() { return screen && AdMediation::onScreen() && Engine::isPaused(); }

void PhoneScreen::hearBackKey() {
    if (const AdOnScreen* ad = AdMediation::onScreen()) {
        // The key is taken first, so a press that can't close the advertisement yet ends here.
        if (UserInput::takeBack() && mayClose(*ad) && Awareness::knows(screen->AdClose->object()))
            AdMediation::close();
    } else if (const DeviceDialog* dialog = Device::dialog(); dialog && UserInput::takeBack()) {
        // A dialog with only "allow" and "deny" has no way out: the key is taken and nothing is
        // chosen.
        const auto way = std::ranges::find_first_of(dialog->choices, WaysOut);
        if (way != dialog->choices.end()) Device::choose(*way);
    }
}

void PhoneScreen::whenCreated() {
    for (TextBox* box : object().allBelow<TextBox>(true)) box->text(Device::translated(box->text()));
    BannerButton->clicked += [](PressButton&) { AdMediation::clickBanner(); };
    AdVisit->clicked += [](PressButton&) { AdMediation::click(); };
    AdClose->clicked += [](PressButton&) { AdMediation::close(); };
    for (const Ref<PressButton>& choice : Choices) choice->clicked += {this, &PhoneScreen::choose};
}

void PhoneScreen::choose(PressButton& choice) {
    for (std::size_t i = 0; i < Choices.size(); ++i) {
        if (Choices[i] == &choice && Device::dialog()) return Device::choose(Device::dialog()->choices.at(i));
    }
}

float PhoneScreen::unitsOf(int pixels) const {
    // On a canvas 1920 units high over 2400 pixels, 60 pixels are 48 units.
    return float(pixels) * rect().size().y / rect().screenRect().height;
}

void PhoneScreen::showBanner() {
    Banner->object().active(AdMediation::isBannerVisible());
    Banner->color(AdMediation::bannerColor());
    Banner->rect().anchoredPosition({0, Banner->rect().size().y / 2 + unitsOf(Phone::insets().bottom)});
    showOnly(*Posters, AdMediation::bannerNetwork());
}

void PhoneScreen::showDialog(const DeviceDialog& dialog) {
    const float arrived = clamp01(float((time_ - dialogSince_) / DialogSeconds));
    Dialog->alpha(arrived);
    // Eases in from -160: after 0.1 seconds arrived is 0.5 and the sheet at -100, and at the end
    // it rests at -80.
    Sheet->anchoredPosition({0, -DialogRise * (1 + (1 - arrived) * (1 - arrived))});

    // A question without an icon or note gets an empty text here, which say() hides.
    say(*DialogIcon, Icons[dialog.question]);
    say(*DialogTitle, dialog.title);
    say(*DialogText, dialog.text);
    say(*DialogNote, Notes[dialog.question]);
    for (std::size_t i = 0; i < Choices.size(); ++i) {
        const bool isOffered = i < dialog.choices.size();
        Choices[i]->object().active(isOffered);
        if (!isOffered) continue;
        const bool isWayOut = std::ranges::count(WaysOut, dialog.choices[i]) > 0;
        Choices[i]->stakes = isWayOut ? Stake::Nothing : Stake::Much;
        Choices[i]->object().getBelow<TextBox>()->text(labelFor(dialog.choices[i]));
    }
}

void PhoneScreen::showAd(const AdOnScreen& ad) {
    showOnly(*Films, ad.facts.network);
    for (AdActor* actor : Ad->object().allBelow<AdActor>()) actor->pose(time_);
    AdTop->anchoredPosition({0, -unitsOf(Phone::insets().top)});
    AdProgress->fill(float(1 - ad.secondsLeft / ad.length));
    AdClose->object().active(mayClose(ad));
    AdVisit->object().active(ad.length - ad.secondsLeft >= 1);  // the finger came down for the game

    const bool givesReward = ad.kind == AdKind::Rewarded;
    AdClose->stakes = givesReward && ad.secondsLeft > 0 ? Stake::Much : Stake::Nothing;
    const char* running = givesReward ? "Reward in {0}" : "Ends in {0}";
    const char* over = givesReward ? "Your reward is waiting" : "Thank you";
    // Rounded up, so 0.3 seconds left still read 1.
    AdTime->text(
        format(Device::translated(ad.secondsLeft > 0 ? running : over), int(std::ceil(ad.secondsLeft))));
}
