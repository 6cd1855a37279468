#include "board.h"

#include <cmath>
#include <limits>

constexpr int Candidates = 200;   // of which the best one is laid
constexpr int WantedPassers = 2;  // of each fixture
constexpr int Colors = 10;

Board::Board(const Recipe& recipe, Random& random)
    : recipe_(&recipe), random_(&random), ground_(recipe, random), cells_(std::size_t(ground_.size())) {
    for (int i = 0; i < recipe.snakes; ++i) {
        if (!layBestOfMany()) return;
    }
    if (!isInSpace()) fillGaps();  // in space the gaps are what the player looks through
    paint();
}

bool Board::layBestOfMany() {
    const int index = int(snakes_.size());
    std::vector<int> stillFree;
    for (int i = 0; i < index; ++i) {
        if (blockersOf(i).empty()) stillFree.push_back(i);
    }
    std::optional<LaidSnake> best;
    float most = std::numeric_limits<float>::lowest();
    for (int i = 0; i < Candidates; ++i) {
        std::optional<LaidSnake> snake = sprout();
        if (!snake) continue;
        grow(*snake);
        if (int(snake->nodes.size()) < recipe_->shortest) continue;
        if (const float value = worth(*snake, stillFree); value > most) most = value, best = std::move(snake);
    }
    if (!best) return false;
    for (const auto& [at, isArch] : best->nodes) (isArch ? cell(at).over : cell(at).snake) = index;
    snakes_.push_back(std::move(*best));
    return true;
}

// A head somewhere, with a free way out. The two nodes behind it lie in a line, so that the body keeps its
// shape when it sets out.
std::optional<LaidSnake> Board::sprout() const {
    const Step head{random_->integer(0, recipe_->width), random_->integer(0, recipe_->height),
                    random_->integer(0, recipe_->layers)};
    const Step ahead = anyDirection();
    if (!isFree(head) || !isFree(head - ahead) || !isFree(head - ahead - ahead)) return {};
    const std::optional<Ground::Way> way = ground_.wayOut(head, ahead);
    if (!way) return {};
    const LaidSnake snake{{{head}, {head - ahead}, {head - ahead - ahead}}, *way};
    const auto isBlocked = [&](Step at) { return cell(at).snake >= 0 || snake.liesOn(at); };
    if (std::ranges::any_of(way->nodes, isBlocked)) return {};
    return snake;
}

// The longer it has run straight, the likelier it turns.
void Board::grow(LaidSnake& snake) const {
    const int length = random_->integer(recipe_->shortest, recipe_->longest + 1);
    Step direction = snake.nodes[1].at - snake.nodes[0].at;
    for (int straight = 2; int(snake.nodes.size()) < length;) {
        const Step side = anySideOf(direction);
        Step choices[] = {direction, side, -side};
        if (straight > 1 && random_->chance(0.16f + 0.09f * float(straight)))
            std::swap(choices[0], choices[1]);
        const Step* taken = std::ranges::find_if(choices, [&](Step way) { return tryToGrow(snake, way); });
        if (taken == std::end(choices)) return;
        straight = *taken == direction ? straight + 1 : 1;
        direction = *taken;
    }
}

bool Board::tryToGrow(LaidSnake& snake, Step direction) const {
    const auto suits = [&](Step at) {
        return isFree(at) && !snake.liesOn(at) && !contains(snake.way.nodes, at);
    };
    const Step next = snake.nodes.back().at + direction, beyond = next + direction;
    if (suits(next)) {
        snake.nodes.push_back({next});
        return true;
    }
    if (snake.nodes.size() <= 3 || snake.liesOn(next) || !canArchOver(next, direction) || !suits(beyond))
        return false;
    snake.nodes.insert(snake.nodes.end(), {{next, true}, {beyond}});
    return true;
}

// Only over a body that runs straight across, away from its head and its tail.
bool Board::canArchOver(Step at, Step direction) const {
    if (isInSpace() || !ground_.mayHoldBody(at) || cell(at).snake < 0 || isCrossed(at)) return false;
    const std::vector<LaidSnake::Node>& nodes = snake(cell(at).snake).nodes;
    const auto node = std::ranges::find(nodes, at, &LaidSnake::Node::at);
    if (node - nodes.begin() < 2 || nodes.end() - node < 2) return false;
    const Step before = node[-1].at, after = node[1].at;
    const bool isStraight = direction.x == 0 ? before.y == after.y : before.x == after.x;
    return isStraight && !node[-1].isArch && !node[1].isArch;
}

Step Board::anyDirection() const {
    return Directions[random_->integer(0, isInSpace() ? int(std::size(Directions)) : FlatDirections)];
}

Step Board::anySideOf(Step direction) const {
    Step side = direction;
    while (side == direction || side == -direction) side = anyDirection();
    return side;
}

float Board::worth(const LaidSnake& candidate, const std::vector<int>& stillFree) const {
    const auto blocked = std::ranges::count_if(stillFree, [&](int index) {
        return std::ranges::any_of(candidate.nodes, [&](const LaidSnake::Node& node) {
            return node.isArch ? snake(index).liesOn(node.at) : contains(snake(index).way.nodes, node.at);
        });
    });
    const auto crossed = std::ranges::count(candidate.nodes, true, &LaidSnake::Node::isArch);
    const auto wanted =
        std::ranges::count_if(candidate.way.meets, [&](int it) { return passersOf(it) < WantedPassers; });
    // Snakes that lie near the middle and near each other make one picture.
    float apart = 0;
    for (const auto& [at, isArch] : candidate.nodes) {
        apart += std::hypot(float(at.x) - float(recipe_->width - 1) / 2,
                            float(at.y) - float(recipe_->height - 1) / 2,
                            float(at.layer) - float(recipe_->layers - 1) / 2);
    }
    const float length = float(candidate.nodes.size());
    return 6 * float(wanted) + recipe_->tangle * (3 * float(blocked) + 1.5f * float(crossed)) +
           0.12f * length - 0.25f * apart / length + random_->real(0, 1);
}

int Board::passersOf(int fixture) const {
    return int(
        std::ranges::count_if(snakes_, [&](const LaidSnake& it) { return contains(it.way.meets, fixture); }));
}

// Tails creep into what was left empty, a node a round, so that all get their share.
void Board::fillGaps() {
    const int rounds = recipe_->shape == Shape::Plain ? recipe_->snakes / 4 : recipe_->longest;
    for (int round = 0; round < rounds; ++round) {
        for (int i = 0; i < int(snakes_.size()); ++i) lengthen(i);
    }
}

// Never into the way of itself or of one who leaves before it.
void Board::lengthen(int index) {
    std::vector<LaidSnake::Node>& nodes = snakes_[std::size_t(index)].nodes;
    const Step tail = nodes.back().at, direction = tail - nodes.end()[-2].at, side = anySideOf(direction);
    for (const Step next : {tail + direction, tail + side, tail - side}) {
        const auto needs = [&](const LaidSnake& other) { return contains(other.way.nodes, next); };
        if (!isFree(next) || std::any_of(snakes_.begin() + index, snakes_.end(), needs)) continue;
        nodes.push_back({next});
        cell(next).snake = index;
        return;
    }
}

// Each colour as seldom as possible, and never beside itself when that can be helped.
void Board::paint() {
    const auto touches = [](const LaidSnake& a, const LaidSnake& b) {
        return std::ranges::any_of(a.nodes, [&](const LaidSnake::Node& node) {
            return std::ranges::any_of(Directions, [&](Step side) { return b.liesOn(node.at + side); });
        });
    };
    for (auto snake = snakes_.begin(); snake != snakes_.end(); ++snake) {
        std::vector<float> cost(Colors);
        for (float& each : cost) each = random_->real();
        for (auto painted = snakes_.begin(); painted != snake; ++painted)
            cost[std::size_t(painted->color)] += touches(*snake, *painted) ? 4 : 1;
        snake->color = int(std::ranges::min_element(cost) - cost.begin());
    }
}

std::vector<int> Board::blockersOf(int index) const {
    std::vector<int> blockers;
    const auto note = [&](int other) {
        if (other >= 0 && !contains(blockers, other)) blockers.push_back(other);
    };
    for (const auto& [at, isArch] : snake(index).nodes) {
        if (!isArch) note(cell(at).over);
    }
    for (const Step at : snake(index).way.nodes) note(cell(at).snake);
    return blockers;
}

// The longest row of snakes that wait for each other.
int Board::depth() const {
    std::vector<int> depths(snakes_.size());
    for (std::size_t i = snakes_.size(); i-- > 0;) {  // blockers were laid later
        for (const int blocker : blockersOf(int(i)))
            depths[i] = std::max(depths[i], depths[std::size_t(blocker)]);
        ++depths[i];
    }
    return std::ranges::max(depths);
}

bool Board::isComplete() const {
    for (int i = 0; i < int(ground_.fixtures().size()); ++i) {
        const bool isTube = ground_.fixtures()[std::size_t(i)].kind == Ground::Fixture::Tube;
        if (passersOf(i) < (isTube ? 1 : WantedPassers)) return false;
    }
    return ground_.isComplete() && int(snakes_.size()) == recipe_->snakes;
}

float Board::beauty() const {
    const auto taken = std::ranges::count_if(cells_, [](const Cell& it) { return it.snake >= 0; });
    const auto arches = std::ranges::count_if(cells_, [](const Cell& it) { return it.over >= 0; });
    const float wantedDepth = 1 + recipe_->tangle * 0.5f * float(recipe_->snakes);
    const float fullness = float(taken) / float(ground_.room());
    return (recipe_->shape == Shape::Plain ? 20 : 80) * fullness + 0.5f * float(arches) -
           std::abs(float(depth()) - wantedDepth);
}
