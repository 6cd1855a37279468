/*
 * Keeps the mode's time and its playtime. A tick writes the current second to CurrentTime in the
 * app context at the start and then about once a second, and TotalSeconds reads it from there, so
 * callers between two ticks get the same value. Playtime grows with each frame in the mode context
 * but is stored and reported only about once a second.
 */
#include "taptobuild/shell/clock.h"

#include "components/app.h"
#include "components/tap_to_build.h"
#include "device/debug_screen.h"
#include "ecs/contexts.h"
#include "engine/canvas/user_input.h"
#include "engine/platform/phone.h"
#include "framework/reports/tracking.h"
#include "framework/saving/player_prefs.h"
#include "framework/services/oskeln_service.h"
#include "taptobuild/shell/stored_keys.h"

namespace TapToBuild {

static std::int64_t cheatSeconds = 0;

std::int64_t CalculateTotalSeconds() { return std::int64_t(Clock::utcNow().unixSeconds()) + cheatSeconds; }

// The component shows the added minute with the next tick, not at once.
void AdvanceCheatTime() { cheatSeconds += 60; }

std::int64_t TotalSeconds() {
    return app().hasCurrentTime() ? app().currentTime().Value : CalculateTotalSeconds();
}

NewDaySystem::NewDaySystem() : UnfilteredReactiveSystem(app(), {AppMatcher::CurrentTime().Added()}) {}

namespace {

struct TickCurrentTimeSystem final : IInitializeSystem, IExecuteSystem, ITearDownSystem {
    void Initialize() override { tick(); }
    void Execute() override {
        // The pace is measured on the monotonic clock, so setting the phone's time doesn't hold up
        // the ticks.
        if (lastTick_ <= Clock::monotonicSeconds() - 1) tick();
    }
    // From here on TotalSeconds falls back to the device.
    void TearDown() override { app().RemoveCurrentTime(); }

private:
    void tick() {
        app().ReplaceCurrentTime(CalculateTotalSeconds());
        lastTick_ = Clock::monotonicSeconds();
    }

    double lastTick_ = 0;
};

}  // namespace

TimeFeature::TimeFeature() { Add<TickCurrentTimeSystem>(); }

namespace {

// Counts while there is a board and no advertisement covers it.
struct PlaytimeTickSystem final : IInitializeSystem, IExecuteSystem {
    void Initialize() override { mode().ReplacePlaytime(PlayerPrefs::GetInt(StoredKeys::Playtime)); }
    void Execute() override {
        if (OskelnService::Instance().AppPausedService.IsShowingAd() || !mode().hasLoadedBoard()) return;
        const double seconds = mode().playtime().Value + Clock::delta();
        mode().ReplacePlaytime(seconds);
        // After a save at 12, the next comes just past 13 and stores 13. lastSaved_ starts at 0,
        // so a longer stored playtime is saved again in the first counted frame.
        if (seconds - 1 <= lastSaved_) return;
        lastSaved_ = std::int32_t(std::nearbyint(seconds));
        PlayerPrefs::SetInt(StoredKeys::Playtime, lastSaved_, false);
        trackUserProperty("playtime", std::to_string(lastSaved_));
    }

private:
    std::int32_t lastSaved_ = 0;
};

struct AdvanceTimeCheatSystem final : IExecuteSystem {
    void Execute() override {
        if (DebugScreen::isOpen()) return;
        for (const InputEvent& event : UserInput::events()) {
            if (event.kind == InputEvent::KeyUp && event.key == 't') AdvanceCheatTime();
        }
    }
};

}  // namespace

PlaytimeFeature::PlaytimeFeature() {
    Add<PlaytimeTickSystem>();
    if (Phone::isDebugBuild()) Add<AdvanceTimeCheatSystem>();
}

}  // namespace TapToBuild
