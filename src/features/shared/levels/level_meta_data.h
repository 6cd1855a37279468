// How the level that is being played goes so far. The record is shared: whoever changes it publishes it
// again, so that it is stored.
#pragma once

#include "engine/core/fields.h"

class LevelMetaData : public Record {
public:
    std::int32_t Fails = 0;
    float Duration = 0;  // seconds of play
    std::int32_t Retries = 0;
    bool Skipped = false, Hint = false;
    FIELDS(Record, Fails, Duration, Retries, Skipped, Hint)

    std::string text() const;  // for people
};

// As they are stored: with the level to which they belong.
struct StoredMetaData final : Record {
    std::int32_t Level = 0;
    std::string Type;
    std::shared_ptr<LevelMetaData> Data;
    FIELDS(Record, Level, Type, Data)
};
