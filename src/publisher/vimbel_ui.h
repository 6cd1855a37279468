// The first scene: the publisher's questions, and then the game.
//
// Without a publisher to ask there is nothing to wait for, and the game begins at once.
#pragma once

#include "engine/core/task.h"
#include "engine/scene/behaviour.h"

class VimbelUI final : public Behaviour {
public:
    // For phones that ask whether the player may be followed: gives that question a moment, then goes on.
    Task<> StartIDFAListener();

    Ref<SceneObject> Loader;  // what the player sees until the game's own scene is there
    std::string GameScene = "Start";
    FIELDS(Behaviour, Loader, GameScene)

protected:
    void whenStarted() override { run(); }

private:
    Task<> run();
    Task<> PlayGame();
};
