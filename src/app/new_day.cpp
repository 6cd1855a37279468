/*
 * Compares the stored local date with today's at each start, flags a new day for other systems,
 * and counts the starts. InitializeNewDaySystem must run before StoreNewDaySystem, since the flag
 * it raises is what makes the other store the date. A debug date replaces the clock's source and
 * so has to be in place before either reads the day.
 */
#include "app/new_day.h"

#include "components/coilvane.h"
#include "components/game.h"
#include "device/debug_console.h"
#include "framework/helpers/time_helpers.h"
#include "framework/saving/stored_day.h"
#include "framework/saving/user_data.h"

static constexpr StoredDay LastDay("NewDayLastTimestamp", DateKind::Local);
static constexpr std::string_view SessionKey = "GameSession";

namespace {

struct DebugTimeInitSystem final : IInitializeSystem {
    void Initialize() override {
        if (Configs::DebugTime->UseDebugDate)
            Clock::source(std::make_shared<ShiftedClock>(Configs::DebugTime->DebugDate));
    }
};

}  // namespace

DebugTimeFeature::DebugTimeFeature() { Add<DebugTimeInitSystem>(); }

void InitializeNewDaySystem::Initialize() {
    DebugConsole::option({"Game", "Next start is a new day", [] { LastDay.forget(); }});
    if (!LastDay.isToday()) contexts_.coilvane.isInitializedOnNewDay(true);
}

void StoreNewDaySystem::Initialize() {
    if (contexts_.coilvane.isInitializedOnNewDay()) LastDay.setToday();
}

void GameSessionUserDataSystem::Initialize() {
    UserData& data = UserData::Instance();
    // The first start is session 1; a stored 4 makes this one 5.
    const std::int32_t session = data.HasKey(SessionKey) ? data.GetInt(SessionKey) + 1 : 1;
    contexts_.game.ReplaceGameSession(session);
    data.SetInt(SessionKey, session);
}
