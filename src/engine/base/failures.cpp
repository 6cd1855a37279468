#include "engine/base/failures.h"

#include <map>
#include <utility>
#include <vector>

#include "engine/base/inbox.h"

namespace {

constexpr int MostAlike = 10;  // in a run

// Of the main thread.
struct State {
    std::function<void(const std::string&)> hear;
    std::vector<std::string> unheard;
    std::map<std::string, int> counts;
};

State& state() {
    static State& instance = *new State;  // some fail while the program ends
    return instance;
}

}  // namespace

void Failures::report(const std::string& text) {
    onMainThread([text] {
        if (++state().counts[text] > MostAlike) return;
        if (state().hear)
            state().hear(text);
        else
            state().unheard.push_back(text);
    });
}

void Failures::heardBy(std::function<void(const std::string&)> hear) {
    state().hear = std::move(hear);
    for (const std::string& text : std::exchange(state().unheard, {})) state().hear(text);
}
