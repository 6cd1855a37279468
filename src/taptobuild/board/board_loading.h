// Which board is shown, and the way from one to the next.
//
// A load is always asked for in the same way: SelectedBoard names the board, and an entity is flagged
// RequestBoardLoad. The old board goes in that pass and the new one comes in the next, so whoever needs
// LoadedBoard asks whether there is one.
#pragma once

#include "ecs/contexts.h"
#include "ecs/systems.h"
#include "engine/canvas/picture.h"
#include "taptobuild/board/board_data.h"
#include "ui/views/effects.h"

namespace TapToBuild {

struct BoardService {
    // Of the world's board on which the player was last; an event's board leads back there.
    static int LastBoardIndex();
    static void rememberBoard(const BoardMapData& board, int index);
    // The furthest board of the selected world that the player has reached, and how many lie before it in all
    // worlds.
    static const BoardMapData& GetLatestBoardMapData();
    static int GetCompletedBoardCount();

    static void selectLastWorldBoard();
    // Clouds cover the screen first; PrestigeUiUpdateBlocker is set until the load begins.
    static void LoadSelectedBoardWithClouds();
};

class BoardFeature final : public Feature {
public:
    BoardFeature();
};

// A bank of clouds that passes over the screen and hides the change of boards.
class BoardLoadingScreenView final : public EffectView {
public:
    Ref<UiRect> LoadAnimParent;
    Ref<Picture> BackgroundImage;
    float LoadAnimDuration = 4, BackgroundDarkAnimDuration = 2;  // seconds
    FIELDS(EffectView, LoadAnimParent, BackgroundImage, LoadAnimDuration, BackgroundDarkAnimDuration)

    void Link(Contexts& contexts, GameEntity& entity) override;
};

}  // namespace TapToBuild
