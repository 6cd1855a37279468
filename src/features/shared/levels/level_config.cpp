/*
 * Turns the texts of a level into points and rotations and back, hands points to splines, and
 * decides which level elements are alike. Points stay texts in the records and are parsed at each
 * request, so a malformed one throws only when it is asked for. The comparisons mostly allow a
 * small tolerance for single floats, but take points, positions and rotations as exact texts.
 */
#include "features/shared/levels/level_config.h"

#include <charconv>

SerializableVector3 SerializableVector3::fromJson(const Json& json) {
    // Null is let through here and for each part below, so that coordinates may be left out; a
    // text or a list in their place throws.
    if (!json.isObject() && !json.isNull()) throw JsonError("{x, y, z} was expected", json.line());
    SerializableVector3 result;
    for (const auto& [name, part] : {std::pair{"x", &result.x}, {"y", &result.y}, {"z", &result.z}}) {
        const Json& value = json[name];
        if (!value.isNumber() && !value.isNull()) throw JsonError("a number was expected", value.line());
        *part = float(value.asNumber());
    }
    return result;
}

Json SerializableVector3::toJson() const { return Json::object({{"x", x}, {"y", y}, {"z", z}}); }

// --- texts of three numbers ---

Vector3 parsePoint(std::string_view text) {
    if (text.empty()) return {};
    float numbers[3];
    std::string_view rest = text;
    for (float& number : numbers) {
        // from_chars takes neither leading blanks nor a plus sign, so both are removed by hand.
        while (rest.starts_with(' ') || rest.starts_with('\t') || rest.starts_with('+'))
            rest.remove_prefix(1);
        // Ignores the device's locale: the decimal sign is a point everywhere. It also accepts
        // "nan" and "inf", so a caller that needs finite numbers has to check them.
        const auto [end, error] = std::from_chars(rest.data(), rest.data() + rest.size(), number);
        if (error != std::errc()) throw JsonError("\"" + std::string(text.substr(0, 40)) + "\" is no point");
        rest.remove_prefix(std::size_t(end - rest.data()));
        while (rest.starts_with(' ') || rest.starts_with('\t')) rest.remove_prefix(1);
        // The first two numbers need a comma after them, the third may end the text. "1,2" throws
        // because nothing follows the 2, and "1,2,3 x" because of the x; "1,2,3,4" gives 1, 2, 3,
        // since whatever comes after a third comma is ignored.
        const bool isLast = &number == &numbers[2];
        if (rest.starts_with(','))
            rest.remove_prefix(1);
        else if (!isLast || !rest.empty())
            throw JsonError("\"" + std::string(text.substr(0, 40)) + "\" is no point");
    }
    return {numbers[0], numbers[1], numbers[2]};
}

std::string pointText(Vector3 point) {
    char text[160];
    const int length =
        std::snprintf(text, sizeof text, "%.2f,%.2f,%.2f", double(point.x), double(point.y), double(point.z));
    // snprintf returns the length the whole text would have, which may exceed the buffer; the
    // limit keeps the string within what was written.
    return {text, std::size_t(std::min(length, int(sizeof text) - 1))};
}

// The offset is added to the angles before they become a rotation. An empty text gives no rotation
// at all, and the offset is then dropped too.
Quaternion parseRotation(std::string_view text, Vector3 offset) {
    return text.empty() ? Quaternion() : Quaternion::euler(parsePoint(text) + offset);
}

// --- paths ---

std::vector<Vector3> SplineConfig::GetPoints() const {
    std::vector<Vector3> points;
    points.reserve(Points.size());
    for (const std::string& point : Points) points.push_back(parsePoint(point));
    return points;
}

// Replaces the whole path. Each coordinate is kept to two decimals, so GetPoints may return it up
// to about 0.005 away from what was set.
void SplineConfig::SetPoints(const std::vector<Vector3>& points) {
    Points.clear();
    for (const Vector3& point : points) Points.push_back(pointText(point));
}

void SplineExtensions::SetPoints(Spline& computer, const std::vector<Vector3>& points, float size,
                                 Spline::Space space) {
    std::vector<SplinePoint> all;
    all.reserve(points.size());
    for (const Vector3& point : points) all.push_back({point, size});
    computer.points(all, space);
}

// --- which elements are alike ---

static bool isClose(float a, float b) { return std::abs(a - b) < LevelElement::FloatTolerance; }

// A kind of 0 is undecided and matches every other. Equality therefore doesn't carry over: a path
// of kind 0 equals one of kind 1 and one of kind 2, which differ from each other. Points are
// compared as written, so "1,0,0" and "1.00,0.00,0.00" are not the same.
static bool isSamePath(const SplineConfig& a, const SplineConfig& b) {
    const bool typesMatch = a.SplineType == b.SplineType || !a.SplineType.Value || !b.SplineType.Value;
    return a.ID == b.ID && typesMatch && isClose(a.Size, b.Size) && a.Points == b.Points;
}

// Carnivores and frozen snakes have no say in the kind of their path.
static bool isSameSpecialSnake(const SnakeConfig& a, const SnakeConfig& b) {
    // Size has to match exactly here, without the tolerance that isSamePath allows.
    return a.ID == b.ID && a.Color == b.Color && a.Size == b.Size && a.IsCoiled == b.IsCoiled &&
           a.Points == b.Points;
}

bool SnakeConfig::Equals(const SnakeConfig& other) const {
    return isSamePath(*this, other) && Color == other.Color && IsCoiled == other.IsCoiled;
}
bool CarnivoreConfig::Equals(const CarnivoreConfig& other) const { return isSameSpecialSnake(*this, other); }
bool FrozenSnakeConfig::Equals(const FrozenSnakeConfig& other) const {
    return isSameSpecialSnake(*this, other) && IceCount == other.IceCount;
}
bool TubeConfig::Equals(const TubeConfig& other) const { return isSamePath(*this, other); }
bool TrapConfig::Equals(const TrapConfig& other) const {
    // Delays must agree in number, order and exact value.
    return isSamePath(*this, other) && NodeCount == other.NodeCount && Initial == other.Initial &&
           Speed == other.Speed && Delays == other.Delays;
}
bool SpikeBallConfig::Equals(const SpikeBallConfig& other) const {
    return isSamePath(*this, other) && MoveForward == other.MoveForward &&
           isClose(SpeedOverride, other.SpeedOverride) && isClose(InitialPosition, other.InitialPosition);
}
bool ExtraLock::operator==(const ExtraLock& other) const {
    return Position == other.Position && Rotation == other.Rotation && KeySnakeId == other.KeySnakeId;
}
bool SnakeLockConfig::Equals(const SnakeLockConfig& other) const {
    // Lists of ids and extra locks are compared in order: {1, 2} differs from {2, 1}.
    return LockSnakesIds == other.LockSnakesIds && ExtraKeySnakesIds == other.ExtraKeySnakesIds &&
           ExtraLocks == other.ExtraLocks && KeySnakeId == other.KeySnakeId && ID == other.ID &&
           isClose(Size, other.Size) && Points == other.Points && Position == other.Position &&
           Rotation == other.Rotation;
}
bool BombConfig::Equals(const BombConfig& other) const {
    return isClose(Percent, other.Percent) && Position == other.Position && Rotation == other.Rotation &&
           NumberOfTicks == other.NumberOfTicks && BombSnakeId == other.BombSnakeId &&
           isClose(ExplosionRadius, other.ExplosionRadius);
}
bool GemConfig::Equals(const GemConfig& other) const {
    return isClose(Percent, other.Percent) && Position == other.Position && Rotation == other.Rotation &&
           GemSnakeId == other.GemSnakeId && GemType == other.GemType;
}
bool GlueConfig::Equals(const GlueConfig& other) const {
    return isClose(RightPositionerPercent, other.RightPositionerPercent) &&
           isClose(LeftPositionerPercent, other.LeftPositionerPercent) &&
           RightBoneRotation == other.RightBoneRotation && LeftBoneRotation == other.LeftBoneRotation &&
           SnakeIdRight == other.SnakeIdRight && SnakeIdLeft == other.SnakeIdLeft;
}
bool PropellerConfig::Equals(const PropellerConfig& other) const {
    return Layout == other.Layout && isClose(ArmSize, other.ArmSize) &&
           isClose(InitialRotationOffset, other.InitialRotationOffset) &&
           RotateClockwise == other.RotateClockwise && isClose(RotationTime, other.RotationTime) &&
           isClose(RotationSpeed, other.RotationSpeed);
}
