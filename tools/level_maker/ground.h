// A board before any snake lies on it: its size or its picture, and the tubes, traps and propellers that
// stand there.
//
// These get their room first, so they stand in the thick of things and never touch a snake that rests. Snakes
// may pass them on their way out: through a tube from either end, over the place where a trap rests for the
// shorter time, and beside a propeller's hub, where only one of an arm's four places bars the way. So whoever
// taps on without looking gets through now and then.
#pragma once

#include <optional>

#include "engine/base/random.h"
#include "pictures.h"

class Ground {
public:
    struct Fixture {
        enum Kind { Tube, Trap, Propeller } kind;
        Path path;  // from end to end; of a propeller its hub
    };
    struct Way {
        std::vector<Stretch> stretches;  // until the board is left; a tube lies between two
        std::vector<int> meets;          // the fixtures that carry or threaten whoever takes it

        float distanceTo(Vector2 point) const;
    };
    struct Start {
        Vector2 head, ahead;
    };

    Ground(const Recipe& recipe, Random& random);

    bool isComplete() const { return isComplete_; }
    Vector2 halfSize() const { return halfSize_; }
    const Outline& outline() const { return outline_; }
    const std::vector<Fixture>& fixtures() const { return fixtures_; }

    bool isInside(Vector2 point) const;
    // Around which no body may lie, and how far.
    static std::pair<Path, float> clearingOf(const Fixture& fixture);
    // A head that looks into a fixture's way.
    static Start facing(const Fixture& fixture, Random& random);
    // None where a fixture stands in it for good, or where one couldn't tell whether it does.
    std::optional<Way> wayOut(Start start) const;

private:
    void add(Fixture::Kind kind, Random& random);
    bool hasRoomFor(const Fixture& fixture) const;
    Stretch toTheEdge(Start start) const;
    bool passes(const Stretch& stretch, int fixture, Way& way) const;

    Outline outline_;
    Vector2 halfSize_;
    std::vector<Fixture> fixtures_;
    bool isComplete_ = true;
};
