/*
 * Opens views by describing them as entities: each gets an asset, a parent and a pooling flag, and
 * modal ones also the category of their stack. The canvas variants differ in whose view becomes
 * the parent. A question to the player runs through a shared completion: answerOf hangs it on the
 * entity, and answer or the entity's destruction sets it.
 */
#include "ui/modal/opening_views.h"

#include "components/game.h"
#include "ui/modal/modal_zunder_view.h"

static GameEntity& modal(GameEntity& view, ModalCategory category) {
    view.isModal(true);
    view.AddModalCategory(category);
    return view;
}

GameEntity& CreateCanvasView(GameContext& game, std::string asset, Ref<IView> parent, bool isPooled) {
    GameEntity& view = game.CreateEntity();
    view.AddAsset(asset);
    view.AddParent(parent);
    view.isPooled(isPooled);
    return view;
}

GameEntity& CreateAppCanvasView(GameContext& game, std::string asset, bool isPooled) {
    // The canvas entity has to exist and have its view by now, as that view is taken at once to be
    // the parent.
    return CreateCanvasView(game, std::move(asset), game.appCanvasEntity()->view().Value, isPooled);
}
GameEntity& CreateGameCanvasView(GameContext& game, std::string asset, bool isPooled) {
    return CreateCanvasView(game, std::move(asset), game.gameCanvasEntity()->view().Value, isPooled);
}
GameEntity& CreateUnsafeForegroundCanvasView(GameContext& game, std::string asset, bool isPooled) {
    return CreateCanvasView(game, std::move(asset), game.appUnsafeForegroundCanvasEntity()->view().Value,
                            isPooled);
}

GameEntity& CreateAppScreen(GameContext& game, std::string asset, bool isPooled) {
    return modal(CreateAppCanvasView(game, std::move(asset), isPooled), ModalCategory::Screen);
}
GameEntity& CreateAppPopup(GameContext& game, std::string asset, bool isPooled) {
    return modal(CreateAppCanvasView(game, std::move(asset), isPooled), ModalCategory::Popup);
}
GameEntity& CreateGameScreen(GameContext& game, std::string asset, bool isPooled) {
    return modal(CreateGameCanvasView(game, std::move(asset), isPooled), ModalCategory::Screen);
}
GameEntity& CreateGamePopup(GameContext& game, std::string asset, bool isPooled) {
    return modal(CreateGameCanvasView(game, std::move(asset), isPooled), ModalCategory::Popup);
}
GameEntity& CreateModalPopup(GameContext& game, std::string asset, bool isPooled) {
    return modal(CreateAppCanvasView(game, std::move(asset), isPooled), ModalCategory::ModalPopup);
}

Task<bool> answerOf(GameEntity& view) {
    const auto answer = std::make_shared<Completion<bool>>();
    view.AddAsyncCanvasView(answer);
    // This runs even after an answer was given, so it relies on the completion keeping its first
    // value. The captured pointer keeps the completion alive until then.
    view.OnDestroyEntity += [answer](Entity&) { answer->set(false); };
    return answer->task();
}

void answer(GameEntity& view, bool value) {
    // Without an earlier answerOf the value is dropped.
    if (view.hasAsyncCanvasView()) view.asyncCanvasView().Value->set(value);
}
