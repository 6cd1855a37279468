// The sample publisher's teams, and the chat that it relays between their members.
//
// Somebody who asks to join may listen on the team's channel, but hears only the decisions on requests.
#include <algorithm>

#include "engine/base/codec.h"
#include "support/sample_social.h"

static constexpr int ClosedTeam = 1;

static Json settingsIn(const Json& body) {
    Json settings;
    // Only these fields are taken from the body, and an update replaces all of them at once.
    for (const char* field : {"name", "description", "badge", "capacity", "required_level", "team_type"})
        settings.set(field, body[field]);
    return settings;
}

Json SampleSocial::memberRecord(const Player& player) {
    return Json::object({{"social_id", player.id()},
                         {"team_id", player.teamId},
                         {"role", int(player.role)},
                         {"player_info", player.profile}});
}

// Lists either the members or those waiting to be let in, never both. The order is that of the
// social ids as texts, which also decides who inherits the lead in leave().
Json SampleSocial::membersOf(const std::string& teamId, bool areRequests) const {
    Json members = Json::list();
    for (const auto& [id, each] : players_) {
        if (each.teamId == teamId && (each.role == Requested) == areRequests)
            members.append(memberRecord(each));
    }
    return members;
}

Json SampleSocial::teamRecord(const std::string& teamId) const {
    const auto team = teams_.find(teamId);
    if (team == teams_.end()) throw Refusal{404, 3001, "No such team"};
    Json record = team->second.settings, stats = Json::list();
    for (const auto& [id, value] : team->second.stats)
        stats.append(Json::object({{"id", id}, {"value", value}}));
    record.set("team_id", teamId);
    record.set("team_stat", Json::object({{"current_stats", stats}}));
    record.set("team_members", membersOf(teamId, false));
    record.set("size", record["team_members"].size());
    return record;
}

Json SampleSocial::aboutTeams(const std::string& path, Player& me, const Json& body) {
    if (path == "/suggest" || path == "/search") {
        Json teams = Json::list();
        for (const auto& [id, team] : teams_) {
            if (team.settings["name"].asText().find(body["search"].asText()) != std::string::npos)
                teams.append(teamRecord(id));
        }
        return teams;
    }
    if (path == "/detail") return teamRecord(body["team_id"].asText());
    // This is the caller's own waiting request, one at most; the requests made to a team come from
    // /join_requests.
    if (path == "/player_join_requests")
        return !me.teamId.empty() && me.role == Requested ? Json::list({memberRecord(me)}) : Json::list();
    if (path != "/create" && path != "/join") return aboutOwnTeam(path, me, body);

    // Requested is also the role of somebody without a team. Who is still waiting may therefore go
    // elsewhere, which drops the old request by overwriting teamId.
    if (me.role != Requested) throw Refusal{409, 3002, "Already in a team"};
    if (path == "/create")
        found(me, settingsIn(body));
    else
        join(me, body["team_id"].asText());
    return teamRecord(me.teamId);
}

Json SampleSocial::aboutOwnTeam(const std::string& path, Player& me, const Json& body) {
    // A copy, because leave() clears me.teamId and the answer still describes the team that was
    // left.
    const std::string teamId = me.teamId;
    // Roles compare by their order in the enum. Leaving needs the lowest, so that a request can be
    // withdrawn; a path not named here needs a coleader and, unless handled below, ends in
    // decide().
    const Role needed = path == "/leave" ? Requested : path == "/stat/increment" ? Member : Coleader;
    if (teamId.empty() || me.role < needed) throw Refusal{403, 3003, "Not allowed"};
    if (path == "/join_requests") return membersOf(teamId, true);
    if (path == "/leave")
        leave(me);
    else if (path == "/stat/increment")
        teams_[teamId].stats[body["stat_meta_id"].asText()] += body["incr_val"].asInteger();
    else if (path == "/update")
        teams_[teamId].settings = settingsIn(body);
    else
        decide(path, me, player(body["target_social_id"].asText()));
    return teamRecord(teamId);
}

void SampleSocial::found(Player& me, const Json& settings) {
    if (settings["name"].asText().empty()) throw Refusal{400, 3004, "A team needs a name"};
    me.teamId = std::to_string(++lastTeam_);
    me.role = Leader;
    teams_[me.teamId].settings = settings;
}

void SampleSocial::join(Player& me, const std::string& teamId) {
    // Taken before the caller is added, so size doesn't count them: with a capacity of 3, the
    // third may enter and the fourth is refused.
    const Json team = teamRecord(teamId);
    if (team["size"].asInteger() >= team["capacity"].asInteger())
        throw Refusal{409, 3005, "The team is full"};
    // An empty team has nobody to ask, so the first to come becomes its leader even if it is
    // closed.
    const bool mustAsk = team["team_type"].asInteger() == ClosedTeam && team["size"].asInteger() > 0;
    me.teamId = teamId;
    me.role = mustAsk ? Requested : team["size"].asInteger() > 0 ? Member : Leader;
    // publish() finds the team through the sender, so teamId must be set by now.
    if (mustAsk) publish(me, "join_request", "join_request", me.profile);
}

void SampleSocial::leave(Player& me) {
    // The exchange clears teamId before the list is made, so whoever leaves isn't in it.
    const Json members = membersOf(std::exchange(me.teamId, ""), false);
    // Only a parting leader needs an heir: the first remaining member by id, whatever their rank.
    // A team without members stays and can be joined again.
    if (std::exchange(me.role, Requested) != Leader) return;
    for (const Json& member : members.items()) {
        if (member["social_id"].asText() == me.id()) continue;
        player(member["social_id"].asText()).role = Leader;
        return;
    }
}

void SampleSocial::decide(const std::string& path, Player& me, Player& target) {
    const bool isAboutRequest = path == "/accept" || path == "/reject";
    // The target must be in the same team and of a strictly lower role, so a coleader can't act on
    // another, nor anybody on themselves. Accepting and rejecting fit only those who wait, the
    // other decisions only members.
    if (target.teamId != me.teamId || target.role >= me.role || isAboutRequest != (target.role == Requested))
        throw Refusal{403, 3003, "Not allowed"};
    const auto announce = [&](const std::string& type) {
        Json change = me.profile;
        change.set("target_social_id", target.id());
        change.set("target_player_name", target.profile["player_name"]);
        publish(me, type, type, change);
    };
    if (path == "/promote_member") {
        target.role = Coleader;
    } else if (path == "/demote_member" || path == "/accept") {
        target.role = Member;
        if (isAboutRequest) announce("join_accept");
    } else if (path == "/reject" || path == "/kick_member") {
        // Announced before the target leaves, because relay() skips whoever is no longer in the
        // team and the target would never hear of it.
        announce(isAboutRequest ? "join_reject" : "kick");
        leave(target);
    } else {
        throw Refusal{404, 1000, "No such endpoint"};
    }
}

static std::string parameter(const std::string& target, const std::string& name) {
    // npos is the largest value, so min picks whichever form exists. In /ws?token=ab&x=1 the match
    // is at 3, and 3 + 5 + 2 puts the value at 10, past the question mark and the equals sign.
    // Nothing is decoded.
    const std::size_t at = std::min(target.find("?" + name + "="), target.find("&" + name + "="));
    if (at == target.npos) return "";
    const std::size_t begin = at + name.size() + 2;
    return target.substr(begin, target.find('&', begin) - begin);
}

bool SampleSocial::admits(const LocalServer::Request& opening) const try {
    const std::string token = parameter(opening.target, "token");
    const auto bearer = opening.headers.find("Authorization");
    const auto guest = players_.find(parameter(opening.target, "social_id"));
    const std::size_t first = token.find('.'), last = token.rfind('.');
    // Equal positions mean one dot or none, so the token lacks its three parts and can't be cut up
    // below.
    if (!opening.target.starts_with("/chat_server/api/v1/ws/es?") || first == last) return false;
    if (guest == players_.end() || bearer == opening.headers.end() || bearer->second != "Bearer " + token)
        return false;
    if (token.substr(last + 1) != toBase64Url(hmacSha256(secret_, token.substr(0, last)))) return false;
    const Json claims = Json::parse(fromBase64(token.substr(first + 1, last - first - 1)).value_or(""));
    // The token must belong to the guest's account, on whichever device. Claims that can't be
    // parsed end in the catch below, as a refusal.
    return claims["sub"].asText() == guest->second.account && claims["exp"].asInteger() > now();
} catch (const JsonError&) {
    return false;
}

static std::string frameOf(const std::string& type, const std::string& channel, const Json& payload) {
    return Json::object({{"id", newGuid()}, {"type", type}, {"channel", channel}, {"payload", payload}})
        .text();
}

void SampleSocial::hear(LocalServer::Peer& peer, const std::string& text) try {
    const Json frame = Json::parse(text);
    const std::string &type = frame["type"].asText(), &channel = frame["channel"].asText();
    try {
        Player& me = player(parameter(peer.opening.target, "social_id"));
        // Checked for each frame against the present team, so somebody who was kicked out is
        // denied from then on while the connection stays open.
        if (me.teamId.empty() || channel != "team_" + me.teamId) throw Refusal{.message = "Not your channel"};
        if (type == "connect") {
            // Keeps the team of this moment; after a change of team the client has to connect
            // again to hear anything.
            listeners_[&peer] = {me.id(), me.teamId};
            // The key is the peer's address, so the entry must go when the peer does, or relay()
            // would push to a dead one.
            peer.whenGone = [this, &peer] { listeners_.erase(&peer); };
        }
        // connect bypasses obey(), which refuses everybody who still waits for admission; they may
        // listen but not speak.
        Json ack = type == "connect" ? Json::object() : obey(me, type, frame["payload"]);
        ack.set("source_event_id", frame["id"]);
        peer.push(frameOf("acked", channel, ack));
    } catch (const Refusal& refusal) {
        peer.push(frameOf("denied", channel,
                          Json::object({{"reason", refusal.message}, {"source_event_id", frame["id"]}})));
    }
} catch (const JsonError&) {
    // A refusal is answered and keeps the connection, whereas a JSON fault ends it.
    peer.breakOff();
}

// The latest messages before the named one.
static Json pageOf(const Json::List& messages, const Json& request) {
    // An unknown from_message_id puts the end behind the newest message. With ten messages, the
    // eighth named and a limit of 5, the page holds the third to the seventh, and has_more is
    // true. A limit of 20 is cut to the seven that precede it, and has_more is false.
    const auto end =
        std::ranges::find(messages, request["from_message_id"], [](const Json& each) { return each["id"]; });
    const auto begin =
        end - std::clamp<std::int64_t>(request["limit"].asInteger(), 0, end - messages.begin());
    return Json::object({{"messages", Json::List(begin, end)}, {"has_more", begin != messages.begin()}});
}

Json SampleSocial::obey(Player& me, const std::string& type, const Json& payload) {
    if (me.role == Requested) throw Refusal{.message = "Not a member yet"};
    if (type == "history_requested")
        return Json::object({{"payload_type", "history_delivered"},
                             {"payload", pageOf(teams_[me.teamId].messages, payload)}});
    if (type == "new_message")
        publish(me, "text", "text_message", payload["body"]);
    else if (type == "request_help")
        publish(me, "help_request", "help_request", Json::object({{"requested", payload["requested"]}}));
    else if (type == "send_help")
        help(me, payload["target_message_id"].asText());
    else
        throw Refusal{.message = "Unknown type"};
    return Json::object();
}

void SampleSocial::help(const Player& me, const std::string& messageId) {
    for (Json& message : teams_[me.teamId].messages) {
        if (message["id"].asText() != messageId) continue;
        Json request = message["payload"]["help_request"], senders = request["senders"];
        // A full request, a second help from the same player and an unknown message id all end in
        // the same refusal. With 2 requested, the third helper finds two senders and is turned
        // away.
        const bool isFull = std::int64_t(senders.size()) >= request["requested"].asInteger();
        if (isFull || std::ranges::count(senders.items(), Json(me.id())) > 0) break;
        senders.append(me.id());
        request.set("received", senders.size());
        request.set("senders", senders);
        // request and senders are copies, so the help counts only once they are set back into the
        // stored message.
        message.set("payload", Json::object({{"help_request", request}}));
        message.set("updated_at", now());
        return relay(me.teamId, "message_updated", message);
    }
    throw Refusal{.message = "Nobody to help"};
}

// Clients order messages by their ids as texts, so all ids have one length.
void SampleSocial::publish(const Player& sender, const std::string& type, const std::string& part,
                           const Json& content) {
    // The first id is 100000001. All teams share the counter, so the ids within one team may skip
    // numbers.
    const Json message = Json::object({{"id", std::to_string(100'000'000 + ++lastMessage_)},
                                       {"sender", sender.id()},
                                       {"sender_name", sender.profile["player_name"]},
                                       {"payload_type", type},
                                       {"payload", Json::object({{part, content}})},
                                       {"created_at", now()},
                                       {"updated_at", now()}});
    teams_[sender.teamId].messages.push_back(message);
    relay(sender.teamId, "message_created", message);
}

void SampleSocial::relay(const std::string& teamId, const std::string& type, const Json& message) {
    const std::string frame = frameOf(type, "team_" + teamId, message);
    const std::string& kind = message["payload_type"].asText();
    for (const auto& [peer, listener] : listeners_) {
        const Player& hearer = players_.at(listener.first);
        // Both the team at the time of connecting and the present one must match, or somebody who
        // moved on would still hear the old channel.
        if (listener.second != teamId || hearer.teamId != teamId) continue;
        if (hearer.role != Requested || kind == "join_accept" || kind == "join_reject") peer->push(frame);
    }
}
