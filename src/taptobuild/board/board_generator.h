// Turns a board into entities. CreateBoardObject is also the one way in which a new object comes onto it.
#pragma once

#include "taptobuild/board/board_data.h"

namespace TapToBuild {

struct SavedBoardMapData;

struct BoardGenerator {
    static void CreateBoard(TapToBuildContext& game, const BoardMapData& board);
    static void CreateBoardFromSave(TapToBuildContext& game, const SavedBoardMapData& saved,
                                    const BoardMapData& board);
    // Flags all of it but the spawn button, so the next board must wait for the next pass.
    static void DestroyCurrentBoard(TapToBuildContext& game);

    // None when the id is unknown or another object has that position.
    static TapToBuildEntity* CreateBoardObject(TapToBuildContext& game, const BoardObjectData& object);
};

}  // namespace TapToBuild
