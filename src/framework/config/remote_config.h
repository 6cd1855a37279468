// Settings that the publisher's server may change: texts by key, read with a fallback.
//
// Documents merge: the one saved by the last run comes first, the server's answer second, and a key that the
// newer one no longer has keeps its older value for this run.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>

class RemoteConfig {
public:
    static RemoteConfig& GetInstance();

    void Init(std::string_view json);

    // A value that is absent or can't be read as what is asked for gives the fallback.
    std::string Get(std::string_view key, std::string_view fallback) const;
    std::int32_t GetInt(std::string_view key, std::int32_t fallback) const;
    std::int64_t GetLong(std::string_view key, std::int64_t fallback) const;
    bool GetBool(std::string_view key, bool fallback) const;  // "true" and "false" only
    float GetFloat(std::string_view key, float fallback) const;
    double GetDouble(std::string_view key, double fallback) const;

    bool IsFirstOpen() const { return firstOpen_; }
    void SetFirstOpen(bool value) { firstOpen_ = value; }
    const std::string& GetTag() const { return userTag_; }
    void SetTag(std::string tag) { userTag_ = std::move(tag); }

private:
    const std::string* find(std::string_view key) const;

    std::map<std::string, std::string, std::less<>> variables_;
    std::string userTag_ = "NOT_TAGGED";
    bool firstOpen_ = false;
};
