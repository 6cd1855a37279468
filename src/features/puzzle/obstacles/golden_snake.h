// On challenge and boss levels a well-buried snake may turn golden a moment after the start.
#pragma once

#include <vector>

#include "engine/splines/spline_mesh.h"
#include "engine/splines/spline_positioner.h"

class SnakeController;

struct GoldenSnakeService {
    static bool IsGoldenSnakePossible();
    // A boss that is left and begun again has no second one.
    static void notePaid();
    // The same one each time for a seed.
    static void TurnRandomSnakeIntoGoldenSnake(std::int32_t seed);
    static void TurnAllPossibleSnakesGolden();  // for developers
    // Those with a snake in their way, which has one in its way, and so on, as many as needed.
    static std::vector<SnakeController*> GetAllPossibleGoldenSnakes(
        const std::vector<SnakeController*>& snakes, std::int32_t checksNeeded);
};

// Glitters all over the visible body.
class GoldenSnakeSparkler final : public Behaviour {
public:
    Ref<SplinePositioner> Positioner;
    FIELDS(Behaviour, Positioner)

    void Initialize(Spline& spline, SplineMesh& splineMesh);

protected:
    void eachStep() override;

private:
    Ref<SplineMesh> body_;
};
