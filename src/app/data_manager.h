// Objects that a few features keep as a whole, each one text under its own key.
//
//     class GrabberGameData : public PersistentDataBase {
//     public:
//         std::string DataId() const override { return "GrabberGameData"; }
//         int GrabberLevel() const { return grabberLevel_; }
//         void GrabberLevel(int level) { set(grabberLevel_, level); }
//         …
//     };
//
// A feature makes its object with its defaults and hands it over; the stored values fill it. What was set is
// written at the end of the frame's rules.
#pragma once

#include "ecs/contexts.h"
#include "ecs/systems.h"

class PersistentDataBase : public Record {
public:
    bool IsDirty = false;
    virtual std::string DataId() const = 0;
    FIELDS(Record, IsDirty)

protected:
    template <class T>
    void set(T& value, const T& to) {
        if (value == to) return;
        value = to;
        IsDirty = true;
    }
};

class DataManager {
public:
    void AddDataToTrack(std::shared_ptr<PersistentDataBase> data);
    void Tick();  // writes what has changed
    // The first one of that class, or none.
    template <class T>
    std::shared_ptr<T> GetData() const {
        for (const auto& each : datas_) {
            if (auto data = std::dynamic_pointer_cast<T>(each)) return data;
        }
        return nullptr;
    }

private:
    std::vector<std::shared_ptr<PersistentDataBase>> datas_;
};

// There as long as its game plays.
class PersistentGameDataSystem final : public IInitializeSystem,
                                       public IExecuteSystem,
                                       public ITearDownSystem {
public:
    explicit PersistentGameDataSystem(Contexts& contexts) : contexts_(contexts) {}
    void Initialize() override;
    void Execute() override;
    void TearDown() override;

private:
    Contexts& contexts_;
};

class PersistentGameDataFeature final : public Feature {
public:
    explicit PersistentGameDataFeature(Contexts& contexts) { Add<PersistentGameDataSystem>(contexts); }
};
