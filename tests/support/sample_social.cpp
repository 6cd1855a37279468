/*
 * Answers the social requests under one path prefix from maps in memory. answer() picks a handler
 * by the first part of the path, finds or creates the calling player, and passes both the player
 * and the body on. A handler returns null for a path it doesn't know and throws a Refusal for a
 * request it won't grant; answer() turns both into JSON errors. Leaderboards, the tournament and
 * honours are shared by all players, without a lock, which relies on handlers running one call at
 * a time.
 */
#include "support/sample_social.h"

#include <algorithm>

static constexpr std::string_view Api = "/proxy/api/v1";
static constexpr int TournamentId = 1, Yesterday = 1, Today = 2, Day = 24 * 3600;

bool SampleSocial::serves(const std::string& path) { return path.starts_with(Api); }

LocalServer::Answer SampleSocial::answer(const LocalServer::Request& request) {
    using Family = Json (SampleSocial::*)(const std::string&, Player&, const Json&);
    static constexpr std::pair<std::string_view, Family> Families[] = {
        {"/player", &SampleSocial::aboutPlayers},           {"/team", &SampleSocial::aboutTeams},
        {"/tournament", &SampleSocial::aboutTournaments},   {"/inbox", &SampleSocial::aboutInbox},
        {"/leaderboard", &SampleSocial::aboutLeaderboards}, {"/honorwall", &SampleSocial::aboutHonors}};
    const auto refuse = [](const Refusal& why) -> LocalServer::Answer {
        return {why.status, Json::object({{"error_code", why.code}, {"msg", why.message}}).text()};
    };
    // Zero means that no request has come yet. The tournament's day counts from here, so this must
    // precede the handlers.
    if (begin_ == 0) begin_ = now();
    const std::string path = request.target.substr(Api.size());
    try {
        const Json body = Json::parse(request.body);
        for (const auto& [name, family] : Families) {
            if (!path.starts_with(name)) continue;
            // The handler gets the path without its family: /player/save arrives as /save.
            // caller() runs first, so even an unknown path within a family creates the player. An
            // empty list isn't null and is sent as an answer.
            const Json result = (this->*family)(path.substr(name.size()), caller(body), body);
            if (!result.isNull()) return {.body = result.text()};
        }
        return refuse({404, 1000, "No such endpoint"});
    } catch (const JsonError& fault) {
        return refuse({400, 1001, fault.what()});
    } catch (const Refusal& refusal) {
        return refuse(refusal);
    }
}

SampleSocial::Player& SampleSocial::caller(const Json& body) {
    const std::string& account = body["user_id"].asText();
    if (account.empty()) throw Refusal{400, 1002, "No user id"};
    // The lookup inserts an empty id for a new pair of account and device, so the size below
    // already counts it and the first player is p1.
    std::string& id = socialIds_[account + "/" + body["idfv"].asText()];
    if (!id.empty()) return players_.at(id);

    const std::string number = std::to_string(socialIds_.size());
    id = "p" + number;
    Player& fresh = players_[id];
    fresh.account = account;
    fresh.profile = Json::object(
        {{"social_id", id}, {"player_name", "Player " + number}, {"country", "US"}, {"server_id", 1}});
    fresh.inbox.push_back(Json::object({{"id", socialIds_.size()},
                                        {"owner_social_id", id},
                                        {"sender_social_id", "system-admin"},
                                        {"metadata", "welcome"}}));
    return fresh;
}

SampleSocial::Player& SampleSocial::player(const std::string& socialId) {
    const auto found = players_.find(socialId);
    if (found == players_.end()) throw Refusal{404, 1003, "No such player"};
    return found->second;
}

Json SampleSocial::recordOf(const Player& player) const {
    Json record = player.profile;
    // teamId is also set while a request waits, so the team shows here before anybody has accepted
    // the player.
    record.set("team", player.teamId.empty() ? Json() : teamRecord(player.teamId));
    return record;
}

Json SampleSocial::aboutPlayers(const std::string& path, Player& me, const Json& body) {
    // In /p3/detail the last slash is at 3, which leaves the two characters p3. A bare /detail
    // looks for a player called "detail" and is refused.
    if (path.ends_with("/detail")) return recordOf(player(path.substr(1, path.rfind('/') - 1)));
    if (path == "/save") {
        // social_id isn't among the fields: id() reads it from the profile, and it must stay equal
        // to the key in players_.
        for (const char* field : {"player_name", "profile_picture", "content", "status", "badge"})
            me.profile.set(field, body[field]);
    }
    return path.empty() || path == "/save" ? recordOf(me) : Json();
}

Json SampleSocial::rowOf(const std::string& socialId, std::int64_t score) {
    Json row = player(socialId).profile;
    row.set("score", score);
    return row;
}

Json SampleSocial::boardOf(const Scores& scores) {
    Json::List rows;
    for (const auto& [id, score] : scores) rows.push_back(rowOf(id, score));
    // Highest score first; equal scores keep the map's order of ids as texts, p10 before p2.
    std::ranges::stable_sort(rows, std::greater(), [](const Json& row) { return row["score"].asInteger(); });
    return rows;
}

Json SampleSocial::aboutLeaderboards(const std::string& path, Player& me, const Json& body) {
    Scores& scores = leaderboards_[body["leaderboard_id"].asInteger()];
    // Merely looking puts the caller on the board with 0, so whoever asks has a row.
    std::int64_t& score = scores[me.id()];
    if (path == "/get_board_ext") {
        const Json records = Json::object({{"next", 0}, {"records", boardOf(scores)}});
        return Json::object({{"country", "US"}, {"global", records}, {"local", records}});
    }
    // With 50 on the board and 20 sent, "incr" makes 70; any other operation makes 20, even though
    // that is lower.
    if (path.ends_with("/score"))
        score = body["score"].asInteger() + (body["operation"].asText() == "incr" ? score : 0);
    else if (path != "/get_user")
        return {};
    return rowOf(me.id(), score);
}

Json SampleSocial::runOf(int schedule) const {
    // With begin_ at 1000000, today runs from 1000000 to 1086400 and yesterday from 913600 to
    // 1000000.
    const std::int64_t start = begin_ + (schedule - Today) * Day;
    return Json::object({{"id", TournamentId},
                         {"schedule_id", schedule},
                         {"start_date", start},
                         {"end_date", start + Day},
                         {"state", now() < start + Day && schedule == Today ? 1 : 2}});
}

Json SampleSocial::aboutTournaments(const std::string& path, Player& me, const Json& body) {
    const auto listing = [&](bool hasRun, int schedule) {
        return Json::object(
            {{"server_time", now()}, {"tournaments", hasRun ? Json::list({runOf(schedule)}) : Json::list()}});
    };
    const bool hasJoined = tournament_.contains(me.id());
    if (path == "/all") return listing(true, Today);
    if (path == "/mine") return listing(hasJoined, Today);
    if (path == "/result") return listing(me.hasResult, Yesterday);
    if (path == "/init") {
        const Json all =
            Json::list({Json::object({{"TournamentData", runOf(Today)}, {"HasJoined", hasJoined}})});
        return Json::object({{"tournaments", all}, {"player_tournaments", hasJoined ? all : Json::list()}});
    }

    if (body["tournament_id"].asInteger() != TournamentId) throw Refusal{404, 4002, "No such tournament"};
    // Any schedule but today's is treated as yesterday's, whose board holds just the caller with
    // 100.
    const bool isToday = body["schedule_id"].asInteger() == Today;
    if (path == "/get_board")
        return Json::object({{"board_players", boardOf(isToday ? tournament_ : Scores{{me.id(), 100}})}});
    if (path == "/list_matches") return isToday ? matches_ : Json::List();
    if (path == "/result/claim") {
        // Today is ruled out first, so a mistaken claim for it doesn't use up the result; the
        // exchange lets the real claim succeed once.
        if (isToday || !std::exchange(me.hasResult, false)) throw Refusal{409, 4010, "Nothing to claim"};
        return Json::object();
    }
    if (!isToday || now() >= begin_ + Day) throw Refusal{409, 4003, "The tournament is over"};
    return aboutRunning(path, me, body);
}

Json SampleSocial::aboutRunning(const std::string& path, Player& me, const Json& body) {
    if (path == "/join") {
        // emplace leaves an existing score alone, so joining twice loses nothing.
        tournament_.emplace(me.id(), 0);
        return Json::object({{"board_players", boardOf(tournament_)}});
    }
    if (!tournament_.contains(me.id())) throw Refusal{403, 4011, "Join first"};
    if (path == "/add_match") {
        Json::List updates = body["score_updates"].items();
        // An unknown player throws here, before the match is stored.
        for (Json& update : updates) update.set("player_info", player(update["social_id"].asText()).profile);
        matches_.push_back(Json::object(
            {{"tournament_id", TournamentId}, {"schedule_id", Today}, {"score_updates", updates}}));
        return Json::object();
    }
    if (path != "/score" && path != "/scores") return {};
    // Both forms are summed: a score of 10 with player scores of 5 and 7 adds 22, all of it to the
    // caller.
    std::int64_t added = body["score"].asInteger();
    for (const Json& each : body["player_scores"].items()) added += each["score"].asInteger();
    tournament_[me.id()] += added;
    return Json::object({{"added_score", added}});
}

Json SampleSocial::aboutInbox(const std::string& path, Player& me, const Json& body) {
    if (path == "/get") return Json::object({{"items", me.inbox}});
    if (path != "/mark_as_read") return {};
    // Reading removes the item, so marking it a second time is refused.
    if (std::erase_if(me.inbox, [&](const Json& item) { return item["id"] == body["id"]; }) == 0)
        throw Refusal{404, 5001, "No such item"};
    return Json::object();
}

Json SampleSocial::aboutHonors(const std::string& path, Player& me, const Json& body) {
    if (path.empty()) return honors_;
    if (path != "/grant") return {};
    // An honour goes to the first who asks; a second grant is refused even to its owner.
    if (std::ranges::any_of(honors_, [&](const Json& honor) { return honor["id"] == body["id"]; }))
        throw Refusal{409, 6001, "Somebody was faster"};
    honors_.push_back(Json::object({{"id", body["id"]},
                                    {"name", "Honour " + body["id"].text()},
                                    {"social_id", me.id()},
                                    {"player_name", me.profile["player_name"]},
                                    {"unlocked_at", now()}}));
    return Json::object();
}
