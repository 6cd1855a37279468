#include "publisher/social/tournament/tournament_records.h"

#include "framework/helpers/text_helpers.h"

namespace VimbelSocial {

// The tournament may also be called "id"; of its two names the last one holds.
RunId RunId::fromJson(const Json& from) {
    RunId run;
    for (const auto& [spelledName, value] : membersOnWire(from)) {
        const std::string name = lowerCase(spelledName);
        if (value.isNull()) continue;
        if (name == "tournament_id" || name == "id") run.tournamentId = wireAs<std::int32_t>(value);
        if (name == "schedule_id") run.scheduleId = wireAs<std::int32_t>(value);
    }
    return run;
}

Json RunId::toJson() const {
    return Json::object({{"tournament_id", tournamentId}, {"schedule_id", scheduleId}});
}

}  // namespace VimbelSocial
