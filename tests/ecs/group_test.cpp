// Matchers, the groups that follow them, and the indexes that follow groups.
#include "ecs/entity_index.h"
#include "small_context.h"

using testing::ElementsAre;
using testing::IsEmpty;

// Keeps the order of the list. Every entity in it needs a color, because reading a missing one
// throws.
static std::vector<int> colorsOf(EntityRange<Pebble> pebbles) {
    std::vector<int> colors;
    for (const Pebble& pebble : pebbles) colors.push_back(pebble.color());
    return colors;
}

TEST(Matcher, SaysWhichEntitiesAreMeant) {
    using M = PebbleMatcher;
    Beach beach;
    Pebble& plain = beach.CreateEntity();
    Pebble& colored = beach.add(1);
    Pebble& frozen = beach.add(1);
    frozen.frozen(true);

    // Each case has a matcher, its text and the expected answer for the three entities. Indexes
    // are sorted and doubles dropped, so {2, 0, 2} reads "AllOf(0, 2)"; names appear when the
    // matcher was built from named ones. An empty AllOf asks for nothing and fits every entity,
    // while an empty AnyOf finds nothing to fit and refuses them all.
    const struct {
        Matcher<Pebble> matcher;
        const char* text;
        bool plain, colored, frozen;
    } cases[] = {
        {M::Color(), "AllOf(Color)", false, true, true},
        {M::AllOf(M::Frozen(), M::Color(), M::Frozen()), "AllOf(Color, Frozen)", false, false, true},
        {M::AnyOf(M::Size(), M::Frozen()), "AnyOf(Size, Frozen)", false, false, true},
        {M::AllOf(M::Color()).NoneOf(M::Frozen()), "AllOf(Color).NoneOf(Frozen)", false, true, false},
        {M::AllOf(M::Color()).AnyOf(M::Size(), M::Frozen()), "AllOf(Color).AnyOf(Size, Frozen)", false, false,
         true},
        {M::AllOf({2, 0, 2}), "AllOf(0, 2)", false, false, true},
        {M::AllOf({0}).AnyOf({2, 1}).NoneOf({1}), "AllOf(0).AnyOf(1, 2).NoneOf(1)", false, false, true},
        {M::AllOf(std::initializer_list<int>{}), "AllOf()", true, true, true},
        {M::AnyOf(std::initializer_list<int>{}), "AnyOf()", false, false, false},
    };
    for (const auto& each : cases) {
        EXPECT_EQ(each.matcher.toString(), each.text);
        EXPECT_EQ(each.matcher.Matches(plain), each.plain) << each.text;
        EXPECT_EQ(each.matcher.Matches(colored), each.colored) << each.text;
        EXPECT_EQ(each.matcher.Matches(frozen), each.frozen) << each.text;
    }

    // Matchers are equal by kind and indexes, however they were written, and equal matchers share
    // one group. AllOf and AnyOf of a single index fit the same entities but still have separate
    // groups.
    EXPECT_EQ(&beach.GetGroup(M::AllOf({0, 2})), &beach.GetGroup(M::AllOf(M::Frozen(), M::Color())));
    EXPECT_NE(&beach.GetGroup(M::AllOf({0})), &beach.GetGroup(M::AnyOf({0})));
    // A matcher for two components can't be merged into another one.
    EXPECT_THROW(M::AllOf(M::Color(), M::AllOf({0, 1})), MatcherException);
}

TEST(Group, FollowsItsEntitiesInSlotOrder) {
    Beach beach;
    Pebble& first = beach.add(1);
    beach.add(2);
    auto& group = beach.GetGroup(PebbleMatcher::Color());
    const auto before = group.GetEntities();
    EXPECT_THAT(colorsOf(before), ElementsAre(1, 2));

    beach.add(3);
    // Leaves a hole in the first slot: 1, 2, 3 is read as 2, 3. The 4 then fills that hole and the
    // 5 goes to the end, which gives 4, 2, 3, 5.
    first.Destroy();
    EXPECT_THAT(colorsOf(group.GetEntities()), ElementsAre(2, 3));
    beach.add(4);
    beach.add(5);
    EXPECT_THAT(colorsOf(group.GetEntities()), ElementsAre(4, 2, 3, 5)) << "a newcomer takes the hole";
    EXPECT_EQ(before.size(), 2u) << "a list that was taken stays as it was";

    std::vector<Pebble*> buffer(9);
    // The buffer is cut from nine places to the four members, so no null pointers are left at its
    // end.
    group.GetEntities(buffer);
    EXPECT_EQ(buffer.size(), 4u);
}

TEST(Group, HasOneSingleEntityOrNone) {
    Beach beach;
    EXPECT_EQ(beach.GetSingleEntity(ColorIndex), nullptr);
    Pebble& only = beach.add(1);
    EXPECT_EQ(beach.GetSingleEntity(ColorIndex), &only);
    beach.add(2);
    try {
        // None gives null and one gives that entity, but two are an error. FAIL is reached only if
        // nothing was thrown.
        beach.GetSingleEntity(ColorIndex);
        FAIL();
    } catch (const GroupSingleEntityException& problem) {
        EXPECT_STREQ(problem.what(),
                     "Cannot get the single entity from Group(AllOf(Color))!\nGroup contains 2 entities:\n"
                     "Entity_0(ColorComponent)\nEntity_1(ColorComponent)");
    }
}

TEST(Group, AllKnowOfAChangeBeforeAnyoneHears) {
    Beach beach;
    auto& thawed =
        beach.GetGroup(PebbleMatcher::AllOf(PebbleMatcher::Color()).NoneOf(PebbleMatcher::Frozen()));
    auto& frozen = beach.GetGroup(PebbleMatcher::Frozen());
    std::vector<std::string> heard;
    const auto tell = [&](const char* what) {
        return [&, what](IGroup&, Entity&, int, IComponent&) {
            // Writes both counts at the time of the call, first the thawed and then the frozen.
            heard.push_back(what + std::to_string(thawed.count()) + std::to_string(frozen.count()));
        };
    };
    thawed.OnEntityRemoved += tell("left ");
    frozen.OnEntityAdded += tell("joined ");
    Pebble& pebble = beach.add(1);
    pebble.frozen(true);
    // Freezing moves the entity from one group to the other. Even the first call sees 0 thawed and
    // 1 frozen; if each group were updated only when its turn to tell came, the first call would
    // read "left 00".
    EXPECT_THAT(heard, ElementsAre("left 01", "joined 01"));
}

TEST(Group, TellsAReplacementAsRemovedAddedAndUpdated) {
    Beach beach;
    auto& group = beach.GetGroup(PebbleMatcher::AllOf(PebbleMatcher::Color(), PebbleMatcher::Size()));
    std::vector<std::string> heard;
    const auto value = [](IComponent& component) {
        // A group tells the component that caused the change, which may be the size, so the type
        // has to be checked here.
        const auto* color = dynamic_cast<ColorComponent*>(&component);
        return color ? std::to_string(color->Value) : "another";
    };
    group.OnEntityRemoved +=
        [&](IGroup&, Entity&, int, IComponent& old) { heard.push_back("removed " + value(old)); };
    group.OnEntityAdded +=
        [&](IGroup&, Entity&, int, IComponent& now) { heard.push_back("added " + value(now)); };
    group.OnEntityUpdated += [&](IGroup&, Entity&, int, IComponent& old, IComponent& now) {
        heard.push_back("updated " + value(old) + " to " + value(now));
    };
    Pebble& pebble = beach.add(1);
    pebble.color(2);
    EXPECT_THAT(heard, IsEmpty()) << "not a member yet";
    pebble.size(1);
    pebble.color(3);
    // The entity joins by its size, hence "another". The next color is a replacement within the
    // group: the removal still shows the old 2, then comes the 3, and at last both together. The
    // entity remains a member all the while.
    EXPECT_THAT(heard, ElementsAre("added another", "removed 2", "added 3", "updated 2 to 3"));
}

// --- indexes ---

namespace {

using SingleIndex = PrimaryEntityIndex<Pebble, int>;
using SetIndex = EntityIndex<Pebble, int>;

struct Indexes : testing::Test {
    Beach beach;
    // Allows one entity for each color, where the index below keeps a set of entities for each.
    // The context comes before both, because they are added to it as they are initialized.
    SingleIndex* byColor = add<SingleIndex>("Color", PebbleMatcher::Color());
    SetIndex* thawed =
        add<SetIndex>("Thawed", PebbleMatcher::AllOf(PebbleMatcher::Color()).NoneOf(PebbleMatcher::Frozen()));

    template <class Index, class Get = decltype(keyOf<&ColorComponent::Value>)>
    Index* add(const char* name, const Matcher<Pebble>& matcher, Get getKey = keyOf<&ColorComponent::Value>) {
        beach.AddEntityIndex(
            std::make_unique<Index>(name, beach.GetGroup(matcher), ColorIndex, std::move(getKey)));
        // The cast fits because the index was just stored under this name. A name already in use
        // throws above, so an index of another type is never reached here. The context keeps the
        // ownership.
        return static_cast<Index*>(&beach.GetEntityIndex(name));
    }
};

}  // namespace

TEST_F(Indexes, FollowTheKey) {
    Pebble& pebble = beach.add(1);
    EXPECT_EQ(byColor->GetEntity(1), &pebble);
    // A new color moves the entity to another key: 1 must be empty afterwards in both indexes, not
    // only 2 filled.
    pebble.color(2);
    EXPECT_EQ(byColor->GetEntity(1), nullptr);
    EXPECT_EQ(byColor->GetEntity(2), &pebble);
    EXPECT_EQ(thawed->GetEntities(1).size(), 0u);
    EXPECT_EQ(thawed->GetEntities(2).size(), 1u);

    // The record that comes with this change is the Frozen one and has no color, so the index
    // can't take the key from it but still has to clear key 2.
    pebble.frozen(true);  // leaves by another component than the one with the key
    EXPECT_EQ(thawed->GetEntities(2).size(), 0u);
    pebble.frozen(false);
    EXPECT_EQ(thawed->GetEntities(2).size(), 1u);

    // Destroying what was found doesn't disturb the walk, and nothing stays held.
    for (Pebble& found : thawed->GetEntities(2)) found.Destroy();
    EXPECT_EQ(byColor->GetEntity(2), nullptr);
    EXPECT_EQ(beach.reusableEntitiesCount(), 1);
}

TEST_F(Indexes, ARefusedDuplicateLeavesTheFirstAlone) {
    Pebble& first = beach.add(1);
    Pebble& second = beach.CreateEntity();
    try {
        second.color(1);
        FAIL();
    } catch (const EntityIndexException& problem) {
        EXPECT_STREQ(problem.what(),
                     "Entity for key '1' already exists!\nOnly one entity for a primary key is allowed.");
    }
    EXPECT_EQ(byColor->GetEntity(1), &first);
    // The second entity has the same color but never got the key. Its end must not clear the entry
    // for 1, which belongs to the first.
    second.Destroy();
    EXPECT_EQ(byColor->GetEntity(1), &first);
    first.Destroy();
    EXPECT_EQ(byColor->GetEntity(1), nullptr);
    EXPECT_EQ(beach.retainedEntitiesCount(), 0);
}

TEST_F(Indexes, FindAnEntityUnderEachOfItsKeys) {
    const auto digits = [](const IComponent& record) {
        const int value = static_cast<const ColorComponent&>(record).Value;
        // A color gives two keys: 12 gives 1 and 2, while 22 gives 2 twice and must still count as
        // one entity under that key.
        return std::vector{value / 10, value % 10};
    };
    auto* one = add<SingleIndex>("Digit", PebbleMatcher::AllOf(PebbleMatcher::Color(), PebbleMatcher::Size()),
                                 digits);
    auto* any = add<SetIndex>("Digits", PebbleMatcher::Color(), digits);
    Pebble& first = beach.add(12);
    Pebble& second = beach.add(22);
    // The primary index follows entities with both color and size, so the first enters only now,
    // by a component that isn't the one with the keys. The second never gets a size and so doesn't
    // clash over key 2.
    first.size(1);
    EXPECT_EQ(one->GetEntity(1), &first);
    EXPECT_EQ(one->GetEntity(2), &first);
    EXPECT_EQ(any->GetEntities(1).size(), 1u);
    EXPECT_EQ(any->GetEntities(2).size(), 2u);

    // Has to clear both keys, 1 and 2, in both indexes. A key left behind would lead to a
    // destroyed entity.
    first.Destroy();
    EXPECT_EQ(one->GetEntity(2), nullptr);
    EXPECT_EQ(&any->GetEntities(2).SingleEntity(), &second);
    EXPECT_THROW(any->GetEntities(1).SingleEntity(), SingleEntityException);
    EXPECT_EQ(beach.retainedEntitiesCount(), 0);
}

TEST_F(Indexes, ForgetWhoeverAnEarlierListenerDestroyed) {
    // This group is older than the one that the thawed index follows, so the entity is already
    // destroyed when that index hears of it. The index must neither list it nor hold it, or it
    // would never become reusable.
    beach.GetGroup(PebbleMatcher::Color()).OnEntityAdded +=
        [](IGroup&, Entity& entity, int, IComponent&) { entity.Destroy(); };
    beach.add(1);
    EXPECT_TRUE(thawed->GetEntities(1).empty());
    EXPECT_EQ(beach.reusableEntitiesCount(), 1);
}

TEST_F(Indexes, HaveNamesOfTheirOwn) {
    // The second index is built on its group before its name is refused. It ends with the
    // exception while the group lives on, so nothing may call it afterwards.
    EXPECT_THROW(add<SingleIndex>("Color", PebbleMatcher::Color()),
                 ContextEntityIndexDoesAlreadyExistException);
    EXPECT_THROW(beach.GetEntityIndex("Shape"), ContextEntityIndexDoesNotExistException);
    beach.add(1);  // the refused index hears nothing
}
