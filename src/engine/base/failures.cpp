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

// Many name an entity by its number, and list others in further lines.
std::string kindOf(const std::string& text) {
    std::string kind = text.substr(0, text.find('\n'));
    std::erase_if(kind, [](char each) { return each >= '0' && each <= '9'; });
    return kind;
}

}  // namespace

void Failures::report(const std::string& text) {
    onMainThread([text] {
        if (++state().counts[kindOf(text)] > MostAlike) return;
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
