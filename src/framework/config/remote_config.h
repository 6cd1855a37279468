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

    // None when the value is absent or can't be read as that.
    std::optional<std::string> text(std::string_view key) const;
    std::optional<std::int32_t> integer(std::string_view key) const;
    std::optional<std::int64_t> longInteger(std::string_view key) const;
    std::optional<bool> truth(std::string_view key) const;  // "true" and "false" only
    std::optional<double> number(std::string_view key) const;

    // The fallback instead.
    std::string Get(std::string_view key, std::string_view fallback) const {
        return text(key).value_or(std::string(fallback));
    }
    std::int32_t GetInt(std::string_view key, std::int32_t fallback) const {
        return integer(key).value_or(fallback);
    }
    std::int64_t GetLong(std::string_view key, std::int64_t fallback) const {
        return longInteger(key).value_or(fallback);
    }
    bool GetBool(std::string_view key, bool fallback) const { return truth(key).value_or(fallback); }
    float GetFloat(std::string_view key, float fallback) const { return float(GetDouble(key, fallback)); }
    double GetDouble(std::string_view key, double fallback) const { return number(key).value_or(fallback); }

    bool IsFirstOpen() const { return firstOpen_; }
    void SetFirstOpen(bool value) { firstOpen_ = value; }
    const std::string& GetTag() const { return userTag_; }
    void SetTag(std::string tag) { userTag_ = std::move(tag); }

private:
    std::map<std::string, std::string, std::less<>> variables_;
    std::string userTag_ = "NOT_TAGGED";
    bool firstOpen_ = false;
};
