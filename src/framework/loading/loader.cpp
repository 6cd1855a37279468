#include "framework/loading/loader.h"

#include "ecs/topology_sort.h"
#include "engine/base/log.h"
#include "framework/helpers/text_list.h"
#include "framework/reports/performance_service.h"

static std::string shortName(LoaderKey key) { return key.name().substr(key.name().rfind(':') + 1); }

// The finish is heard in a later frame than the start, also when there was nothing to wait for.
Task<> Loader::LoadAsync(PerformanceService& profiler) {
    profiler.StartWatch(key_);
    try {
        co_await work_();
    } catch (...) {
        hasFailed_ = true;
        reportException("Loader " + name_ + " failed");
    }
    duration_ = profiler.StopWatch(key_);
    co_await Wait::frame();
    OnLoaderFinished(*this);
    isOver_ = true;
}

static Loader::Keys keysOf(std::string_view names) {
    Loader::Keys keys;
    for (const std::string_view name : splitList(names)) keys.push_back(LoaderKey::named(name));
    return keys;
}

std::unique_ptr<Loader> makeLoaderOfTask(std::string_view key, std::string name, std::string_view after,
                                         std::string_view before, Loader::Work work) {
    return std::make_unique<Loader>(LoaderKey::named(key), std::move(name), keysOf(after), keysOf(before),
                                    std::move(work));
}

void LoaderCollection::Add(std::unique_ptr<Loader> loader) {
    if (GetLoader(loader->Type()))
        throw std::invalid_argument("There is a " + shortName(loader->Type()) + " already");
    loaders_.push_back(std::move(loader));
}

Loader* LoaderCollection::GetLoader(LoaderKey key) const {
    for (const auto& loader : loaders_) {
        if (loader->Type() == key) return loader.get();
    }
    return nullptr;
}

static void refuseRepeated(const Loader& loader, const Loader::Keys& keys) {
    for (std::size_t i = 0; i < keys.size(); ++i) {
        if (std::find(keys.begin() + std::ptrdiff_t(i) + 1, keys.end(), keys[i]) != keys.end()) {
            throw std::invalid_argument(shortName(loader.Type()) + " has repeated dependencies");
        }
    }
}

// An edge may be declared from both of its ends; it counts once.
void LoaderCollection::PrepareLoading(LoaderKey highPriority, std::function<void()> nextStep) {
    nextStep_ = std::move(nextStep);
    const auto wait = [&](LoaderKey who, LoaderKey forWhom) {
        if (!GetLoader(forWhom)) {
            return logError("Loader",
                            shortName(who) + " waits for " + shortName(forWhom) + ", which isn't there");
        }
        Loader::Keys& all = waitsFor_[who];
        if (std::find(all.begin(), all.end(), forWhom) == all.end()) all.push_back(forWhom);
    };
    for (const auto& loader : loaders_) {
        refuseRepeated(*loader, loader->NextLoaders());
        refuseRepeated(*loader, loader->PreviousLoaders());
        for (const LoaderKey next : loader->NextLoaders()) wait(next, loader->Type());
        for (const LoaderKey previous : loader->PreviousLoaders()) wait(loader->Type(), previous);
    }
    std::vector<Loader*> all;
    for (const auto& loader : loaders_) all.push_back(loader.get());
    sorted_ = TopologySort::GetOrder(
        all,
        [&](Loader* loader) {
            std::vector<Loader*> result;
            for (const LoaderKey key : waitsFor_[loader->Type()]) result.push_back(GetLoader(key));
            return result;
        },
        [](Loader* loader) { return loader->Type().name(); });
    std::erase_if(waitsFor_, [](const auto& entry) { return entry.second.empty(); });
    preferWhatLeadsTo(highPriority);
}

// The key itself, then all that lie behind it, each once.
static Loader::Keys reachedFrom(LoaderKey key, const std::function<Loader::Keys(LoaderKey)>& behind) {
    Loader::Keys all{key};
    for (std::size_t i = 0; i < all.size(); ++i) {
        for (const LoaderKey next : behind(all[i])) {
            if (std::find(all.begin(), all.end(), next) == all.end()) all.push_back(next);
        }
    }
    return all;
}

void LoaderCollection::preferWhatLeadsTo(LoaderKey key) {
    preferred_ = reachedFrom(key, [this](LoaderKey each) {
        const Loader* loader = GetLoader(each);
        return loader ? loader->PreviousLoaders() : Loader::Keys();
    });
}

int LoaderCollection::TotalLoadersBefore(LoaderKey key) const {
    const auto awaited = [this](LoaderKey each) {
        return waitsFor_.contains(each) ? waitsFor_.at(each) : Loader::Keys();
    };
    return int(reachedFrom(key, awaited).size()) - 1;
}

Task<> LoaderCollection::Load() {
    co_await Wait::frame();
    startAllReady();
    co_await all_;
}

// All that are ready at this moment start in this turn: the preferred ones first, the others as ordered.
void LoaderCollection::startAllReady() {
    const auto isReady = [&](Loader* loader) { return !waitsFor_.contains(loader->Type()); };
    std::vector<Loader*> ready;
    std::copy_if(sorted_.begin(), sorted_.end(), std::back_inserter(ready), isReady);
    std::erase_if(sorted_, isReady);
    std::stable_partition(ready.begin(), ready.end(), [&](Loader* loader) {
        return std::find(preferred_.begin(), preferred_.end(), loader->Type()) != preferred_.end();
    });
    for (Loader* loader : ready) {
        loader->OnLoaderFinished += {this, &LoaderCollection::OnLoaderFinished};
        loading_.push_back(loader);
    }
    for (Loader* loader : ready) loader->LoadAsync(profiler_);
    if (loading_.empty() && sorted_.empty()) all_.set();
}

void LoaderCollection::OnLoaderFinished(Loader& loader) {
    if (nextStep_) nextStep_();
    std::erase(loading_, &loader);
    for (auto& [key, keys] : waitsFor_) std::erase(keys, loader.Type());
    std::erase_if(waitsFor_, [](const auto& entry) { return entry.second.empty(); });
    startAllReady();
}

void LoaderCollection::StopLoading() {
    sorted_.clear();
    waitsFor_.clear();
}

std::vector<std::string> LoaderCollection::order() const {
    std::vector<std::string> names;
    for (const Loader* loader : sorted_) names.push_back(shortName(loader->Type()));
    return names;
}

std::string LoaderCollection::StillLoading() const {
    std::string text = "Still loading: ";
    for (const Loader* loader : loading_) text += (loader == loading_.front() ? "" : ", ") + loader->Name();
    text += "\nTo load:";
    for (const auto& [key, keys] : waitsFor_) {
        text += "\n" + shortName(key) + " waits for: ";
        for (const LoaderKey each : keys) text += (each == keys.front() ? "" : ", ") + shortName(each);
    }
    return text;
}
