// What outlasts the run in the preferences: a row in its feature's list for each component.
//
//     Add<StoredValue>(game(), GameMatcher::CompletedLevels(), "Coilvane.CompletedLevels");
//     Add<StoredValue>(game(), GameMatcher::DailyRaceInterval(), "DailyRace.Interval",
//                      StoredNumber{.fallback = 99});
//
// A component is loaded when its feature is initialized, and again if the progress itself is loaded only then
// (UserData::Loaded). It is written in the moment in which it changes, whoever does that. So what one frame
// changes is stored together, and a kill can't part a prize from the state that says it was paid.
#pragma once

#include <functional>
#include <optional>

#include "ecs/context.h"
#include "ecs/system.h"
#include "engine/base/clock.h"

// A number that is out of its range is brought into it, with a line in the log.
struct StoredNumber {
    std::int32_t fallback = 0, lowest = INT32_MIN, highest = INT32_MAX;
};

class StoredValue final : public IInitializeSystem, public ITearDownSystem {
public:
    // A unique component: a flag, a whole number or a text. Any other is refused.
    template <class E>
    StoredValue(Context<E>& context, const Matcher<E>& component, std::string key, StoredNumber number = {})
        : StoredValue(context, context.GetGroup(component), std::move(key), number, "") {}
    template <class E>
    StoredValue(Context<E>& context, const Matcher<E>& component, std::string key, std::string fallback)
        : StoredValue(context, context.GetGroup(component), std::move(key), {}, std::move(fallback)) {}

    // A component that is stored in a way of its own, or for each of several entities. Without `load`, what
    // earlier systems have made of it is stored at once.
    template <class E>
    StoredValue(Context<E>& context, const Matcher<E>& component, std::function<void()> load,
                std::function<void(const std::type_identity_t<E>& holder)> save)
        : StoredValue(context, context.GetGroup(component), std::move(load),
                      [save](const Entity& holder) { save(static_cast<const E&>(holder)); }) {}

    SystemClass systemClass() const override;
    void Initialize() override;
    void TearDown() override;

private:
    StoredValue(IContext& context, IGroup& holders, std::string key, StoredNumber number,
                std::string fallback);
    StoredValue(IContext& context, IGroup& holders, std::function<void()> load,
                std::function<void(const Entity&)> save);
    void loadAgain();
    void whenChanged(IGroup&, Entity& holder, int, IComponent&);

    IGroup& holders_;
    const int index_;
    const ComponentType& component_;
    const bool isFlag_;  // these are stored also as they go
    std::function<void()> load_;
    std::function<void(const Entity&)> save_;
};

// What is stored under a key. These mend a damaged value, with a line in the log: a number is brought into
// its range, and a count or a date that makes no sense is none.
std::int32_t storedNumber(const std::string& key, std::int32_t fallback, std::int32_t lowest = 0,
                          std::int32_t highest = 1'000'000'000);
std::optional<std::int32_t> storedCount(const std::string& key, std::int32_t highest = 1'000'000'000);
// When something began: local time as "2026-03-01 09:30:00", with the separator between day and hour.
std::optional<DateTime> storedLocalTime(const std::string& key, char separator);
void storeLocalTime(const std::string& key, DateTime time, char separator);

// What runs for a while stores its start and leaves it as it is, but counts from what this makes of it.
//
// The phone's clock may be wrong now, or have been wrong then, so that the start lies ahead. Until it has
// come, the time counts from when it was first seen to lie there. So a clock that is behind costs nothing:
// once it is right again, all is as it was. One that was ahead may add some time. What is over while its
// start still lies ahead has to forget that start, or it runs again when the start comes.
std::int64_t countedFrom(std::int64_t start, std::int64_t& seenAhead, std::int64_t now);  // at first 0
// These keep `seenAhead` under a key of its own: for seconds since 1970, and for local time.
std::int64_t countedFrom(std::int64_t start, const std::string& seenAheadKey,
                         std::int64_t now = std::int64_t(Clock::utcNow().unixSeconds()));
DateTime countedFrom(DateTime start, const std::string& seenAheadKey);
