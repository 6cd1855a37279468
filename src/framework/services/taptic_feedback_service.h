// The short vibrations that go with a touch, and the player's wish to have them.
#pragma once

#include "engine/core/event.h"
#include "framework/helpers/singleton.h"

enum class NotificationFeedback : std::int32_t { None, Success, Warning, Error };
enum class ImpactFeedback : std::int32_t { None, Light, Medium, Heavy };

class TapticFeedbackService : public Singleton<TapticFeedbackService> {
public:
    Event<bool> VibrationStateChanged;
    bool VibrationEnabled() const;
    void VibrationEnabled(bool enabled);

    void Notification(NotificationFeedback feedback) const;
    void Impact(ImpactFeedback feedback) const;

private:
    friend class Singleton<TapticFeedbackService>;
    TapticFeedbackService() = default;
    void vibrate(int milliseconds) const;
};
