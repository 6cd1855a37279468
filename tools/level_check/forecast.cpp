/*
 * Records frame by frame where the enabled triggers of hazards are, then tries out taps against
 * that record alone. A list's index is the number of frames since the level was shown, so callers
 * of safeFrame must count from there too. Recording moves the stage on, so a level with hazards
 * has to be shown again before it is played.
 */
#include "forecast.h"

#include "../level_stage/level_stage.h"
#include "engine/scene/world.h"
#include "features/puzzle/obstacles/hazard.h"
#include "features/puzzle/snakes/snake_controller.h"

namespace {

constexpr int Patience = int(20 / Forecast::Frame);  // with one snake
constexpr int FairGap = int(1 / Forecast::Frame);
constexpr int LongestPassage = int(8 / Forecast::Frame);
constexpr float Girth = 2.4f;  // of a snake that swings as it leaves

float lengthOf(const SnakeController& snake) {
    const std::vector<Vector3> points = snake.SnakeConfig->GetPoints();
    float sum = 0;
    for (std::size_t i = 1; i < points.size(); ++i) sum += length(points[i] - points[i - 1]);
    return sum;
}

// A solid comes nearer along the body and then goes away again, so the nearest place is soon found.
bool touches(const Solid& danger, Vector3 tail, Vector3 head) {
    // Each round keeps three fifths of the span, so ten leave about 0.6 percent of it.
    for (int i = 0; i < 10; ++i) {
        const Vector3 behind = lerp(tail, head, 0.4f), before = lerp(tail, head, 0.6f);
        if (danger.distance(behind) < danger.distance(before))
            head = before;
        else
            tail = behind;
    }
    return danger.distance(tail) < Girth;
}

}  // namespace

Forecast::Forecast(LevelStage& stage) {
    const std::vector<HazardTouch*> hazards = World::findAll<HazardTouch>();
    if (hazards.empty()) return;
    dangers_.resize(stage.remaining().size() * (Patience + LongestPassage));
    for (std::vector<Solid>& now : dangers_) {
        for (const HazardTouch* hazard : hazards) {
            if (const Collider& trigger = *hazard->get<Collider>(); trigger.enabled())
                now.push_back(trigger.solid());
        }
        // Moves on only after the solids are noted, so list 0 is the level as first shown.
        stage.frame(Frame);
    }
}

std::optional<int> Forecast::safeFrame(const SnakeController& snake, int now) const {
    if (isCalm()) return now;
    const Vector3 head = snake.HeadTransform().position(), ahead = normalized(snake.GetLookDirection());
    const float stride = float(snake.MovementConfig.Speed * Frame), body = lengthOf(snake);
    const auto isHit = [&](int tapped, int frames) {
        // The part of the straight line ahead that the body covers by then, with two strides to
        // spare behind the tail. With a stride of 0.5 and a body of 6, frame 19 gives a front of
        // 10 and a back of 3.
        const float front = stride * float(frames + 1), back = std::max(0.0f, front - body - 2 * stride);
        return std::ranges::any_of(dangers_[std::size_t(tapped + frames)], [&](const Solid& danger) {
            return touches(danger, head + ahead * back, head + ahead * front);
        });
    };
    for (int tapped = now, safe = 0; tapped < now + Patience; ++tapped) {
        ++safe;
        for (int frames = 0; safe > 0 && frames < LongestPassage; ++frames) {
            if (isHit(tapped, frames)) safe = 0;
        }
        // One hit sets the count back to 0, so this takes 20 harmless taps in a row: if 105 to 124
        // are, the answer is 114.
        if (safe == FairGap) return tapped - FairGap / 2;
    }
    return {};
}
