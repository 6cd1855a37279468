// The fields of these classes are compiled here.
#include "features/economy/rewards/reward.h"
