// Countdowns and stopwatches that run with the game's frames.
//
//     auto timer = TimerService::Instance().CreateCountdownTimer("offer", 30);
//     timer->OnCountdownComplete += {this, &OfferView::close};
//     timer->Start();
//
// Like everything, a timer stands still while the application is paused; it does so too while a popup is open
// or an advertisement is shown, unless it is told not to. The service keeps it until Destroy().
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/canvas/text_box.h"
#include "engine/core/event.h"
#include "engine/scene/behaviour.h"
#include "framework/helpers/singleton.h"

class Entity;
class GameEntity;
struct IComponent;

enum class TimerState : std::int32_t { Stopped, StartingDelayed, Started, Paused };

class Timer {
public:
    virtual ~Timer() { unwatch(); }
    Timer(const Timer&) = delete;

    Event<> OnStarted, OnTicked, OnPaused, OnResumed, OnStopped;
    bool IsPausedDuringModalUi = true, IsPausedDuringAds = true;
    std::function<bool()> CanTick;  // one more condition, if there is one

    const std::string& Id() const { return id_; }
    TimerState State() const { return state_; }
    float Seconds() const { return seconds_; }  // left, or passed on a stopwatch

    void Start(float delay = 0);  // goes on when it is paused
    void Resume();
    void Pause();
    void Stop();
    void Restart(float delay = 0);
    void TryTick();  // one frame's step, if it may take one; the service does that for all it keeps
    void Destroy();
    void AutoDestroyWithEntity(GameEntity& entity);  // in place of the one named before
    bool HasDestroyerEntity() const { return destroyer_ != nullptr; }

protected:
    explicit Timer(std::string id) : id_(std::move(id)) {}
    virtual void PrepareStart() = 0;
    virtual void Tick(float delta) = 0;
    float seconds_ = 0;

private:
    bool mayTick() const;
    void OnComponentAdded(Entity& entity, int index, IComponent& component);
    void OnEntityGone(Entity&) { Destroy(); }
    void unwatch();

    const std::string id_;
    TimerState state_ = TimerState::Stopped;
    float startDelay_ = 0;
    GameEntity* destroyer_ = nullptr;
};

class CountdownTimer final : public Timer {
public:
    static constexpr int Forever = -1;

    // Each loop lasts a random time between the two.
    CountdownTimer(std::string id, float shortest, float longest, int loopCount)
        : Timer(std::move(id)), shortest_(shortest), longest_(longest), loopCount_(loopCount) {
        if (shortest == longest) seconds_ = shortest;
    }

    Event<> OnLoopComplete;       // after every loop but the last
    Event<> OnCountdownComplete;  // after the last
    float InitialDuration() const { return duration_; }
    float CountdownPercent() const { return duration_ > 0 ? seconds_ / duration_ : 0; }  // what is left of 1
    void SetLoopCount(int left) { loopsLeft_ = left; }  // until the next start
    void SetDuration(float seconds) {
        if (shortest_ == longest_) shortest_ = longest_ = seconds;  // or else the next loop draws its own
        seconds_ = seconds;
    }

private:
    void PrepareStart() override;
    void Tick(float delta) override;
    void beginLoop();

    float shortest_, longest_;
    const int loopCount_;
    int loopsLeft_ = 0;
    float duration_ = 0;
};

class StopwatchTimer final : public Timer {
public:
    explicit StopwatchTimer(std::string id) : Timer(std::move(id)) {}

private:
    void PrepareStart() override { seconds_ = 0; }
    void Tick(float delta) override {
        seconds_ += delta;
        OnTicked();
    }
};

class TimerService : public Singleton<TimerService> {
public:
    // The interface says here whether a popup is open.
    std::function<bool()> IsModalUiOpen;

    std::shared_ptr<CountdownTimer> CreateCountdownTimer(std::string id, float seconds, int loopCount = 1) {
        return CreateCountdownTimer(std::move(id), seconds, seconds, loopCount);
    }
    std::shared_ptr<CountdownTimer> CreateCountdownTimer(std::string id, float shortest, float longest,
                                                         int loopCount);
    std::shared_ptr<StopwatchTimer> CreateStopwatch(std::string id = {});

    // A timer takes the place of an older one of its id; those without an id don't mind each other.
    void RegisterTimer(std::shared_ptr<Timer> timer);
    bool UnregisterTimer(const Timer& timer);
    bool UnregisterTimer(std::string_view id);
    std::shared_ptr<Timer> FindTimerById(std::string_view id) const;
    const std::vector<std::shared_ptr<Timer>>& AllTimers() const { return timers_; }

private:
    friend class Singleton<TimerService>;
    TimerService();
    void tick();

    std::vector<std::shared_ptr<Timer>> timers_;
};

enum class DigitDisplayType : std::int32_t { ShowAlways, HideAlways, ShowIfAboveZero };
inline const char* enumNames(DigitDisplayType) { return "ShowAlways, HideAlways, ShowIfAboveZero"; }
enum class TimerType : std::int32_t { Countdown, Stopwatch };
inline const char* enumNames(TimerType) { return "Countdown, Stopwatch"; }

// Shows the timer of an id as text, and makes it when there is none. Without an id it has one of its own.
class TimerView : public Behaviour {
public:
    Ref<TextBox> TimerLabel;
    bool SelfSetupOnEnable = false;
    std::string TimerId;
    float DurationInSeconds = 0, DelayInSeconds = 0;
    ::TimerType TimerType = ::TimerType::Countdown;
    DigitDisplayType ShowDays = DigitDisplayType::ShowIfAboveZero,
                     ShowHours = DigitDisplayType::ShowIfAboveZero,
                     ShowMinutes = DigitDisplayType::ShowAlways, ShowSeconds = DigitDisplayType::ShowAlways;
    std::string DaysFormat = "{0:0}d", HoursFormat = " {0:0}h", MinutesFormat = " {0:00}m",
                SecondsFormat = " {0:00}s";
    FIELDS(Behaviour, TimerLabel, SelfSetupOnEnable, TimerId, DurationInSeconds, DelayInSeconds, TimerType,
           ShowDays, ShowHours, ShowMinutes, ShowSeconds, DaysFormat, HoursFormat, MinutesFormat,
           SecondsFormat)

    void Setup(float delay = 0) { Setup(delay, DurationInSeconds); }
    void Setup(float delay, float countdownSeconds);
    std::string text(float seconds) const;

protected:
    void whenEnabled() override;
    void whenDestroyed() override;

private:
    void OnTicked();

    std::shared_ptr<Timer> timer_;
};
