/*
 * Runs a trap between evenly spread nodes of its path. Setup lays the path, marks the nodes and
 * starts patrol(), a routine that rests, picks a free neighbour and drives the jaws there. The
 * catcher is off on the way and on again at the node. A strike or a booster ends the routine
 * through stopMoving.
 */
#include "features/puzzle/obstacles/trap.h"

#include "components/game.h"
#include "engine/scene/delayed_call.h"
#include "features/puzzle/board/layers.h"
#include "features/puzzle/snakes/snake_controller.h"
#include "framework/audio/sound_api.h"

CoilvaneEntity* Trap::entity() const { return GetEntityWithTrap(board(), const_cast<Trap*>(this)); }

void Trap::Setup(std::shared_ptr<TrapConfig> config) {
    trapConfig_ = std::move(config);
    Computer->kind(trapConfig_->SplineType.kind());
    SplineExtensions::SetPoints(*Computer, trapConfig_->GetPoints(), 1);
    Computer->rebuild();
    for (const double node : CalculatePercentages())
        Stop.instantiate(Computer->at(node).position, {}, &object());
    board().CreateEntity().AddTrap(this);
    moving_ = start(patrol());
}

std::vector<double> Trap::CalculatePercentages() const {
    const int count = std::max(trapConfig_->NodeCount, 1);
    std::vector<double> nodes(std::size_t(count), 0.0);
    // Three nodes give 0, 0.5 and 1. With a single node the loop doesn't run, which avoids a
    // division by zero.
    for (int i = 1; i < count; ++i) nodes[std::size_t(i)] = double(i) / (count - 1);
    return nodes;
}

// With fewer delays than nodes, the last one holds for the rest.
float Trap::restAt(int node) const {
    const std::vector<float>& delays = trapConfig_->Delays;
    return delays.empty() ? 0 : delays[std::min(std::size_t(node), delays.size() - 1)];
}

Routine Trap::patrol() {
    const std::vector<double> nodes = CalculatePercentages();
    const int last = int(nodes.size()) - 1;
    const float speed = float(std::clamp(trapConfig_->Speed, 20, 70));
    // The level counts nodes from 1. A number outside the path is moved to the nearest end.
    int node = std::clamp(trapConfig_->Initial - 1, 0, last);
    int way = node == last ? -1 : 1;
    Follower->fraction(nodes[std::size_t(node)]);
    if (last == 0) co_return;  // with one node there is nowhere to go

    co_await Wait::seconds(restAt(0));
    while (true) {
        Catcher->enabled(false);
        while (isPaused()) co_await Wait::frame();
        // If the way ahead is blocked or at an end, it tries the other one. With both closed it
        // looks again a second later.
        if (!canGo(nodes, node, way)) way = -way;
        if (!canGo(nodes, node, way)) {
            co_await Wait::seconds(1);
            continue;
        }
        node += way;
        if (Animator) Animator->trigger("Trapping");
        co_await Wait::seconds(0.1f);
        const double target = nodes[std::size_t(node)];
        // Multiplying by the direction makes one test serve both: from 0.7 to 0.5 with −1 it gives
        // 0.2, and it turns negative once the node is passed.
        while ((target - Follower->fraction()) * way > 0) {
            // The lower bound keeps the jaws moving where the curve falls to zero; otherwise this
            // loop wouldn't end.
            const float factor = std::max(SpeedCurve(float(Follower->fraction())), 0.05f);
            Follower->speed(isPaused() ? 0 : float(way) * factor * speed);
            co_await Wait::frame();
        }
        Follower->speed(0);
        Catcher->enabled(true);
        co_await Wait::seconds(restAt(node));
    }
}

bool Trap::canGo(const std::vector<double>& nodes, int from, int way) const {
    constexpr float Room = 1.5f;
    const int to = from + way;
    if (to < 0 || to >= int(nodes.size())) return false;
    const double here = nodes[std::size_t(from)], there = nodes[std::size_t(to)];
    // Probes half way and at the target itself. One hit is enough, so the buffer holds a single
    // collider.
    for (const double place : {(here + there) / 2, there}) {
        ForwardCheck->fraction(place);
        Collider* found[1];
        if (PhysicsWorld::overlapSphere(ForwardCheck->object().position(), Room, found, maskOf(Layer::Snake)))
            return false;
    }
    return true;
}

void Trap::stopMoving() {
    stop(moving_);
    Follower->speed(0);
}

void Trap::snap() {
    if (Animator) Animator->trigger("Capture");
    if (FXOnCatch) FXOnCatch->play();
    SoundAPI::PlaySfx(SoundType::TrapActivated, 0.25f);
}

bool Trap::spares(const SnakeController&) const { return game().isLevelFailed(); }

void Trap::strike(SnakeController& snake) {
    if (CoilvaneEntity* own = entity()) own->isTrapFired(true);
    stopMoving();
    snap();
    callLater(&snake, 0.1f, [&snake] { snake.TrapSnake(); });
}

void Trap::RemoveTrap() {
    Catcher->enabled(false);
    stopMoving();
    snap();
    // The object stays half a second to show the snap, while its entity leaves the board at once.
    callLater(this, 0.5f, [this] { object().destroy(); });
    if (CoilvaneEntity* own = entity()) own->RemoveTrap();
}
