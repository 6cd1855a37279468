// Turns a board into entities. CreateBoardObject is also the one way in which a new object comes onto it.
#pragma once

#include "taptobuild/board/board_data.h"

namespace TapToBuild {

struct SavedBoardMapData;

struct BoardGenerator {
    static void CreateBoard(const BoardMapData& board);
    static void CreateBoardFromSave(const SavedBoardMapData& saved, const BoardMapData& board);
    // Flags all of it but the spawn button, so the next board must wait for the next pass.
    static void DestroyCurrentBoard();

    // None when the id is unknown or another object has that position.
    static TapToBuildEntity* CreateBoardObject(const BoardObjectData& object);
};

}  // namespace TapToBuild
