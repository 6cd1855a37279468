// Writes the typed layer: what src/components/ says, as C++.
#pragma once

#include <filesystem>
#include <vector>

#include "catalogue.h"

// For each context NAME.h (records, entity, matchers, context, index lookups), NAME_listeners.h and sources;
// beside them types.h and shared.h, which all of them need, and features.h with the event and cleanup
// systems.
void writeTypedLayer(const std::vector<Catalogue>& catalogues, const Types& types,
                     const std::filesystem::path& folder);
