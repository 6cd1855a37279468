// Short cuts in the building mode.
//
//     building::plainBoard().BoardObjects = {{"wood_1", {0, 0}}, {"wood_1", {4, 1}}};
//     building::enter(player);
//     building::tap(player, {0, 0});
//
// Settings and boards are changed before entering.
#pragma once

#include "components/game.h"
#include "components/tap_to_build.h"
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "features/shared/levels/level_service.h"
#include "play/results.h"
#include "taptobuild/board/board_generator.h"
#include "taptobuild/board/grid_service.h"
#include "taptobuild/board/saving.h"
#include "taptobuild/currency/currencies.h"
#include "taptobuild/progress/world_config.h"
#include "taptobuild/shell/balancing.h"
#include "taptobuild/shell/service.h"
#include "taptobuild/shell/stored.h"
#include "ui/modal/modal_service.h"

namespace building {

using namespace TapToBuild;
using Currency = TapToBuildCurrencyType;

// Returns a reference into the shared balancing object, not a copy, so a test's assignment changes
// the config itself.
inline ScriptableTapToBuildConfig& settings() { return *Configs::TapToBuildBalancingTest->MainConfigs[0]; }
inline BoardMapData& boardMap(int index = 0, int world = 0) {
    return *Configs::TapToBuildWorld->GetWorld(world).GetBoard(index);
}

// Makes the first board six by five cells of grass with nothing on or over them.
inline BoardMapData& plainBoard() {
    BoardMapData& plain = boardMap();
    plain.Height = 5;
    // Drops the rows from 5 upwards, to agree with the new height; a tile at y 4 stays, one at y 5
    // goes. The width isn't touched here.
    std::erase_if(plain.TileObjects, [](const TileObjectData& tile) { return tile.Position.y >= 5; });
    for (TileObjectData& tile : plain.TileObjects) tile.ObjectId = "grass_a";
    plain.BoardObjects.clear();
    plain.LockedAreas.clear();
    plain.VineAreas.clear();
    plain.ElevatedTiles.clear();
    plain.Traders.clear();
    return plain;
}

// As a new player, who meets the tutorial.
inline void enterAsNewcomer(Player& player) {
    // The game may come up in a level or in the main menu, so both count as ready. A failed
    // ASSERT_TRUE ends just this helper; the calling test runs on.
    ASSERT_TRUE(player.waitUntil([] { return LevelService::IsPlayingLevel() || game().isMainMenu(); }));
    if (LevelService::IsPlayingLevel())
        results::goTo(player, 6);  // the first levels' hints would stay in sight
    player.wait(0.2);
    TapToBuildService::Instance().Start();
    player.wait(0.6);
    ASSERT_TRUE(mode().hasLoadedBoard());
}

// Past the tutorial; the level is that of a player who hasn't been there yet.
inline void enter(Player& player, int level = 1) {
    SavedPlayerData data;
    data.Level = level;
    // The level is written only if there is no save yet. Entering a second time with the same
    // profile therefore keeps the stored progress, and the level argument has no effect.
    if (!SaveGameService::HasAnyPreexistingSaveData()) storeRecord("PlayerData", data);
    enterAsNewcomer(player);
}

inline void leave(Player& player) {
    TapToBuildService::Instance().Stop();
    // Waits for the mode to be really closed, so that a following enter() starts from a closed
    // one.
    ASSERT_TRUE(player.waitUntil([] { return !TapToBuildService::Instance().isOpen(); }));
}

// Goes through the mode's camera, so it needs an entered board, and its result holds only until
// the board scrolls. Work it out right before use.
inline Vector2 pixelOf(Vector3 place) { return mode().camera().Value->worldToScreen(place).xy(); }
inline Vector2 pixelOf(Vector2Int cell) { return pixelOf(GridService::GridToWorld(cell)); }
inline void tap(Player& player, Vector2Int cell) { player.tap(pixelOf(cell)); }
inline void drag(Player& player, Vector2Int from, Vector2Int to) { player.drag(pixelOf(from), pixelOf(to)); }
inline void tapSpawnButton(Player& player) {
    const TapToBuildEntity& button = *mode().GetGroup(TapToBuildMatcher::SpawnButton()).GetSingleEntity();
    player.tap(pixelOf(button.tapToBuildPosition3().Value));
}

inline TapToBuildEntity* at(Vector2Int cell) { return GridService::GetEntityForBoardPosition(cell); }
// An empty cell gives "", which lets tests join the ids of several cells and compare them in one
// go.
inline std::string idAt(Vector2Int cell) { return at(cell) ? at(cell)->objectId().Value : ""; }
// Goes straight to the generator, past costs and taps. A stack of 0 means that the size is left as
// the generator made it.
inline TapToBuildEntity& put(const std::string& id, Vector2Int cell, int stack = 0) {
    TapToBuildEntity& object = *BoardGenerator::CreateBoardObject({id, cell});
    if (stack > 0) object.ReplaceStackSize(stack);
    return object;
}

using results::lastReport;

inline std::int64_t balance(Currency currency) { return GetCurrency(currency).asInteger(); }
inline std::int64_t coins() { return balance(Currency::SoftCurrency); }
inline std::int64_t gems() { return balance(Currency::HardCurrency); }

// Whatever has popped up, without answering it.
inline void closeModals(Player& player) {
    ModalService::Instance().CloseAllPopups();
    ModalService::Instance().CloseAllModals(ModalCategory::ModalPopup);
    ModalService::Instance().CloseAllScreens();
    // Closing is given time to finish before the test looks at the screen or taps again.
    player.wait(0.6);
}

}  // namespace building
