/*
 * Draws invented names from the RivalNames asset. Both generators end in drawName and differ in
 * whether handles may come up and where the random numbers come from: the league's caller can pass
 * a seeded generator and get the same name again, while NameGenerator uses the game's shared one.
 */
#include "features/meta/league/rival_names.h"

#include "framework/helpers/assets.h"

std::vector<std::string> RivalNames::faults() const {
    std::vector<std::string> faults;
    if (Female.empty() || Male.empty()) faults.push_back("A list of given names is empty");
    // drawName indexes Handles by this count, so it must not exceed the list. An empty list of
    // handles is allowed.
    if (MaleHandles < 0 || MaleHandles > std::ssize(Handles))
        faults.push_back("MaleHandles counts handles that aren't there");
    return faults;
}

static std::string drawName(std::int32_t gender, bool withHandles, Random& random) {
    const auto names = Assets::Load<RivalNames>("RivalNames");
    // A missing or faulty asset gives an empty name.
    if (!names || !names->faults().empty()) return {};
    const bool isMale = gender % 2 == 1;
    const std::vector<std::string>& given = isMale ? names->Male : names->Female;
    const int handles = isMale ? names->MaleHandles : int(names->Handles.size());
    // One draw covers both lists, so each entry is equally likely. With 100 given names and 20
    // handles, index 105 is Handles[5].
    const auto index = std::size_t(random.integer(0, int(given.size()) + (withHandles ? handles : 0)));
    return index < given.size() ? given[index] : names->Handles[index - given.size()];
}

static std::int32_t drawGender(Random& random) { return random.chance(0.5f) ? 0 : 1; }

std::string LeaderboardNameGenerator::GetName(Random& random) { return GetName(drawGender(random), random); }
std::string LeaderboardNameGenerator::GetName(std::int32_t gender, Random& random) {
    return drawName(gender, true, random);
}

std::string NameGenerator::GetName() { return GetName(drawGender(RandomService::Game)); }
std::string NameGenerator::GetName(std::int32_t gender) {
    return drawName(gender, false, RandomService::Game);
}
