// The whole application, put together and started.
#pragma once

// Between Engine::start and the first frame.
void startGame();
