/*
 * Swings its arms by quarter turns, each after an alarm, until a snake is hit. Setup lays out the
 * arms, registers the entity and starts a routine that loops: it probes the sweep with rays, shows
 * the alarm, waits, turns if the way was free and waits again. A strike ends both the routine and
 * the turn under way, so the arms stay where they hit.
 */
#include "features/puzzle/obstacles/propeller.h"

#include "components/game.h"
#include "engine/physics/physics.h"
#include "features/puzzle/board/layers.h"
#include "features/puzzle/snakes/snake_controller.h"

static const MaterialKey AlarmAlpha = "_AlphaMultiplier";

static float reachOf(const PropellerConfig& config) { return 4 * config.ArmSize; }

void PropellerArm::Setup(float reach, float degrees) {
    object().active(true);
    object().localAngles({0, degrees, 0});
    Blade->localScale({reach, 1, 1});
    // The box begins one unit from the hub: a reach of 8 puts its centre at 5 and lets it span 1
    // to 9. That is why the sweep and the rays use the reach plus 1.
    Collider->center({reach / 2 + 1, 1, 0});
    Collider->size({reach, 3, 0.8f});
}

CoilvaneEntity* Propeller::entity() const {
    return GetEntityWithPropeller(board(), const_cast<Propeller*>(this));
}

void Propeller::Setup(std::shared_ptr<PropellerConfig> config) {
    static constexpr std::size_t ArmCounts[] = {1, 2, 3, 2};
    config_ = std::move(config);
    object().position(config_->Position);
    object().angles(config_->Rotation);

    const auto layout = std::size_t(config_->Layout);
    // An unknown layout gets one arm, and no layout gets more arms than there are.
    const std::size_t count =
        layout < std::size(ArmCounts) ? std::min(ArmCounts[layout], PropellerArms.size()) : 1;
    // Two arms in a line stand opposite each other, at 0 and 180 degrees; otherwise they are a
    // quarter turn apart, so three stand at 0, 90 and 180.
    const float between = config_->Layout == PropellerLayout::DoubleLine ? 180 : 90;
    for (std::size_t i = 0; i < PropellerArms.size(); ++i) {
        if (i < count)
            PropellerArms[i]->Setup(reachOf(*config_), config_->InitialRotationOffset + between * float(i));
        else
            PropellerArms[i]->object().active(false);
    }
    AlarmRenderer->ownMaterial().number(AlarmAlpha, 0);
    Sweep->localScale({reachOf(*config_) + 1, 1, reachOf(*config_) + 1});
    if (!config_->RotateClockwise) AlarmRenderer->object().localAngles({0, 0, 180});  // its arrows
    // Counted before its own entity is added, so the first is number 0.
    object().name("Propeller " + std::to_string(board().GetGroup(CoilvaneMatcher::Propeller()).count()));
    board().CreateEntity().AddPropeller(this);
    moving_ = start(turn());
}

Routine Propeller::turn() {
    const ScriptablePropellerConfig& settings = *Configs::Propeller;
    const float pause = std::max(config_->RotationTime, settings.PropellerTimeMin);
    // Seconds for a quarter turn: a speed of 5 takes 2. The lower bound keeps a speed of zero in
    // the config from dividing by zero, as long as the bound itself is positive.
    const float seconds = 10 / std::max(config_->RotationSpeed, settings.PropellerSpeedMin);
    const float way = config_->RotateClockwise ? 1 : -1;
    const auto fade = [&](float alpha, float time) {
        return Tween::material(AlarmRenderer.get(), AlarmRenderer->material(), AlarmAlpha, alpha, time);
    };
    while (true) {
        // Settled before the alarm, since the alarm spins only when a turn will follow and fades
        // in on a different curve when it won't.
        const bool isFree = settings.PropellerIgnoreCollision || CheckMovePossible();
        Alarm->localRotation({});
        if (isFree)
            Tween::spin(Alarm, {0, way * settings.PropellerAlarmRotation, 0},
                        2 * settings.PropellerAlarmTime);
        fade(settings.PropellerAlarmAlpha, settings.PropellerAlarmTime)
            .ease(isFree ? settings.PropellerAlarmMovementCurve : settings.PropellerAlarmCollisionCurve);
        co_await Wait::seconds(settings.PropellerAlarmTime);
        while (isPaused()) co_await Wait::frame();
        fade(0, 0.2f);
        if (isFree) turning_ = Tween::spin(Rotor, {0, way * 90, 0}, seconds);
        // Never shorter than the turn, so the next round probes from arms at rest. With a pause of
        // 3 and a turn of 2 seconds the arms rest for 1; a turn of 4 is followed at once by the
        // next alarm.
        co_await Wait::seconds(std::max(pause, isFree ? seconds : 0));
    }
}

bool Propeller::CheckMovePossible() const {
    // One blocked arm holds back the whole propeller; arms that the layout hides don't count.
    return std::ranges::all_of(
        PropellerArms, [&](const Ref<PropellerArm>& arm) { return !arm->object().active() || isFree(*arm); });
}

// Rays along the arm as it stands, as it will stand, half-way between, and along the ends of the sweep.
bool Propeller::isFree(const PropellerArm& arm) const {
    const float reach = reachOf(*config_) + 1;
    const Vector3 middle = object().position() - Up * 0.25f;
    const Vector3 now = arm.object().right() * reach;
    const Vector3 then = arm.object().forward() * (config_->RotateClockwise ? -reach : reach);
    // The sum of two vectors at right angles is 1.414 times the reach, so 0.725 of it lies just
    // beyond the arc: 9.23 for a reach of 9. The last two rays go through this point and so follow
    // the arc closely.
    const Vector3 between = (now + then) * 0.725f;
    const Ray rays[] = {{middle, now},
                        {middle, between},
                        {middle, then},
                        {middle + now, between - now},
                        {middle + then, between - then}};
    return std::ranges::none_of(rays, [](const Ray& ray) {
        return bool(PhysicsWorld::castRay({ray.origin, normalized(ray.direction)}, maskOf(Layer::Snake),
                                          length(ray.direction)));
    });
}

// Once the level has failed, touches pass without a strike and the propeller keeps turning.
bool Propeller::spares(const SnakeController&) const { return game().isLevelFailed(); }

void Propeller::strike(SnakeController& snake) {
    // The routine goes first so that it can't begin another turn; the turn already running has to
    // be killed on its own.
    stop(moving_);
    turning_.kill();
    if (CoilvaneEntity* own = entity()) {
        own->isPropellerDeactivated(true);
        own->isPropellerBumped(true);
    }
    snake.PropellerHitSnake();
}
