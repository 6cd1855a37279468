// How a text looks: typeface, size, colour, and what stands around and below its letters.
//
//     {"type": "TextStyle", "font": "CherryBomb", "size": 84, "color": "#ffffff", "drop": 6}
//
// Widths are in units of a text of that size, so they grow with it.
#pragma once

#include "engine/scene/data_asset.h"
#include "engine/text/font_asset.h"

struct TextStyle : DataAsset {
    std::shared_ptr<FontAsset> font;
    float size = 46;
    Color color = Color::hex(0x17465c);
    Color lowerTint;   // multiplied with the colour towards the letters' feet
    float weight = 0;  // how much thicker than the typeface's own its letters are, on each side
    float outline = 0;
    Color outlineColor = Color::hex(0x17465c);
    float rim = 0;   // how much further a white edge reaches, as of a sticker
    float drop = 0;  // how far below the letters their shadow lies
    float blur = 0;  // how soft it is
    Color shadowColor = Color::hex(0x123c52, 0.35f);
    float characterSpacing = 0, lineSpacing = 0;

    FIELDS(DataAsset, font, size, color, lowerTint, weight, outline, outlineColor, rim, drop, blur,
           shadowColor, characterSpacing, lineSpacing)
};
