// Tables that find something by a key or by a class.
#pragma once

#include <map>
#include <stdexcept>
#include <vector>

#include "engine/base/json.h"
#include "engine/core/fields.h"

// A map for settings whose keys are more than a name, written as a list: [{"Key": [2, 3], "Value": 10}].
// A key that stands twice in it is a fault of the content.
template <class K, class V, class Less = std::less<K>>
struct SerializedDictionary : std::map<K, V, Less> {
    using std::map<K, V, Less>::map;
    using Pairs = std::vector<std::pair<K, V>>;

    // As they are written, whatever their keys.
    static Pairs pairsOf(const Json& json) {
        if (!json.isList()) throw JsonError("a list of keys and values is expected", json.line());
        Pairs pairs;
        for (const Json& item : json.items()) {
            auto& [key, value] = pairs.emplace_back();
            FieldReader().read(fieldType<K>(), &key, item["Key"]);
            FieldReader().read(fieldType<V>(), &value, item["Value"]);
        }
        return pairs;
    }
    static SerializedDictionary fromJson(const Json& json) {
        SerializedDictionary all;
        for (auto& pair : pairsOf(json)) {
            if (!all.insert(std::move(pair)).second) throw JsonError("a key stands twice", json.line());
        }
        return all;
    }
    Json toJson() const {
        Json list = Json::list();
        for (const auto& [key, value] : *this)
            list.append(Json::object(
                {{"Key", write(fieldType<K>(), &key)}, {"Value", write(fieldType<V>(), &value)}}));
        return list;
    }
};

// A key that points to something is one only while that is there.
template <class K>
bool IsValidKey(const K& key) {
    if constexpr (requires { key.operator->(); } || std::is_pointer_v<K>) return bool(key);
    return true;
}

// For tools that mend such a list: where each key stands, and the list without what a map couldn't hold.
template <class K, class V>
std::map<K, std::vector<int>> GetOccurences(const std::vector<std::pair<K, V>>& pairs) {
    std::map<K, std::vector<int>> places;
    for (int i = 0; const auto& pair : pairs) {
        if (IsValidKey(pair.first)) places[pair.first].push_back(i);
        ++i;
    }
    return places;
}
template <class K, class V>
void RemoveDuplicates(std::vector<std::pair<K, V>>& pairs) {
    std::set<K> seen;
    std::erase_if(
        pairs, [&](const auto& pair) { return !IsValidKey(pair.first) || !seen.insert(pair.first).second; });
}

// Values by the class of a record. One that has none of its own takes the first that was stored for any of
// its bases or interfaces.
template <class T>
class ByAssignableTypeStore {
public:
    template <class Class>
    void set(T value) {
        const auto fits = [](const Record& record) { return dynamic_cast<const Class*>(&record) != nullptr; };
        if (Entry* known = find([](const Entry& each) { return *each.type == typeid(Class); }))
            known->value = std::move(value);
        else
            entries_.push_back({&typeid(Class), fits, std::move(value)});
    }
    T* TryGet(const Record& record) {
        const std::type_info& type = typeid(record);
        Entry* entry = find([&](const Entry& each) { return *each.type == type; });
        if (!entry) entry = find([&](const Entry& each) { return each.fits(record); });
        return entry ? &entry->value : nullptr;
    }

private:
    struct Entry {
        const std::type_info* type;
        bool (*fits)(const Record&);
        T value;
    };
    Entry* find(auto isWanted) {
        const auto found = std::find_if(entries_.begin(), entries_.end(), isWanted);
        return found == entries_.end() ? nullptr : &*found;
    }

    std::vector<Entry> entries_;
};
