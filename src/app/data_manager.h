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
    virtual void addDerivedValues(Json&) const {}  // stored beside the fields, and never read
    FIELDS(Record, IsDirty)

protected:
    // Whoever listens to the event hears the old and the new value.
    template <class T>
    void set(T& value, const T& to, const Event<T, T>& changed = {}) {
        if (value == to) return;
        IsDirty = true;
        const T before = std::exchange(value, to);
        changed(before, value);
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

// How features find their objects while the game plays.
struct PersistentDataService {
    template <class T>
    static std::shared_ptr<T> GetData() {
        return manager().GetData<T>();
    }

private:
    static const DataManager& manager();
};

class PersistentGameDataFeature final : public Feature {
public:
    explicit PersistentGameDataFeature(Contexts& contexts);
};
