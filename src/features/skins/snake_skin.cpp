/*
 * Finds colours and skins by walking a list from the front, so that the first match wins. A
 * palette answers a missing colour with grey, the catalogue a missing skin with null.
 */
#include "features/skins/snake_skin.h"

#include "features/levels/coilvane_config.h"

const PaletteItem& ColorPalette::find(::ColorEnum color) const {
    for (const PaletteItem& item : Palette) {
        if (item.ColorEnum == color) return item;
    }
    // Static, because a reference to it is returned and must outlive the call.
    static const PaletteItem none = [] {
        PaletteItem grey;
        grey.Color = grey.Color2 = ::Color::hex(0xdbdbdb);
        return grey;
    }();
    return none;
}

std::shared_ptr<SnakeSkin> SnakeSkinService::GetSnakeSkin(SkinEnum skin) {
    if (const auto catalog = Configs::Coilvane->SnakeSkinCatalog) {
        for (const std::shared_ptr<SnakeSkin>& each : catalog->Catalog) {
            if (each && each->EnumValue == skin) return each;
        }
    }
    return nullptr;
}
