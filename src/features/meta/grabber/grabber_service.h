// Opens and closes the grabber: a scene, a camera and a canvas of its own, while the snake game rests
// beneath.
#pragma once

#include "engine/core/task.h"
#include "engine/scene/addressables.h"
#include "framework/helpers/singleton.h"

class Scene;
class ViewCamera;

namespace Grabber {

class GrabberService final : public Singleton<GrabberService> {
public:
    // Each does nothing when there is nothing for it to do. An opening that fails leaves all as it was.
    Task<> Start();
    Task<> Stop();

    // Cancelled while the grabber is closed, so that no level is built into the snake game.
    const Cancellation& visit() const { return visit_; }
    static void CleanUp();  // the level, the figure and every element

private:
    friend class Singleton<GrabberService>;
    GrabberService() { visit_.cancel(); }

    void enter();
    void leave();

    Cancellation visit_;
    bool isClosing_ = false, wasPaused_ = false;
    Scene* previousScene_ = nullptr;
    Scene* scene_ = nullptr;
    Ref<ViewCamera> previousCamera_;
    AssetLoad canvas_, camera_;
};

}  // namespace Grabber
