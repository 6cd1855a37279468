/*
 * Collects the faults of a content check as sentences; each helper goes through expect, so a check
 * goes on after a fault and reports them all.
 */
#include "taptobuild/shell/fault_list.h"

#include "engine/base/big_integer.h"
#include "engine/core/asset_library.h"

namespace TapToBuild {

bool FaultList::expect(bool holds, std::string fault) {
    if (!holds) push_back(std::move(fault));
    return holds;
}

void FaultList::expectAmount(const std::string& text, const std::string& what) {
    // Text that can't be parsed counts as -1 and fails like a negative amount, while 0 passes.
    expect(BigInteger::parse(text).value_or(-1) >= 0, what + " \"" + text + "\" is no amount");
}

void FaultList::expectTemplate(const std::string& name) {
    expect(AssetLibrary::exists("Template", name), "there is no template \"" + name + "\"");
}

void FaultList::expectPositive(std::initializer_list<std::pair<const char*, double>> values) {
    for (const auto& [name, value] : values) expect(value > 0, format("{0} must be above 0", name));
}

}  // namespace TapToBuild
