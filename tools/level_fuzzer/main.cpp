// Feeds the level reader with whatever the fuzzer makes of real levels. It may refuse a text, with a
// JsonError; anything else is a finding.
#include <cstdint>

#include "engine/base/json.h"
#include "features/shared/levels/level_reader.h"

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* bytes, std::size_t count) {
    try {
        readLevel({reinterpret_cast<const char*>(bytes), count});
    } catch (const JsonError&) {
    }
    return 0;
}
