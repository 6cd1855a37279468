// The fields of these classes are compiled here.
#include "features/shared/settings/level_lives_settings.h"
