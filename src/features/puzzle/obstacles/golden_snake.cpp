/*
 * Decides whether a level may have a golden snake, chooses it and makes its body glitter.
 * Candidates are found by stepping from a snake to the one in its way as often as the level asks,
 * and one or all of them are then turned golden. The turning methods don't ask
 * IsGoldenSnakePossible themselves; that is up to the caller.
 */
#include "features/puzzle/obstacles/golden_snake.h"

#include "components/coilvane.h"
#include "components/game.h"
#include "ecs/contexts.h"
#include "engine/base/preferences.h"
#include "features/puzzle/board/layers.h"
#include "features/puzzle/snakes/snake_controller.h"
#include "features/shared/levels/level_config.h"
#include "features/shared/levels/level_service.h"
#include "framework/helpers/random_service.h"

// The number of the last boss whose golden snake was paid for.
static constexpr const char* PaidBossKey = "GoldenSnake.PaidBoss";

bool GoldenSnakeService::IsGoldenSnakePossible() {
    const ScriptableCoilvaneConfig& config = *Configs::Coilvane;
    const std::string type = LevelService::CurrentLevelType();
    // The minimum itself isn't enough: with a minimum of 10, the player needs 11 completed levels.
    if (!config.GoldenSnakeEnabled || !game().hasCompletedLevels() ||
        game().completedLevels().Value <= config.GoldenSnakeMinimumLevel)
        return false;
    return type == LevelKind::Challenge ||
           (type == LevelKind::Boss &&
            Preferences::getInt(PaidBossKey) != board().currentLevelConfig().Value->ID);
}

void GoldenSnakeService::notePaid() {
    // Only one boss is remembered, so paying for the next one overwrites it. Challenge levels
    // aren't noted and stay possible.
    if (LevelService::CurrentLevelType() == LevelKind::Boss)
        Preferences::setInt(PaidBossKey, board().currentLevelConfig().Value->ID);
}

static std::vector<SnakeController*> candidatesOfLevel() {
    if (!board().hasCurrentLevelConfig()) return {};
    std::vector<SnakeController*> snakes;
    for (CoilvaneEntity& entity : board().GetGroup(CoilvaneMatcher::Snake()).GetEntities())
        snakes.push_back(entity.snake().SnakeController.get());
    const std::int32_t wish = board().currentLevelConfig().Value->GoldenSnakeCheckOverride;
    // A negative wish stands for the default, while 0 is a real wish that lets every snake
    // qualify.
    return GoldenSnakeService::GetAllPossibleGoldenSnakes(
        snakes, wish < 0 ? Configs::Coilvane->DefaultGoldenSnakeHitCount : wish);
}

void GoldenSnakeService::TurnRandomSnakeIntoGoldenSnake(std::int32_t seed) {
    const std::vector<SnakeController*> candidates = candidatesOfLevel();
    // The pick repeats for a seed only if the candidates also come in the same order.
    if (!candidates.empty()) Random(std::uint64_t(seed)).pick(candidates)->turnGolden();
}

void GoldenSnakeService::TurnAllPossibleSnakesGolden() {
    for (SnakeController* snake : candidatesOfLevel()) snake->turnGolden();
}

static SnakeController* blockerOf(const SnakeController& snake) {
    RayHit hits[4];
    Ray ray;
    const std::size_t count = snake.CheckForwardHits(maskOf(Layer::Snake), ray, hits);
    for (std::size_t i = 0; i < count; ++i) {
        // The ray may meet the snake's own body, which is skipped by its ID. At most four hits are
        // looked at.
        SnakeController* other = SnakeController::of(*hits[i].collider);
        if (other && other->ID != snake.ID) return other;
    }
    return nullptr;
}

std::vector<SnakeController*> GoldenSnakeService::GetAllPossibleGoldenSnakes(
    const std::vector<SnakeController*>& snakes, std::int32_t checksNeeded) {
    std::vector<SnakeController*> candidates;
    for (SnakeController* snake : snakes) {
        const SnakeController* last = snake;
        // With two checks, A qualifies if B is in its way and C is in B's; B fails if nothing is
        // in C's way. Steps are counted, not different snakes, so two that block each other pass
        // any number of checks.
        for (std::int32_t i = 0; i < checksNeeded && last; ++i) last = blockerOf(*last);
        if (last && checksNeeded >= 0) candidates.push_back(snake);
    }
    return candidates;
}

void GoldenSnakeSparkler::Initialize(Spline& spline, SplineMesh& splineMesh) {
    body_ = &splineMesh;
    Positioner->spline(&spline);
}

void GoldenSnakeSparkler::eachStep() {
    if (body_) Positioner->place(RandomService::Game.real(), body_->clipFrom(), body_->clipTo());
}
