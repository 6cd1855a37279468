// The player's progress: values and records under text keys, written as they change.
//
// It lives among the preferences and adds no prefix to its keys. Reading a value that isn't there stores the
// fallback, so the first default that anybody read stays; whoever must know whether something was ever
// written asks HasKey first.
#pragma once

#include <string>
#include <string_view>

#include "framework/helpers/guarded_event.h"
#include "framework/helpers/singleton.h"
#include "framework/saving/stored_record.h"

class UserData : public Singleton<UserData> {
public:
    // Once in a run, when the progress is there and has moved from older keys. IsLoaded() still says no
    // meanwhile. It must come before the player wins or spends anything: the purse and a win that waits for
    // its popup go on from what the game knows, not from what is stored.
    GuardedEvent<> Loaded{"UserData"};
    bool IsLoaded() const { return isLoaded_; }
    void finishLoading();
    // Calls now when everything is loaded already, or else as soon as it is.
    template <class T>
    void whenLoaded(T* target, void (T::*operation)()) {
        Loaded += {target, operation};
        if (IsLoaded()) (target->*operation)();
    }

    bool HasKey(std::string_view path) const;
    void DeleteKey(std::string_view path);

    bool GetBool(std::string_view path, bool fallback = false);
    void SetBool(std::string_view path, bool value);
    std::int32_t GetInt(std::string_view path, std::int32_t fallback = 0);
    void SetInt(std::string_view path, std::int32_t value);
    float GetFloat(std::string_view path, float fallback = 0);
    void SetFloat(std::string_view path, float value);
    std::string GetString(std::string_view path, std::string_view fallback = {});
    void SetString(std::string_view path, std::string_view value);

    // Records, lists and maps. Where there is none that can be read, the value keeps what it held.
    template <class T>
    bool GetObject(std::string_view path, T& value) {
        std::optional<T> stored = GetString(path).empty() ? std::nullopt : loadRecord<T>(path);
        if (stored) value = std::move(*stored);
        return stored.has_value();
    }
    template <class T>
    void SetObject(std::string_view path, const T& value) {
        storeRecord(path, value);
    }

private:
    friend class Singleton<UserData>;
    UserData() = default;

    bool isLoaded_ = false;
};
