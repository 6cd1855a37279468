/*
 * Plays a scripted snake: creation gives it a head, a material and its riders, and the start
 * schedules all moves at once as delayed tweens. Each tween drives lieAt, which slides the visible
 * window along the path, and ends in react.
 */
#include "features/puzzle/tutorial/acting_snake.h"

#include "engine/render/mesh_view.h"
#include "engine/scene/delayed_call.h"

static constexpr float TapSeconds = 0.5f;  // from the finger's coming to the snake's answer

void ActingSnake::whenCreated() {
    head_ = Skin->Head.instantiate(&object()).get<SnakeHead>();
    const std::shared_ptr<Material> material = Skin->materialFor(Color);
    get<MeshView>()->material(material);
    head_->Renderer->material(material);
    head_->wear(Skin->Crest);
    Riders.push_back(head_->Positioner);
    for (const Ref<SplinePositioner>& rider : Riders) rider->spline(get<Spline>());
    lieAt(0);
}

void ActingSnake::whenStarted() {
    float tail = 0;
    for (const ActingMove& move : Moves) {
        // With At 2, By 10 and Speed 20 the finger comes at 1.5, the body slides from 2 to 2.5,
        // and a bump or death follows.
        if (move.IsTapped) callLater(this, move.At - TapSeconds, [this] { tap(); });
        const float seconds = std::abs(move.By) / Speed;
        Tween::value<float>(this, tail, tail + move.By, seconds, [this](float at) { lieAt(at); })
            .ease(Ease::Linear)
            .delay(move.At)
            .whenCompleted([this, move] { react(move); });
        tail += move.By;
    }
}

void ActingSnake::lieAt(float tail) {
    // Clips are shares of the path: with Length 12 on a path of 48, a tail at 12 gives 0.25 to
    // 0.5.
    const double whole = get<Spline>()->length(), from = tail / whole, to = (tail + Length) / whole;
    Body->clip(from, to);
    for (const Ref<SplinePositioner>& rider : Riders) rider->clip(from, to);
}

void ActingSnake::tap() {
    Finger->position(head_->object().position() + Up * 6);
    TweenSequence(this)
        .append(Tween::scale(Finger, 1, TapSeconds * 0.6f).ease(Ease::OutBack))
        .append(Tween::scale(Finger, 0.75f, TapSeconds * 0.4f))
        .interval(0.1f)
        .append(Tween::scale(Finger, 0, 0.15f));
}

void ActingSnake::react(const ActingMove& move) {
    if (move.Bumps) head_->PlayBump();
    if (move.Dies) head_->KillSnake();
}
