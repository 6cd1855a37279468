// What nearly every test needs, compiled once.
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "engine/base/files.h"
#include "engine/common.h"
