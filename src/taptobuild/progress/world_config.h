// Which boards there are: those of the worlds in the order in which they are played, and those of the timed
// events.
#pragma once

#include "engine/scene/checked_content.h"
#include "framework/config/config_catalog.h"
#include "taptobuild/board/board_data.h"

namespace TapToBuild {

struct WorldData : DataAsset {
    Color WorldTopColor, WorldBottomColor;  // behind its map
    AssetReference Sea;                     // lies over the colours
    std::vector<std::shared_ptr<BoardMapData>> Sequence;
    FIELDS(DataAsset, WorldTopColor, WorldBottomColor, Sea, Sequence)

    int boardCount() const { return int(Sequence.size()); }
    const std::shared_ptr<BoardMapData>& GetBoard(int index) const { return Sequence.at(std::size_t(index)); }
    bool IsLastBoard(int index) const { return index + 1 == boardCount(); }
    // -1 for a board of another world.
    int GetBoardIndex(const std::string& saveKey) const;
    int GetBoardFallbackIndex(const std::string& saveKey) const;
    // By its key, by its former key, by the index, or else the first.
    int GetBoardIndexSafe(const std::string& saveKey, int fallbackIndex) const;
};

struct ScriptableTapToBuildWorldConfig : Config, CheckedContent {
    std::vector<std::shared_ptr<WorldData>> Worlds;
    FIELDS(Config, Worlds)

    const WorldData& GetWorld(int index) const;  // the nearest that there is
    bool IsLastWorld(int index) const { return index + 1 == int(Worlds.size()); }
    int boardsBefore(int world) const;
    std::vector<std::string> faults() const override;
};

struct TimedEventRewardConfig : Record {
    std::int32_t Points = 0;
    TapToBuildCurrencyType Type = TapToBuildCurrencyType::SoftCurrency;
    std::string Amount;
    FIELDS(Record, Points, Type, Amount)

    BigInteger IntAmount() const { return AsBigInt(Amount); }
};

struct TimedEventConfig : Record, CheckedContent {
    std::shared_ptr<BoardMapData> Board;  // its key names the event
    std::string Name, Description;        // keys of texts
    AssetReference Icon;
    std::int64_t Delay = 0, Duration = 0;  // seconds until it opens, and for which it is open
    std::vector<TimedEventRewardConfig> Rewards;
    FIELDS(Record, Board, Name, Description, Icon, Delay, Duration, Rewards)
    std::vector<std::string> faults() const override;
};

struct TimedEventsConfig : Record {
    std::vector<TimedEventConfig> Events;
    FIELDS(Record, Events)

    const TimedEventConfig* GetTimedEvent(int index) const;  // going round
    const TimedEventConfig* GetTimedEvent(const std::string& saveKey) const;
    int GetIndexOf(const std::string& saveKey) const;  // or -1
};

struct ScriptableTapToBuildEventsConfig : Config {
    bool TimedEventsEnabled = false;
    std::int32_t TimedEventsUnlockLevel = 0, TimedEventsVariant = 0;
    std::vector<TimedEventsConfig> TimedEvents;
    FIELDS(Config, TimedEventsEnabled, TimedEventsUnlockLevel, TimedEventsVariant, TimedEvents)
};

const WorldData& selectedWorld();
const TimedEventsConfig& timedEvents();  // the variant in use

}  // namespace TapToBuild

namespace Configs {
inline constexpr ConfigOf<::TapToBuild::ScriptableTapToBuildEventsConfig> TapToBuildEvents{};
inline constexpr ConfigOf<::TapToBuild::ScriptableTapToBuildWorldConfig> TapToBuildWorld{};
}  // namespace Configs
