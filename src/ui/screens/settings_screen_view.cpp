/*
 * Runs the settings screen: switches for sound and vibration, a few actions, and sections that
 * other features contribute. Link() copies the current state into the switches; later changes of
 * sound are heard through a listener on the audio context, while the vibration switch is set by
 * its own click. Sections are made anew at each Show() and kept until the hiding is over. When the
 * screen is shown, its rows slide in one after the other as part of its motion.
 */
#include "ui/screens/settings_screen_view.h"

#include "components/audio.h"
#include "components/game.h"
#include "engine/platform/phone.h"
#include "framework/reports/tracking.h"
#include "framework/services/app_rating_service.h"
#include "framework/services/oskeln_service.h"
#include "framework/services/taptic_feedback_service.h"
#include "monetization/iap_service.h"

static constexpr float RowDelay = 0.03f, RowSeconds = 0.5f;
static constexpr float RowOvershoot = 0.5f;  // they come a long way

void SettingsScreenView::Link(Contexts& contexts, GameEntity& entity) {
    ModalUiScreen::Link(contexts, entity);
    listener_.create(contexts.audio).AddAnyMutedListener(*this);
    listener_->AddAnyMutedRemovedListener(*this);
    // The context stores silence but the switch shows sound, hence the negation.
    SoundSwitch->SetIsToggled(!contexts.audio.isMuted(), false);
    VibrationSwitch->SetIsToggled(TapticFeedbackService::Instance().VibrationEnabled(), false);
    AppVersionLabel->SetStaticText(std::string(Phone::version()));
}

void SettingsScreenView::OnDestroyed(GameEntity& entity) {
    listener_.destroy();
    ModalUiScreen::OnDestroyed(entity);
}

void SettingsScreenView::Show(Completed whenDone) {
    // The button leads to restoring Apple purchases, which has no use on Android.
    RestorePurchasesButton->object().active(!Phone::isAndroid());
    // If the screen is shown again before its hiding has finished, the old sections are still
    // there and would appear twice.
    removeSections();
    for (const auto& feature : FeatureService::GetFeatures()) {
        // A feature without settings returns null and is passed over. Sections are added before
        // the base Show(), so that the rows exist when their motion is built.
        if (auto section = feature->InstantiateSettingsSection(SectionContent->object())) {
            section->Init();
            sections_.push_back(std::move(section));
        }
    }
    ModalUiScreen::Show(std::move(whenDone));
}

void SettingsScreenView::Hide(Completed whenDone) {
    // The sections stay until the motion is over, or the rows would vanish while the screen is
    // still in sight. They are gone by the time the caller is told.
    ModalUiScreen::Hide([this, whenDone = std::move(whenDone)] {
        removeSections();
        if (whenDone) whenDone();
    });
}

void SettingsScreenView::removeSections() {
    // Each section is released from its duties before clear() lets go of it, matching the Init()
    // in Show().
    for (const auto& section : sections_) section->Deinit();
    sections_.clear();
}

TweenSequence SettingsScreenView::motionTo(ModalState state) {
    // The base motion is kept for every state, and only showing adds the rows to it.
    TweenSequence motion = ModalUiScreen::motionTo(state);
    if (state == ModalState::Show) slideRowsIn(motion);
    return motion;
}

// The column puts the rows where they belong and then lets go of them, or it would hold them there.
void SettingsScreenView::slideRowsIn(TweenSequence& motion) {
    // An earlier show has left the column switched off. Arranging at once makes the positions read
    // below the final ones.
    SectionContent->enabled(true);
    SectionContent->rect().arrange();
    SectionContent->enabled(false);
    // One column width to the right: with a width of 600, a row that belongs at x = 0 starts at
    // 600.
    const Vector2 aside{SectionContent->rect().size().x, 0};
    float start = 0;
    for (SceneObject* row : SectionContent->object().children()) {
        const Vector2 home = row->rect()->anchoredPosition();
        row->rect()->anchoredPosition(home + aside);
        // Inserted at a fixed time rather than appended, so the rows overlap. They start at 0,
        // 0.03, 0.06 and so on; the tenth starts at 0.27 and arrives at 0.77 seconds.
        motion.insert(start, Tween::moveAnchored(*row, home, RowSeconds).ease({Ease::OutBack, RowOvershoot}));
        start += RowDelay;
    }
}

void SettingsScreenView::AddListeners() {
    SoundButton->AddClickListener({this, &SettingsScreenView::OnSoundButton});
    VibrationButton->AddClickListener({this, &SettingsScreenView::OnVibrationButton});
    RestorePurchasesButton->AddClickListener({this, &SettingsScreenView::OnRestorePurchasesButton});
    RateButton->AddClickListener({this, &SettingsScreenView::OnRateButton});
}

void SettingsScreenView::RemoveListeners() {
    for (const auto& button : {SoundButton, VibrationButton, RestorePurchasesButton, RateButton})
        button->RemoveAllClickListeners();
}

static const char* onOrOff(bool isOn) { return isOn ? "on" : "off"; }

void SettingsScreenView::OnSoundButton(UiButtonBase&) {
    AudioContext& audio = contexts().audio;
    audio.isMuted(!audio.isMuted());
    // Read after the change, so the report names the new state: muting is tracked as "off".
    TrackButtonClicked("sound", onOrOff(!audio.isMuted()));
}

// Who switches vibration on feels it at once.
void SettingsScreenView::OnVibrationButton(UiButtonBase&) {
    TapticFeedbackService& vibration = TapticFeedbackService::Instance();
    vibration.VibrationEnabled(!vibration.VibrationEnabled());
    // This must follow the change, or the setting from before the click would still apply to it.
    vibration.Notification(NotificationFeedback::Success);
    // The state is asked for again rather than assumed, so that the switch shows what the service
    // has kept.
    VibrationSwitch->SetIsToggled(vibration.VibrationEnabled(), true);
    TrackButtonClicked("vibration", onOrOff(vibration.VibrationEnabled()));
}

void SettingsScreenView::OnRestorePurchasesButton(UiButtonBase&) {
    TrackButtonClicked("noads_restore");
    // The click is tracked even where there is no shop to restore from.
    if (const auto shop = OskelnService::Instance().Iap) shop->RestoreApplePurchases();
}

void SettingsScreenView::OnRateButton(UiButtonBase&) {
    TrackButtonClicked("appstore_rating");
    OskelnService::Instance().AppRating->RateUserInitiated("settings_menu");
}
