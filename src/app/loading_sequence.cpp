/*
 * Runs the loaders of the framework and of the features in one collection and turns their progress
 * into a value for a bar. The constructor adds the framework's loaders, Start adds those of the
 * features, counts them all and awaits the load. Meanwhile whoever shows the bar polls
 * UpdateProgress, which also tells the profiler the current frame.
 */
#include "app/loading_sequence.h"

#include "app/framework_loaders.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/engine.h"
#include "engine/platform/phone.h"
#include "framework/config/settings_pages.h"
#include "framework/loading/feature_service.h"
#include "framework/loading/loader_names.h"
#include "framework/reports/tracking.h"

void LoadingProgress::OnProgressChanged(int step) {
    currentStep_ = step;
    lastChange_ = Clock::monotonicSeconds();
}

// The finished steps plus an eased share of the next one. With 4 steps, 1 of them done half a
// second ago, it gives 0.25 + 0.25 * (1 - 0.5) = 0.375. Time alone never carries the bar beyond
// the next step.
float LoadingProgress::UpdateProgress() const {
    constexpr float speed = 2;
    const float seconds = float(Clock::monotonicSeconds() - lastChange_);
    const float total = float(totalSteps_);
    return float(currentStep_) / total + (1 / total) * (1 - std::exp2(-speed * seconds));
}

LoadingSequence::LoadingSequence(Ref<SceneObject> firstLoadingScreen) {
    profiler_.StartWatch(SystemClass::of<LoadingSequence>());
    addFrameworkLoaders(loaders_, progress_, std::move(firstLoadingScreen));
    profiler_.StopWatch(SystemClass::of<LoadingSequence>());
}

void LoadingSequence::addLoadersOfFeatures() {
    profiler_.StartWatch(SystemClass::of<FeatureService>());
    for (const auto& feature : FeatureService::GetFeatures()) {
        for (auto& loader : feature->GetLoaders()) loaders_.Add(std::move(loader));
    }
    profiler_.StopWatch(SystemClass::of<FeatureService>());
}

// Each loader's finish takes a frame; the player needn't see them all.
Task<> LoadingSequence::Start() {
    Engine::hurry();
    co_await Wait::frame();
    addLoadersOfFeatures();
    loaders_.PrepareLoading(DisableSplashScreenLoader, [this] {
        progress_.NextStep();
        Engine::hurry();
    });
    // Counted only after the features have added their loaders, or the bar would be full too
    // early.
    progress_.Init(int(loaders_.loaders().size()));
    co_await loaders_.Load();
    if (Phone::isDebugBuild()) addSettingsPages();
    isComplete_ = true;
    const std::int64_t duration = profiler_.EndLoading();
    logDebug("Tracking", format("TrackLoadingEnd, duration: {0}", duration));
    track("loading_end", 1, {{"duration_msec", duration}});
    logInfo("LoadingSequence", "Loading finished.");
}

float LoadingSequence::UpdateProgress() {
    profiler_.SetFrame(Clock::frame());
    return progress_.UpdateProgress();
}
