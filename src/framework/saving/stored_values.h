// Components of the Game context that outlast the run in the preferences: a feature derives its table of
// them.
//
// Each is written in the moment in which it is added or replaced, whoever does that. So what one frame
// changes is stored together, and a kill can't part a prize from the state that says it was paid.
#pragma once

#include <optional>
#include <vector>

#include "components/game.h"
#include "ecs/system.h"
#include "engine/base/clock.h"

class StoredValues : public IInitializeSystem, public ITearDownSystem {
public:
    void Initialize() override;  // loads them in the order of the table
    void TearDown() override;

protected:
    explicit StoredValues(GameContext& game) : game_(game) {}
    void keep(const Matcher<GameEntity>& component, void (*load)(), void (*save)(GameEntity& holder));

private:
    struct Value {
        IGroup* holders;
        void (*load)();
        IGroup::Changed::Handler save;
    };

    GameContext& game_;
    std::vector<Value> values_;
};

// What is stored under a key. These mend a damaged value, with a line in the log: a number is brought into
// its range, and a count or a date that makes no sense is none.
std::int32_t storedNumber(const std::string& key, std::int32_t fallback, std::int32_t lowest = 0,
                          std::int32_t highest = 1'000'000'000);
std::optional<std::int32_t> storedCount(const std::string& key, std::int32_t highest = 1'000'000'000);
// When something began: local time as "2026-03-01 09:30:00", with the separator between day and hour.
std::optional<DateTime> storedLocalTime(const std::string& key, char separator);
void storeLocalTime(const std::string& key, DateTime time, char separator);
