// The screen of the start: it tells how far the game has come, steps aside while a popup needs the player,
// and goes when the game is ready.
#pragma once

#include "components/app_listeners.h"
#include "ecs/contexts.h"
#include "ecs/listener_entity.h"
#include "engine/canvas/picture.h"
#include "engine/core/task.h"

// What the player may have to settle before the game begins.
enum class SplashScreenBlockerReason : std::int32_t {
    Gdpr,
    ConsentAlert,
    ForceUpdate,
    NoInternet,
    BlockedRegionAccess,
    TosNotification
};

// The splash screen is away until the task has ended, however that ends.
Task<> hideSplashScreenWhile(Contexts& contexts, SplashScreenBlockerReason reason, Task<> task);

class SplashScreenView final : public Behaviour, public IAnySplashScreenBlockersListener {
public:
    Ref<Picture> Fill;  // of the progress bar
    FIELDS(Behaviour, Fill)

    void OnAnySplashScreenBlockers(
        AppEntity& entity,
        const std::shared_ptr<std::unordered_set<SplashScreenBlockerReason>>& value) override;

protected:
    void whenStarted() override;
    void whenDestroyed() override;

private:
    void UpdateProgress(float progress);
    void OnReadyChanged(bool isReady);
    Task<> leave();

    ListenerEntity<AppEntity> listener_;
};
