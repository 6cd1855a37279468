// What a screen looks like before anybody has laid it out: one element for each reference of its view, in a
// column, titles first and buttons last.
//
// The elements are templates themselves, named after the class that they stand for: plain/TextBox,
// plain/PressButton. Around them stands the one of the view's class or of the nearest class below it:
// plain/Behaviour when no other is there.
#pragma once

#include <vector>

#include "engine/base/json.h"
#include "engine/scene/behaviour.h"

// A template's words: "base" and "children".
Json plainLayout(const Behaviour& view, std::vector<const Field*> references);
