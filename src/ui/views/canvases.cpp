/*
 * Makes both canvases and the app camera from named templates and registers them in the contexts,
 * where other systems find them.
 */
#include "ui/views/canvases.h"

#include "components/app.h"
#include "components/game.h"
#include "engine/render/camera.h"
#include "engine/scene/template.h"

template <class T>
static T& make(const char* name) {
    return TemplateOf<T>(AssetLibrary::load<Template>(name)).instantiate();
}

// Regions only lend their place; they show no entity.
void InitCanvasesSystem::Initialize() {
    GameContext& game = contexts_.game;
    const auto& app = make<SafeCanvasView>("Safe App Canvas");
    // The flag comes first, since the next line needs the entity that carries it; the other
    // regions follow the same order.
    game.isAppCanvas(true);
    game.appCanvasEntity()->AddView(app.Content);
    game.isAppUnsafeBackgroundCanvas(true);
    game.appUnsafeBackgroundCanvasEntity()->AddView(app.UnsafeBackground);
    game.isAppUnsafeForegroundCanvas(true);
    game.appUnsafeForegroundCanvasEntity()->AddView(app.UnsafeForeground);

    game.isGameCanvas(true);
    game.gameCanvasEntity()->AddView(make<SafeCanvasView>("Safe Game Canvas").Content);

    contexts_.app.SetAppCamera(&make<ViewCamera>("App Camera"));
}
