// The fields of these classes are compiled here.
#include "publisher/social/team/team_records.h"
