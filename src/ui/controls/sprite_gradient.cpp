/*
 * Writes eight numbered slots whatever the gradient's length, so that a material used again keeps
 * nothing of a longer one. With three keys, slots 3 to 7 get the filler and both counts are 3.
 */
#include "ui/controls/sprite_gradient.h"

void SpriteGradient::SetGradient(const Gradient& gradient, Material& material) {
    constexpr std::size_t Slots = 8;
    const std::size_t count = std::min(gradient.keys().size(), Slots);
    for (std::size_t slot = 0; slot < Slots; ++slot) {
        const auto named = [slot](const char* value) { return MaterialKey(value + std::to_string(slot)); };
        const GradientKey key = slot < count ? gradient.keys()[slot] : GradientKey(-1, {1, 0, 1, -1});
        // Opacity travels separately as _Alpha, so the colour itself is made opaque.
        material.color(named("_Color"), key.Value.withAlpha(1));
        material.number(named("_ColorTime"), key.Time);
        material.number(named("_Alpha"), key.Value.a);
        material.number(named("_AlphaTime"), key.Time);
    }
    material.number("_Colors", float(count));
    material.number("_Alphas", float(count));
}
