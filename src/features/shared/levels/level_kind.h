// The kinds of level, as the component LevelType names them. These texts are stored and reported.
#pragma once

#include <string_view>

struct LevelKind {
    static constexpr const char* Normal = "Normal";
    static constexpr const char* Challenge = "Challenge";
    static constexpr const char* Bonus = "Bonus";
    static constexpr const char* Boss = "Boss";
    static constexpr const char* Adventure = "Adventure";
    static constexpr const char* MonthlyCalendar = "MonthlyCalendar";
    static constexpr const char* Plexen3D = "Plexen3D";

    // Winning one of these takes the player a level further. After a challenge, an adventure or a day of the
    // calendar the same one is due as before.
    static constexpr bool isOnTheRoad(std::string_view kind) {
        return kind == Normal || kind == Boss || kind == Bonus || kind == Plexen3D;
    }
};
