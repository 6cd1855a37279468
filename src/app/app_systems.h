// The list of everything that runs each frame.
//
// Games and anything else that comes and goes join inside one of two barriers: the view barrier, whose rules
// run before their results are shown, and the after-events barrier, behind all events and cleanups. Whoever
// needs another place inserts into AppSystems by class.
#pragma once

#include "ecs/contexts.h"
#include "ecs/systems.h"

class TimeFeature final : public Feature {};
class ViewBarrier final : public Feature {};
class AfterEventsBarrier final : public Feature {};

// The way back to the main thread, for whoever has the contexts.
class MainThreadDispatcher {
public:
    void Queue(std::function<void()> work) const;
};

class AppSystems final : public Feature {
public:
    explicit AppSystems(Contexts& contexts);

    // From now on every frame, until the application ends.
    void joinMainLoop();

private:
    void OnUpdate();
    void OnDeinited();
};

// The list is made as soon as the framework is there, and initialized when everything that its systems read
// is.
void createAppSystems(Contexts& contexts);
void initAppSystems(Contexts& contexts);

// Each member by itself, so that one which fails is logged and the others play without it.
void initializeMembers(Systems& systems);

struct AppSystemsSpy {
    // Writes the resolved order of all phases, for people, into a file of the game's own folder.
    static void Print(const Systems& systems, std::string_view file);
};
