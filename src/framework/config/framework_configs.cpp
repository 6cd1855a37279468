// The fields of these classes are compiled here.
#include "framework/config/framework_configs.h"
