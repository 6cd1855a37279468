/*
 * Runs a graph of loaders. PrepareLoading turns the wishes of both sides into one wait list per
 * loader, sorts the loaders and notes the preferred ones; Load then starts those that wait for
 * nothing. Each finish comes back through OnLoaderFinished, which strikes the loader from the wait
 * lists and starts whoever became free, until none is left to start or running. A loader is ready
 * exactly when waitsFor_ has no entry for it, so emptied lists must be erased before startAllReady
 * runs.
 */
#include "framework/loading/loader.h"

#include "ecs/topology_sort.h"
#include "engine/base/format.h"
#include "engine/base/log.h"
#include "framework/reports/performance_service.h"

// The finish is heard in a later frame than the start, also when there was nothing to wait for.
Task<> Loader::LoadAsync(PerformanceService& profiler) {
    // The watch goes by the key's name, and the service refuses to measure one name twice.
    profiler.StartWatch(SystemClass::named(key_.name));
    try {
        co_await work_();
    } catch (...) {
        hasFailed_ = true;
        reportException("Loader " + name_ + " failed");
    }
    duration_ = profiler.StopWatch(SystemClass::named(key_.name));
    // This frame isn't part of the duration. It also keeps a finish from re-entering startAllReady
    // while that still goes through its ready loaders.
    co_await Wait::frame();
    OnLoaderFinished(*this);
    isOver_ = true;
}

void LoaderCollection::Add(std::unique_ptr<Loader> loader) {
    if (GetLoader(loader->Type()))
        throw std::invalid_argument(format("There is a {0} already", loader->Type().name));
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
            throw std::invalid_argument(format("{0} has repeated dependencies", loader.Type().name));
        }
    }
}

// An edge may be declared from both of its ends; it counts once.
void LoaderCollection::PrepareLoading(LoaderKey highPriority, std::function<void()> nextStep) {
    nextStep_ = std::move(nextStep);
    // If A names B as next and B names A as previous, B's list still holds A once. A loader that
    // isn't there is logged and not waited for, so GetLoader finds every key that the sort asks
    // for below.
    const auto wait = [&](LoaderKey who, LoaderKey forWhom) {
        if (!GetLoader(forWhom)) {
            return logError("Loader", format("{0} waits for {1}, which isn't there", who.name, forWhom.name));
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
        [](Loader* loader) { return std::string(loader->Type().name); });
    // The lookup with [] during the sort made empty entries for loaders that wait for nothing;
    // left in, they would never count as ready.
    std::erase_if(waitsFor_, [](const auto& entry) { return entry.second.empty(); });
    preferWhatLeadsTo(highPriority);
}

// The key itself, then all that lie behind it, each once.
static Loader::Keys reachedFrom(LoaderKey key, const std::function<Loader::Keys(LoaderKey)>& behind) {
    Loader::Keys all{key};
    // The list grows while it is walked, so it goes by index. A key is added only once, which ends
    // the walk even in a circle.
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
    // The key itself is in the list and is taken off again: if A waits for B and B for C, the list
    // is A, B, C and the answer is 2. It shrinks as loaders finish.
    return int(reachedFrom(key, awaited).size()) - 1;
}

// PrepareLoading must come first: with nothing sorted and nothing running, the wait would end at
// once.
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
    // Stable, so the sorted order holds within both groups: of A, B, C with only C preferred come
    // C, A, B.
    std::stable_partition(ready.begin(), ready.end(), [&](Loader* loader) {
        return std::find(preferred_.begin(), preferred_.end(), loader->Type()) != preferred_.end();
    });
    // All are listened to and counted as running before the first one starts.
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
    // A failed loader is struck off as well. If B waited only for A, its list is now empty, the
    // entry goes and B starts below.
    for (auto& [key, keys] : waitsFor_) std::erase(keys, loader.Type());
    std::erase_if(waitsFor_, [](const auto& entry) { return entry.second.empty(); });
    startAllReady();
}

void LoaderCollection::StopLoading() {
    sorted_.clear();
    waitsFor_.clear();
}

// Loaders leave sorted_ when they start, so the whole order can be read only between
// PrepareLoading and Load.
std::vector<std::string> LoaderCollection::order() const {
    std::vector<std::string> names;
    for (const Loader* loader : sorted_) names.emplace_back(loader->Type().name);
    return names;
}

std::string LoaderCollection::stillLoading() const {
    std::string text = "Still loading: ";
    for (const Loader* loader : loading_) text += (loader == loading_.front() ? "" : ", ") + loader->Name();
    text += "\nTo load:";
    for (const auto& [key, keys] : waitsFor_) {
        text += format("\n{0} waits for: ", key.name);
        for (const LoaderKey each : keys) text += format(each == keys.front() ? "{0}" : ", {0}", each.name);
    }
    return text;
}
