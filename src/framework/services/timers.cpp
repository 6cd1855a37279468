/*
 * Runs timers from one frame event and shows them as text. TimerService keeps the timers and calls
 * TryTick on each; Timer decides by its state and the pause conditions whether time passes, and
 * its subclasses decide what a step does to seconds_. The events are raised in the middle of a
 * tick, so a callback may stop, destroy or register timers. TimerView finds or makes a timer and
 * rewrites its label with each OnTicked.
 */
#include "framework/services/timers.h"

#include "components/game.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "framework/helpers/time_helpers.h"
#include "framework/services/oskeln_service.h"

// --- the timer ---

void Timer::Start(float delay) {
    // A paused timer goes on and the delay is ignored; one that is running or waiting for its
    // delay isn't disturbed. Restart is the way to begin anew.
    if (state_ == TimerState::Paused) return Resume();
    if (state_ != TimerState::Stopped) return;
    // Comes before the delay, so Seconds() already gives the new starting value while the timer
    // waits, and listeners of OnStarted find it set.
    PrepareStart();
    startDelay_ = delay;
    state_ = delay > 0 ? TimerState::StartingDelayed : TimerState::Started;
    if (state_ == TimerState::Started) OnStarted();
}

void Timer::Resume() {
    if (state_ != TimerState::Paused) return;
    state_ = TimerState::Started;
    // OnStarted is raised with every resume as well, ahead of OnResumed. A timer paused during its
    // delay starts at once.
    OnStarted();
    OnResumed();
}

void Timer::Pause() {
    if (state_ != TimerState::StartingDelayed && state_ != TimerState::Started) return;
    state_ = TimerState::Paused;
    OnPaused();
}

void Timer::Stop() {
    if (state_ == TimerState::Stopped) return;
    state_ = TimerState::Stopped;
    OnStopped();
}

void Timer::Restart(float delay) {
    Stop();
    Start(delay);
}

void Timer::Destroy() {
    unwatch();
    // Has to be the last step, as the service may hold the last reference to this timer. OnStopped
    // isn't raised.
    TimerService::Instance().UnregisterTimer(*this);
}

void Timer::AutoDestroyWithEntity(GameEntity& entity) {
    unwatch();
    destroyer_ = &entity;
    entity.OnComponentAdded += {this, &Timer::OnComponentAdded};
    entity.OnDestroyEntity += {this, &Timer::OnEntityGone};
}

// Looks after each added component whether the entity now counts as destroyed, so that the timer
// needn't wait for OnDestroyEntity.
void Timer::OnComponentAdded(Entity&, int, IComponent&) {
    if (destroyer_ && destroyer_->isDestroyed()) Destroy();
}

// Also called by the destructor, so that the entity's events don't keep a pointer to a dead timer.
void Timer::unwatch() {
    if (!destroyer_) return;
    destroyer_->OnComponentAdded -= {this, &Timer::OnComponentAdded};
    destroyer_->OnDestroyEntity -= {this, &Timer::OnEntityGone};
    destroyer_ = nullptr;
}

// Holds for the start delay as well: it stands still under the same conditions as the running
// time. Both functions may be unset and are tested first, since calling an empty std::function
// throws.
bool Timer::mayTick() const {
    const auto& isModalUiOpen = TimerService::Instance().IsModalUiOpen;
    if (state_ != TimerState::StartingDelayed && state_ != TimerState::Started) return false;
    if (IsPausedDuringAds && OskelnService::Instance().AppPausedService.IsShowingAd()) return false;
    if (IsPausedDuringModalUi && isModalUiOpen && isModalUiOpen()) return false;
    return !CanTick || CanTick();
}

void Timer::TryTick() {
    if (!mayTick()) return;
    if (state_ == TimerState::Started) return Tick(Clock::delta());
    // With a delay of 0.05 and frames of 0.02 the rest goes 0.03, 0.01, -0.01: the third frame
    // starts the timer, and the fourth is the first to tick. What went below zero isn't carried
    // over.
    startDelay_ -= Clock::delta();
    if (startDelay_ > 0) return;
    state_ = TimerState::Started;
    OnStarted();
}

void CountdownTimer::PrepareStart() {
    loopsLeft_ = loopCount_;
    beginLoop();
}

void CountdownTimer::beginLoop() { duration_ = seconds_ = Random::global().real(shortest_, longest_); }

// The frame that reaches zero still ticks; the next one ends the loop.
void CountdownTimer::Tick(float delta) {
    // The last tick may leave seconds_ a little below zero, such as 0.01 - 0.02 = -0.01.
    if (seconds_ > 0) {
        seconds_ -= delta;
        return OnTicked();
    }
    // With 3 loops the count goes to 2 and 1, each with OnLoopComplete, then to 0, which completes
    // the countdown. Forever is tested first and so never counted down. The count should be at
    // least 1, or Forever.
    if (loopsLeft_ != Forever && --loopsLeft_ == 0) {
        // The timer still counts as started while these listeners run; Stop follows them.
        OnCountdownComplete();
        return Stop();
    }
    // Raised before the next length is drawn, so a SetDuration made by a listener holds for the
    // next loop if the countdown has a fixed length.
    OnLoopComplete();
    beginLoop();
}

// --- all timers ---

TimerService::TimerService() { OskelnService::Instance().Updating += {this, &TimerService::tick}; }

std::shared_ptr<CountdownTimer> TimerService::CreateCountdownTimer(std::string id, float shortest,
                                                                   float longest, int loopCount) {
    auto timer = std::make_shared<CountdownTimer>(std::move(id), shortest, longest, loopCount);
    RegisterTimer(timer);
    return timer;
}

std::shared_ptr<StopwatchTimer> TimerService::CreateStopwatch(std::string id) {
    auto timer = std::make_shared<StopwatchTimer>(std::move(id));
    RegisterTimer(timer);
    return timer;
}

void TimerService::RegisterTimer(std::shared_ptr<Timer> timer) {
    if (std::find(timers_.begin(), timers_.end(), timer) != timers_.end()) return;
    // The id is tested for being empty because the search would find any other timer without one.
    // The older timer isn't stopped, only no longer kept and ticked here.
    if (const auto older = FindTimerById(timer->Id()); older && !timer->Id().empty()) UnregisterTimer(*older);
    timers_.push_back(std::move(timer));
}

bool TimerService::UnregisterTimer(const Timer& timer) {
    return std::erase_if(timers_, [&](const auto& each) { return each.get() == &timer; }) > 0;
}

bool TimerService::UnregisterTimer(std::string_view id) {
    const auto timer = FindTimerById(id);
    return timer && UnregisterTimer(*timer);
}

std::shared_ptr<Timer> TimerService::FindTimerById(std::string_view id) const {
    const auto found =
        std::find_if(timers_.begin(), timers_.end(), [id](const auto& each) { return each->Id() == id; });
    return found == timers_.end() ? nullptr : *found;
}

// The last one first, as they stand now; what a callback takes away isn't ticked any more.
void TimerService::tick() {
    // The copy also holds a reference to each timer, so one that is destroyed in its own callback
    // lives until the loop is over. Timers registered meanwhile get their first tick with the next
    // frame.
    const auto present = timers_;
    for (auto timer = present.rbegin(); timer != present.rend(); ++timer) {
        const bool isThere = std::find(timers_.begin(), timers_.end(), *timer) != timers_.end();
        if (isThere) guarded("Timer", [&] { (*timer)->TryTick(); });
    }
}

// --- the label ---

void TimerView::whenEnabled() {
    // Enabling again resumes a paused timer and begins a stopped one anew, but leaves a running
    // one alone.
    if (SelfSetupOnEnable) Setup(DelayInSeconds);
}

void TimerView::whenDestroyed() {
    if (!timer_) return;
    timer_->OnTicked -= {this, &TimerView::OnTicked};
    if (TimerId.empty()) timer_->Destroy();  // nobody else could find it
}

void TimerView::Setup(float delay, float countdownSeconds) {
    // Setup may be called repeatedly; without this the label would be subscribed twice to the same
    // timer.
    if (timer_) timer_->OnTicked -= {this, &TimerView::OnTicked};
    TimerService& service = TimerService::Instance();
    // With an id the search is made anew each time, as the timer may have been replaced or
    // destroyed. Without one the view keeps the timer it made earlier, and countdownSeconds
    // matters only when a countdown is created.
    if (!TimerId.empty()) timer_ = service.FindTimerById(TimerId);
    if (!timer_ && TimerType == ::TimerType::Stopwatch) timer_ = service.CreateStopwatch(TimerId);
    if (!timer_) timer_ = service.CreateCountdownTimer(TimerId, countdownSeconds);
    timer_->Start(delay);
    timer_->OnTicked += {this, &TimerView::OnTicked};
}

void TimerView::OnTicked() { TimerLabel->text(text(timer_->Seconds())); }

// Each unit shows what the larger ones before it left over.
std::string TimerView::text(float seconds) const {
    struct Unit {
        DigitDisplayType display;
        const std::string& format;
        std::int64_t seconds;
    };
    const Unit units[] = {{ShowDays, DaysFormat, 86400},
                          {ShowHours, HoursFormat, 3600},
                          {ShowMinutes, MinutesFormat, 60},
                          {ShowSeconds, SecondsFormat, 1}};
    // Fractions are cut off, so 0.9 shows as 0, and a countdown that slipped below zero shows 0
    // too.
    const auto total = std::int64_t(std::max(0.0f, seconds));
    std::int64_t rest = total;
    std::string text;
    for (const Unit& unit : units) {
        // The whole time is compared, not the rest: at 86400 seconds the hours are shown as 0
        // beside 1 day, rather than left out.
        const bool isShown = unit.display == DigitDisplayType::ShowAlways ||
                             (unit.display == DigitDisplayType::ShowIfAboveZero && total >= unit.seconds);
        // A hidden unit takes nothing from the rest, so the next one carries it: 90000 seconds are
        // 1 day and 1 hour, or 25 hours when the days are hidden.
        if (!isShown) continue;
        text += formatTime(unit.format, rest / unit.seconds);
        rest %= unit.seconds;
    }
    return text;
}
