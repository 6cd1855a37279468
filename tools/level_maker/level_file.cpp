#include "level_file.h"

#include <cstdio>

namespace {

using Fixture = Ground::Fixture;

constexpr float Spacing = 3.5f;  // between two nodes: a neighbour lies right before a snake that looks at it
constexpr float ArchHeight = 3.3f;  // of the point over the body that is crossed
constexpr float HazardRest = 3;     // seconds: the longest snake passes in two

std::string pointText(Vector3 point) {
    char text[60];
    std::snprintf(text, sizeof text, "%.2f,%.2f,%.2f", double(point.x), double(point.y), double(point.z));
    return text;
}

Json vectorRecord(Vector3 vector) {
    return Json::object({{"x", vector.x}, {"y", vector.y}, {"z", vector.z}});
}

class LevelFile {
public:
    LevelFile(const Recipe& recipe, const Board& board) : recipe_(recipe), board_(board) {
        low_ = high_ = board.snake(0).nodes[0].at;
        for (const LaidSnake& snake : board.snakes()) {
            for (const LaidSnake::Node& node : snake.nodes) include(node.at);
        }
        for (const Fixture& fixture : board.ground().fixtures()) {
            for (const Step at : fixture.nodes) include(at);
        }
    }

    Json write(const Extras& extras) {
        level_ = Json::object({{"ID", recipe_.id}, {"Size", vectorRecord(placeOf(high_) - placeOf(low_))}});
        for (int i = int(board_.snakes().size()) - 1; i >= 0; --i) addSnake(i, extras);
        for (const Fixture& fixture : board_.ground().fixtures()) addFixture(fixture);
        for (int i = 0; i < recipe_.balls; ++i) addBall(float(i) / float(recipe_.balls));
        for (const Extras::Lock& lock : extras.locks) addLock(lock);
        for (const auto& [right, left] : extras.glues) {
            add("Glues", {{"SnakeIdRight", idOf(right.snake)},
                          {"RightPositionerPercent", percentOf(right)},
                          {"SnakeIdLeft", idOf(left.snake)},
                          {"LeftPositionerPercent", percentOf(left)}});
        }
        for (const auto& [seat, ticks] : extras.bombs)
            add("Bombs",
                {{"BombSnakeId", idOf(seat.snake)}, {"NumberOfTicks", ticks}, {"Percent", percentOf(seat)}});
        for (const auto& [seat, kind] : extras.gems)
            add("Gems", {{"GemSnakeId", idOf(seat.snake)}, {"GemType", kind}, {"Percent", percentOf(seat)}});
        return level_;
    }

private:
    void include(Step at) {
        low_ = {std::min(low_.x, at.x), std::min(low_.y, at.y), std::min(low_.layer, at.layer)};
        high_ = {std::max(high_.x, at.x), std::max(high_.y, at.y), std::max(high_.layer, at.layer)};
    }

    Vector3 placeOf(Step at) const {
        const Step twice = at + at - low_ - high_;
        return Vector3(float(twice.x), float(twice.layer), float(twice.y)) * (Spacing / 2);
    }

    Json pathOf(const std::vector<Step>& nodes) const {
        Json points;
        for (const Step at : nodes) points.append(pointText(placeOf(at)));
        return points;
    }

    int idOf(int snake) const { return int(board_.snakes().size()) - snake; }
    // From the tail to the head.
    float percentOf(Extras::Seat seat) const {
        return 1 - float(seat.node) / float(board_.snake(seat.snake).nodes.size() - 1);
    }

    void add(const char* list, Json::Members item) {
        Json items = level_[list];
        items.append(std::move(item));
        level_.set(list, std::move(items));
    }

    void addSnake(int index, const Extras& extras) {
        const LaidSnake& snake = board_.snake(index);
        Json points;
        for (auto node = snake.nodes.rbegin(); node != snake.nodes.rend(); ++node)
            points.append(pointText(placeOf(node->at) + Vector3(0, node->isArch ? ArchHeight : 0, 0)));
        Json::Members item{{"ID", idOf(index)}, {"Color", snake.color}, {"Points", points}};

        const auto ice = std::ranges::find(extras.ice, index, &Extras::Ice::snake);
        if (ice == extras.ice.end())
            return add(contains(extras.hungry, index) ? "Carnivores" : "Snakes", item);
        item.emplace_back("IceCount", ice->layers);
        add("FrozenSnakes", item);
    }

    void addFixture(const Fixture& fixture) {
        switch (fixture.kind) {
            case Fixture::Tube:
                return add("Tubes",
                           {{"ID", int(level_["Tubes"].size()) + 1}, {"Points", pathOf(fixture.nodes)}});
            case Fixture::Trap:
                return add("Traps", {{"NodeCount", 2},
                                     {"Initial", 1},
                                     {"Speed", 20},
                                     {"Delays", Json::list({HazardRest, HazardRest})},
                                     {"Points", pathOf(fixture.nodes)}});
            case Fixture::Propeller:
                return add("Propellers", {{"Position", vectorRecord(placeOf(fixture.nodes[0]))},
                                          {"Layout", recipe_.snakes < 16 ? "Single" : "DoubleL"},
                                          {"ArmSize", 0.95f},
                                          {"RotateClockwise", recipe_.id % 2 == 0},
                                          {"RotationTime", HazardRest / 2}});
        }
    }

    // It rolls around all snakes, so that each way out is free for most of its round.
    void addBall(float start) {
        std::vector<Step> track;
        const int left = low_.x - 1, right = high_.x + 1, bottom = low_.y - 1, top = high_.y + 1;
        for (int x = left; x < right; ++x) track.push_back({x, bottom});
        for (int y = bottom; y < top; ++y) track.push_back({right, y});
        for (int x = right; x > left; --x) track.push_back({x, top});
        for (int y = top; y > bottom; --y) track.push_back({left, y});
        add("SpikeBalls", {{"InitialPosition", start}, {"Points", pathOf(track)}});
    }

    // A rope across the body, from the ground on one side to the other. Further padlocks hang beside the
    // first.
    void addLock(const Extras::Lock& lock) {
        static constexpr std::pair<float, float> Rope[] = {
            {-2.4f, -0.4f}, {-1.5f, 1.2f}, {0, 1.7f}, {1.5f, 1.2f}, {2.4f, -0.4f}};
        const auto node = board_.snake(lock.held.snake).nodes.begin() + lock.held.node;
        const Vector3 place = placeOf(node->at), along = (placeOf(node[1].at) - place) / Spacing;
        const Vector3 across(along.z, 0, -along.x);

        Json rope, furtherPadlocks = Json::list();
        for (const auto& [side, height] : Rope) rope.append(pointText(across * side + Vector3(0, height, 0)));
        for (std::size_t i = 1; i < lock.keys.size(); ++i) {
            furtherPadlocks.append(
                Json::object({{"KeySnakeId", idOf(lock.keys[i])},
                              {"Position", pointText(place + along * (Spacing * float(i)))}}));
        }
        add("SnakeLocks", {{"ID", idOf(lock.held.snake)},
                           {"LockSnakesIds", Json::list({idOf(lock.held.snake)})},
                           {"KeySnakeId", idOf(lock.keys[0])},
                           {"ExtraLocks", furtherPadlocks},
                           {"Position", pointText(place)},
                           {"Points", rope}});
    }

    const Recipe& recipe_;
    const Board& board_;
    Step low_, high_;
    Json level_;
};

}  // namespace

Json levelFile(const Recipe& recipe, const Board& board, const Extras& extras) {
    return LevelFile(recipe, board).write(extras);
}
