// The clock that sounds go by, for what moves in time with them: it rests whenever the game does.
#pragma once

double soundTime();  // seconds
