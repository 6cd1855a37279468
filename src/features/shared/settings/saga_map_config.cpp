// The fields of these classes are compiled here.
#include "features/shared/settings/saga_map_config.h"
