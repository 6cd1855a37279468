#include "taptobuild/shell/clock.h"

#include "components/app.h"
#include "components/tap_to_build.h"
#include "engine/canvas/user_input.h"
#include "engine/platform/phone.h"
#include "framework/reports/tracking.h"
#include "framework/saving/player_prefs.h"
#include "framework/services/oskeln_service.h"

namespace TapToBuild {

static std::int64_t cheatSeconds = 0;

std::int64_t CalculateTotalSeconds() { return std::int64_t(Clock::utcNow().unixSeconds()) + cheatSeconds; }

void AdvanceCheatTime() { cheatSeconds += 60; }

std::int64_t TotalSeconds() {
    AppContext& app = Contexts::sharedInstance().app;
    return app.hasCurrentTime() ? app.currentTime().Value : CalculateTotalSeconds();
}

class TickCurrentTimeSystem final : public IInitializeSystem, public IExecuteSystem, public ITearDownSystem {
public:
    explicit TickCurrentTimeSystem(Contexts& contexts) : app_(contexts.app) {}

    void Initialize() override { tick(); }
    void Execute() override {
        if (lastTick_ <= Clock::monotonicSeconds() - 1) tick();
    }
    void TearDown() override { app_.RemoveCurrentTime(); }

private:
    void tick() {
        app_.ReplaceCurrentTime(CalculateTotalSeconds());
        lastTick_ = Clock::monotonicSeconds();
    }

    AppContext& app_;
    double lastTick_ = 0;
};

TimeFeature::TimeFeature(Contexts& contexts) { Add<TickCurrentTimeSystem>(contexts); }

// Counts while there is a board and no advertisement covers it.
class PlaytimeTickSystem final : public IInitializeSystem, public IExecuteSystem {
public:
    explicit PlaytimeTickSystem(Contexts& contexts) : game_(contexts.tapToBuild) {}

    void Initialize() override { game_.ReplacePlaytime(PlayerPrefs::GetInt(Key)); }
    void Execute() override {
        if (OskelnService::Instance().AppPausedService.IsShowingAd() || !game_.hasLoadedBoard()) return;
        const double seconds = game_.playtime().Value + Clock::delta();
        game_.ReplacePlaytime(seconds);
        if (seconds - 1 <= lastSaved_) return;
        lastSaved_ = std::int32_t(std::nearbyint(seconds));
        PlayerPrefs::SetInt(Key, lastSaved_, false);
        trackUserProperty("playtime", std::to_string(lastSaved_));
    }

private:
    static constexpr const char* Key = "Playtime";
    TapToBuildContext& game_;
    std::int32_t lastSaved_ = 0;
};

class AdvanceTimeCheatSystem final : public IExecuteSystem {
public:
    void Execute() override {
        for (const InputEvent& event : UserInput::events()) {
            if (event.kind == InputEvent::KeyUp && event.key == 't') AdvanceCheatTime();
        }
    }
};

PlaytimeFeature::PlaytimeFeature(Contexts& contexts) {
    Add<PlaytimeTickSystem>(contexts);
    if (Phone::isDebugBuild()) Add<AdvanceTimeCheatSystem>();
}

}  // namespace TapToBuild
