/*
 * Varies a level that is played again, by shifting its snakes' colours or by mirroring its paths,
 * and turns colour values into real colours. Colours are shifted by one offset for the whole
 * level, so snakes that differed before still differ.
 */
#include "features/shared/levels/config_modifier.h"

std::shared_ptr<LevelConfig> ConfigModifier::Modify(std::shared_ptr<LevelConfig> level,
                                                    std::int32_t iteration) {
    // The offset runs from 1 to 8 and then through 0: pass 9 has the colours of the first pass,
    // pass 10 those of pass 1.
    if (iteration != 0) UpdateSnakeColors(*level, iteration % (ColorModule - 1));
    return level;
}

void ConfigModifier::UpdateSnakeColors(LevelConfig& level, std::int32_t colorOffset) {
    for (SnakeConfig& snake : level.Snakes) {
        // Wraps around within the ten colours: Orange, 7, moved by 4 becomes 11 and so Turquoise,
        // 1.
        snake.Color = ColorEnum((std::int32_t(snake.Color) + colorOffset) % ColorModule);
    }
}

Vector2 ConfigModifier::GetModificationMatrix(std::int32_t levelIteration) {
    switch (levelIteration) {
        case 1: return {-1, 1};
        case 2: return {-1, -1};
        case 3: return {1, -1};
        default: return {1, 1};
    }
}

// The second factor applies to z, and the height stays. Writing the points back rounds them to
// hundredths.
void ConfigModifier::ModifyPoints(LevelConfig& level, Vector2 factors) {
    LevelConfig::eachPath(level, [&](SplineConfig& path) {
        std::vector<Vector3> points = path.GetPoints();
        for (Vector3& point : points) point = point * Vector3(factors.x, 1, factors.y);
        path.SetPoints(points);
    });
}

Color ColorDictionary::GetColor(ColorEnum color) {
    static constexpr std::uint32_t Colors[] = {0x66ff00, 0x00c9ff, 0x8e00ff, 0xff0042, 0xffbf00,
                                               0x005dff, 0xff5aff, 0xff6000, 0x00ff9a, 0xdbdbdb};
    const auto index = std::size_t(color);
    // A value outside the table takes the Base colour; a negative one becomes a huge index and
    // ends there too.
    return Color::hex(Colors[index < std::size(Colors) ? index : std::size_t(ColorEnum::Base)]);
}
