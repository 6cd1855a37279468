#include "app/new_day.h"

#include "components/coilvane.h"
#include "components/game.h"
#include "device/debug_console.h"
#include "engine/base/format.h"
#include "framework/helpers/time_helpers.h"
#include "framework/saving/user_data.h"

static constexpr std::string_view DayKey = "NewDayLastTimestamp", SessionKey = "GameSession";
// The day on which clocks go forward is an hour short.
static constexpr std::int64_t ShortestDay = 23 * 3600;

void DebugTimeInitSystem::Initialize() {
    if (Configs::DebugTime->UseDebugDate)
        Clock::source(std::make_shared<ShiftedClock>(Configs::DebugTime->DebugDate));
}

// The second in which it began.
static std::int64_t today() { return std::int64_t(Clock::now().date().toUniversal().unixSeconds()); }

void InitializeNewDaySystem::Initialize() {
    DebugConsole::option({"Game", "Next start is a new day", [] { UserData::Instance().DeleteKey(DayKey); }});
    UserData& data = UserData::Instance();
    const std::int64_t last = data.HasKey(DayKey) ? parseInteger(data.GetString(DayKey)).value_or(-1) : -1;
    if (last <= today() - ShortestDay) contexts_.coilvane.isInitializedOnNewDay(true);
}

void StoreNewDaySystem::Initialize() {
    if (contexts_.coilvane.isInitializedOnNewDay())
        UserData::Instance().SetString(DayKey, std::to_string(today()));
}

void GameSessionUserDataSystem::Initialize() {
    UserData& data = UserData::Instance();
    const std::int32_t session = data.HasKey(SessionKey) ? data.GetInt(SessionKey) + 1 : 1;
    contexts_.game.ReplaceGameSession(session);
    data.SetInt(SessionKey, session);
}
