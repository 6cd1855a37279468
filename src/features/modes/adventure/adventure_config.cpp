/*
 * Turns text into adventure settings and checks them. Levels travel as tab-separated rows through
 * FromTsv and ToTsv, which the clipboard commands wrap. OverrideSets is cut into names, each
 * looked up as an asset and put into the list of adventures; the stored names stay parallel to
 * that list, index by index, so both must change together. Faults in the content are gathered as
 * text, while a bad difficulty in a table throws.
 */
#include "features/modes/adventure/adventure_config.h"

#include "engine/base/format.h"
#include "engine/platform/phone.h"
#include "features/flow/level/table_text.h"
#include "features/shared/levels/level_reader.h"
#include "framework/helpers/text_helpers.h"

static constexpr std::string_view AssetPrefix = "Adventure_";

// --- as a spreadsheet ---

void AdventureData::FromTsv(std::vector<AdventureLevelConfig>& levels, std::string_view text) {
    // Cells are taken by position, so the order here must match the columns that ToTsv writes:
    // name, moves, reward, difficulty, time.
    replaceRows(levels, text, [](AdventureLevelConfig& row, const TableLine& line) {
        row.LevelName = line.cell(0);
        row.Moves = line.integer(line.cell(1));
        row.LevelReward = line.integer(line.cell(2));
        const std::optional<std::int64_t> difficulty = enumValue(enumNames(row.Difficulty), line.cell(3));
        if (!difficulty) throw TableError(line.number, "\"" + line.cell(3) + "\" is no difficulty");
        row.Difficulty = AdventureLevelDifficulty(*difficulty);
        row.Time = line.integer(line.cell(4));
    });
}

std::string AdventureData::ToTsv(const std::vector<AdventureLevelConfig>& levels) {
    std::string text = "#LevelID\t#Moves\t#LevelReward\t#Difficulty\t#Time\n";
    for (const AdventureLevelConfig& row : levels) {
        if (&row != &levels.front()) text += '\n';
        text += format("{0}\t{1}\t{2}\t{3}\t{4}", row.LevelName, row.Moves, row.LevelReward,
                       row.isHard() ? "Hard" : "Normal", row.Time);
    }
    return text;
}

void AdventureData::HardLevelsFromTsv() {
    logDebug("Adventure", Phone::clipboard());
    // Parsed into a list of its own, so that a bad row, which throws, or an empty table leaves
    // AdventureLevels as they were.
    std::vector<AdventureLevelConfig> levels;
    FromTsv(levels, Phone::clipboard());
    if (levels.empty()) throw std::invalid_argument("The clipboard holds no levels");
    AdventureLevels = std::move(levels);
}

void AdventureData::HardLevelsToTsv() const {
    Phone::clipboard(ToTsv(AdventureLevels));
    logDebug("Adventure", Phone::clipboard());
}

// --- what the content check asks ---

std::vector<std::string> AdventureData::faults() const {
    std::vector<std::string> faults;
    if (!AdventureTheme) faults.push_back("it has no theme");
    if (AdventureLevels.empty()) faults.push_back("there are no levels");
    for (const AdventureLevelConfig& row : AdventureLevels) {
        if (!loadLevel(row.LevelName)) faults.push_back(format("level \"{0}\" can't be read", row.LevelName));
        if (row.Moves < 1 || row.Time < 1)
            faults.push_back(format("level \"{0}\" has no moves or no time", row.LevelName));
    }
    return faults;
}

std::vector<std::string> ScriptableAdventureModeConfig::faults() const {
    std::vector<std::string> faults;
    if (Adventures.empty()) faults.push_back("there are no adventures");
    if (AdventureDuration < 1) faults.push_back("an adventure lasts less than a day");
    if (CameraInitialPosition.x != BasePosition.x) faults.push_back("the camera doesn't stand above the map");
    return faults;
}

// --- the server's word ---

static std::vector<std::string> namesIn(std::string_view sets) {
    std::vector<std::string> names;
    if (trimmed(sets).empty()) return names;
    // Empty names are kept, because a name's position is its place in the list: "1;;3" gives three
    // names and 3 stays third. With <= a closing semicolon also yields a last, empty name.
    for (std::size_t from = 0; from <= sets.size();) {
        const std::size_t end = std::min(sets.find(';', from), sets.size());
        names.emplace_back(trimmed(sets.substr(from, end - from)));
        from = end + 1;
    }
    return names;
}

static std::shared_ptr<AdventureData> adventureNamed(const std::string& name) {
    const std::string address = std::string(AssetPrefix) + name;
    const auto adventure =
        Addressables::exists<AdventureData>(address) ? AssetLibrary::load<AdventureData>(address) : nullptr;
    // An asset without a theme or without levels is refused like a missing one, since starting a
    // level needs a list that isn't empty.
    if (adventure && adventure->AdventureTheme && !adventure->AdventureLevels.empty()) return adventure;
    logWarning("Adventure", format("There is no adventure named \"{0}\"", name));
    return nullptr;
}

// A name without an adventure leaves its place as it is, or is passed over beyond the end of the list.
void ScriptableAdventureModeConfig::applyOverrideSets() {
    const std::vector<std::string> wanted = namesIn(OverrideSets);
    // Empty entries go first: the loop below asks each adventure for its name, and the places must
    // be counted without them.
    std::erase(Adventures, nullptr);
    if (!wanted.empty() && wanted.size() < Adventures.size()) Adventures.resize(wanted.size());
    names_.clear();
    for (const auto& adventure : Adventures) {
        const std::string& asset = adventure->name();
        names_.push_back(asset.starts_with(AssetPrefix) ? asset.substr(AssetPrefix.size()) : asset);
    }
    // Counted once, before anything is appended, so that both lines below choose the same branch.
    // With two places and "1;x;3;4", x unknown, 1 takes the first place, the second stays, and 3
    // and 4 are appended; were 3 unknown too, 4 would come third.
    const std::size_t places = Adventures.size();
    for (std::size_t i = 0; i < wanted.size(); ++i) {
        const std::shared_ptr<AdventureData> adventure = adventureNamed(wanted[i]);
        if (!adventure) continue;
        (i < places ? Adventures[i] : Adventures.emplace_back()) = adventure;
        (i < places ? names_[i] : names_.emplace_back()) = wanted[i];
    }
}

std::int64_t ScriptableAdventureModeConfig::lifetime() {
    constexpr std::int32_t Longest = 36'500;
    if (AdventureDuration < 1 || AdventureDuration > Longest) {
        logWarning("Adventure", format("No adventure lasts {0} days", AdventureDuration));
        AdventureDuration = UsualDuration;
    }
    // Widened before multiplying: the longest duration, 36'500 days, is 3'153'600'000 seconds,
    // more than a signed 32-bit number can hold. The usual 5 days make 432'000.
    return std::int64_t(AdventureDuration) * 24 * 60 * 60;
}
