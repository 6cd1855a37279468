// The order of systems, and what running ones may do to it.
#include "ecs/topology_sort.h"
#include "small_context.h"

using testing::ElementsAre;

// Shared by all tests here. Only pass() empties it, so a test that calls the phases directly has
// to clear it first.
static std::vector<std::string> ran;

// One class for each letter, so that orders can name them.
template <class Letter>
struct Step : IExecuteSystem {
    std::function<void()> work;
    void Execute() override {
        // Logged before the work, so that whatever the work sets going comes later in the list.
        ran.emplace_back(className<Letter>());
        if (work) work();
    }
};

// Never defined: Step uses a letter just for its name, and a declaration is enough for that.
struct A;
struct B;
struct C;
struct D;
struct E;
struct P;
struct Q;
struct X;
struct Y;
struct Z;

// Each list is a class of its own because placements such as .in find a feature by its class, not
// by its object.
struct ListRoot : Feature {};
struct ListF : Feature {};
struct ListG : Feature {};
struct ListInner : Feature {};

template <class Letter>
static SystemClass step() {
    return SystemClass::of<Step<Letter>>();
}

static std::vector<std::string> pass(Systems& list) {
    ran.clear();
    list.Execute();
    return ran;
}

// Gives the message of what was thrown, or "none", so a missing exception shows up as a readable
// difference between two texts.
template <class F>
static std::string failure(F&& run) {
    try {
        run();
    } catch (const std::exception& problem) {
        return problem.what();
    }
    return "none";
}

// Left without a definition to show that a class can be named before it is complete. The table of
// orders also uses it as a feature that nobody added.
struct OnlyDeclaredSystem;
namespace Side {
struct Known : IExecuteSystem {
    void Execute() override {}
};
}  // namespace Side

TEST(SystemClass, IsTheNameOfTheType) {
    EXPECT_EQ(SystemClass::of<OnlyDeclaredSystem>(), SystemClass::named("OnlyDeclaredSystem"));
    EXPECT_EQ(Side::Known().systemClass(), SystemClass::of<Side::Known>());
    // The name carries its namespace, so classes of the same name in two namespaces stay apart.
    EXPECT_EQ(Side::Known().systemClass().name(), "Side::Known");
    EXPECT_EQ(Step<A>().systemClass(), step<A>());
    EXPECT_NE(step<A>(), step<B>());
}

TEST(Systems, RunOnceCommittedInTheOrderThatWasAskedFor) {
    // Each case fills two features that stand side by side under one root, f before g. The order
    // is what a pass of the root must run after a commit.
    const struct {
        const char* title;
        std::function<void(Systems& f, Systems& g)> add;
        std::vector<std::string> order;
    } cases[] = {
        {"as added",
         [](Systems& f, Systems&) { f.Add<Step<A>>().Add<Step<B>>().Add<Step<C>>(); },
         {"A", "B", "C"}},
        {"right before another",
         [](Systems& f, Systems&) {
             f.Add<Step<A>>().Add<Step<B>>();
             // Both ask for the place right before B. X goes there first, then Y slips in between
             // X and B, which gives A, X, Y, B.
             f.Insert<Step<X>>({.before = step<B>()}).Insert<Step<Y>>({.before = step<B>()});
             f.Add<Step<C>>();
         },
         {"A", "X", "Y", "B", "C"}},
        {"somewhere after another",
         [](Systems& f, Systems&) {
             // .after sets a lower limit, not a neighbour. X was added behind B and so already
             // follows A; it keeps that place and isn't pulled up next to A.
             f.Add<Step<A>>().Add<Step<B>>().Insert<Step<X>>({.after = step<A>()}).Add<Step<C>>();
         },
         {"A", "B", "X", "C"}},
        {"into another feature",
         [](Systems& f, Systems& g) {
             f.Add<Step<A>>().Add<Step<B>>().Add<Step<C>>();
             f.Insert<Step<X>>({.before = step<B>()}).Add<Step<D>>();
             // Added through g but run as a part of f. It lands behind D, since D was added to f
             // earlier and also follows C.
             g.Insert<Step<Y>>({.in = SystemClass::of<ListF>(), .after = step<C>()});
         },
         {"A", "X", "B", "C", "D", "Y"}},
        {"into another feature, before its last",
         [](Systems& f, Systems& g) {
             f.Add<Step<A>>().Add<Step<B>>();
             g.Insert<Step<Y>>({.in = SystemClass::of<ListF>(), .before = step<B>()});
         },
         {"A", "Y", "B"}},
        {"next to someone who isn't there",
         [](Systems& f, Systems&) { f.Add<Step<A>>().Insert<Step<X>>({.before = step<Z>()}); },
         {"A", "X"}},
        {"into a feature that isn't there",
         [](Systems& f, Systems&) {
             // A system meant for a missing feature is left out without an error, whereas one that
             // names a missing neighbour, as in the case above, runs in its own list.
             f.Add<Step<A>>().Insert<Step<X>>({.in = SystemClass::of<OnlyDeclaredSystem>()});
         },
         {"A"}},
    };
    for (const auto& each : cases) {
        ListRoot root;
        auto f = std::make_shared<ListF>();
        auto g = std::make_shared<ListG>();
        each.add(*f, *g);
        root.Add(f).Add(g);
        EXPECT_THAT(pass(root), ElementsAre()) << "nothing runs before a commit";
        // The second commit has nothing new to place and must neither move nor double what the
        // first one placed.
        for (int commits = 0; commits < 2; ++commits) {
            root.CommitChanges();
            EXPECT_EQ(pass(root), each.order) << each.title;
        }
    }
}

TEST(Systems, AWrongOrderChangesNothing) {
    ListRoot root;
    auto f = std::make_shared<ListF>();
    f->Add<Step<A>>().Add<Step<B>>();
    root.Add(f).Add<Step<C>>().CommitChanges();

    // X asks to follow B and to precede A, while A was added before B, so no order can satisfy all
    // three.
    f->Insert<Step<X>>({.after = step<B>(), .before = step<A>()});
    // A valid wish in the same commit. It must not get through alone: the pass below shows neither
    // X nor Y.
    root.Insert<Step<Y>>({.before = step<C>()});
    EXPECT_THROW(root.CommitChanges(), RecursiveDependencyException);
    EXPECT_THAT(pass(root), ElementsAre("A", "B", "C"));

    ListG other;
    // Two objects of one class count as the same system, and the commit is what notices, not Add.
    other.Add<Step<A>>().Add<Step<B>>().Add<Step<A>>();
    EXPECT_EQ(failure([&] { other.CommitChanges(); }),
              "System Step<A> has been added twice\nDon't add the same system twice.");
    EXPECT_EQ(failure([&] { other.Add(nullptr); }),
              "Null reference sent to ListG::Add\nCheck for Null reference before adding systems");
    EXPECT_EQ(failure([&] { other.Remove(f.get()); }),
              "There is no system ListF in ListG,\nWhen removing system be sure that it exists");
    // Unlike Add, Remove accepts null; an exception here would end the test as a failure.
    other.Remove(nullptr);
}

// A feature goes and comes back as a new object; what others placed into it moves along.
TEST(Systems, FeaturesComeAndGo) {
    ListRoot root;
    auto g = std::make_shared<ListG>();
    // Placed by class, so X finds its way into each new ListF object that the rounds below create.
    g->Insert<Step<X>>({.in = SystemClass::of<ListF>(), .before = step<A>()});
    root.Add<Step<P>>();
    for (int round = 0; round < 3; ++round) {
        auto f = std::make_shared<ListF>();
        // The opposite direction: f places Z into the root that holds it. Z belongs to f and has
        // to leave with it.
        f->Add<Step<A>>().Insert<Step<Z>>({.in = SystemClass::of<ListRoot>(), .before = step<P>()});
        root.Add(f);
        // In the first round Q and g are added behind f. Later f returns behind them, so its X and
        // A move from before Q to after it.
        if (round == 0) root.Add<Step<Q>>().Add(g);
        root.CommitChanges();
        if (round == 0)
            EXPECT_THAT(pass(root), ElementsAre("Z", "P", "X", "A", "Q"));
        else
            EXPECT_THAT(pass(root), ElementsAre("Z", "P", "Q", "X", "A"));
        root.Remove(f.get());
        root.CommitChanges();
        // Z went with its owner f. X still belongs to g but has no feature to stand in, so it
        // waits for the next round.
        EXPECT_THAT(pass(root), ElementsAre("P", "Q"));
    }
}

TEST(Systems, APassGoesOnInTheOrderThatAMemberCommits) {
    ListRoot root;
    auto barrier = std::make_shared<ListInner>();
    auto starter = std::make_shared<Step<A>>();
    auto mode = std::make_shared<ListF>();
    // Tells whether the list still exists without keeping it alive.
    const std::weak_ptr<ListF> modeIsThere = mode;
    mode->Add<Step<X>>().Add(std::make_shared<Step<Y>>());
    barrier->Add(starter).Add<Step<B>>();
    root.Add(barrier).Add<Step<C>>().CommitChanges();

    // Runs in the middle of a pass over barrier. The pass must pick up the new order behind A,
    // neither running A again nor leaving out what was added.
    starter->work = [&] { barrier->Add(mode).CommitChanges(); };
    EXPECT_THAT(pass(root), ElementsAre("A", "B", "X", "Y", "C"));
    // A system may end the very list that runs it. That list finishes its pass and is gone after it.
    auto ender = std::make_shared<Step<E>>();
    // Gives up both the barrier's hold on mode and the test's own. What keeps the list alive from
    // here to the end of its pass is the pass itself, so X and Y still run after E.
    ender->work = [&] {
        barrier->Remove(mode.get());
        mode.reset();
        barrier->CommitChanges();
        EXPECT_FALSE(modeIsThere.expired());
    };
    // Must be cleared before the next pass, or A would add mode a second time.
    starter->work = nullptr;
    mode->Insert(ender, {.before = step<X>()});
    ender.reset();
    // Committing the root reaches mode two levels down, where E is waiting to be placed.
    root.CommitChanges();
    EXPECT_THAT(pass(root), ElementsAre("A", "B", "E", "X", "Y", "C"));
    EXPECT_TRUE(modeIsThere.expired());
    // The removal that E committed shows from the next pass on.
    EXPECT_THAT(pass(root), ElementsAre("A", "B", "C"));
}

TEST(Systems, RunEachPhaseForThoseWhoTakePart) {
    struct Everything : IInitializeSystem, IExecuteSystem, ICleanupSystem, ITearDownSystem {
        void Initialize() override { ran.push_back("initialize"); }
        void Execute() override { ran.push_back("execute"); }
        void Cleanup() override { ran.push_back("cleanup"); }
        void TearDown() override { ran.push_back("tear down"); }
    };
    struct Sweeper : ICleanupSystem {
        void Cleanup() override { ran.push_back("sweep"); }
    };
    ListRoot root;
    auto inner = std::make_shared<ListInner>();
    inner->Add<Everything>();
    root.Add(inner).Add<Sweeper>().CommitChanges();
    // No pass() is used here, so names left by earlier tests have to be cleared by hand.
    ran.clear();
    root.Initialize();
    root.Execute();
    // Both clean up in the order of the lists: the inner feature comes first, then Sweeper. The
    // other phases skip Sweeper, which doesn't take part in them.
    root.Cleanup();
    root.TearDown();
    EXPECT_THAT(ran, ElementsAre("initialize", "execute", "cleanup", "sweep", "tear down"));
}

TEST(Systems, SwitchReactiveSystemsAnywhereBelow) {
    struct Watching final : UnfilteredReactiveSystem<Pebble> {
        explicit Watching(Beach& beach) : UnfilteredReactiveSystem(beach, {PebbleMatcher::Color().Added()}) {}
        void Trigger() override { ran.push_back("change"); }
    };
    // Declared before the lists, so it outlives the system that refers to it.
    Beach beach;
    ListRoot root;
    auto f = std::make_shared<ListF>();
    auto inner = std::make_shared<ListInner>();
    inner->Add<Watching>(beach);
    f->Add(inner);
    root.Add(f).CommitChanges();

    beach.add(1);
    // Drops the waiting change, but the system keeps listening.
    root.ClearReactiveSystems();
    EXPECT_THAT(pass(root), ElementsAre());
    root.DeactivateReactiveSystems();
    // Made while nobody listens, so activating again doesn't bring it back.
    beach.add(2);
    root.ActivateReactiveSystems();
    EXPECT_THAT(pass(root), ElementsAre());
    beach.add(3);
    EXPECT_THAT(pass(root), ElementsAre("change"));
}

TEST(TopologySort, PlacesDependenciesFirst) {
    using Wishes = std::map<std::string, std::vector<std::string>>;
    // The wishes are taken by value because looking up an item without any adds an empty entry.
    // The second function gives the text for an item that the recursion message prints.
    const auto order = [](const std::vector<std::string>& items, Wishes wishes, bool includeDependencies) {
        return TopologySort::GetOrder(
            items, [&](const std::string& item) { return wishes[item]; },
            [](const std::string& item) { return item; }, includeDependencies);
    };
    EXPECT_THAT(order({"A", "B", "C"}, {}, true), ElementsAre("A", "B", "C"));
    // C is asked for twice yet placed once, ahead of A; B keeps its place behind.
    EXPECT_THAT(order({"A", "B", "C"}, {{"A", {"C", "C"}}}, true), ElementsAre("C", "A", "B"));
    // X isn't among the items. It is brought in because a dependency of B was asked for, while the
    // next case leaves it out.
    EXPECT_THAT(order({"A", "B"}, {{"B", {"X"}}}, true), ElementsAre("A", "X", "B"));
    EXPECT_THAT(order({"A", "B"}, {{"B", {"X"}}, {"X", {"A"}}}, false), ElementsAre("A", "B"));
    // A needs B, B needs C and C needs A. The stack is printed from the newest entry back, hence
    // A, C, B, A, with the repeated item marked at both ends.
    EXPECT_EQ(failure([&] { order({"A", "B", "C"}, {{"A", {"B"}}, {"B", {"C"}}, {"C", {"A"}}}, true); }),
              "Dependency Recursion found: A \n\nStack:\nA <<< \n ↳ C\n  ↳ B\n   ↳ A <<<");
}
