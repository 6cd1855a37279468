// The classes of all settings in this build, whether anybody has asked for them yet or not.
#pragma once

#include <string>
#include <vector>

class ClassInfo;

const std::vector<const ClassInfo*>& settingsRecords();
std::string featureOf(const ClassInfo& record);  // "Coin" of ScriptableCoinConfig and PrefabCoinConfig
