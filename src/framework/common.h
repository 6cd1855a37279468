// What nearly every source file above the entities needs, compiled once.
#pragma once

#include "components/app.h"
#include "components/game.h"
#include "components/game_state.h"
#include "ecs/common.h"
#include "ecs/contexts.h"
#include "engine/base/format.h"
#include "engine/common.h"
#include "engine/core/task.h"
#include "engine/scene/tween.h"
#include "framework/helpers/singleton.h"
