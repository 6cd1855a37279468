// The keys of stored values that more than one file names: the debug console copies them all at once. What
// belongs to one board or boost asks that for its key.
#pragma once

namespace TapToBuild::StoredKeys {

inline constexpr const char* Playtime = "Playtime";
inline constexpr const char* PermanentWorker = "PermanentWorker";
inline constexpr const char* World = "WorldIndex";
inline constexpr const char* Board = "BoardIndex";  // holds the board's save key, in spite of its name
inline constexpr const char* LastBoardIndex = "LastBoardIndex";

}  // namespace TapToBuild::StoredKeys
