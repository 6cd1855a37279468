#include "taptobuild/shell/stored.h"

namespace TapToBuild {

void SavingSystem::Cleanup() {
    if (collector_.count() == 0) return;
    Trigger();
    Clear();
}

void storeRecord(const std::string& key, const Record& record) {
    PlayerPrefs::SetString(key, write(record).text());
}

bool readStoredRecord(const std::string& key, Record& record) {
    if (!PlayerPrefs::HasKey(key)) return false;
    const std::string text = PlayerPrefs::GetString(key);
    try {
        const Json json = Json::parse(text);
        if (!json.isObject()) throw JsonError("a record is expected");
        read(record, json);
        return true;
    } catch (const JsonError& error) {
        logWarning("TapToBuild", "What is stored under " + key + " can't be read: " + error.what());
        PlayerPrefs::SetString(key + ".Damaged", text);
        PlayerPrefs::DeleteKey(key);
        return false;
    }
}

}  // namespace TapToBuild
