// The fields of these classes are compiled here.
#include "ui/views/entity_cells.h"
