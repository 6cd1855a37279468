/*
 * Loads a level by name and refuses one whose numbers, points or paths go beyond fixed limits. The
 * raw JSON is checked first, then read into records, and then the texts in these are parsed and
 * checked. The checks report by throwing JsonError; loadLevel logs it and returns null, while a
 * direct caller of readLevel has to catch it.
 */
#include "features/shared/levels/level_reader.h"

#include <fstream>
#include <sstream>

#include "engine/core/asset_library.h"
#include "features/shared/levels/level_service.h"

namespace {

// Far beyond what any board holds. Whoever builds one may rely on them.
constexpr double LargestNumber = 10'000;
constexpr std::size_t MostItems = 1'000;  // in one list
// Holds for each coordinate by itself, and for each angle of a rotation too, since both pass
// through checkPoint.
constexpr float Farthest = 1'000;         // from the origin
constexpr float LongestPaths = 20'000;    // all together

// "ID", "KeySnakeId", "LockSnakesIds": these only tell things apart, and nothing is measured by them.
bool isId(std::string_view name) { return name == "ID" || name.find("Id") != name.npos; }

// Items of a list inherit the limit of the list's name, so the numbers in "LockSnakesIds" may be
// as large as ids. Members of an object are judged by their own names again.
void checkNumbers(const Json& json, double largest = LargestNumber) {
    if (json.isNumber() && !(std::abs(json.asNumber()) <= largest))
        throw JsonError(json.text() + " is no number for a level", json.line());
    if (json.size() > MostItems) throw JsonError("there are too many of them", json.line());
    for (const Json& item : json.items()) checkNumbers(item, largest);
    for (const auto& [name, value] : json.members())
        checkNumbers(value, isId(name) ? std::numeric_limits<std::int32_t>::max() : LargestNumber);
}

void checkPoint(const std::string& text) {
    const Vector3 point = parsePoint(text);
    for (const float number : {point.x, point.y, point.z}) {
        // Written as a negation so that NaN, for which every comparison is false, is refused as
        // well.
        if (!(std::abs(number) <= Farthest)) throw JsonError("\"" + text + "\" lies beyond every board");
    }
}

// The length adds up over all paths of the level. With 15,000 so far, a path of 6,000 fails
// although it would pass alone, and the message names the path that crossed the limit.
void checkPath(const SplineConfig& path, float& allLengths) {
    const auto fail = [&](const std::string& problem) {
        throw JsonError("the " + std::string(path.type().name) + " " + std::to_string(path.ID) + " " +
                        problem);
    };
    // 0 stands for undecided; the kinds themselves are stored one higher than their enum values.
    if (path.SplineType.Value < 0 || path.SplineType.Value > 4) fail("has no known kind of path");
    if (path.Size < 0 || path.Size > 100) fail("is no size that anything has");
    if (path.Points.size() < 2) fail("needs two points at least");
    // Has to precede the measuring, so that only finite, bounded points enter the sum.
    for (const std::string& point : path.Points) checkPoint(point);
    const std::vector<Vector3> points = path.GetPoints();
    for (std::size_t i = 1; i < points.size(); ++i) allLengths += distance(points[i - 1], points[i]);
    if (allLengths > LongestPaths) fail("is one too long");
}

// A template because locks, bombs and gems share no base with these two fields. An empty text
// passes, as it parses to zeros.
template <class List>
void checkPlaces(const List& elements) {
    for (const auto& element : elements) {
        checkPoint(element.Position);
        checkPoint(element.Rotation);
    }
}

}  // namespace

std::shared_ptr<LevelConfig> readLevel(std::string_view text) {
    const Json json = Json::parse(text);
    // Comes before the records are filled, while a number is still as the file has it and not yet
    // narrowed to the type of its field.
    checkNumbers(json);
    auto level = std::make_shared<LevelConfig>();
    read(*level, json);

    float allLengths = 0;
    LevelConfig::eachPath(*level, [&](const SplineConfig& path) { checkPath(path, allLengths); });
    checkPlaces(level->SnakeLocks);
    checkPlaces(level->Bombs);
    checkPlaces(level->Gems);
    for (const SnakeLockConfig& lock : level->SnakeLocks) checkPlaces(lock.ExtraLocks);
    for (const GlueConfig& glue : level->Glues) {
        checkPoint(glue.LeftBoneRotation);
        checkPoint(glue.RightBoneRotation);
    }
    // The camera's position is left unparsed, because only its presence counts.
    if (level->IsCameraRedefined()) checkPoint(level->Camera->Rotation);
    return level;
}

std::shared_ptr<LevelConfig> loadLevel(std::string_view name) {
    const auto [id, variant] = LevelService::SplitLevelName(name);
    // Variants below 1 have no suffix: id 12 gives "levels/12.json", and with variant 2
    // "levels/12_2.json".
    const std::string file =
        "levels/" + std::to_string(id) + (variant < 1 ? "" : "_" + std::to_string(variant)) + ".json";
    std::ifstream stream(AssetLibrary::file(file));
    if (!stream) {
        logError("Level", "There is no " + file);
        return nullptr;
    }
    std::stringstream text;
    text << stream.rdbuf();
    try {
        const std::shared_ptr<LevelConfig> level = readLevel(text.str());
        // The id comes from the name that was asked for, and the bounds are measured; both replace
        // whatever the file says.
        level->ID = id;
        const Box bounds = LevelService::CalculateLevelSize(*level);
        level->MinPoint = bounds.min();
        level->MaxPoint = bounds.max();
        return level;
    } catch (const JsonError& error) {
        logError("Level", file + ": " + error.what());
        return nullptr;
    }
}
