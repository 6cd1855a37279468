// The fields of these classes are compiled here.
#include "features/game/service_config.h"
