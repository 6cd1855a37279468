// A level as it is written and as it is played: the snakes as paths, what sits on or between them, and a few
// settings for the whole board.
//
// Records are read by their fields' names; what a file doesn't mention keeps the value that stands here. The
// board lies in the x–z plane, y is the height above it. Points, positions and rotations are texts of three
// numbers, "1.50,0.00,-2.25", so that files stay short and the same on every device. Board objects share the
// records of their level; every level is read anew, so what they change there lasts for one play.
#pragma once

#include <string>
#include <vector>

#include "engine/base/json.h"
#include "engine/core/fields.h"
#include "engine/splines/spline.h"

enum class ColorEnum : std::int32_t {
    Green,
    Turquoise,
    Purple,
    Red,
    Grey,
    Blue,
    Pink,
    Orange,
    LightGreen,
    Base
};
inline const char* enumNames(ColorEnum) {
    return "Green, Turquoise, Purple, Red, Grey, Blue, Pink, Orange, LightGreen, Base";
}
enum class GemType : std::int32_t { Sapphire, Ruby, Emerald, Amber, Quartz, Diamond };
inline const char* enumNames(GemType) { return "Sapphire, Ruby, Emerald, Amber, Quartz, Diamond"; }
// One arm; two or three at right angles; two in a line.
enum class PropellerLayout : std::int32_t { Single, DoubleL, TripleT, DoubleLine };
inline const char* enumNames(PropellerLayout) { return "Single, DoubleL, TripleT, DoubleLine"; }

// {"x": 1, "y": 0, "z": 2}
struct SerializableVector3 : Vector3 {
    SerializableVector3() = default;
    SerializableVector3(Vector3 vector) : Vector3(vector) {}
    static SerializableVector3 fromJson(const Json& json);
    Json toJson() const;
};

// The three numbers of a text; none for an empty one. Throws JsonError where there are fewer than three.
Vector3 parsePoint(std::string_view text);
std::string pointText(Vector3 point);
Quaternion parseRotation(std::string_view text, Vector3 offset = {});

struct LevelSplineType final : Record {
    std::int32_t Value = 0;  // 0 leaves the choice to the board, which then takes a BSpline
    FIELDS(Record, Value)

    LevelSplineType() = default;
    LevelSplineType(SplineKind kind) : Value(std::int32_t(kind) + 1) {}
    SplineKind kind() const { return Value == 0 ? SplineKind::BSpline : SplineKind(Value - 1); }
    bool operator==(const LevelSplineType& other) const { return Value == other.Value; }
};

struct LevelElement : Record {
    static constexpr float FloatTolerance = 0.01f;  // elements this near to each other count as equal
    FIELDS(Record)
};

struct SplineConfig : LevelElement {
    std::int32_t ID = -1;
    LevelSplineType SplineType;
    float Size = 1;
    std::vector<std::string> Points;
    FIELDS(LevelElement, ID, SplineType, Size, Points)

    std::vector<Vector3> GetPoints() const;
    void SetPoints(const std::vector<Vector3>& points);
    // Too thin a body is a forgotten value.
    float bodySize() const { return Size < 0.01f ? 1 : Size; }
};

struct SnakeConfig : SplineConfig {
    bool IsCoiled = false;
    ColorEnum Color = ColorEnum::Green;
    FIELDS(SplineConfig, IsCoiled, Color)
    bool Equals(const SnakeConfig& other) const;
};
struct CarnivoreConfig final : SnakeConfig {
    FIELDS(SnakeConfig)
    bool Equals(const CarnivoreConfig& other) const;
};
struct FrozenSnakeConfig final : SnakeConfig {
    std::int32_t IceCount = 0;
    FIELDS(SnakeConfig, IceCount)
    bool Equals(const FrozenSnakeConfig& other) const;
};

struct TubeConfig final : SplineConfig {
    FIELDS(SplineConfig)
    bool Equals(const TubeConfig& other) const;
};

struct TrapConfig final : SplineConfig {
    std::int32_t NodeCount = 0;  // stops, spread evenly along the path
    std::int32_t Initial = 0;    // the stop where it starts, counted from 1
    std::int32_t Speed = 0;
    std::vector<float> Delays;  // how long it rests at each stop
    FIELDS(SplineConfig, NodeCount, Initial, Speed, Delays)
    bool Equals(const TrapConfig& other) const;
};

struct SpikeBallConfig final : SplineConfig {
    bool MoveForward = false;
    float SpeedOverride = 0;  // 0 or less: the usual speed
    float InitialPosition = 0;
    FIELDS(SplineConfig, MoveForward, SpeedOverride, InitialPosition)
    bool Equals(const SpikeBallConfig& other) const;
};

struct ExtraLock final : Record {
    std::string Position, Rotation;
    std::int32_t KeySnakeId = -1;
    FIELDS(Record, Position, Rotation, KeySnakeId)
    bool operator==(const ExtraLock&) const;
};

// Its path counts from the lock's own place.
struct SnakeLockConfig final : SplineConfig {
    std::string Position, Rotation;
    std::vector<std::int32_t> LockSnakesIds;
    std::int32_t KeySnakeId = -1;
    std::vector<std::int32_t> ExtraKeySnakesIds{-1};
    std::vector<ExtraLock> ExtraLocks;
    FIELDS(SplineConfig, Position, Rotation, LockSnakesIds, KeySnakeId, ExtraKeySnakesIds, ExtraLocks)
    bool Equals(const SnakeLockConfig& other) const;
};

// Something that rides on a snake.
struct SplinePositionerConfig : LevelElement {
    float Percent = 0;  // 0 at the tail's point, 1 at the head's
    FIELDS(LevelElement, Percent)
};

struct BombConfig final : SplinePositionerConfig {
    std::string Position, Rotation;
    std::int32_t NumberOfTicks = 0;
    std::int32_t BombSnakeId = -1;
    float ExplosionRadius = 10;
    FIELDS(SplinePositionerConfig, Position, Rotation, NumberOfTicks, BombSnakeId, ExplosionRadius)
    bool Equals(const BombConfig& other) const;
};

struct GemConfig final : SplinePositionerConfig {
    std::string Position, Rotation;
    std::int32_t GemSnakeId = -1;
    ::GemType GemType = ::GemType::Sapphire;
    FIELDS(SplinePositionerConfig, Position, Rotation, GemSnakeId, GemType)
    bool Equals(const GemConfig& other) const;
};

struct GlueConfig final : LevelElement {
    std::string RightBoneRotation, LeftBoneRotation;
    std::int32_t SnakeIdRight = -1;
    float RightPositionerPercent = 0.5f;
    std::int32_t SnakeIdLeft = -1;
    float LeftPositionerPercent = 0.5f;
    FIELDS(LevelElement, RightBoneRotation, LeftBoneRotation, SnakeIdRight, RightPositionerPercent,
           SnakeIdLeft, LeftPositionerPercent)
    bool Equals(const GlueConfig& other) const;
};

struct ElementPositionConfig : LevelElement {
    SerializableVector3 Position, Rotation;  // Euler degrees
    FIELDS(LevelElement, Position, Rotation)
};

struct PropellerConfig final : ElementPositionConfig {
    PropellerLayout Layout = PropellerLayout::Single;
    float ArmSize = 1;
    float InitialRotationOffset = 0;
    bool RotateClockwise = true;
    float RotationTime = 5;
    float RotationSpeed = 20;
    FIELDS(ElementPositionConfig, Layout, ArmSize, InitialRotationOffset, RotateClockwise, RotationTime,
           RotationSpeed)
    bool Equals(const PropellerConfig& other) const;
};

// A level that is seen from elsewhere than straight above. Only whether there is a position counts.
struct CameraConfig final : Record {
    std::string Position, Rotation;
    FIELDS(Record, Position, Rotation)
};

class LevelConfig final : public Record {
public:
    std::int32_t ID = 0, Variant = 0;
    bool ForcedLevelSize = false;
    SerializableVector3 Size;                // how far it fades
    SerializableVector3 MinPoint, MaxPoint;  // measured when it is loaded
    std::optional<CameraConfig> Camera;
    std::vector<SnakeConfig> Snakes;
    std::vector<TrapConfig> Traps;
    std::vector<SpikeBallConfig> SpikeBalls;
    std::vector<PropellerConfig> Propellers;
    std::vector<TubeConfig> Tubes;
    std::vector<SnakeLockConfig> SnakeLocks;
    std::vector<BombConfig> Bombs;
    std::vector<GemConfig> Gems;
    std::vector<CarnivoreConfig> Carnivores;
    std::vector<FrozenSnakeConfig> FrozenSnakes;
    std::vector<GlueConfig> Glues;
    std::int32_t GoldenSnakeCheckOverride = -1;  // below 0: the usual depth
    FIELDS(Record, ID, Variant, ForcedLevelSize, Size, MinPoint, MaxPoint, Camera, Snakes, Traps, SpikeBalls,
           Propellers, Tubes, SnakeLocks, Bombs, Gems, Carnivores, FrozenSnakes, Glues,
           GoldenSnakeCheckOverride)

    bool IsCameraRedefined() const { return Camera && !Camera->Position.empty(); }

    // Calls `see` with each path of the board: every list of SplineConfigs.
    template <class Level, class F>
    static void eachPath(Level& level, F&& see) {
        const auto all = [&](auto& paths) {
            for (auto& path : paths) see(path);
        };
        all(level.Snakes);
        all(level.Traps);
        all(level.SpikeBalls);
        all(level.Tubes);
        all(level.SnakeLocks);
        all(level.Carnivores);
        all(level.FrozenSnakes);
    }
};

struct SplineExtensions {
    // One point of the path for each, all of one size.
    static void SetPoints(Spline& computer, const std::vector<Vector3>& points, float size,
                          Spline::Space space = Spline::Space::World);
};
