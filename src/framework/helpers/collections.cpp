/*
 * Cuts each entry of a names list at its "=", looks the name up and returns the values sorted.
 */
#include "framework/helpers/collections.h"

#include "framework/helpers/text_list.h"

std::vector<std::int64_t> enumValues(std::string_view names) {
    std::vector<std::int64_t> values;
    for (const std::string_view entry : splitList(names))
        values.push_back(enumValue(std::string(names).c_str(), splitList(entry, "=").front()).value());
    std::sort(values.begin(), values.end());
    return values;
}
