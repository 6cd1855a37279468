// Start-up is a graph of loaders: named steps that say which others must finish first.
//
//     makeLoader(ConfigLoader, "configs_addressables", {AddressablesLoader}, {}, [] { *Configs::App; })
//
// The collection orders them once and then starts each as soon as nothing holds it back, those on the way to
// one preferred loader first. A loader that fails is logged by its name and holds nobody back: whoever needed
// it finds its work missing and does without, because a game that starts with less is better than one that
// doesn't start.
#pragma once

#include <compare>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/task.h"
#include "framework/helpers/guarded_event.h"

class PerformanceService;

// Under which others know a loader. Those of the game stand in loader_names.h.
struct LoaderKey {
    std::string_view name;
    auto operator<=>(const LoaderKey&) const = default;
};

class Loader {
public:
    using Keys = std::vector<LoaderKey>;
    using Work = std::function<Task<>()>;

    Loader(LoaderKey key, std::string name, Keys after, Keys before, Work work)
        : key_(key),
          name_(std::move(name)),
          after_(std::move(after)),
          before_(std::move(before)),
          work_(std::move(work)) {}
    Loader(const Loader&) = delete;

    // The name is known to analytics and is spelled as ever.
    const std::string& Name() const { return name_; }
    LoaderKey Type() const { return key_; }
    const Keys& PreviousLoaders() const { return after_; }
    const Keys& NextLoaders() const { return before_; }
    bool isOver() const { return isOver_; }  // its finish was heard, however its work went
    bool IsLoaded() const { return isOver_ && !hasFailed_; }
    double Duration() const { return duration_; }  // milliseconds that its work took

    // Heard once, while IsLoaded still says no.
    GuardedEvent<Loader&> OnLoaderFinished{"Loader"};

private:
    friend class LoaderCollection;
    Task<> LoadAsync(PerformanceService& profiler);

    const LoaderKey key_;
    const std::string name_;
    const Keys after_, before_;
    const Work work_;
    double duration_ = 0;
    bool isOver_ = false, hasFailed_ = false;
};

// Its work is over with the call, or with the task that it returns.
template <class F>
std::unique_ptr<Loader> makeLoader(LoaderKey key, std::string name, Loader::Keys after, Loader::Keys before,
                                   F work) {
    return std::make_unique<Loader>(key, std::move(name), std::move(after), std::move(before),
                                    [work = std::move(work)]() -> Task<> {
                                        if constexpr (std::is_void_v<decltype(work())>) {
                                            work();
                                            return {};
                                        } else {
                                            return work();
                                        }
                                    });
}

class LoaderCollection {
public:
    explicit LoaderCollection(PerformanceService& profiler) : profiler_(profiler) {}

    void Add(std::unique_ptr<Loader> loader);
    Loader* GetLoader(LoaderKey key) const;  // none when there is no such loader
    const std::vector<std::unique_ptr<Loader>>& loaders() const { return loaders_; }

    // Orders the loaders. Fails when their wishes run in a circle or one names another twice.
    void PrepareLoading(LoaderKey highPriority, std::function<void()> nextStep);
    // Ends when every loader has.
    Task<> Load();
    void StopLoading();  // those that run go on; no other starts

    int TotalLoadersBefore(LoaderKey key) const;  // that it still waits for, directly or through others
    std::vector<std::string> order() const;       // names, as ordered
    std::string stillLoading() const;             // who runs and who waits for whom, for people

private:
    void preferWhatLeadsTo(LoaderKey key);
    void startAllReady();
    void OnLoaderFinished(Loader& loader);

    PerformanceService& profiler_;
    std::vector<std::unique_ptr<Loader>> loaders_;
    std::vector<Loader*> sorted_, loading_;       // not started yet; running
    std::map<LoaderKey, Loader::Keys> waitsFor_;  // what each still waits for
    Loader::Keys preferred_;
    std::function<void()> nextStep_;
    Completion<> all_;
};
