/*
 * Tints an object's sprites and lets the tint fade. UseFlash2D puts the sprites and a starting
 * amount into the object's flasher component and paints them at once. Flasher2DSystem then lowers
 * the amount on each run and removes the component at zero, so an object is flashing just as long
 * as it has one.
 */
#include "taptobuild/objects/flasher.h"

#include "components/game.h"
#include "ecs/contexts.h"
#include "engine/render/sprite_view.h"
#include "taptobuild/shell/delayed_calls.h"
#include "taptobuild/shell/links.h"

namespace TapToBuild {

// The overlay is a value of each sprite's own, so the material that all share stays as it is.
static void overlay(const Flasher2DComponent& flash) {
    static const MaterialKey amount("_OverlayAmount");
    for (const Ref<SpriteView>& sprite : *flash.Flashers) {
        if (sprite) sprite->ownValues.set(amount, std::max(flash.LerpAmount, 0.f));
    }
}

void UseFlash2D(TapToBuildEntity& object, Color color, float fadeSeconds, float strength) {
    constexpr float Brightest = 0.9f;  // the drawing's outline stays
    if (!object.hasView() || !object.view().Value) return;
    // Sprites are gathered and coloured only here, so a flash restarted before it has faded keeps
    // its colour and changes only amount and length.
    if (!object.hasFlasher2D()) {
        auto sprites = std::make_shared<std::vector<Ref<SpriteView>>>();
        for (SpriteView* sprite : object.view().Value->object().allBelow<SpriteView>(true)) {
            sprite->ownValues.set("_ColorOverlay", color);
            sprites->push_back(sprite);
        }
        object.AddFlasher2D({}, sprites, 0, 0);
    }
    Flasher2DComponent& flash = object.flasher2D();
    flash.LerpAmount = strength * Brightest;
    flash.LerpLength = fadeSeconds;
    overlay(flash);
}

void flashOnceSeen(TapToBuildEntity& object) {
    // The handle is tested because the object may be gone by then.
    whileOpen().after(Clock::delta(), [seen = EntityHandle(object)] {
        if (seen) UseFlash2D(*seen);
    });
}

Flasher2DSystem::Flasher2DSystem() : flashing_(mode().GetGroup(TapToBuildMatcher::Flasher2D())) {}

void Flasher2DSystem::Execute() {
    for (TapToBuildEntity& object : flashing_.GetEntities()) {
        Flasher2DComponent& flash = object.flasher2D();
        // From 0.9 with a length of 0.5 the flash lasts 0.45 seconds. A length of 0 takes off 1 at
        // once.
        flash.LerpAmount -= flash.LerpLength > 0 ? Clock::unscaledDelta() / flash.LerpLength : 1;
        // Painted before the removal: the last, clamped amount of 0 clears the tint.
        overlay(flash);
        if (flash.LerpAmount <= 0) object.RemoveFlasher2D();
    }
}

}  // namespace TapToBuild
