// Every option writes what came of it into the console's log, under "Social".
#include "publisher/social/social_cheats.h"

#include "device/debug_console.h"
#include "publisher/social/chat/team_chat_manager.h"
#include "publisher/social/chat/vimbel_chat.h"
#include "publisher/social/core/social.h"
#include "publisher/social/honorwall/honor_wall.h"
#include "publisher/social/inbox/inbox_manager.h"
#include "publisher/social/leaderboard/leaderboard.h"
#include "publisher/social/tournament/tournament_manager.h"

using namespace VimbelSocial;

namespace {

// What the options share from one use to the next. The chat is held weakly, so the console doesn't
// keep it alive; the leaderboard is kept, and its row and cache with it.
struct Host : Singleton<Host> {
    std::weak_ptr<TeamChatManager> heardChat;
    // Must be owned by a std::shared_ptr, because Init calls shared_from_this.
    const std::shared_ptr<Leaderboard> leaderboard = std::make_shared<Leaderboard>(1);
    bool hearsTeams = false;
};

void show(const std::string& line) { logInfo("Social", line); }
void showError(const std::string& error) { logWarning("Social", error); }
// The line is taken by value and copied into the callback, which runs after this call has ended.
Callback<> showing(std::string line) {
    return [=] { show(line); };
}
void showResult(const std::string& what, bool isDone) { show(what + (isDone ? ": done" : ": failed")); }
void showRow(const BoardPlayer& row) { show(format("{0}: {1}", row.playerName, row.score)); }
void showBoard(const std::vector<BoardPlayer>& rows) { std::ranges::for_each(rows, showRow); }

void init(VimbelEnvironment environment) {
    // exchange gives back the old value, so the handlers are added at the first use only. Without
    // it, a second Init would have each team event written twice.
    if (!std::exchange(Host::Instance().hearsTeams, true)) {
        TeamManager::OnTeamCreated() += showing("Team created");
        TeamManager::OnTeamJoined() += showing("Team joined");
        TeamManager::OnTeamLeft() += showing("Team left");
    }
    Social& social = Social::Instance();
    // Both callbacks are in place before Init starts, so no answer can arrive unheard. They are
    // assigned and not added, so repeated use doesn't pile them up.
    social.OnInitializeCallback = [&social] { show("Ready as " + social.GetPlayer().socialId); };
    social.OnInitializeFailedCallback = showError;
    social.Init({environment});
}

void rename(const std::string& name) {
    // Begins with a copy of the known player, so that the update carries the other fields
    // unchanged.
    Player player = Social::Instance().GetPlayer();
    player.playerName = name;
    Social::Instance().UpdatePlayer(player, showing("Renamed"), showError, showError);
}

// Asks for the id first, since the team can only be fetched by it.
Task<std::shared_ptr<Team>> myTeam() {
    co_return co_await TeamManager::GetTeam(co_await TeamManager::GetMyTeamId());
}

// The term is taken by value because a coroutine may resume after the caller's text is gone. The
// other coroutines here that take a text do the same.
Task<> listTeams(std::string term) {
    for (const auto& team : co_await TeamManager::Search(term))
        show(format("Team {0}: {1}, {2}/{3}", team->id, team->name, team->size, team->capacity));
}

Task<> listMembers() {
    const auto team = co_await myTeam();
    for (const TeamMember& member : team->members)
        show(format("{0} ({1}): role {2}", member.name, member.id, int(member.role)));
}

Task<> joinTeam(std::string teamId) {
    const auto team = co_await TeamManager::GetTeam(teamId);
    showResult("Join", co_await team->JoinAsync());
}

using TeamAct = Task<bool> (*)(Team&, const TeamMember&);

// Fetches the team anew for each act, so the act works on its present state. The local pointer
// keeps the team alive until the act has finished.
Task<> actInTeam(std::string name, TeamAct act, std::string memberId) {
    const auto team = co_await myTeam();
    // Only the id of the member is filled in; the rest keeps its defaults. The temporary lives
    // until the whole expression ends, the wait included, so the act may hold its reference that
    // long.
    showResult(name, co_await act(*team, {.id = memberId}));
}

// Each entry becomes a console field of the same name. The lambdas capture nothing, as only such
// ones convert to the plain function pointer TeamAct. Some acts belong to the team and others to
// the member, so each is given both.
constexpr std::pair<const char*, TeamAct> MemberActs[] = {
    {"Accept", [](Team& team, const TeamMember& member) { return team.AcceptJoinRequestAsync(member.id); }},
    {"Reject", [](Team& team, const TeamMember& member) { return team.RejectJoinRequestAsync(member.id); }},
    {"Kick", [](Team& team, const TeamMember& member) { return team.KickMemberAsync(member); }},
    {"Promote", [](Team&, const TeamMember& member) { return member.PromoteMemberAsync(); }},
    {"Demote", [](Team&, const TeamMember& member) { return member.DemoteMemberAsync(); }},
};

// Hears new messages and updates alike, so a help request is written again with its new count when
// it changes.
void showMessage(const std::shared_ptr<ChatMessage>& message) {
    std::string line = message->Sender.name;
    // Texts and help requests are told apart by class, since their own fields are needed; a join
    // request needs only its sender and goes by Type. Whatever is left is shown with its type's
    // number, so no message passes unseen.
    if (const auto text = std::dynamic_pointer_cast<TextMessage>(message))
        line += " says: " + text->Text;
    else if (const auto help = std::dynamic_pointer_cast<HelpMessage>(message))
        line += format(" needs help ({0}): {1}/{2}", help->ID, help->Received, help->Max);
    else if (message->Type == ChatMessageType::JOIN_REQUEST)
        line += " asks to join as " + message->Sender.id;
    else
        line += format(" sent a message of type {0}", int(message->Type));
    show(line);
}

// The way into the chat for the options that need one: it finds the current team's chat, hears its
// events and then runs the act.
Task<> inChat(Callback<TeamChatManager&> act) {
    const auto chat = co_await TeamChatManager::GetCurrentTeamChatAsync();
    if (!chat) co_return showError("No team was found, so there is no chat");
    // Handlers are added once for each chat object. The first time, or when the old chat is gone,
    // lock() gives null and differs from the new one; when the same chat comes back, the two are
    // equal and the block is skipped.
    if (std::exchange(Host::Instance().heardChat, chat).lock() != chat) {
        chat->OnNewMessage += &showMessage;
        chat->OnMessageUpdate += &showMessage;
        chat->OnPlayerKicked += showing("Kicked out");
        chat->OnError +=
            [](const std::string& title, const std::string& error) { showError(title + ": " + error); };
    }
    act(*chat);
}

// Does the waiting itself, so that the act given to inChat can stay an ordinary function.
Task<> showHistory(Task<ChatMessages> history) {
    for (const auto& message : co_await history) showMessage(message);
    show("Chat is open");
}

void listTournaments() {
    for (const auto& tournament : TournamentManager::GetTournaments())
        show(format("Tournament {0}: {1} s left, joined: {2}", tournament->TournamentId(),
                    tournament->GetRemainingSeconds(), tournament->HasJoined));
}

// Works on the first tournament in the list. The local copy of the list holds it while the act
// runs.
void inTournament(const Callback<Tournament&>& act) {
    const TournamentManager::Tournaments all = TournamentManager::GetTournaments();
    if (all.empty()) return showError("There is no tournament; list them first");
    act(*all.front());
}

void claimResult(const Tournament& tournament) {
    // The result is found by the tournament's id, and there may be none.
    const auto result = TournamentManager::GetTournamentResultById(tournament.TournamentId());
    if (!result) return showError("There is no result");
    result->Claim(showing("Result claimed"), showError);
}

// Hands itself to Init as the answer. The first use finds no row and starts the leaderboard; when
// that succeeds, this runs again, finds the row and fetches the board. Init sets its flag before
// it answers, so this doesn't go round in circles, and a failure ends in showError.
void showLeaderboard() {
    Leaderboard& leaderboard = *Host::Instance().leaderboard;
    if (!leaderboard.GetBoardPlayer()) return leaderboard.Init(showLeaderboard, showError);
    const auto showGlobal = [](const Leaderboard::Board& board) {
        for (const auto& row : board->global.records) showRow(*row);
    };
    leaderboard.GetLeaderboard(showGlobal, showError);
}

// Marks the items one after another, each after the answer to the last. A failure comes back as
// false, so it is written down and the loop goes on.
Task<> claimInbox() {
    const std::vector<InboxItem> items = co_await InboxManager::GetInbox();
    // A failed fetch ends here too, as GetInbox turns it into an empty list.
    if (items.empty()) show("The inbox is empty");
    for (const InboxItem& item : items)
        showResult("Claim " + item.Metadata, co_await InboxManager::MarkAsRead(item.Id));
}

void showHonors(const HonorWallResponse& honors) {
    for (const Honor& honor : honors) show(honor.player_name + ": " + honor.name);
}

void button(std::string name, Callback<> act) {
    DebugConsole::option({"Social", std::move(name), std::move(act)});
}

// The console begins typing with a field's value, so the hint stands in the name.
void field(const std::string& name, const char* hint, Callback<const std::string&> act) {
    DebugConsole::option({.category = "Social", .name = name + " (" + hint + ")", .write = std::move(act)});
}

void number(const std::string& name, Callback<int> act) {
    field(name, "number", [=](const std::string& typed) { act(DebugConsole::number(typed, 0)); });
}

void addTeamOptions() {
    // The same search as below, with an empty term.
    button("Suggest teams", [] { listTeams(""); });
    field("Search teams", "name", listTeams);
    field("Found a team", "name",
          [](const std::string& name) { TeamManager::CreateTeam(name, 0, "", TeamType::CLOSED, 0); });
    field("Join a team", "team id", joinTeam);
    button("List members", listMembers);
    // The callback copies the name and the act, because it runs long after the loop is over.
    for (const auto& [name, act] : MemberActs)
        field(name, "social id", [=](const std::string& id) { actInTeam(name, act, id); });
    // A button and no entry of MemberActs, since leaving needs no id: the act ignores the member
    // made from the empty one.
    button("Leave the team",
           [] { actInTeam("Leave", [](Team& team, const TeamMember&) { return team.LeaveAsync(); }, ""); });
}

void addChatOptions() {
    button("Open the chat",
           [] { inChat([](TeamChatManager& chat) { showHistory(chat.GetHistoryAsync()); }); });
    field("Say", "text", [](const std::string& text) {
        // The text is copied once more, since inChat may run the act only after the console's own
        // text is gone.
        inChat([=](TeamChatManager& chat) { chat.SendTextMessageAsync(text); });
    });
    number("Ask for help",
           [](int amount) { inChat([=](TeamChatManager& chat) { chat.RequestHelpAsync(amount); }); });
    field("Help", "message id",
          [](const std::string& id) { inChat([=](TeamChatManager& chat) { chat.SendHelpAsync(id); }); });
    button("Close the chat", VimbelChat::shutDown);
}

void addScoreOptions() {
    // The list is written from Init's callback, when the tournaments are there to be shown.
    button("List tournaments", [] { TournamentManager::Init(listTournaments); });
    button("Enter the tournament",
           [] { inTournament([](Tournament& first) { first.Join(showBoard, showError); }); });
    number("Score in the tournament", [](int score) {
        inTournament([=](Tournament& first) { first.AddScore(score, showing("Score taken"), showError); });
    });
    button("Tournament board", [] { inTournament([](Tournament& first) { first.GetBoard(showBoard); }); });
    button("Claim the result", [] { inTournament(claimResult); });
    button("Leaderboard", showLeaderboard);
    // AddScore refuses until the row has been fetched, so "Leaderboard" has to be used first.
    number("Add to the leaderboard",
           [](int score) { Host::Instance().leaderboard->AddScore(score, showRow, showError); });
}

}  // namespace

// Only registers the options; a request goes out when one of them is used. The two Init buttons
// differ in nothing but the environment they pass on.
void addSocialCheats() {
    button("Init", [] { init(VimbelEnvironment::Production); });
    button("Init for development", [] { init(VimbelEnvironment::Development); });
    field("Rename", "name", [](const std::string& name) { rename(name); });
    addTeamOptions();
    addChatOptions();
    addScoreOptions();
    button("Claim the inbox", claimInbox);
    button("Honour wall", [] { HonorWall::GetHonors(showHonors, showError); });
    number("Grant an honour",
           [](int id) { HonorWall::GrantHonor(id, showing("Honour granted"), showError); });
}
