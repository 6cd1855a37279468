// What nearly every test of the game itself needs, compiled once.
#pragma once

#include "../common.h"
#include "features/shared/common.h"
