// The framework's front to the stored values: truth values, and a save that each write asks for unless told
// not to.
#pragma once

#include "engine/base/clock.h"
#include "engine/base/preferences.h"

class PlayerPrefs {
public:
    static bool HasKey(std::string_view key) { return Preferences::has(key); }
    static void DeleteKey(std::string_view key) {
        Preferences::remove(key);
        Preferences::save();
    }
    static void Save() { Preferences::saveNow(); }

    static std::int32_t GetInt(std::string_view key, std::int32_t fallback = 0) {
        return Preferences::getInt(key, fallback);
    }
    static float GetFloat(std::string_view key, float fallback = 0) {
        return Preferences::getFloat(key, fallback);
    }
    static std::string GetString(std::string_view key, std::string_view fallback = {}) {
        return Preferences::getText(key, fallback);
    }
    // Kept as 1 and 0; any other number is no.
    static bool GetBool(std::string_view key, bool fallback = false) { return GetInt(key, fallback) == 1; }

    static void SetInt(std::string_view key, std::int32_t value, bool setDirty = true) {
        Preferences::setInt(key, value);
        if (setDirty) Preferences::save();
    }
    static void SetFloat(std::string_view key, float value, bool setDirty = true) {
        Preferences::setFloat(key, value);
        if (setDirty) Preferences::save();
    }
    static void SetString(std::string_view key, std::string_view value, bool setDirty = true) {
        Preferences::setText(key, value);
        if (setDirty) Preferences::save();
    }
    static void SetBool(std::string_view key, bool value, bool setDirty = true) {
        SetInt(key, value, setDirty);
    }

    // Kept as text, as the other kinds have no room for it.
    static std::int64_t GetLong(std::string_view key, std::int64_t fallback = 0);
    static void SetLong(std::string_view key, std::int64_t value);
    // Kept as text, always in the same form. A comma written by an older version on some device reads as a
    // point; what can't be read is the fallback.
    static double GetDouble(std::string_view key, double fallback = 0);
    static void SetDouble(std::string_view key, double value);
    // Kept as seconds since 1970, and read as universal time whatever it was meant in.
    static DateTime GetDateTime(std::string_view key, DateTime fallback = {});
    static void SetDateTime(std::string_view key, DateTime value);
    // Kept as its number, also one that has no name.
    template <class Enum>
    static Enum GetEnum(std::string_view key, Enum fallback = {}) {
        return Enum(GetInt(key, std::int32_t(fallback)));
    }
    template <class Enum>
    static void SetEnum(std::string_view key, Enum value) {
        SetInt(key, std::int32_t(value));
    }
};
