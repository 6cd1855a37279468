// Writes the typed layer: what src/components/ says, as C++.
#pragma once

#include <filesystem>
#include <vector>

#include "catalogue.h"

// For each context NAME.h (records, entity, context, matchers, index lookups), NAME_listeners.h and NAME.cpp;
// beside them types.h and shared.h, which all of them need. Files that would not change are left alone.
void writeTypedLayer(const std::vector<Catalogue>& catalogues, const Types& types,
                     const std::filesystem::path& folder);
