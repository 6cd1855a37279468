// Of which sources this build was made, and when.
#pragma once

#include "engine/core/fields.h"

struct BuildInfo : Record {
    std::string OskelnVersion, GitBranch, GitCommitSHA;
    std::int64_t BuildTimestampTicks = 0;
    FIELDS(Record, OskelnVersion, GitBranch, GitCommitSHA, BuildTimestampTicks)

    static BuildInfo load();  // empty when the build left no information
    void showInDebugConsole() const;
};
