#include "app/data_manager.h"

#include "components/app.h"
#include "engine/base/preferences.h"

// A text that can't be read leaves the object as it was, also when it begins well.
static void load(PersistentDataBase& data) {
    if (!Preferences::has(data.DataId())) return;
    try {
        const std::unique_ptr<Record> stored(data.type().make());
        FieldCopier().copy(data, *stored);
        read(*stored, Json::parse(Preferences::getText(data.DataId())));
        FieldCopier().copy(*stored, data);
    } catch (const JsonError& error) {
        logError("DataManager", "Failed to deserialize " + data.DataId() + ": " + error.what() + ")");
    }
}

// The data is stored while still marked as dirty, and so written once more after every start.
static void save(PersistentDataBase& data) {
    Json stored = write(data);
    stored.set("DataId", data.DataId());
    data.addDerivedValues(stored);
    Preferences::setText(data.DataId(), stored.text());
    Preferences::save();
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

void PersistentGameDataSystem::Initialize() { contexts_.app.SetDataManager(std::make_shared<DataManager>()); }
// After all systems, so that a record is stored in the same frame as the coins that it has given. A game that
// is switched out runs once more after its end.
void PersistentGameDataSystem::Cleanup() {
    if (contexts_.app.hasDataManager()) contexts_.app.dataManager().Value->Tick();
}
void PersistentGameDataSystem::TearDown() {
    contexts_.app.dataManager().Value->Tick();
    contexts_.app.RemoveDataManager();
}
