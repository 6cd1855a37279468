// What nearly every source file above the entities needs, compiled once.
#pragma once

#include "ecs/common.h"
#include "engine/common.h"
#include "engine/format.h"
#include "engine/task.h"
#include "engine/tween.h"
#include "framework/configs.h"
#include "framework/singleton.h"
