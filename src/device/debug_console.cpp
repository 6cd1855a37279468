/*
 * Collects log lines from any thread and holds the facts, options and pages that others register.
 * Logged lines wait in `fresh` until step() moves them to `taken`, which the sink never touches;
 * so lines() needs no lock, as long as it is used on the thread that calls step().
 */
#include "device/debug_console.h"

#include <algorithm>
#include <iterator>
#include <limits>
#include <mutex>
#include <stdexcept>

#include "engine/base/format.h"

namespace {

constexpr std::size_t MostLines = 1000;

std::mutex lock;
std::vector<DebugLine> fresh;  // under the lock: any thread may log
std::deque<DebugLine> taken;
std::vector<DebugFact> allFacts;
std::vector<DebugOption> allOptions;
std::map<std::string, DebugConsole::Page> allPages;

// Replaces in place, so an entry that is registered again keeps its position in the list.
template <class Entry>
void put(std::vector<Entry>& entries, Entry entry) {
    const auto known = std::find_if(entries.begin(), entries.end(), [&](const Entry& each) {
        return each.category == entry.category && each.name == entry.name;
    });
    if (known == entries.end())
        entries.push_back(std::move(entry));
    else
        *known = std::move(entry);
}

}  // namespace

void DebugConsole::start() {
    // Being static, the sink is added once, however often start() is called.
    static const int sink = addLogSink([](LogLevel level, std::string_view source, std::string_view text) {
        const std::scoped_lock guard(lock);
        // With a thousand lines waiting, further ones are dropped until the next step().
        if (fresh.size() < MostLines) fresh.push_back({level, std::string(source), std::string(text)});
    });
    (void)sink;
}

void DebugConsole::step() {
    const std::scoped_lock guard(lock);
    std::move(fresh.begin(), fresh.end(), std::back_inserter(taken));
    fresh.clear();
    while (taken.size() > MostLines) taken.pop_front();
}

const std::deque<DebugLine>& DebugConsole::lines() { return taken; }
void DebugConsole::information(std::string category, std::string name, std::string value) {
    put(allFacts, {std::move(category), std::move(name), std::move(value)});
}
const std::vector<DebugFact>& DebugConsole::facts() { return allFacts; }
void DebugConsole::option(DebugOption option) { put(allOptions, std::move(option)); }
const std::vector<DebugOption>& DebugConsole::options() { return allOptions; }
std::int32_t DebugConsole::number(const std::string& typed, std::int32_t least) {
    constexpr std::int32_t Most = std::numeric_limits<std::int32_t>::max() - 1;
    // Parsed as 64 bits, so that a number just past the range, such as 2147483647, is refused by
    // the comparison below. With `least` at 1, "0" is refused there and "abc" for not being a
    // number.
    const std::optional<std::int64_t> number = parseInteger(typed);
    if (!number || *number < least || *number > Most)
        throw std::invalid_argument(
            format("A number from {0} to {1} is needed, not \"{2}\"", least, Most, typed));
    return std::int32_t(*number);
}
void DebugConsole::page(std::string title, Page page) { allPages[std::move(title)] = std::move(page); }
const std::map<std::string, DebugConsole::Page>& DebugConsole::pages() { return allPages; }
