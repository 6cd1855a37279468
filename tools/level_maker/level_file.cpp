/*
 * Writes a level as the JSON that the game reads, either from a board with its extras or from a
 * knot in space. For a board, the constructor first measures the box around all snakes and
 * fixtures, because each place is written relative to its centre. Then write starts a fresh level
 * and the add methods append to named lists in it. Snakes are renumbered in the order of their
 * leaving, and whatever refers to a snake must go through idOf and percentOf to agree with the
 * points that addSnake writes.
 */
#include "level_file.h"

#include <cstdio>

namespace {

using Fixture = Ground::Fixture;

constexpr float BodyWidth = 2;  // in the game's units
constexpr float LatticeStep = 7;
constexpr int NodesAPoint = 2;  // the game draws a smooth curve through fewer points
constexpr int Colors = 10;
constexpr float HazardRest = 3;  // seconds, and half as many in somebody's way: a snake passes in one

// Two decimals are kept. Text that doesn't fit the buffer is cut off by snprintf, not written past
// its end.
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
        for (const LaidSnake& snake : board.snakes()) include(snake.nodes);
        for (const Fixture& fixture : board.ground().fixtures()) include(fixture.path);
    }

    Json write(const Extras& extras) {
        // This replaces whatever level_ held, so it has to come before the first add. The centring
        // cancels out in the difference: a box of 20 by 22.8 gives a Size of x 40, y 0 and z 45.6.
        level_ = Json::object({{"ID", recipe_.id}, {"Size", vectorRecord(placeOf(high_) - placeOf(low_))}});
        // From the last one laid to the first, so that the IDs are handed out in rising order.
        for (int i = int(board_.snakes().size()) - 1; i >= 0; --i) addSnake(i, extras);
        for (const Fixture& fixture : board_.ground().fixtures()) addFixture(fixture);
        // The balls share one track and are spread evenly along it: three start at 0, 0.33 and
        // 0.67.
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
    void include(const Path& path) {
        for (const Vector2 at : path) {
            low_ = {std::min(low_.x, at.x), std::min(low_.y, at.y)};
            high_ = {std::max(high_.x, at.x), std::max(high_.y, at.y)};
        }
    }

    // The board's y becomes the game's z, and the height goes between them. All three are scaled,
    // so a height of 1.15 becomes 2.3. With the centre at (1, 1), the point (5, 3) ends up at (8,
    // 0, 4).
    Vector3 placeOf(Vector2 at, float height = 0) const {
        const Vector2 centred = at - (low_ + high_) / 2;
        return Vector3(centred.x, height, centred.y) * BodyWidth;
    }

    // Takes the nodes from the first one on; with a step of 2, the last of an even number of nodes
    // is left out.
    Json pathOf(const Path& nodes, std::size_t every = NodesAPoint) const {
        Json points;
        for (std::size_t i = 0; i < nodes.size(); i += every) points.append(pointText(placeOf(nodes[i])));
        return points;
    }

    // The last node that is written when every second one is taken, counted from the head: 38 for
    // a snake of 40 nodes, 40 for one of 41.
    static int lastNodeOf(const LaidSnake& snake) { return (snake.size() - 1) / NodesAPoint * NodesAPoint; }
    // The last one laid leaves first and gets 1: of 30 snakes, index 29 has ID 1 and index 0 has
    // ID 30.
    int idOf(int snake) const { return int(board_.snakes().size()) - snake; }
    // From the tail to the head.
    float percentOf(Extras::Seat seat) const {
        // Measured against the last written node, not the last one laid, so that it fits the
        // points in the file. Of 40 nodes, node 0 gives 1, node 19 gives 0.5 and node 38 gives 0.
        // The snake needs at least three nodes, or this divides by zero.
        return 1 - float(seat.node) / float(lastNodeOf(board_.snake(seat.snake)));
    }

    // Nothing else creates these lists, so the first item of a name starts its list. The longer
    // list has to be set again under its name to be part of the level.
    void add(const char* list, Json::Members item) {
        Json items = level_[list];
        items.append(std::move(item));
        level_.set(list, std::move(items));
    }

    void addSnake(int index, const Extras& extras) {
        const LaidSnake& snake = board_.snake(index);
        Json points;
        // The points run from the tail to the head, against the order of the nodes. Starting from
        // an even node makes sure that the head, node 0, is written; an odd node left over is
        // dropped at the tail.
        for (int node = lastNodeOf(snake); node >= 0; node -= NodesAPoint)
            points.append(pointText(placeOf(snake.at(node), snake.heightAt(node))));
        Json::Members item{{"ID", idOf(index)}, {"Color", snake.color}, {"Points", points}};

        // A snake goes into exactly one of three lists. Ice is looked up first, so it would win
        // over hunger, but chooseExtras never gives a snake both.
        const auto ice = std::ranges::find(extras.ice, index, &Extras::Ice::snake);
        if (ice == extras.ice.end())
            return add(contains(extras.hungry, index) ? "Carnivores" : "Snakes", item);
        item.emplace_back("IceCount", ice->layers);
        add("FrozenSnakes", item);
    }

    void addFixture(const Fixture& fixture) {
        switch (fixture.kind) {
            case Fixture::Tube:
                // Tubes are numbered from 1 by how many are written already, apart from the IDs of
                // the snakes.
                return add("Tubes",
                           {{"ID", int(level_["Tubes"].size()) + 1}, {"Points", pathOf(fixture.path)}});
            // The shorter rest belongs to the lane's last node, the one place where Ground::passes
            // lets a snake cross. Swapping the delays or turning the path round would break that
            // match.
            case Fixture::Trap:
                return add("Traps", {{"NodeCount", 2},
                                     {"Initial", 1},
                                     {"Speed", 20},
                                     {"Delays", Json::list({HazardRest, HazardRest / 2})},
                                     {"Points", pathOf(fixture.path)}});
            case Fixture::Propeller:
                return add("Propellers", {{"Position", vectorRecord(placeOf(fixture.path[0]))},
                                          {"Layout", "Single"},
                                          {"ArmSize", 0.95f},
                                          {"RotateClockwise", recipe_.id % 2 == 0},
                                          {"RotationTime", HazardRest / 2}});
        }
    }

    // It rolls around all snakes, so that each way out is free for most of its round.
    void addBall(float start) {
        constexpr float Berth = 2.4f, BetweenPoints = 2;
        const Vector2 low = low_ - Vector2{Berth, Berth}, high = high_ + Vector2{Berth, Berth};
        // The first corner is repeated at the end, so that the fourth side can be drawn like the
        // others.
        const Vector2 corners[] = {low, {high.x, low.y}, high, {low.x, high.y}, low};
        Path track;
        for (int side = 0; side < 4; ++side) {
            // Rounding down makes the gaps 2 or a little more: a side of 24.8 gets 12 points,
            // about 2.07 apart. A side leaves out its end, which the next side begins with, so no
            // corner comes twice.
            const int points = int(length(corners[side + 1] - corners[side]) / BetweenPoints);
            for (int i = 0; i < points; ++i)
                track.push_back(lerp(corners[side], corners[side + 1], float(i) / float(points)));
        }
        // These points are spaced for the game already. Taking every second one, as for nodes,
        // could lose a corner.
        add("SpikeBalls", {{"InitialPosition", start}, {"Points", pathOf(track, 1)}});
    }

    // A rope across the body, from the ground on one side to the other. Further padlocks hang beside the
    // first.
    void addLock(const Extras::Lock& lock) {
        // Pairs of how far aside and how high, in the game's units already, so they don't go
        // through placeOf. They are relative to the lock's Position; the ends lie 0.4 below the
        // ground, and the top is at 1.7.
        static constexpr std::pair<float, float> Rope[] = {
            {-2.4f, -0.4f}, {-1.5f, 1.2f}, {0, 1.7f}, {1.5f, 1.2f}, {2.4f, -0.4f}};
        const LaidSnake& held = board_.snake(lock.held.snake);
        const Vector3 place = placeOf(held.at(lock.held.node));
        const Vector2 side = leftOf(directionAt(held.nodes, lock.held.node));
        // The same swap as in placeOf: the board's y is the game's z.
        const Vector3 across(side.x, 0, side.y);

        Json rope, furtherPadlocks = Json::list();
        for (const auto& [aside, height] : Rope)
            rope.append(pointText(across * aside + Vector3(0, height, 0)));
        // The first key goes into KeySnakeId below, so this begins with the second. Each further
        // padlock hangs one seat nearer to the tail, and its position is on the board, not
        // relative to the first. A lock must have at least one key.
        for (std::size_t i = 1; i < lock.keys.size(); ++i) {
            furtherPadlocks.append(
                Json::object({{"KeySnakeId", idOf(lock.keys[i])},
                              {"Position", pointText(placeOf(held.at(lock.held.further(int(i)).node)))}}));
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
    Vector2 low_{Far, Far}, high_{-Far, -Far};
    Json level_;
};

}  // namespace

Json levelFile(const Recipe& recipe, const Board& board, const Extras& extras) {
    return LevelFile(recipe, board).write(extras);
}

Json levelFile(const Recipe& recipe, const SpaceKnot& knot) {
    // Turned inside out, so that the first point sets both corners.
    Vector3 low(Far, Far, Far), high = -low;
    for (const std::vector<Vector3>& snake : knot.snakes) {
        for (const Vector3 at : snake) {
            low = {std::min(low.x, at.x), std::min(low.y, at.y), std::min(low.z, at.z)};
            high = {std::max(high.x, at.x), std::max(high.y, at.y), std::max(high.z, at.z)};
        }
    }
    Json snakes;
    for (int id = 1; const std::vector<Vector3>& snake : knot.snakes) {
        Json points;
        // Each point of the lattice is written, in the order of the knot and without thinning. If
        // x runs from 0 to 4, the centre is 2, so x = 4 becomes 14 and the Size is 28.
        for (const Vector3 at : snake) points.append(pointText((at - (low + high) / 2) * LatticeStep));
        // Snakes that follow each other differ in colour, and the eleventh has that of the first.
        // The level's ID shifts the row: in level 7 the first snake gets 8 and the third gets 0.
        snakes.append(Json::object({{"ID", id}, {"Color", (id + recipe.id) % Colors}, {"Points", points}}));
        ++id;
    }
    return Json::object(
        {{"ID", recipe.id}, {"Size", vectorRecord((high - low) * LatticeStep)}, {"Snakes", snakes}});
}
