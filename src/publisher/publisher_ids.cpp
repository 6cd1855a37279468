// The fields of these classes are compiled here.
#include "publisher/publisher_ids.h"
