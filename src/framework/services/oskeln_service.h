// Where the results of the start meet the main loop.
//
// Loaders attach the services that they make; a reader allows for none of them before the start is over. Once
// a frame, unless the application is paused, Update() advances the sessions and timers and raises Updated,
// on which the game's systems run. A handler that fails takes nobody else's turn away.
#pragma once

#include <functional>
#include <memory>

#include "engine/base/clock.h"
#include "framework/helpers/guarded_event.h"
#include "framework/helpers/singleton.h"

class AdService;
class AppRatingService;
class IAdsUIService;
class IIapUIService;
class IPopupsUIService;
class OskelnIapService;
class SessionsService;

// Whether the application rests, and whether an advertisement covers it.
class AppPausedService {
public:
    GuardedEvent<bool> PauseChanged{"PauseChanged"};
    GuardedEvent<bool> ShowingAdChanged{"ShowingAdChanged"};
    bool IsPurchasing = false;
    bool IsCheckingNotificationPermissions = false;

    bool IsPaused() const { return isPaused_; }
    void IsPaused(bool value) { change(isPaused_, value, PauseChanged); }
    bool IsShowingAd() const { return isShowingAd_; }
    void IsShowingAd(bool value) { change(isShowingAd_, value, ShowingAdChanged); }

private:
    static void change(bool& flag, bool value, const GuardedEvent<bool>& event) {
        if (flag == value) return;
        flag = value;
        event(value);
    }

    bool isPaused_ = false, isShowingAd_ = false;
};

class GameStateService : public Singleton<GameStateService> {
public:
    Event<bool> ReadyChanged;
    bool IsGameReady() const { return isGameReady_; }
    void IsGameReady(bool value) {
        if (isGameReady_ == value) return;
        isGameReady_ = value;
        ReadyChanged(value);
    }

private:
    bool isGameReady_ = false;
};

class OskelnService : public Singleton<OskelnService> {
public:
    Event<float> LoadingProgressed;
    GuardedEvent<> Updating{"Updating"};  // first in every update, for what keeps time
    GuardedEvent<> Updated{"Updated"};
    Event<bool> FocusChanged;  // the player looks at the game again, or at something else
    GuardedEvent<> Deinited{"Deinited"};

    ::AppPausedService AppPausedService;
    std::shared_ptr<::SessionsService> SessionsService;
    std::shared_ptr<::AdService> AdService;
    std::shared_ptr<AppRatingService> AppRating;
    std::shared_ptr<OskelnIapService> Iap;
    std::shared_ptr<IAdsUIService> AdsUI;
    std::shared_ptr<IIapUIService> IapUI;
    std::shared_ptr<IPopupsUIService> PopupsUI;
    DateTime AppInstall;
    bool IsFirstSession = false;

    float LoadingProgress() const { return loadingProgress_; }
    void LoadingProgress(float value);

    void Update();
    // Stores what must survive, before and after those who hear of the end wrote their last values.
    void Deinit();

private:
    float loadingProgress_ = 0;
};
