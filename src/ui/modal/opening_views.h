// The one way to open screens, popups and other views.
//
//     GameEntity& popup = CreateGamePopup(game(), "NoAdsPopup");
//     popup.AddGenericPopupData(words);      // its view finds what is added in the same frame
//     popup.isDestroyed(true);               // closes it
//
// The asset is a template's name. Nothing is loaded or shown during the call; the view comes with this
// frame's events. A pooled one is kept for its next use. Modal views take their place on the stack of their
// category.
#pragma once

#include <string>

#include "components/types.h"
#include "engine/core/task.h"

class GameContext;
class GameEntity;

// Views that lie beneath all modal ones of their canvas or above everything.
GameEntity& CreateCanvasView(GameContext& game, std::string asset, Ref<IView> parent, bool isPooled = false);
GameEntity& CreateAppCanvasView(GameContext& game, std::string asset, bool isPooled = false);
GameEntity& CreateGameCanvasView(GameContext& game, std::string asset, bool isPooled = false);
GameEntity& CreateUnsafeForegroundCanvasView(GameContext& game, std::string asset, bool isPooled = false);

GameEntity& CreateAppScreen(GameContext& game, std::string asset, bool isPooled = false);
GameEntity& CreateAppPopup(GameContext& game, std::string asset, bool isPooled = false);
GameEntity& CreateGameScreen(GameContext& game, std::string asset, bool isPooled = false);
GameEntity& CreateGamePopup(GameContext& game, std::string asset, bool isPooled = false);
// On the application's canvas, stacked apart from ordinary popups.
GameEntity& CreateModalPopup(GameContext& game, std::string asset, bool isPooled = false);

// What the player says to a view that was just opened, which answers with answer(). It is false when the view
// closes without an answer.
Task<bool> answerOf(GameEntity& view);
void answer(GameEntity& view, bool value);
