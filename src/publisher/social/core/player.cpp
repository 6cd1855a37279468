// The fields of these classes are compiled here.
#include "publisher/social/core/player.h"
