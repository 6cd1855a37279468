// The way into the building mode and back to the snake game.
//
// The mode runs beside the snake game, which is paused meanwhile: in a scene of its own, with its own camera,
// and with one more feature list in the same pass. Nothing of it stays when it has closed.
#pragma once

#include "ecs/systems.h"
#include "engine/core/task.h"
#include "framework/helpers/singleton.h"

namespace TapToBuild {

class GameFeatures final : public Feature {
public:
    GameFeatures();
};

class TapToBuildService : public Singleton<TapToBuildService> {
public:
    // What a button does: the next pass opens the mode, unless a level is just ending.
    static void requestOpen();
    // Does nothing while the mode is open or still closing.
    void Start();
    // Takes a few frames. Not from inside a pass of the systems.
    Task<> Stop();
    bool isOpen() const { return features_ != nullptr; }  // until it has wholly closed

private:
    void endRules();
    void endEntities();
    void unloadScene();
    void handBack();

    std::shared_ptr<GameFeatures> features_;
    bool isClosing_ = false;
    Scene *previousScene_ = nullptr, *scene_ = nullptr;
    Ref<ViewCamera> previousCamera_;
};

// The mode's share of the snake game's feature list: it answers requests to open, pauses the snakes, and
// remembers that the player has been there. A request is dropped while one of the groups has a member.
class EntranceFeature final : public Feature {
public:
    explicit EntranceFeature(std::vector<const IGroup*> rejectGroups);
};

}  // namespace TapToBuild
