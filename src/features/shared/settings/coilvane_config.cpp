// The fields of these classes are compiled here.
#include "features/shared/settings/coilvane_config.h"
