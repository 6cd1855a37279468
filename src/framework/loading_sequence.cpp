/*
 * Runs the whole start: the framework's loaders are added on construction, those of the features
 * in Start, and then all are prepared and run. Each finished loader moves the progress one step,
 * and the end is announced with the duration in milliseconds.
 */
#include "framework/loading_sequence.h"

#include "engine/clock.h"
#include "engine/log.h"
#include "framework/feature_service.h"
#include "framework/framework_loaders.h"

void LoadingProgress::OnProgressChanged(int step) {
    currentStep_ = step;
    lastChange_ = Clock::monotonicSeconds();
}

float LoadingProgress::UpdateProgress() const {
    constexpr float speed = 2;
    const float seconds = float(Clock::monotonicSeconds() - lastChange_);
    const float total = float(totalSteps_);
    // Creeps towards the next step without passing it: at step 3 of 10, half a second after the
    // change, it gives 0.3 + 0.1 * (1 - 0.5) = 0.35.
    return float(currentStep_) / total + (1 / total) * (1 - std::exp2(-speed * seconds));
}

Event<std::int64_t>& LoadingSequence::LoadingEnded() {
    static auto& event = *new Event<std::int64_t>;
    return event;
}

LoadingSequence::LoadingSequence(Ref<SceneObject> firstLoadingScreen) {
    addFrameworkLoaders(Loaders, progress_, std::move(firstLoadingScreen));
}

Task<> LoadingSequence::Start() {
    co_await Wait::frame();
    for (const auto& feature : FeatureService::GetFeatures()) {
        for (auto& loader : feature->GetLoaders()) Loaders.Add(std::move(loader));
    }
    // Comes after the last Add, since only loaders present now are ordered and counted.
    Loaders.PrepareLoading(loaderOf<DisableSplashScreenLoader>(), [this] { progress_.NextStep(); });
    progress_.Init(int(Loaders.loaders().size()));
    co_await Loaders.Load();
    isComplete_ = true;
    const std::int64_t duration = profiler_.EndLoading();
    logInfo("LoadingSequence", "Loading finished.");
    LoadingEnded()(duration);
}

float LoadingSequence::UpdateProgress() {
    profiler_.SetFrame(Clock::frame());
    return progress_.UpdateProgress();
}
