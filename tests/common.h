// What nearly every test needs, compiled once.
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/common.h"
