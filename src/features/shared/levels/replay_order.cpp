/*
 * Turns a count of played levels into a table row. replayedRow splits the count into a round and a
 * place within it, and replayOrder builds that round's order anew on each call, so nothing needs
 * saving.
 */
#include "features/shared/levels/replay_order.h"

#include <numeric>

#include "engine/base/random.h"
#include "features/shared/settings/level_settings.h"

std::vector<std::int32_t> replayOrder(std::int32_t round, std::int32_t first, std::int32_t count,
                                      bool shuffled) {
    std::vector<std::int32_t> order(std::size_t(count - first));
    std::iota(order.begin(), order.end(), first);
    if (!shuffled) return order;

    // The round is the only seed; drawing from a shared generator would change the order between
    // calls.
    Random random{std::uint64_t(round)};
    const std::int32_t groups = Configs::Level->ShuffleGroups;
    // 50 rows in 8 groups make groups of 6, with a ninth of the last 2. Without groups, or with
    // more groups than rows, the size is 1 and nothing moves.
    const std::size_t groupSize =
        groups > 0 ? std::max<std::size_t>(order.size() / std::size_t(groups), 1) : 1;
    for (std::size_t start = 0; start < order.size(); start += groupSize) {
        std::span group = std::span(order).subspan(start, std::min(groupSize, order.size() - start));
        random.shuffle(group);
    }
    return order;
}

std::int32_t replayedRow(std::int32_t played, std::int32_t first, std::int32_t count, bool shuffled) {
    // An empty table gives row 0 and never reaches the division below.
    if (played < count || count == 0) return std::clamp(played, 0, std::max(count - 1, 0));
    if (first < 0 || first >= count) first = 0;  // when nothing would come again, all does
    // With 50 rows, first 10 and 95 played, since is 45 and length 40: round 2, place 5.
    const std::int32_t since = played - count, length = count - first;
    return replayOrder(since / length + 1, first, count, shuffled)[std::size_t(since % length)];
}
