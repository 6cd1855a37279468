// What nearly every test needs, compiled once.
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "engine/common.h"
#include "engine/files.h"

// What tests save goes to a folder of their own, and with them.
struct SavedByTests : testing::Environment {
    const std::string folder = testing::TempDir() + "saved-by-tests-" + std::to_string(::getpid());
    void SetUp() override { Files::folder(folder); }
    void TearDown() override { std::filesystem::remove_all(folder); }
};
inline testing::Environment* const savedByTests = testing::AddGlobalTestEnvironment(new SavedByTests);
