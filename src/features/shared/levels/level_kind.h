// The kinds of level, as the component LevelType names them. These texts are stored and reported.
#pragma once

struct LevelKind {
    static constexpr const char* Normal = "Normal";
    static constexpr const char* Challenge = "Challenge";
    static constexpr const char* Bonus = "Bonus";
    static constexpr const char* Boss = "Boss";
    static constexpr const char* Adventure = "Adventure";
    static constexpr const char* MonthlyCalendar = "MonthlyCalendar";
    static constexpr const char* Plexen3D = "Plexen3D";
};
