#include "ui/tweens/ease_factory.h"

#include <stdexcept>

Ease EaseFactory::EaseAttackDecay(float attack, float decay) {
    if (attack + decay > 1) {
        throw std::invalid_argument("Sum of attack and decay ratio must not be bigger than 1.");
    }
    // Each end is a cubic that covers a third of what the even speed would; so this speed fills the way.
    const float speed = 1 / (1 - (attack + decay) * 2 / 3);
    const auto cubic = [speed](float ratio, float time) {
        const float part = ratio > 0 ? clamp01(time / ratio) : 0;
        return ratio * speed / 3 * part * part * part;
    };
    return Ease([=](float time) {
        if (time <= attack) return cubic(attack, time);
        if (time >= 1 - decay) return 1 - cubic(decay, 1 - time);
        return attack * speed / 3 + (time - attack) * speed;
    });
}
