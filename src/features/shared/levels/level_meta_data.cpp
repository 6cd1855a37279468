// The fields of these classes are compiled here.
#include "features/shared/levels/level_meta_data.h"

#include "engine/base/format.h"

std::string LevelMetaData::text() const {
    return format("Fails: {0}, Retries: {1}, Time: {2:n2}s, Hint: {3}", Fails, Retries, Duration, Hint);
}
