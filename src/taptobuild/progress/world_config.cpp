/*
 * Finds worlds, boards and timed events by index or by save key. The searches by key go through
 * indexWhere, where -1 stands for a miss; callers pass it on, or turn it into null or another
 * index. selectedWorld and timedEvents pick from the configs what is in use now.
 */
#include "taptobuild/progress/world_config.h"

#include "components/tap_to_build.h"
#include "framework/helpers/sequences.h"

namespace TapToBuild {

static int indexWhere(const auto& list, auto fits) {
    const auto found = std::ranges::find_if(list, fits);
    return found == list.end() ? -1 : int(found - list.begin());
}

int WorldData::GetBoardIndex(const std::string& saveKey) const {
    return indexWhere(Sequence, [&](const auto& board) { return board->SaveKey == saveKey; });
}

// Without the check an empty key would match the first board whose FallbackSaveKey is empty.
int WorldData::GetBoardFallbackIndex(const std::string& saveKey) const {
    return indexWhere(
        Sequence, [&](const auto& board) { return !saveKey.empty() && board->FallbackSaveKey == saveKey; });
}

// Of 5 boards, two unknown keys with fallbackIndex 3 give 3, and with 7 they give 0.
int WorldData::GetBoardIndexSafe(const std::string& saveKey, int fallbackIndex) const {
    for (const int index : {GetBoardIndex(saveKey), GetBoardFallbackIndex(saveKey), fallbackIndex}) {
        if (index >= 0 && index < boardCount()) return index;
    }
    return 0;
}

const WorldData& ScriptableTapToBuildWorldConfig::GetWorld(int index) const {
    if (Worlds.empty()) throw std::runtime_error("The building mode has no world");
    return **GetAtIndexClamped(Worlds, index);
}

// With 4 and 6 boards in the first two worlds, world 2 has 10 before it.
int ScriptableTapToBuildWorldConfig::boardsBefore(int world) const {
    int boards = 0;
    for (int earlier = 0; earlier < world; ++earlier) boards += GetWorld(earlier).boardCount();
    return boards;
}

const TimedEventConfig* TimedEventsConfig::GetTimedEvent(int index) const {
    return GetAtIndexWrapped(Events, index);
}

const TimedEventConfig* TimedEventsConfig::GetTimedEvent(const std::string& saveKey) const {
    const int index = GetIndexOf(saveKey);
    // A miss must end here, since the overload by index goes round and could turn -1 into an
    // event.
    return index < 0 ? nullptr : GetTimedEvent(index);
}

int TimedEventsConfig::GetIndexOf(const std::string& saveKey) const {
    return indexWhere(Events, [&](const TimedEventConfig& event) { return event.Board->SaveKey == saveKey; });
}

const WorldData& selectedWorld() {
    return Configs::TapToBuildWorld->GetWorld(mode().hasSelectedWorld() ? mode().selectedWorld().Value : 0);
}

const TimedEventsConfig& timedEvents() {
    // Static, so that the returned reference outlives the call.
    static const TimedEventsConfig none;
    const ScriptableTapToBuildEventsConfig& config = *Configs::TapToBuildEvents;
    const TimedEventsConfig* variant = GetAtIndexClamped(config.TimedEvents, config.TimedEventsVariant);
    return variant ? *variant : none;
}

}  // namespace TapToBuild
