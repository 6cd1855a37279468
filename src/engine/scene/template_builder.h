// Turns what a template's file says into the tree that is copied from then on.
#pragma once

#include "engine/scene/template.h"

SceneObject& buildTemplate(const Template& asset);
