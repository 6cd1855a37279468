// What nearly every source file of the two games needs, compiled once.
#pragma once

#include "components/coilvane.h"
#include "components/tap_to_build.h"
#include "engine/scene/delayed_call.h"
#include "framework/common.h"
