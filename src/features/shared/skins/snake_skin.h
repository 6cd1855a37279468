// What snakes can wear: a head, the shapes of body and tail, a material, and a colour for each of the ten.
#pragma once

#include "engine/graphics/material.h"
#include "engine/scene/data_asset.h"
#include "engine/scene/template.h"
#include "engine/splines/spline_mesh.h"
#include "features/shared/levels/level_config.h"

// The numbers go into saves and reports.
enum class SkinEnum : std::int32_t {
    Undefined = 0,
    Skin1A = 10,
    Skin1B = 11,
    Skin1C = 12,
    Skin2 = 20,
    Skin3 = 30,
    Skin4 = 40,
    Skin5 = 50,
    Skin6 = 60,
    Skin7 = 70,
    Skin8 = 80,
    Skin9 = 90,
    Skin10 = 100,
    Skin11 = 110,
    Skin12 = 120,
    Skin13 = 121,
    Skin14 = 122,
    Skin15 = 123,
    Skin16 = 124,
    SkinGold = 130,
    SkinGhost = 140
};
inline const char* enumNames(SkinEnum) {
    return "Undefined, Skin1A = 10, Skin1B, Skin1C, Skin2 = 20, Skin3 = 30, Skin4 = 40, Skin5 = 50, "
           "Skin6 = 60, Skin7 = 70, Skin8 = 80, Skin9 = 90, Skin10 = 100, Skin11 = 110, Skin12 = 120, "
           "Skin13, Skin14, Skin15, Skin16, SkinGold = 130, SkinGhost = 140";
}

struct PaletteItem final : Record {
    ::ColorEnum ColorEnum = ::ColorEnum::Green;
    ::Color Color, Color2;
    FIELDS(Record, ColorEnum, Color, Color2)
};

struct ColorPalette final : DataAsset {
    std::vector<PaletteItem> Palette;
    FIELDS(DataAsset, Palette)

    // A light grey for what the palette doesn't hold.
    Color GetColor(ColorEnum color) const { return find(color).Color; }
    Color GetColor2(ColorEnum color) const { return find(color).Color2; }

private:
    const PaletteItem& find(ColorEnum color) const;
};

struct SnakeSkin final : DataAsset {
    SkinEnum EnumValue = SkinEnum::Undefined;
    TemplateOf<SceneObject> Head, HeadInSpace;
    std::shared_ptr<BodyShape> Body, Tail;  // none: plain and round
    std::shared_ptr<Material> BaseMaterial;
    std::shared_ptr<::ColorPalette> ColorPalette;
    std::shared_ptr<Sprite> Pattern;  // over the snake's colour, instead of the material's markings
    std::shared_ptr<Sprite> Crest;    // on the head: seen from above, nose up, around a head 120 pixels wide
    std::shared_ptr<SnakeSkin> Imitation;  // stands in for a treasure's skin when the player merely wears it
    FIELDS(DataAsset, EnumValue, Head, HeadInSpace, Body, Tail, BaseMaterial, ColorPalette, Pattern, Crest,
           Imitation)

    // A new one each time: what happens to one snake's doesn't happen to all.
    std::shared_ptr<Material> materialFor(ColorEnum color) const;
};

struct SnakeSkinCatalog final : DataAsset {
    std::vector<std::shared_ptr<SnakeSkin>> Catalog;
    FIELDS(DataAsset, Catalog)
};

struct SnakeSkinService {
    // The first one that stands for it in the catalogue, or none.
    static std::shared_ptr<SnakeSkin> GetSnakeSkin(SkinEnum skin);
};
