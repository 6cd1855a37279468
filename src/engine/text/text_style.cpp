// The fields of these classes are compiled here.
#include "engine/text/text_style.h"
