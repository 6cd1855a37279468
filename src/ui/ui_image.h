// The pictures of a view. A plain one is the engine's; the others follow the theme or the language.
#pragma once

#include "engine/picture.h"
#include "ui/ui_element.h"

using UiImage = Picture;
using UiRawImage = Picture;
