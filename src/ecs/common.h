// What nearly every source file above the engine needs, compiled once.
#pragma once

#include "ecs/context.h"
#include "ecs/reactive_system.h"
#include "ecs/systems.h"
#include "ecs/vesk_exception.h"
#include "engine/common.h"
