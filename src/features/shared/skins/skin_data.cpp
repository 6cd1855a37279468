// The fields of these classes are compiled here.
#include "features/shared/skins/skin_data.h"
