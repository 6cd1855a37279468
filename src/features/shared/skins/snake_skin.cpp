/*
 * Looks up snake skins by their enum value and builds the material of a skin in one colour of its
 * palette.
 */
#include "features/shared/skins/snake_skin.h"

#include "features/shared/settings/coilvane_config.h"

const PaletteItem& ColorPalette::find(::ColorEnum color) const {
    for (const PaletteItem& item : Palette) {
        if (item.ColorEnum == color) return item;
    }
    // Made once and kept for the whole run, so that the returned reference stays valid when the
    // palette lacks the colour.
    static const PaletteItem none = [] {
        PaletteItem grey;
        grey.Color = grey.Color2 = ::Color::hex(0xdbdbdb);
        return grey;
    }();
    return none;
}

std::shared_ptr<Material> SnakeSkin::materialFor(ColorEnum color) const {
    static const MaterialKey baseColor = "_BaseColor", extraColor = "_ExtraColor";
    // A copy, so that colouring it leaves BaseMaterial as it was for the next call.
    auto material = BaseMaterial ? std::make_shared<Material>(*BaseMaterial) : std::make_shared<Material>();
    if (Pattern) material->sprite = Pattern;
    // Without a palette the material keeps the colours it has.
    if (!ColorPalette) return material;
    material->color(baseColor, ColorPalette->GetColor(color));
    if (material->has(extraColor)) material->color(extraColor, ColorPalette->GetColor2(color));
    return material;
}

// Empty entries are skipped and the first match wins. Null means that there is no catalog or no
// such skin in it.
std::shared_ptr<SnakeSkin> SnakeSkinService::GetSnakeSkin(SkinEnum skin) {
    if (const auto catalog = Configs::Coilvane->SnakeSkinCatalog) {
        for (const std::shared_ptr<SnakeSkin>& each : catalog->Catalog) {
            if (each && each->EnumValue == skin) return each;
        }
    }
    return nullptr;
}
