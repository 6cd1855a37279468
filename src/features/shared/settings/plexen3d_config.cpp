// The fields of these classes are compiled here.
#include "features/shared/settings/plexen3d_config.h"
