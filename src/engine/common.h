// What nearly every source file of the engine needs, compiled once.
#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <cstring>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/core/event.h"
#include "engine/scene/behaviour.h"
#include "engine/scene/ui_rect.h"
#include "engine/scene/world.h"
