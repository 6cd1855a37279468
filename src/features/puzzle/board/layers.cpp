/*
 * Names the layers in the order of Layer; both lists must change together.
 */
#include "features/puzzle/board/layers.h"

#include "engine/scene/template.h"

static const LayerNames Names(
    "Default, Effects, Ignored, Board, Water, Ui, MovingSnake, Snake, Border, Hint, Tube, Untappable");
