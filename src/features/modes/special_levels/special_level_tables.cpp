// The fields of these classes are compiled here.
#include "features/modes/special_levels/special_level_tables.h"
