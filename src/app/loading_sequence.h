// The start of the application: the framework's loaders and those of the features, and how far they are.
#pragma once

#include "framework/loading/loader.h"
#include "framework/reports/performance_service.h"

// Eases the bar towards the next step: half of a step after half a second, three quarters after a second. The
// value passes 1 when loaders finish after the bar is full; whoever shows it stops there.
class LoadingProgress {
public:
    void Init(int totalSteps) { totalSteps_ = totalSteps; }
    void NextStep() { OnProgressChanged(currentStep_ + 1); }
    void LastStep() { OnProgressChanged(totalSteps_); }
    float UpdateProgress() const;

private:
    void OnProgressChanged(int step);

    int currentStep_ = 0, totalSteps_ = 0;
    double lastChange_ = -1e6;  // seconds
};

class LoadingSequence {
public:
    // The object that covers the screen until the interface can do it better.
    explicit LoadingSequence(Ref<SceneObject> firstLoadingScreen);

    Task<> Start();
    float UpdateProgress();
    bool IsComplete() const { return isComplete_; }
    LoaderCollection& Loaders() { return loaders_; }

private:
    void addLoadersOfFeatures();

    PerformanceService profiler_;
    LoaderCollection loaders_{profiler_};
    LoadingProgress progress_;
    bool isComplete_ = false;
};
