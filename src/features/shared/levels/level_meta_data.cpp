// The fields of these classes are compiled here.
#include "features/shared/levels/level_meta_data.h"
