/*
 * Writes a record only if something was collected, then empties the collector.
 */
#include "taptobuild/shell/stored.h"

namespace TapToBuild {

void SavingSystem::Cleanup() {
    if (collector_.count() == 0) return;
    Trigger();
    Clear();
}

}  // namespace TapToBuild
