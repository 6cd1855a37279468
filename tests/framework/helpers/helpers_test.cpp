/*
 * Checks the small helpers that the rest of the framework calculates with: rounding, directions,
 * plane geometry, collections, random picks, texts, queries and lookups. The tests are independent
 * of each other and mostly pin the edges, such as ties, empty input, zero lengths and repeated
 * keys. Two things reach beyond a single call: the random picks use a generator with a fixed seed,
 * and the time units are shared and must be put back.
 */
#include "framework/helpers/collections.h"
#include "framework/helpers/geometry.h"
#include "framework/helpers/lookups.h"
#include "framework/helpers/random_service.h"
#include "framework/helpers/text_helpers.h"
#include "framework/helpers/time_helpers.h"
#include "framework/helpers/web_request.h"
#include "framework/reports/analytics_parameters.h"

using testing::ElementsAre;
using testing::Pair;
using Way = CardinalDirection;

TEST(Numbers, HalvesGoToTheEvenNeighbour) {
    EXPECT_EQ(RoundToInt(Vector2{2.5f, 3.5f}), (Vector2Int{2, 4}));
    // 7.5 / 5 = 1.5 and 12.5 / 5 = 2.5 both round to the even 2, so both give 10.
    EXPECT_EQ(RoundToStep(7.5, 5), RoundToStep(12.5, 5));
    const struct {
        double value;
        int digits;
        double rounded;
    } cases[] = {{123456, 2, 120000}, {0.0345, 1, 0.03}, {25, 1, 20}, {-987, 2, -990}, {0, 0, 0}};
    for (const auto& [value, digits, rounded] : cases)
        EXPECT_DOUBLE_EQ(RoundToSignificantDigits(value, digits), rounded);
    EXPECT_THROW(RoundToSignificantDigits(5, 0), std::invalid_argument);
}

TEST(Numbers, FactorsSurviveEmptyWays) {
    // An empty way gives 1 when its start is left out and 0 when the start is passed.
    EXPECT_EQ(GetNormalizedFactor(0, 0), 1);
    EXPECT_EQ(GetNormalizedFactor(7, 5), 1);
    EXPECT_EQ(GetNormalizedFactor(-3, 5), 0);
    EXPECT_EQ(GetNormalizedFactor(3, 3, 3), 0);
    EXPECT_TRUE(IsApproximately(1, 1.0000005));
    // The tolerance shrinks with the numbers: 1e-10 is no match for 0, though the accepted
    // difference above is far larger.
    EXPECT_FALSE(IsApproximately(1e-10, 0));
}

TEST(Directions, TurnAndComeFromSteps) {
    // Six quarter turns are one full turn and two more.
    EXPECT_EQ(RotateCcw(Way::Up, 6), Way::Down);
    EXPECT_EQ(SubtractDirection(Way::Right, Way::Up), Way::Down);
    const struct {
        Vector2Int step;
        // The first result follows the longer axis and goes up or down on a tie. The second goes
        // sideways as soon as x is not 0, so {-3, 7} gives Up and Left. No step at all counts as
        // Down in both.
        Way rounded, sidewaysFirst;
    } cases[] = {{{0, 0}, Way::Down, Way::Down},
                 {{-3, 7}, Way::Up, Way::Left},
                 {{1, 1}, Way::Up, Way::Right},
                 {{-2, 1}, Way::Left, Way::Left},
                 {{0, 2}, Way::Up, Way::Up}};
    for (const auto& [step, rounded, sidewaysFirst] : cases) {
        EXPECT_EQ(RoundToDirection(step), rounded);
        EXPECT_EQ(ToCardinalDirection(step), sidewaysFirst);
    }
    // Right is the direction that leaves a vector unturned, so Down is a quarter turn clockwise:
    // (x, y) becomes (y, -x).
    EXPECT_EQ(RotateByDirection(Vector2Int{2, 1}, Way::Down), (Vector2Int{1, -2}));
    EXPECT_THAT(OrderByDirection({{0, 0}, {3, 1}, {3, 5}}, Way::Right),
                ElementsAre(Vector2Int{3, 1}, Vector2Int{3, 5}, Vector2Int{0, 0}));
    EXPECT_THROW(GetAngle(Way(4)), std::out_of_range);
}

TEST(Geometry, OfPoints) {
    // The goal is 5 away, so a step of 2 covers two fifths of it and y is 4 * 2 / 5 = 1.6. A step
    // of 9 stops at the goal.
    EXPECT_NEAR(MoveTowards(Vector2{}, {3, 4}, 2).y, 1.6f, 1e-6);
    EXPECT_EQ(MoveTowards(Vector2{}, {3, 4}, 9), (Vector2{3, 4}));
    // The line goes on beyond the point that gives its direction, and the second value is the
    // distance along it, not the distance of 4 to the line. Without a direction the start is
    // returned.
    EXPECT_THAT(FindClosestPointOnLine(Vector2{3, 4}, {}, {2, 0}), Pair(Vector2{3, 0}, 3));
    EXPECT_THAT(FindClosestPointOnLine(Vector2{3, 4}, {}, {}), Pair(Vector2{}, 0));
    EXPECT_NEAR(Rotate({1, 0}, 90).y, 1, 1e-6);
    const std::vector<Vector2> points{{0, 0}, {3, 4}, {3, -1}};
    EXPECT_EQ(GetTotalDistance(points), 10);
    // This is the mean of the points, (0 + 3 + 3) / 3 = 2, while the middle of their bounds would
    // be 1.5.
    EXPECT_EQ(GetCenter(points), (Vector2{2, 1}));
    EXPECT_EQ(GetBounds(points), (Rect{0, -1, 3, 5}));
    // Both candidates are 1 away, and the first one wins.
    EXPECT_EQ(GetClosestElementToPosition<Vector2Int>({{1, 0}, {-1, 0}}, {}), (Vector2Int{1, 0}));
}

TEST(Geometry, OfRectanglesAndCells) {
    // Rectangles that merely touch have no intersection.
    EXPECT_EQ(intersection({0, 0, 2, 2}, {2, 0, 2, 2}), std::nullopt);
    EXPECT_EQ(intersection({0, 0, 2, 2}, {1, 1, 2, 2}), (Rect{1, 1, 1, 1}));
    EXPECT_EQ(Scale({0, 0, 10, 10}, {2, 2}), (Rect{-5, -5, 20, 20}));
    // The gaps are 5 - 2 = 3 sideways and 4 downwards, which makes 5.
    EXPECT_EQ(DistanceTo({0, 0, 2, 2}, {5, -4}), 5);
    EXPECT_EQ(Encapsulate({0, 0, 2, 2}, {5, -1}), (RectInt{0, -1, 5, 3}));
    // The middle of the left edge is (0, 1.5), and a distance of 1 moves it outwards.
    EXPECT_EQ(GetPositionInDirection({0, 0, 4, 3}, Way::Left, 1), (Vector2{-1, 1.5f}));
    // A negative width runs back from x = 2, so the cells are those of x = 0 and 1, listed row by
    // row.
    EXPECT_THAT(GetPositionsWithin({2, 0, -2, 2}),
                ElementsAre(Vector2Int{0, 0}, Vector2Int{1, 0}, Vector2Int{0, 1}, Vector2Int{1, 1}));
}

TEST(Collections, AreDealtThinnedOutAndSteppedThrough) {
    const std::vector<int> seven{0, 1, 2, 3, 4, 5, 6};
    // The entries are dealt out in turn like cards, so the first group gets the one left over.
    EXPECT_THAT(Split(seven, 3), ElementsAre(ElementsAre(0, 3, 6), ElementsAre(1, 4), ElementsAre(2, 5)));
    EXPECT_EQ(Split(seven, 0).size(), 7u);
    // The first entry of each key stays: 0 to 2 have the key 0, 3 to 5 the key 1, and 6 the key 2.
    EXPECT_THAT(Distinct(seven, [](int n) { return n / 3; }), ElementsAre(0, 3, 6));
    using Map = std::map<int, int>;
    EXPECT_EQ(Combine(Map{{1, 1}}, Map{{2, 2}}).size(), 2u);
    EXPECT_THROW(Combine(Map{{1, 1}}, Map{{1, 2}}), std::invalid_argument);
    EXPECT_EQ(nextValue(Way::Down), Way::Right);
    EXPECT_EQ(nextValue(Way::Down, 1, false), Way::Down);
    EXPECT_EQ(previousValue(Way::Right), Way::Down);
    // C has no number and follows B with 5. The result is in order of value, not of writing.
    EXPECT_THAT(enumValues("B = 4, C, A = 1"), ElementsAre(1, 4, 5));
}

TEST(RandomPicks, FollowTheirWeightsAndNeverRepeat) {
    Random random(7);
    const std::vector<float> weights{1, 0, 3}, weightless{0, 0}, none;
    int heavy = 0;
    for (int i = 0; i < 4000; ++i) {
        const float drawn = TakeRandomByWeight(weights, std::identity(), random);
        ASSERT_NE(drawn, 0);
        heavy += drawn == 3;
    }
    // The weight 3 out of 4 should win 3000 of 4000 draws. The standard deviation is about 27,
    // which leaves plenty of room within 100.
    EXPECT_NEAR(heavy, 3000, 100);
    EXPECT_EQ(GetWeightedRandom(weightless, std::identity(), random), &weightless[0]);
    EXPECT_EQ(GetWeightedRandom(none, std::identity(), random), nullptr);
    // Asking for more than there is gives each entry once.
    EXPECT_THAT(TakeRandom(weights, 5, random), testing::UnorderedElementsAre(0, 1, 3));
    EXPECT_EQ(TakeRandom(weights, 2, random).size(), 2u);
}

TEST(Texts, NamesColoursAndTimes) {
    for (const auto& [camel, plain] : {std::pair{"PlayerLevelUp", "player_level_up"},
                                       {"my_Value", "my_value"},
                                       {"ABC", "a_b_c"},
                                       {"Level Up", "level up"},
                                       {"", ""}})
        EXPECT_EQ(CamelCaseToUnderscoreCase(camel), plain);
    EXPECT_EQ(Colorize("Go", TextColors::Gray), "<color=#808080>Go</color>");
    // The second argument is a set of characters, not a word, so "c", "a" and "b" go in any order.
    EXPECT_EQ(TrimEnd(TrimStart("cabXa", "abc"), "abc"), "X");
    // 93909 = 86400 + 2 * 3600 + 5 * 60 + 9. Units before the first one that counts are left out,
    // later ones stay even at zero.
    for (const auto& [seconds, text] :
         {std::pair{93909, "1d 02h 05m 09s"}, {3600, "01h 00m 00s"}, {45, "45s"}, {0, "0s"}})
        EXPECT_EQ(ToStringRelevantDHMS(TimeSpan::ofSeconds(seconds)), text);
    timeUnits({"日", "時間", "分", "秒"});
    EXPECT_EQ(ToStringRelevantDHMS(TimeSpan::ofSeconds(93909)), "1日 02時間 05分 09秒");
    // The units are shared by the program, so the usual ones are put back for the tests that
    // follow.
    timeUnits({"d", "h", "m", "s"});
    EXPECT_EQ(ToJoinString({{"details", "main"}, {"level", 3}, {"share", 1.5}}),
              "details: main, level: 3, share: 1.5");
    // The day is dropped here and not added to the hours.
    EXPECT_EQ(ToStringHMS(TimeSpan::ofSeconds(93909)), "02:05:09");
}

TEST(Queries, KeepEachValueToItsName) {
    // An entry needs exactly one equals sign, so "b" and "c=x=y" are left out. The part after #
    // does not belong to the query, and a percent sign without digits stands for itself.
    EXPECT_THAT(ParseQueryString("https://host/?a=1&b&c=x=y&d=%20&e=5%#f=6"),
                ElementsAre(Pair("a", "1"), Pair("d", " "), Pair("e", "5%")));
    // Unless the & in the value is escaped, reading it back would give a second entry named admin.
    const Query sly{{"name", "ü&admin=1"}};
    EXPECT_EQ(ParseQueryString(toQueryString(sly)), sly);
    EXPECT_THROW(ParseQueryString("a=1&a=2"), std::invalid_argument);
}

TEST(Lookups, AKeyStandsOnce) {
    using Prices = SerializedDictionary<std::string, int>;
    const Prices prices{{"A", 1}, {"B", 2}};
    Json written = write(fieldType<Prices>(), &prices);
    EXPECT_EQ(Prices::fromJson(written), prices);
    // Adding a pair to the written list makes a repeated key, which a dictionary in memory could
    // not hold.
    written.append(Json::object({{"Key", "A"}, {"Value", 3}}));
    EXPECT_THROW(Prices::fromJson(written), JsonError);

    // The plain pairs still take the repeated key, so it can be found by position, and the first
    // of its values is kept.
    Prices::Pairs pairs = Prices::pairsOf(written);
    EXPECT_THAT(GetOccurences(pairs), ElementsAre(Pair("A", ElementsAre(0, 2)), Pair("B", ElementsAre(1))));
    RemoveDuplicates(pairs);
    EXPECT_THAT(pairs, ElementsAre(Pair("A", 1), Pair("B", 2)));
}

TEST(Lookups, AClassTakesItsOwnValueOrThatOfABase) {
    struct Reward : Record {};
    struct Coins : Reward {};
    struct Skin : Reward {};
    ByAssignableTypeStore<std::string> handlers;
    handlers.set<Reward>("any");
    handlers.set<Coins>("coins");
    EXPECT_EQ(*handlers.TryGet(Coins()), "coins");
    EXPECT_EQ(*handlers.TryGet(Skin()), "any");
    // The search goes from a class up to its bases. Record is above Reward, so no handler fits it.
    EXPECT_EQ(handlers.TryGet(Record()), nullptr);
}
