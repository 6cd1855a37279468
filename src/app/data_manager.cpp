#include "app/data_manager.h"

#include "components/app.h"
#include "framework/saving/stored_record.h"

// A text that can't be read leaves the object as it was, also when it begins well.
static void load(PersistentDataBase& data) {
    const std::unique_ptr<Record> stored(data.type().make());
    FieldCopier().copy(data, *stored);
    if (loadJson(data.DataId(), [&](const Json& record) { read(*stored, record); }))
        FieldCopier().copy(*stored, data);
}

// The data is stored while still marked as dirty, and so written once more after every start.
static void save(PersistentDataBase& data) {
    Json stored = write(data);
    stored.set("DataId", data.DataId());
    data.addDerivedValues(stored);
    storeJson(data.DataId(), stored);
    data.IsDirty = false;
}

void DataManager::AddDataToTrack(std::shared_ptr<PersistentDataBase> data) {
    load(*data);
    datas_.push_back(std::move(data));
}

void DataManager::Tick() {
    for (const auto& data : datas_) {
        if (data->IsDirty) save(*data);
    }
}

const DataManager& PersistentDataService::manager() {
    return *Contexts::sharedInstance().app.dataManager().Value;
}

namespace {

// The manager is there as long as its game plays.
struct PersistentGameDataSystem final : IInitializeSystem, ICleanupSystem, ITearDownSystem {
    explicit PersistentGameDataSystem(Contexts& contexts) : app_(contexts.app) {}

    void Initialize() override { app_.SetDataManager(std::make_shared<DataManager>()); }
    // After all systems, so that a record is stored in the same frame as the coins that it has given. A game
    // that is switched out runs once more after its end.
    void Cleanup() override {
        if (app_.hasDataManager()) app_.dataManager().Value->Tick();
    }
    void TearDown() override {
        app_.dataManager().Value->Tick();
        app_.RemoveDataManager();
    }

private:
    AppContext& app_;
};

}  // namespace

PersistentGameDataFeature::PersistentGameDataFeature(Contexts& contexts) {
    Add<PersistentGameDataSystem>(contexts);
}
