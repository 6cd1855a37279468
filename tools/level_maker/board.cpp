#include "board.h"

#include <algorithm>
#include <cmath>

constexpr int Candidates = 150;  // of which the best one is laid
constexpr int Colors = 10;
constexpr Step Directions[] = {{0, 1}, {1, 0}, {0, -1}, {-1, 0}, {0, 0, 1}, {0, 0, -1}};  // flat ones first

Board::Board(const Recipe& recipe, Random& random)
    : recipe_(recipe), random_(&random), cells_(std::size_t(recipe.width * recipe.height * recipe.layers)) {
    while (int(snakes_.size()) < recipe.snakes) {
        LaidSnake best;
        float most = -1e9f;
        for (int i = 0; i < Candidates; ++i) {
            LaidSnake snake = grow();
            if (snake.nodes.empty()) continue;
            if (const float worth = this->worth(snake); worth > most) most = worth, best = std::move(snake);
        }
        if (best.nodes.empty()) return;
        lay(best);
    }
    paint();
}

Board::Cell* Board::cell(Step at) {
    if (at.x < 0 || at.y < 0 || at.layer < 0) return nullptr;
    if (at.x >= recipe_.width || at.y >= recipe_.height || at.layer >= recipe_.layers) return nullptr;
    return &cells_[std::size_t((at.layer * recipe_.height + at.y) * recipe_.width + at.x)];
}

// --- growing a snake from its head ---

// The nodes that it passes until it has left the board.
std::vector<Step> Board::wayOf(const LaidSnake& snake) const {
    std::vector<Step> way;
    for (Step at = snake.nodes[0].at + snake.ahead; cell(at); at = at + snake.ahead) {
        way.push_back(at);
        if (snake.tube && at == snake.tube->entry) at = snake.tube->exit;
    }
    return way;
}

bool Board::isWayOut(Step at) const {
    return std::ranges::any_of(snakes_, [&](const LaidSnake& snake) {
        const std::vector<Step> way = wayOf(snake);
        return std::ranges::find(way, at) != way.end();
    });
}

// Where tubes are wanted, one may lead over a single body.
bool Board::hasWayOut(LaidSnake& snake) const {
    const std::vector<Step> way = wayOf(snake);
    const auto isBlocked = [&](Step at) { return !isFree(at); };
    const auto blocker = std::ranges::find_if(way, isBlocked);
    if (blocker == way.end()) return true;
    if (tubes() >= recipe_.tubes || blocker - way.begin() < 2 || way.end() - blocker < 2) return false;
    if (std::any_of(blocker + 1, way.end(), isBlocked)) return false;
    const LaidSnake::Tube tube{blocker[-1], blocker[1]};
    for (const LaidSnake& other : snakes_) {
        for (const Step at : wayOf(other)) {
            if (at == tube.entry || at == tube.exit) return false;
        }
    }
    snake.tube = tube;
    return true;
}

Step Board::anyDirection() const { return Directions[random_->integer(0, isInSpace() ? 6 : 4)]; }

Step Board::anySideOf(Step direction) const {
    if (!isInSpace()) return {direction.y, -direction.x};
    Step side = direction;
    while (side == direction || side == -direction) side = anyDirection();
    return side;
}

// Only over a body that runs straight across, away from its head and its tail.
bool Board::canArchOver(Step at, Step direction) const {
    const Cell* below = cell(at);
    if (isInSpace() || !below || below->snake < 0 || below->over >= 0) return false;
    const std::vector<LaidSnake::Node>& nodes = snakes_[std::size_t(below->snake)].nodes;
    const auto node = std::ranges::find(nodes, at, &LaidSnake::Node::at);
    if (node - nodes.begin() < 2 || nodes.end() - node < 2) return false;
    const Step before = node[-1].at, after = node[1].at;
    const bool isStraight = direction.x == 0 ? before.y == after.y : before.x == after.x;
    return isStraight && !node->isArch && !node[-1].isArch && !node[1].isArch;
}

// The head and the two nodes behind it lie in a line, so that the body keeps its shape when it sets out.
LaidSnake Board::grow() const {
    const int length = random_->integer(recipe_.shortest, recipe_.longest + 1);
    LaidSnake snake;
    Step head{random_->integer(0, recipe_.width), random_->integer(0, recipe_.height)};
    if (isInSpace()) head.layer = random_->integer(0, recipe_.layers);
    snake.ahead = anyDirection();
    const Step back = -snake.ahead;
    if (!isFree(head) || !isFree(head + back) || !isFree(head + back + back)) return {};
    for (Step at = head; snake.nodes.size() < 3; at = at + back) snake.nodes.push_back({at});
    if (!hasWayOut(snake)) return {};

    // Its own body must stay out of its way as well.
    const auto isTaken = [&](Step at) {
        const auto [x, y, layer] = at - head;
        const int far = x * snake.ahead.x + y * snake.ahead.y + layer * snake.ahead.layer;
        const bool isAhead = far > 0 && far == std::abs(x) + std::abs(y) + std::abs(layer);
        return isAhead || std::ranges::find(snake.nodes, at, &LaidSnake::Node::at) != snake.nodes.end();
    };
    Step direction = back;
    int straight = 2;
    while (int(snake.nodes.size()) < length) {
        const Step here = snake.nodes.back().at;
        const Step side = anySideOf(direction);
        Step ways[] = {direction, side, -side};
        const bool turns = straight > 1 && random_->chance(0.16f + 0.09f * float(straight));
        if (turns)
            std::swap(ways[0], ways[random_->integer(1, 3)]);
        else if (random_->chance(0.5f))
            std::swap(ways[1], ways[2]);
        bool grew = false;
        for (const Step way : ways) {
            const Step next = here + way, beyond = next + way;
            if (isFree(next) && !isTaken(next)) {
                snake.nodes.push_back({next});
            } else if (snake.nodes.size() > 3 && canArchOver(next, way) && isFree(beyond) &&
                       !isTaken(beyond)) {
                snake.nodes.push_back({next, true});
                snake.nodes.push_back({beyond});
            } else {
                continue;
            }
            straight = way == direction ? straight + 1 : 1;
            direction = way;
            grew = true;
            break;
        }
        if (!grew) break;
    }
    return int(snake.nodes.size()) < recipe_.shortest ? LaidSnake{} : snake;
}

// --- which one is best ---

// Who must leave before it can: those who lie on its way out or on itself.
std::vector<int> Board::blockersOf(int index) const {
    const LaidSnake& snake = snakes_[std::size_t(index)];
    std::vector<int> blockers;
    const auto note = [&](int other) {
        if (other >= 0 && std::ranges::find(blockers, other) == blockers.end()) blockers.push_back(other);
    };
    for (const LaidSnake::Node& node : snake.nodes) {
        if (!node.isArch) note(cell(node.at)->over);
    }
    for (const Step at : wayOf(snake)) note(cell(at)->snake);
    return blockers;
}

float Board::worth(const LaidSnake& candidate) const {
    int blocked = 0, crossed = 0;
    for (std::size_t i = 0; i < snakes_.size(); ++i) {
        const LaidSnake& snake = snakes_[i];
        if (!blockersOf(int(i)).empty()) continue;
        const std::vector<Step> way = wayOf(snake);
        blocked += std::ranges::any_of(candidate.nodes, [&](const LaidSnake::Node& node) {
            if (node.isArch)
                return std::ranges::find(snake.nodes, node.at, &LaidSnake::Node::at) != snake.nodes.end();
            return std::ranges::find(way, node.at) != way.end();
        });
    }
    crossed = int(std::ranges::count(candidate.nodes, true, &LaidSnake::Node::isArch));
    // Snakes that lie near the middle and near each other make one picture.
    float apart = 0;
    for (const LaidSnake::Node& node : candidate.nodes) {
        apart += std::hypot(float(node.at.x) - float(recipe_.width - 1) / 2,
                            float(node.at.y) - float(recipe_.height - 1) / 2,
                            float(node.at.layer) - float(recipe_.layers - 1) / 2);
    }
    apart /= float(candidate.nodes.size());
    const float rarity = candidate.tube ? 20 : 0;
    return rarity + recipe_.tangle * (3 * float(blocked) + 1.5f * float(crossed)) +
           0.12f * float(candidate.nodes.size()) - 0.25f * apart + random_->real(0, 1);
}

void Board::lay(const LaidSnake& snake) {
    const int index = int(snakes_.size());
    for (const LaidSnake::Node& node : snake.nodes)
        (node.isArch ? cell(node.at)->over : cell(node.at)->snake) = index;
    if (snake.tube) cell(snake.tube->entry)->isTubeEnd = cell(snake.tube->exit)->isTubeEnd = true;
    snakes_.push_back(snake);
}

// Each colour as seldom as possible, and never beside itself when that can be helped.
void Board::paint() {
    std::vector<int> uses(Colors);
    for (std::size_t i = 0; i < snakes_.size(); ++i) {
        std::vector<float> cost(Colors);
        for (int color = 0; color < Colors; ++color) {
            cost[std::size_t(color)] = 100 * float(uses[std::size_t(color)]) + random_->real(0, 10);
        }
        for (std::size_t j = 0; j < i; ++j) {
            for (const LaidSnake::Node& a : snakes_[i].nodes) {
                for (const LaidSnake::Node& b : snakes_[j].nodes) {
                    const auto [x, y, layer] = a.at - b.at;
                    if (std::abs(x) + std::abs(y) + std::abs(layer) < 2)
                        cost[std::size_t(snakes_[j].color)] += 40;
                }
            }
        }
        const auto best = std::ranges::min_element(cost);
        snakes_[i].color = int(best - cost.begin());
        ++uses[std::size_t(snakes_[i].color)];
    }
}

// --- what it is like ---

int Board::depth() const {
    std::vector<int> depths(snakes_.size());
    int deepest = 0;
    for (std::size_t i = snakes_.size(); i-- > 0;) {  // blockers were laid later
        for (const int blocker : blockersOf(int(i)))
            depths[i] = std::max(depths[i], depths[std::size_t(blocker)]);
        deepest = std::max(deepest, ++depths[i]);
    }
    return deepest;
}

int Board::freeSnakes() const {
    int count = 0;
    for (std::size_t i = 0; i < snakes_.size(); ++i) count += blockersOf(int(i)).empty();
    return count;
}

int Board::arches() const {
    int count = 0;
    for (const LaidSnake& snake : snakes_)
        count += int(std::ranges::count(snake.nodes, true, &LaidSnake::Node::isArch));
    return count;
}

int Board::tubes() const {
    return int(std::ranges::count_if(snakes_, [](const LaidSnake& snake) { return snake.tube.has_value(); }));
}

// A full board with crossings that waits as long as it should.
float Board::beauty() const {
    if (!isComplete()) return -1e9f;
    int nodes = 0;
    for (const LaidSnake& snake : snakes_) nodes += int(snake.nodes.size());
    const float wantedDepth = 1 + recipe_.tangle * 0.5f * float(recipe_.snakes);
    return 10 * float(nodes) / float(cells_.size()) + 0.5f * float(arches()) -
           std::abs(float(depth()) - wantedDepth);
}
