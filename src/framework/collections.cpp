/*
 * Lists the numbers of an enum in ascending order, read from its text of names.
 */
#include "framework/collections.h"

#include "framework/text_helpers.h"

std::vector<std::int64_t> enumValues(std::string_view names) {
    std::vector<std::int64_t> values;
    for (std::string_view rest = names; !rest.empty();) {
        const std::string_view entry = rest.substr(0, rest.find(','));
        // Takes the comma along; the last entry has none, so the length is capped.
        rest.remove_prefix(std::min(entry.size() + 1, rest.size()));
        const std::string_view name = TrimEnd(TrimStart(entry.substr(0, entry.find('=')), " "), " ");
        // Throws for a name without a value.
        values.push_back(enumValue(std::string(names).c_str(), name).value());
    }
    std::sort(values.begin(), values.end());
    return values;
}
