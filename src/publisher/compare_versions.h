#pragma once

#include <string_view>

// Which version is older: below, equal to or above zero, piece by piece. An empty one is equal to any.
int CompareVersions(std::string_view a, std::string_view b);
