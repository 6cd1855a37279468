// A call that comes later.
//
//     callLater(this, 0.1f, [this] { snake->trap(); });      not at all when this object has gone by then
//     callLater(nullptr, 0.5f, [] { ... });                  in any case
//
// Without a delay it comes in the next step 4. What it returns can be killed, paused and awaited like any
// other tween, and counts real time after realTime().
#pragma once

#include "engine/tween.h"

Tween callLater(const Object* owner, float seconds, std::function<void()> call);
