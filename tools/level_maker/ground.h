// A board before any snake lies on it: its outline, and the tubes, traps and propellers that stand there.
//
// These get their room first, so they stand in the thick of things and never touch a snake that rests. Snakes
// may pass them on their way out: through a tube from either end, across a trap's lane, and beside a
// propeller's hub.
#pragma once

#include <optional>

#include "engine/base/random.h"
#include "recipe.h"
#include "step.h"

class Ground {
public:
    struct Fixture {
        enum Kind { Tube, Trap, Propeller } kind;
        std::vector<Step> nodes;  // from end to end; of a propeller its hub
    };
    struct Way {
        std::vector<Step> nodes;  // until the board is left
        std::vector<int> meets;   // the fixtures that carry or threaten whoever takes it
    };

    Ground(const Recipe& recipe, Random& random);

    bool isComplete() const { return isComplete_; }
    const std::vector<Fixture>& fixtures() const { return fixtures_; }

    int size() const { return int(places_.size()); }
    int indexOf(Step at) const;  // −1 outside the lattice
    bool mayHoldBody(Step at) const { return indexOf(at) >= 0 && place(at).use == Use::Open; }
    int room() const;  // for bodies
    // None where a fixture stands in it for good, or begins right before the head.
    std::optional<Way> wayOut(Step head, Step ahead) const;

private:
    enum class Use { Open, Clear, Solid };
    struct Place {
        Use use = Use::Open;
        int fixture = -1;
    };
    const Place& place(Step at) const { return places_[std::size_t(indexOf(at))]; }
    Place& place(Step at) { return places_[std::size_t(indexOf(at))]; }

    void cutOut(Shape shape);
    void add(Fixture::Kind kind, Random& random);
    bool tryToAdd(const Fixture& fixture);

    int width_, height_, layers_;
    std::vector<Place> places_;
    std::vector<Fixture> fixtures_;
    bool isComplete_ = true;
};
