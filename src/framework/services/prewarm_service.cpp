#include "framework/services/prewarm_service.h"

#include "engine/platform/phone.h"
#include "framework/services/oskeln_service.h"
#include "framework/services/popups_ui_service.h"

bool AndroidPreWarmGroup::Predicate() const { return Phone::isAndroid(); }

AssetLoad PreWarmGroup::Execute() {
    if (load_.status() == AssetLoad::Status::Failed) load_.release();
    if (!load_.isValid()) load_ = Addressables::loadLabel(Label);
    return load_;
}

// All groups are under way before the first one is awaited. True when each has what it wants.
static Task<bool> loadAll(const std::vector<std::shared_ptr<PreWarmGroup>>& groups) {
    std::vector<AssetLoad> loads;
    for (const auto& group : groups) {
        if (group->Predicate()) loads.push_back(group->Execute());
    }
    for (const AssetLoad& load : loads) co_await load.task();
    co_return std::none_of(loads.begin(), loads.end(),
                           [](const AssetLoad& load) { return load.status() == AssetLoad::Status::Failed; });
}

// Assets that were loaded ahead stay: the groups hold them.
Task<> PrewarmService::Init(std::shared_ptr<PreWarmConfig> config) {
    static auto& kept = *new std::shared_ptr<PreWarmConfig>;
    kept = config;
    loadAll(config->NonCriticalGroups);
    while (!co_await loadAll(config->CriticalGroups)) {
        const auto popups = OskelnService::Instance().PopupsUI;
        if (!popups) co_return;
        co_await popups->ShowNoInternetPopup();
    }
}
