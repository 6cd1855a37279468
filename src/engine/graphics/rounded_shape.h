// A rounded rectangle as the interface is made of: a panel, a button, a bar, a badge.
//
// It is written as a sprite, content/sprites/shapes/GreenPill.shape, and stretches to whatever size its
// picture has:
//
//     {"top": "#5fe08a", "bottom": "#2fbf6b", "edge": "#1d8f4d", "depth": 14, "shadow": 30}
//
// A thick shape stands on its darker edge, which is seen below it, and sinks onto that when it is pressed.
#pragma once

#include "engine/core/fields.h"
#include "engine/graphics/painting.h"

struct RoundedShape : Record {
    Vector2 size{100, 100};  // when nobody says
    Color top, bottom;
    float radius = -1;  // negative: half the shorter side
    float depth = 0;
    Color edge = Color::hex(0x123c52, 0.25f);
    float shadow = 0;  // how far a soft shadow reaches
    float drop = 0;    // how far below the shape it falls
    Color shadowColor = Color::hex(0x0b2f42, 0.3f);
    float line = 0;  // around the shape, beyond its size
    Color lineColor;
    float rim = 0;  // along the inside of its face
    Color rimColor;
    float gloss = 0;        // how strongly its upper half shines
    bool hasSpark = false;  // the lamp, mirrored in its upper left corner
    bool isRing = false;    // the line alone, and inside the size

    FIELDS(Record, size, top, bottom, radius, depth, edge, shadow, drop, shadowColor, line, lineColor, rim,
           rimColor, gloss, hasSpark, isRing)

    struct Look {
        Color tint;
        Color lowerTint;
        float sunk = 0;  // how far it was pressed onto its edge
        Vector2 fill{1,
                     1};  // the part from the left and from below that is seen; negative from the other side
        float turn = 1;
    };
    void paint(Painting& painting, Rect rect, const Look& look) const;

private:
    void paintGloss(Painting& painting, Rect face, float round, float alpha) const;
};
