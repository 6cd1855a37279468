// The one behaviour of the first scene: it starts the application and drives its main loop.
#pragma once

#include <memory>

#include "app/loading_sequence.h"
#include "engine/scene/behaviour.h"

class AppController : public Behaviour {
public:
    // Covers the screen until the interface can do it better.
    RefOrNone<SceneObject> FirstLoadingScreen;
    FIELDS(Behaviour, FirstLoadingScreen)

protected:
    void whenCreated() override;
    void whenStarted() override;
    void eachStep() override;
    void whenPaused(bool paused) override;
    void whenFocused(bool focused) override;
    void whenMemoryIsLow() override;
    void whenQuitting() override;

private:
    Task<> load();
    bool isFrameworkThere() const;

    std::unique_ptr<LoadingSequence> loading_;  // none once it is over
};
