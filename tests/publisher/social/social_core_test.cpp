/*
 * Checks how social data is read, cached and kept offline, all without a server. Fetches are
 * handed to the test, which answers them by hand when it likes, and a stepped clock decides when
 * cached data is too old. The last two tests change the clock and the preferences that the whole
 * process shares, and put them back at their end.
 */
#include "engine/base/preferences.h"
#include "publisher/social/core/caching_system.h"
#include "publisher/social/core/request.h"
#include "publisher/social/core/social.h"
#include "publisher/social/team/team_service.h"
#include "publisher/social/tournament/offline_scores.h"

using namespace VimbelSocial;
using testing::ElementsAre;

TEST(SocialWire, ReadsWhatServersWriteDifferently) {
    EXPECT_EQ(parseWireAs<PlayerInfo>(R"({"level": 7})")->Level, "7");
    EXPECT_EQ(parseWireAs<TournamentPlayerInfo>(R"({"level": "7"})")->Level, 7);
    // Where both are present, "id" wins over "tournament_id".
    EXPECT_EQ(parseWireAs<RunId>(R"({"tournament_id": 1, "id": 7, "schedule_id": 3})"), (RunId{7, 3}));
    // This is 2^53 + 1, which a double can not hold, so the number must not take a detour through
    // one. The score below is 2^32 and must be refused rather than cut down.
    EXPECT_EQ(parseWireAs<Objective>(R"({"goal": 9007199254740993})")->Goal, 9007199254740993);
    EXPECT_THROW(parseWireAs<BoardPlayer>(R"({"score": 4294967296})"), JsonError);
    EXPECT_EQ(GetTournamentErrorResponse("null").Message, "Error code is null");
    EXPECT_EQ(GetTournamentErrorResponse("<html>").ErrorCode, -1);
    // The limit counts characters, not bytes: six are too many, so two stay and the three dots
    // make up the five.
    EXPECT_EQ(shortened("ääääää", 5), "ää...");
    EXPECT_EQ(shortened("äääää", 5), "äääää");
    EXPECT_EQ(escapedForUrl("a-b:c/../d?e&f ä"), "a-b:c%2F..%2Fd%3Fe%26f%20%C3%A4");
}

TEST(SocialWire, RefusesAFloodOfRecordsButNotOfBracesInAText) {
    std::string flood;
    for (int i = 0; i < 10'001; ++i) flood += "{},";
    EXPECT_THROW(parseWire("[" + flood + "{}]"), JsonError);
    // The text starts with an escaped quote. Whoever took it for the end of the text would count
    // the braces after it as records.
    EXPECT_EQ(parseWire(R"(["\")" + flood + R"("])").size(), 1u);
}

TEST(SocialCore, WithoutThePublishersCoreARequestIsAnErrorToCatch) {
    EXPECT_THROW(Social::Instance().Init({}), std::runtime_error);
    // The failure rests in the task and is thrown when its result is asked for.
    EXPECT_THROW(TeamService::LeaveTeamAsync().result(), TeamOperationException);
    EXPECT_EQ(TeamManager::GetTeam("7").result()->capacity, 50);
}

TEST(SocialCache, CallersShareAFetchAndMayAskAgainFromTheirCallbacks) {
    using Cache = GenericCachingSystem<int>;
    const auto clock = std::make_shared<SteppedClock>(DateTime(2026, 3, 2));
    Clock::source(clock);
    std::vector<std::pair<Cache::Response, ErrorCallback>> fetches;
    const auto cache = std::make_shared<Cache>(
        [&](auto onData, auto onError) { fetches.emplace_back(onData, onError); }, 30);
    std::string heard;
    const auto noting = [&](char name) { return [&heard, name](const auto&) { heard += name; }; };

    cache->GetData(noting('a'), [&](const std::string&) { cache->GetData(noting('c'), {}); });
    cache->GetData(noting('b'), noting('!'));
    ASSERT_EQ(fetches.size(), 1u);
    // Called through a copy, because the callback starts another fetch, and the growing list may
    // move the original while it runs.
    ErrorCallback(fetches[0].second)("down");
    ASSERT_EQ(fetches.size(), 2u);
    // The failure told just the caller that had started the fetch. The first two stay in line and
    // get this data before the third.
    fetches[1].first(std::make_shared<int>(5));
    // Data that is exactly 30 seconds old still counts as fresh, so no third fetch starts. One
    // second later it does.
    clock->frameTook(30);
    cache->GetData(noting('d'), {});
    EXPECT_EQ(heard, "abcd");

    clock->frameTook(1);
    // Clearing the cache in the middle of the delivery must not cost the next caller its data.
    cache->GetData([&](const auto&) { cache->ClearCache(); }, {});
    cache->GetData(noting('e'), {});
    fetches.at(2).first(std::make_shared<int>(6));
    EXPECT_EQ(heard, "abcde");
    Clock::source(nullptr);
}

TEST(OfflineScores, ADamagedIndexCostsItsOwnEntriesAlone) {
    Preferences::setText("Coins", "500");
    // One key belongs to somebody else, one lacks its second number and one has a letter in place
    // of a number. All three leave the index, but the foreign value itself stays.
    Preferences::setText("OfflineScores_KeyIndex",
                         R"(["Coins", "OfflineScores_Tournament_12", "OfflineScores_Tournament_x_1"])");
    SaveOfflineScore({12, 3}, 5);
    EXPECT_THAT(GetAllOfflineScoreTournaments(), ElementsAre(RunId{12, 3}));
    EXPECT_EQ(Preferences::getText("OfflineScores_KeyIndex"), R"(["OfflineScores_Tournament_12_3"])");
    EXPECT_EQ(Preferences::getText("Coins"), "500");
    CleanupAllOfflineScores();
    EXPECT_FALSE(Preferences::has("OfflineScores_Tournament_12_3"));
    Preferences::removeAll();
}
