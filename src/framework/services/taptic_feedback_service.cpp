/*
 * Turns a kind of feedback into a vibration of fixed length. Both public calls end in vibrate,
 * which looks up the player's choice each time, so a change counts from the next vibration on.
 */
#include "framework/services/taptic_feedback_service.h"

#include "device/vibrator.h"
#include "framework/config/framework_configs.h"
#include "framework/saving/player_prefs.h"

static constexpr const char* EnabledKey = "Oskeln.Vibration.Enabled";

bool TapticFeedbackService::VibrationEnabled() const {
    return PlayerPrefs::GetBool(EnabledKey, Configs::App->TapticFeedbackEnabledByDefault);
}

void TapticFeedbackService::VibrationEnabled(bool enabled) {
    // Compared with the value in force: choosing what the default already says stores nothing and
    // raises no event.
    if (enabled == VibrationEnabled()) return;
    PlayerPrefs::SetBool(EnabledKey, enabled);
    VibrationStateChanged(enabled);
}

void TapticFeedbackService::Notification(NotificationFeedback feedback) const {
    // Success, warning and error feel alike, and like a medium impact.
    if (feedback != NotificationFeedback::None) vibrate(20);
}

void TapticFeedbackService::Impact(ImpactFeedback feedback) const {
    switch (feedback) {
        case ImpactFeedback::None: return;
        case ImpactFeedback::Light: return vibrate(10);
        case ImpactFeedback::Medium: return vibrate(20);
        case ImpactFeedback::Heavy: return vibrate(50);
    }
}

void TapticFeedbackService::vibrate(int milliseconds) const {
    if (VibrationEnabled()) Vibrator::vibrate(milliseconds);
}
