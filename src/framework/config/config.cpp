// The fields of these classes are compiled here.
#include "framework/config/config.h"
