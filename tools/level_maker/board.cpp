/*
 * Fills a board with snakes, one group of likenesses at a time: many random walks are tried, each
 * is given a worth, and the best is laid with its turned copies. Then the inner snakes are
 * painted, and the pieces of the outline are laid last. The order of laying carries the solution:
 * only a later snake is ever noted as a blocker of an earlier one, so leaving from the last to the
 * first meets no noted blocker. When something can't be placed the constructor just ends, and
 * isComplete tells.
 */
#include "board.h"

#include "walk.h"

namespace {

constexpr int Walks = 900;              // of which the best one is laid
constexpr int MostStarts = 40 * Walks;  // on a full board few heads find a way out
constexpr int OrdersOfOutline = 20, TriesOfAnOrder = 400;
constexpr float LeastWinding = 2, GoodWinding = 3;
constexpr int Colors = 10;
constexpr float Neighbourhood = 3;

// A player must see at a glance whether a snake lies in another's way.
enum class Meeting { Misses, Blocks, Unclear };

// Looks at the snake's nodes from the head on. A clear block ends the search at once and outweighs
// unclear places found before it.
Meeting meeting(const Ground::Way& way, const LaidSnake& snake) {
    constexpr float Through = 0.3f, Past = 1.1f;
    Meeting found = Meeting::Misses;
    for (int node = 0; node < snake.size();) {
        const float distance = way.distanceTo(snake.at(node));
        // Only a body on the ground that lies squarely across the way blocks. The last unit of the
        // tail, or a part raised to 0.3 or more, comes out as unclear instead.
        if (distance < Through && node < snake.size() - strides(1) && snake.heightAt(node) < 0.3f)
            return Meeting::Blocks;
        if (distance < Past) found = Meeting::Unclear;
        // Skips nodes that can't be within Past yet, which counts on neighbours lying no more than
        // a Stride apart.
        node += std::max(1, int((distance - Past) / Stride));
    }
    return found;
}

// How far it turns to either side, in radians; trembling along an edge doesn't count.
struct Winding {
    float left = 0, right = 0;
};

// Compares the directions of successive pieces two units long, so smaller wiggles hardly show.
// Each bend is added as its sine, which is near the angle while that is small: 0.5 radians count
// as 0.48.
Winding windingOf(const LaidSnake& snake) {
    constexpr int Span = strides(2);
    Winding winding;
    for (int node = 2 * Span; node < snake.size(); node += Span) {
        const Vector2 before = snake.at(node - Span) - snake.at(node - 2 * Span),
                      after = snake.at(node) - snake.at(node - Span);
        const float bend = dot(leftOf(normalized(before)), normalized(after));
        (bend > 0 ? winding.left : winding.right) += std::abs(bend);
    }
    return winding;
}

// Heads need more room than bodies, and neither snake may come near the other's way out, not even
// unclearly.
bool keepApart(const LaidSnake& one, const LaidSnake& other) {
    constexpr float Bodies = 1.7f, Heads = 2.6f;
    const auto isFar = [&](Vector2 node) { return distanceTo(other.nodes, node) >= Bodies; };
    return std::ranges::all_of(one.nodes, isFar) && distanceTo(other.nodes, one.at(0)) >= Heads &&
           distanceTo(one.nodes, other.at(0)) >= Heads && meeting(one.way, other) == Meeting::Misses &&
           meeting(other.way, one) == Meeting::Misses;
}

bool liesOn(const LaidSnake& snake, int other) {
    return std::ranges::find(snake.crossings, other, &LaidSnake::Crossing::under) != snake.crossings.end();
}

}  // namespace

// With 30 snakes, 6 pieces of outline and a fold of 3, 24 snakes go inside, in 8 rounds of 3.
Board::Board(const Recipe& recipe, Random& random)
    : recipe_(recipe), random_(random), ground_(recipe, random), survey_(ground_) {
    const int inside = recipe.snakes - int(ground_.outline().pieces.size());
    while (int(snakes_.size()) < inside) {
        if (!layBestOfMany()) return;
    }
    // Has to come before the outline, whose pieces bring colours of their own that this would
    // overwrite.
    paint();
    for (int tries = 0; tries < OrdersOfOutline; ++tries) {
        if (layOutline()) return;
    }
}

bool Board::layBestOfMany() {
    Walk walk(survey_, snakes_, recipe_.bends, random_);
    std::vector<LaidSnake> best;
    float most = -Far;
    // Goes on past the usual number of walks while nothing fits, until the starts run out.
    for (int starts = 0, walks = 0; starts < MostStarts && (walks < Walks || best.empty()); ++starts) {
        const Ground::Start start = anyStart();
        if (!walk.hasRoomForHead(start.head)) continue;
        const std::optional<Ground::Way> way = ground_.wayOut(start);
        if (!way || !Walk::isFree(survey_, *way)) continue;
        // A good place for a head is rare, so it gets more tries while they come to something.
        for (int tries = 2; tries > 0 && walks < 8 * Walks; --tries, ++walks) {
            const LaidSnake& snake =
                walk.from(*way, strides(random_.real(float(recipe_.shortest) + 2, float(recipe_.longest))));
            if (snake.size() < strides(float(recipe_.shortest))) continue;
            if (const auto [left, right] = windingOf(snake); left + right < LeastWinding) continue;
            const std::optional<float> blocking = worthOfBlocking(snake);
            if (!blocking) continue;
            // A usable walk gets its try back four times in five. Those turned down above don't,
            // so a start that yields nothing ends after two.
            tries += random_.chance(0.8f);
            const float worth = worthOfShape(snake) + *blocking;
            if (worth <= most) continue;
            // Turning is left to snakes that beat the best so far. If the likenesses meet, the old
            // best and its worth stay.
            if (std::vector<LaidSnake> all = allAround(snake); !all.empty()) {
                most = worth;
                best = std::move(all);
            }
        }
    }
    for (LaidSnake& snake : best) lay(std::move(snake));
    return !best.empty();
}

// The snake, and its likenesses in the other folds of the board. None where they would meet.
std::vector<LaidSnake> Board::allAround(const LaidSnake& snake) const {
    // Comparing the snake with each likeness is enough, since the first and second likeness lie to
    // each other as the snake does to the first.
    std::vector<LaidSnake> all{snake};
    for (int folds = 1; folds < recipe_.fold; ++folds) {
        std::optional<LaidSnake> likeness = turned(snake, folds);
        if (!likeness || !keepApart(snake, *likeness)) return {};
        all.push_back(std::move(*likeness));
    }
    return all;
}

// A likeness crosses the likenesses of those whom the snake crosses.
std::optional<LaidSnake> Board::turned(const LaidSnake& snake, int folds) const {
    const Vector2 right = heading(FullTurn * float(folds) / float(recipe_.fold));
    const auto turn = [&](Vector2 it) { return right * it.x + leftOf(right) * it.y; };
    LaidSnake likeness = snake;
    for (Vector2& node : likeness.nodes) {
        node = turn(node);
        // Reached when the turned body would lie on barred ground; the way out is looked for anew
        // below, as it may fail there too.
        if (survey_.at(node).isBarred) return {};
    }
    const auto way = ground_.wayOut({likeness.at(0), turn(snake.way.stretches[0].direction)});
    if (!way) return {};
    likeness.way = *way;
    // Groups are laid without gaps, so an index modulo the fold tells the place in its group. With
    // a fold of 3 and two folds of turn, snake 7 becomes 6, within the group 6 to 8. A crossing
    // with itself moves on to the likeness's own index in the same way.
    for (LaidSnake::Crossing& crossing : likeness.crossings) {
        const int fold = crossing.under % recipe_.fold;
        crossing.under += (fold + folds) % recipe_.fold - fold;
    }
    return likeness;
}

Ground::Start Board::anyStart() const {
    const int fixture = random_.integer(0, int(ground_.fixtures().size()));
    if (!ground_.fixtures().empty() && wantsPassers(fixture) && random_.chance(0.5f))
        return Ground::facing(ground_.fixtures()[std::size_t(fixture)], random_);
    const Vector2 head = Vector2{random_.real(-1, 1), random_.real(-1, 1)} * ground_.halfSize();
    // Square boards round the angle down to a quarter turn: 200 degrees become 180.
    const float angle = random_.real(0, FullTurn), quarter = FullTurn / 4;
    return {head, heading(recipe_.bends == Bends::Square ? std::floor(angle / quarter) * quarter : angle)};
}

// A handsome snake crosses others, winds both ways, and covers ground that was empty. Those that come first
// put their heads in the middle, where later ones would find no way out.
float Board::worthOfShape(const LaidSnake& candidate) const {
    float worth = 0;
    int crossed = 0;
    // An index equal to the number of snakes laid is the candidate itself. Crossing three others,
    // one of them uncrossed so far, brings 1.2 + 1.2 + 0.5 + 1.3 = 4.2.
    for (const LaidSnake::Crossing& crossing : candidate.crossings) {
        if (crossing.under == int(snakes_.size()))
            worth += 0.5f;
        else
            worth += (++crossed <= 2 ? 1.2f : 0.5f) + (crossingsOf(crossing.under) == 0 ? 1.3f : 0);
    }
    if (crossed == 0) worth -= 2;

    for (const Vector2 node : candidate.nodes) worth += 0.1f * survey_.at(node).nearest / Survey::Sight;
    const auto [left, right] = windingOf(candidate);
    // The weaker side counts, so a spiral gains little. With 1.5 to the left and 1 to the right
    // this is 0.7 - 1.5 = -0.8.
    worth += 0.7f * std::min({left, right, 2.2f}) - 3 * std::max(GoodWinding - left - right, 0.0f);

    const float stillToCome = 1 - float(snakes_.size()) / float(recipe_.snakes);
    // The pull to the middle fades with the square: 5 for the first snake, 1.25 when half of them
    // are laid.
    worth -= 5 * stillToCome * stillToCome * length(candidate.at(0) / ground_.halfSize());
    for (const int fixture : candidate.way.meets) worth += wantsPassers(fixture) ? 8 : 0;
    return worth + random_.real(0, 0.5f);
}

// None for one that lies half in somebody's way.
std::optional<float> Board::worthOfBlocking(const LaidSnake& candidate) const {
    float worth = 0;
    for (int other = 0; other < int(snakes_.size()); ++other) {
        const Meeting met = meeting(snake(other).way, candidate);
        // Asked before the line below, so even a snake that is blocked already keeps a clear
        // picture ahead of it.
        if (met == Meeting::Unclear) return {};
        if (!blockersOf(other).empty()) continue;
        // Blocking a free snake gains or costs by the recipe: a tangle of 0.9 brings 2, one of 0.1
        // takes 1.2 away.
        if (met == Meeting::Blocks || liesOn(candidate, other))
            worth += 4 * (recipe_.tangle - 0.4f);
        else if (pairs_ < 2 * recipe_.glue && liesBeside(candidate, other))
            worth += 6;
    }
    return worth;
}

// Near enough to be glued to it.
bool Board::liesBeside(const LaidSnake& candidate, int other) const {
    // Both snakes must run side by side away from their ends, with no third one near and no
    // crossing close by.
    constexpr int End = strides(5);
    return std::any_of(candidate.nodes.begin() + End, candidate.nodes.end() - End, [&](Vector2 node) {
        const Survey::Spot& spot = survey_.at(node);
        return spot.snake == other && spot.nearest < 2 && spot.second > 2 && !spot.isNearCrossing &&
               spot.node > End && spot.node < snake(other).size() - End;
    });
}

// The outline leaves first, piece by piece, in whichever order and direction each finds its way free.
bool Board::layOutline() {
    // Works on copies and lays nothing until every piece has its way, so a failed attempt leaves
    // the board as it was for the next.
    std::vector<Outline::Piece> pieces = ground_.outline().pieces;
    std::vector<LaidSnake> leaving;
    for (int tries = 0; tries < TriesOfAnOrder && !pieces.empty(); ++tries) {
        random_.shuffle(pieces);
        auto [nodes, color] = pieces.back();
        if (ground_.outline().border.empty() || random_.chance(0.5f)) std::ranges::reverse(nodes);
        const auto isCheekToCheek = [&](const LaidSnake& other) {
            return length(other.at(0) - nodes[0]) < Neighbourhood;
        };
        if (std::ranges::any_of(leaving, isCheekToCheek)) continue;
        const std::optional<Ground::Way> way = ground_.wayOut({nodes[0], normalized(nodes[0] - nodes[2])});
        // Reads the way unchecked, so the condition below must test that there is one first.
        const auto isInTheWay = [&](const Outline::Piece& piece) {
            return meeting(*way, {piece.nodes}) != Meeting::Misses;
        };
        // The last piece is the one being tried; its way has to miss all that would still be
        // there.
        if (!way || !Walk::isFree(survey_, *way) || std::any_of(pieces.begin(), pieces.end() - 1, isInTheWay))
            continue;
        pieces.pop_back();
        leaving.push_back({.nodes = nodes, .way = *way, .color = color});
    }
    if (!pieces.empty()) return false;
    // Backwards, so that the piece that leaves first is laid last and has nothing noted above it.
    for (auto snake = leaving.rbegin(); snake != leaving.rend(); ++snake) lay(*snake);
    return true;
}

void Board::lay(LaidSnake laid) {
    const int index = int(snakes_.size());
    // Must be counted before the survey notes the new snake, whose own body would then be the
    // nearest to its nodes.
    for (int other = 0; other < index && recipe_.glue > 0; ++other)
        pairs_ += blockersOf(other).empty() && !liesOn(laid, other) && liesBeside(laid, other);
    survey_.note(laid, index);
    // The three lists grow together, as one index serves them all.
    snakes_.push_back(std::move(laid));
    blockers_.emplace_back();
    crossings_.push_back(0);
    for (const LaidSnake::Crossing& crossing : snake(index).crossings) {
        // A snake that crosses itself isn't tied to anybody, so isKnotted doesn't count it.
        if (crossing.under == index) continue;
        ++crossings_[std::size_t(crossing.under)];
        ++crossings_.back();
    }
    for (int other = 0; other < index; ++other) {
        // An unclear meeting counts as a block here too.
        if (faces(other, index) || liesOn(snake(index), other))
            blockers_[std::size_t(other)].push_back(index);
    }
}

bool Board::faces(int index, int other) const {
    return meeting(snake(index).way, snake(other)) != Meeting::Misses;
}

// The first later snake on the way out, or -1 if there is none or if another lies on top. Earlier
// ones are passed over.
int Board::aheadOf(int index) const {
    const auto liesOnIt = [&](int other) { return liesOn(snake(other), index); };
    if (std::ranges::any_of(blockersOf(index), liesOnIt)) return -1;  // it can't even start
    for (const Stretch& stretch : snake(index).way.stretches) {
        for (float along = 0; along < stretch.length; along += Stride) {
            const Survey::Spot& spot = survey_.at(stretch.at(along));
            if (spot.nearest < Stride && spot.snake > index) return spot.snake;
        }
    }
    return -1;
}

bool Board::wantsPassers(int fixture) const {
    const auto passers =
        std::ranges::count_if(snakes_, [&](const LaidSnake& it) { return contains(it.way.meets, fixture); });
    return passers < (ground_.fixtures()[std::size_t(fixture)].kind == Ground::Fixture::Tube ? 1 : 2);
}

// Each colour as seldom as possible, and never beside itself when that can be helped. Likenesses share
// theirs.
void Board::paint() {
    const auto touches = [](const LaidSnake& a, const LaidSnake& b) {
        return std::ranges::any_of(a.nodes,
                                   [&](Vector2 node) { return distanceTo(b.nodes, node) < Neighbourhood; });
    };
    for (auto snake = snakes_.begin(); snake != snakes_.end(); ++snake) {
        if ((snake - snakes_.begin()) % recipe_.fold > 0) {
            snake->color = std::prev(snake)->color;
            continue;
        }
        // The random start settles ties. Each snake of a colour adds 1, or 4 if it is near, so two
        // distant ones are cheaper than one neighbour. Colours of the outline are as good as ruled
        // out.
        std::vector<float> cost(Colors);
        for (float& each : cost) each = random_.real();
        for (const Outline::Piece& piece : ground_.outline().pieces) cost[std::size_t(piece.color)] = Far;
        for (auto painted = snakes_.begin(); painted != snake; ++painted)
            cost[std::size_t(painted->color)] += touches(*snake, *painted) ? 4 : 1;
        snake->color = int(std::ranges::min_element(cost) - cost.begin());
    }
}

// Expects the outline to be laid, since it leaves out that many snakes at the end. One in eight of
// the others may be without a crossing: 3 of 24, but none of 7.
bool Board::isKnotted() const {
    const auto knotted = crossings_.end() - std::ptrdiff_t(ground_.outline().pieces.size());
    const auto snakes = knotted - crossings_.begin();
    return std::count(crossings_.begin(), knotted, 0) <= snakes / 8;
}

bool Board::isComplete() const {
    for (int i = 0; i < int(ground_.fixtures().size()); ++i) {
        if (wantsPassers(i)) return false;
    }
    return ground_.isComplete() && int(snakes_.size()) == recipe_.snakes;
}
