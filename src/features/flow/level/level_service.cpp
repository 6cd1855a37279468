/*
 * Starts a level by handing its config to the board and to the factory that fills the level's
 * container. It also works out facts for other code: the kind and iteration of the running level,
 * read from the Game context, the numbers in a level's name, the box a level fills and the
 * distance at which it fades.
 */
#include "features/shared/levels/level_service.h"

#include <charconv>

#include "components/coilvane.h"
#include "components/game.h"
#include "ecs/contexts.h"
#include "engine/canvas/awareness.h"
#include "engine/graphics/material.h"
#include "features/puzzle/board/gameplay_factory.h"
#include "features/puzzle/board/level_container_view.h"
#include "features/shared/levels/config_modifier.h"

void LevelService::StartLevel(std::shared_ptr<LevelConfig> config, std::int32_t iteration) {
    // From here on the modified config is the one in use, so the board and the factory must both
    // get this one.
    config = ConfigModifier::Modify(std::move(config), iteration);
    board().ReplaceCurrentLevelConfig(config);
    board().isInputEnabled(true);
    GameplayFactory::Create(*game().levelContainer().Value->Elements, config);
    Awareness::call(*game().levelContainer().Value->Elements);
}

std::string LevelService::CurrentLevelType() {
    return game().hasLevelType() ? game().levelType().Value : std::string();
}

std::int32_t LevelService::GetNormalizedIteration() {
    return game().hasCurrentLevelIteration() ? game().currentLevelIteration().Value % 2 : 0;
}

LevelService::Name LevelService::SplitLevelName(std::string_view name) {
    // The whole text must be a number that fits, or it counts as 0: "12a" gives 0, not 12.
    const auto number = [](std::string_view text) {
        std::int32_t value = 0;
        const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
        return error == std::errc() && end == text.data() + text.size() ? value : 0;
    };
    const std::size_t line = name.find('_');
    if (line == name.npos) return {number(name), 0};
    // What follows a second underscore is dropped, so "12_3_7" gives level 12 and variant 3.
    const std::string_view variant = name.substr(line + 1);
    return {number(name.substr(0, line)), number(variant.substr(0, variant.find('_')))};
}

// A propeller's reach counts from a place two units beside its middle, on both sides.
Box LevelService::CalculateLevelSize(const LevelConfig& level) {
    constexpr float Far = std::numeric_limits<float>::infinity();
    // The box starts inside out, so that the first thing included sets all its sides. If nothing
    // is, it stays so, and the last line returns a default Box.
    Vector3 low{Far, Far, Far}, high = -low;
    const auto include = [&](Vector3 from, Vector3 to) {
        low = {std::min(low.x, from.x), std::min(low.y, from.y), std::min(low.z, from.z)};
        high = {std::max(high.x, to.x), std::max(high.y, to.y), std::max(high.z, to.z)};
    };
    LevelConfig::eachPath(level, [&](const SplineConfig& path) {
        for (const Vector3& point : path.GetPoints()) include(point, point);
    });
    for (const PropellerConfig& propeller : level.Propellers) {
        // With ArmSize 1 and x at 3, the middle is at 5 and the box runs from 1 to 9.
        const float reach = 4 * propeller.ArmSize;
        const Vector3 middle{propeller.Position.x + 2, 0, propeller.Position.z + 2};
        include(middle - Vector3(reach, 0, reach), middle + Vector3(reach, 0, reach));
    }
    return low.x > high.x ? Box{} : Box::between(low, high);
}

float LevelService::GetFadeoutDistance(Vector3 size) {
    // The longest side counts, whatever its sign: (4, 0, -10) gives 17.5.
    return 1.75f * std::max({std::abs(size.x), std::abs(size.y), std::abs(size.z)});
}

void LevelService::SetFadeoutDistance(Vector3 size) {
    const float distance = GetFadeoutDistance(size);
    board().ReplaceFadeoutDistance(distance);
    Material::global().set("_FadeoutDistance", distance);
}
