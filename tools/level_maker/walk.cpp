/*
 * Lays one snake node by node from its head backwards and cuts off the end that can't stay. from()
 * first forces a straight neck, then takes bends from the steering and offers them to tryStep(),
 * which asks the survey about the bodies already laid and ownBodyNear() about the one in the
 * making. A body that is too close is refused or crossed, as mayCross() judges. The steps share
 * snake_, lastCrossing_ and nodesInTheOpen_, which from() resets before a walk.
 */
#include "walk.h"

#include "steering.h"

namespace {

constexpr float BodyRoom = 1.45f;  // between the middles of two bodies
constexpr float HeadRoom = 2;
constexpr float WayRoom = 1.25f;           // from a way out to a body that isn't in it
constexpr float BetweenCrossings = 1.15f;  // to the next body, while one is being crossed
constexpr float Squareness = 0.45f;        // the cosine of the flattest crossing

// In nodes. The neck is straight and lies on the ground, so that the snake looks where it will go.
constexpr int Neck = strides(2), FirstArch = strides(4.5f), TailTip = strides(2.5f), CoveredHead = strides(3);

}  // namespace

bool Walk::isFree(const Survey& survey, const Ground::Way& way) {
    for (const Stretch& stretch : way.stretches) {
        for (float along = 0; along < stretch.length; along += Stride) {
            const Survey::Spot& spot = survey.at(stretch.at(along));
            if (spot.nearest < WayRoom + (spot.node < Neck ? 0.4f : 0)) return false;
        }
    }
    return true;
}

bool Walk::hasRoomForHead(Vector2 head) const {
    const Survey::Spot& spot = survey_.at(head);
    return !spot.isBarred && !spot.isNearHead && spot.nearest >= HeadRoom + (spot.node < Neck ? 0.6f : 0);
}

const LaidSnake& Walk::from(Ground::Way way, int mostNodes) {
    Vector2 direction = -way.stretches[0].direction;
    snake_.nodes.assign(1, way.stretches[0].from);
    snake_.crossings.clear();
    snake_.way = std::move(way);
    nodesInTheOpen_ = lastCrossing_ = 0;

    while (snake_.size() <= Neck && tryStep(direction)) {
    }
    Steering steering(bends_, random_);
    while (snake_.size() > Neck && snake_.size() < mostNodes) {
        const Steering::Choices bends = steering.next(float(snake_.size()) / float(mostNodes));
        // tryStep() adds a node when it succeeds and changes nothing when it fails, so the search
        // has to stop at the first bend that fits: trying another would lay another node.
        const auto taken =
            std::ranges::find_if(bends, [&](float it) { return tryStep(bent(direction, it)); });
        if (taken == bends.end()) break;
        steering.take(*taken);
        direction = bent(direction, *taken);
    }
    snake_.nodes.resize(std::size_t(nodesInTheOpen_));
    // Where the snake meets itself both nodes are its own, and the later one decides whether the
    // cut took it. Over another snake, underNode counts that snake's nodes and mustn't be
    // compared.
    std::erase_if(snake_.crossings, [&](const auto& it) {
        return std::max(it.node, it.under == int(laid_.size()) ? it.underNode : 0) >= nodesInTheOpen_;
    });
    return snake_;
}

bool Walk::tryStep(Vector2 direction) {
    const Vector2 from = snake_.nodes.back(), to = from + direction * Stride;
    const Survey::Spot& spot = survey_.at(to);
    if (spot.isBarred || spot.isNearHead) return false;
    if (snake_.size() > Neck && snake_.way.distanceTo(to) < HeadRoom) return false;

    Near near = ownBodyNear(to);
    if (spot.nearest < BodyRoom) {
        if (near.snake >= 0 || spot.second < BetweenCrossings) return false;
        if (spot.isNearCrossing && spot.nearest < Stride) return false;
        near = {spot.snake, spot.node};
    }
    if (near.snake >= 0) {
        if (!mayCross(near, direction)) return false;
        noteCrossing(near, from, to);
    }
    snake_.nodes.push_back(to);
    // A lastCrossing_ of 0 means none yet. After a crossing the open end stays put until more than
    // TailTip nodes lie beyond it.
    if (near.snake < 0 && (lastCrossing_ == 0 || snake_.size() - lastCrossing_ > TailTip))
        nodesInTheOpen_ = snake_.size();
    return true;
}

Walk::Near Walk::ownBodyNear(Vector2 point) const {
    Near near;
    float least = BodyRoom;
    for (int node = 0; node < snake_.size() - strides(5);) {
        const float distance = length(snake_.at(node) - point);
        if (distance < least) {
            least = distance;
            near = {int(laid_.size()), node};
        }
        // Nodes lie a Stride apart, so from 5.45 away the body needs at least 4 more of its length
        // to come within 1.45, and the nodes between are skipped. At least one step is made, also
        // when the distance is below BodyRoom.
        node += std::max(1, int((distance - BodyRoom) / Stride));
    }
    return near;
}

bool Walk::mayCross(Near near, Vector2 direction) const {
    const LaidSnake& other = snake(near.snake);
    if (&other == &snake_) {
        const auto isClose = [&](const auto& it) { return std::abs(it.node - near.node) <= TailTip; };
        if (near.node < FirstArch || std::ranges::any_of(snake_.crossings, isClose)) return false;
    } else if (near.node < CoveredHead || near.node >= other.size() - TailTip) {
        return false;
    }
    // The first close step comes about a BodyRoom before the middle of the arch, hence the
    // subtraction. A cosine of 0.45 lets angles down to about 63 degrees pass.
    return snake_.size() >= FirstArch - strides(BodyRoom) &&
           std::abs(dot(directionAt(other.nodes, near.node), direction)) <= Squareness;
}

// In a loop the part that is nearer to the head lies on top.
void Walk::noteCrossing(Near near, Vector2 from, Vector2 to) {
    const LaidSnake& other = snake(near.snake);
    const Vector2 across = leftOf(directionAt(other.nodes, near.node));
    const float before = dot(from - other.at(near.node), across),
                after = dot(to - other.at(near.node), across);
    if ((before < 0) == (after < 0)) return;
    // The new node isn't added yet, so size() is the index it will get. With 40 nodes, distances
    // of -0.1 and 0.3 give 39, the node stepped from; -0.3 and 0.1 give 40.
    lastCrossing_ = snake_.size() - (std::abs(before) < std::abs(after));
    if (&other == &snake_)
        snake_.crossings.push_back({near.node, near.snake, lastCrossing_});
    else
        snake_.crossings.push_back({lastCrossing_, near.snake, near.node});
}
