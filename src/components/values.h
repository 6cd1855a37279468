// Small values that components hold and that belong to no feature alone.
#pragma once

#include <functional>
#include <string>

#include "engine/base/math.h"

class Scene;

// Something known only by its address: who hides the interface, whose popup this is.
using Identity = const void*;

using SceneHandle = Scene*;

// Asked anew whenever the place is needed.
using ScreenPoint = std::function<Vector2()>;

// What flies to a counter: coins, experience, the tokens of a battle pass. The name picks the picture.
struct FlyingParticleType {
    std::string enumName;

    bool operator==(const FlyingParticleType&) const = default;
    const std::string& toString() const { return enumName; }
};

template <>
struct std::hash<FlyingParticleType> {
    std::size_t operator()(const FlyingParticleType& type) const {
        return std::hash<std::string>()(type.enumName);
    }
};
