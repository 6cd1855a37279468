/*
 * Hands each value on to PlayerPrefs under the same key. The getters for numbers and text first
 * store the fallback where the key is absent, so a mere read can write and ask for a save.
 */
#include "framework/saving/user_data.h"

#include "framework/saving/player_prefs.h"

void UserData::finishLoading() {
    // Each call makes the listeners load their components again from what is stored, over what the
    // game holds by then.
    Loaded();
    isLoaded_ = true;
}

bool UserData::HasKey(std::string_view path) const { return PlayerPrefs::HasKey(path); }
void UserData::DeleteKey(std::string_view path) { PlayerPrefs::DeleteKey(path); }

// On an absent key, a fallback of true is stored as 1, so a later call with false still answers
// true.
bool UserData::GetBool(std::string_view path, bool fallback) { return GetInt(path, fallback) == 1; }
void UserData::SetBool(std::string_view path, bool value) { SetInt(path, value); }

std::int32_t UserData::GetInt(std::string_view path, std::int32_t fallback) {
    if (!HasKey(path)) SetInt(path, fallback);
    return PlayerPrefs::GetInt(path, fallback);
}
void UserData::SetInt(std::string_view path, std::int32_t value) { PlayerPrefs::SetInt(path, value); }

float UserData::GetFloat(std::string_view path, float fallback) {
    if (!HasKey(path)) SetFloat(path, fallback);
    return PlayerPrefs::GetFloat(path, fallback);
}
void UserData::SetFloat(std::string_view path, float value) { PlayerPrefs::SetFloat(path, value); }

std::string UserData::GetString(std::string_view path, std::string_view fallback) {
    if (!HasKey(path)) SetString(path, fallback);
    return PlayerPrefs::GetString(path, fallback);
}
void UserData::SetString(std::string_view path, std::string_view value) {
    PlayerPrefs::SetString(path, value);
}
