// The fields of these classes are compiled here.
#include "ui/controls/touch_areas.h"
