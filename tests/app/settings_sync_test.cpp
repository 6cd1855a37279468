/*
 * Checks that the vibration setting decides whether the vibrator is felt.
 */
#include "app/settings_sync.h"

#include "device/vibrator.h"
#include "framework/services/taptic_feedback_service.h"

TEST(Settings, WhoSwitchesVibrationsOffFeelsNone) {
    Contexts contexts;
    SettingsFeature feature(contexts);
    feature.CommitChanges();
    feature.Initialize();
    int felt = 0;
    const Delegate<const Vibration&> count = [&](const Vibration&) { ++felt; };
    Vibrator::felt() += count;
    // The counter is never reset, so off has to come first: 0 after it, then 1.
    for (const bool isOn : {false, true}) {
        TapticFeedbackService::Instance().VibrationEnabled(isOn);
        Vibrator::play(VibrationPreset::Heavy);
        EXPECT_EQ(felt, isOn ? 1 : 0);
    }
    // The vibrator outlives this test, while the delegate refers to a local variable.
    Vibrator::felt() -= count;
    feature.TearDown();
}
