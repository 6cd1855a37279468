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

#include "engine/behaviour.h"
#include "engine/event.h"
#include "engine/json.h"
#include "engine/log.h"
#include "engine/ui_rect.h"
#include "engine/world.h"
