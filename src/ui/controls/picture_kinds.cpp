/*
 * Shifts the corners of a picture so that it leans, and sets the stencil comparison of another so
 * that masks work the other way round.
 */
#include "ui/controls/picture_kinds.h"

#include "engine/scene/ui_rect.h"
#include "framework/helpers/numbers.h"

// Corners beyond those of one quad, or of nine, stay where they are.
void SkewedImageUiComponent::bend(std::vector<PaintVertex>& corners) {
    const Rect area = rect().rect();
    // With x at -100, a width of 200, a height of 100 and a factor of 1 this is -25, and edges
    // marked -1 and 1 end up 50 apart. With x at 0 nothing leans.
    const float half = area.x * SkewFactor * Divide(area.height, area.width) / 2, k = SliceAdjustment;
    const float sideways[] = {-1, 1, 1, -1}, upwards[] = {-1, -1, 1, 1};
    const float column[] = {-k, -1, -1, -k, -1, 1, 1, -1, 1, k, k, 1};
    // A sliced picture has nine quads of four corners. The twelve entries of column serve three
    // quads and repeat for the next three. Sliced wins over Horizontal.
    const std::size_t count = std::min(corners.size(), Sliced ? 3 * std::size(column) : std::size(sideways));
    for (std::size_t i = 0; i < count; ++i) {
        if (Sliced)
            corners[i].position.x += half * column[i % std::size(column)];
        else if (Horizontal)
            corners[i].position.x += half * sideways[i];
        else
            corners[i].position.y += half * upwards[i];
    }
}

void MaskInverter::whenCreated() {
    constexpr float NotEqual = 6;
    Picture::whenCreated();
    ownMaterial().number("_StencilComp", NotEqual);
}
