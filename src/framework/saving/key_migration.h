// Stored values follow when their key changes its name. Each move acts only while the old key is there, so
// running it again finds nothing to do.
#pragma once

#include <initializer_list>
#include <string_view>
#include <utility>

// Whatever kind the value has; it replaces what the new key held.
void moveStoredValue(std::string_view oldKey, std::string_view newKey);
void moveStoredValues(std::initializer_list<std::pair<std::string_view, std::string_view>> oldToNew);
