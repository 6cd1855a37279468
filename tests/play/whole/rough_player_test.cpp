// Somebody who taps whatever he sees, twice at times, drags, presses back, leaves, loses his connection, sets
// his clock and is killed. ROUGH_RUNS in the environment makes him go on for longer, --gtest_random_seed
// another way.
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/canvas/user_input.h"
#include "engine/engine.h"
#include "engine/platform/window.h"
#include "framework/services/oskeln_service.h"
#include "framework/services/popups_ui_service.h"
#include "play/map.h"
#include "play/taptobuild/scripted_builder.h"
#include "play/whole/sight.h"

namespace {

constexpr int ActionsARun = 260;

// Draws one action after another by weight and performs it through the player, without knowing
// which screen is open. The two finds...() methods are the checks between the actions: they play
// on by themselves until a goal is reached or their tries run out.
class RoughPlayer {
public:
    RoughPlayer(Player& player, SteppedClock& clock, std::uint64_t seed)
        : player_(player), clock_(clock), random_(seed) {}

    void act() {
        struct Action {
            int weight;
            void (RoughPlayer::*perform)();
        };
        // The weights must add up to 100, the range of the draw, or the search below could run
        // past the end.
        static constexpr Action Actions[] = {
            {38, &RoughPlayer::tapButton},   {8, &RoughPlayer::tapButtonTwice},
            {10, &RoughPlayer::tapAnywhere}, {20, &RoughPlayer::playOn},
            {6, &RoughPlayer::drag},         {6, &RoughPlayer::pressBack},
            {6, &RoughPlayer::watch},        {2, &RoughPlayer::leave},
            {1, &RoughPlayer::setClock},     {3, &RoughPlayer::annoyVendors}};
        // Weights are taken off the number until it falls below zero. A 50 becomes 12 after
        // tapButton, 4 after tapButtonTwice and -6 at tapAnywhere, which is performed.
        int drawn = random_.integer(0, 100);
        (this->*std::ranges::find_if(Actions, [&](const Action& it) {
                    return (drawn -= it.weight) < 0;
                })->perform)();
        // In about three of ten cases no frame runs at all before the next action, so two of them
        // can meet the same state of the game.
        sight::wait(random_.chance(0.3f) ? 0 : random_.real(0.1f, 0.9f));
    }

    // Within a while there is always something to do.
    bool findsSomethingToDo() {
        for (int second = 0; second < 60; ++second) {
            // While the engine is paused nothing counts as something to do, even if buttons are
            // found.
            if (!Engine::isPaused() && (sight::isOnBoard() || !sight::buttons().empty())) return true;
            // Some screens go on at a tap anywhere.
            if (second > 5) tapAnywhere();
            sight::wait(1);
        }
        return false;
    }

    // And from wherever he is, a way to the map, a level or the board that he builds on.
    bool findsHisWayBack() {
        for (int tries = 0; tries < 150; ++tries) {
            if (sight::isOnMap() || sight::isOnBoard() || (sight::isBuilding() && sight::topView().empty()))
                return true;
            // Taps and back presses take turns, so a screen that answers just one of them can
            // still be left.
            if (tries % 2)
                pressBack();
            else
                tapButton();
            sight::wait(1);
        }
        return false;
    }

private:
    Vector2 anyPlace() {
        return {random_.real() * float(Window::size().x), random_.real() * float(Window::size().y)};
    }

    // He prefers what he hasn't tried, seldom leaves, and never gives his progress or the game away.
    std::optional<Vector2> anyButton() {
        std::vector<sight::Button> buttons = sight::buttons();
        // Drawn once for the whole list, so the buttons that leave are either all kept or all
        // dropped this time.
        const bool stays = random_.chance(0.6f);
        const auto isAvoided = [&](const sight::Button& it) {
            const auto is = [&](const char* word) { return it.name.find(word) != std::string::npos; };
            return is("Delete") || (stays && (is("Back") || is("Exit") || is("Home")));
        };
        std::erase_if(buttons, isAvoided);
        if (buttons.empty()) return {};
        const sight::Button &one = random_.pick(buttons), &other = random_.pick(buttons);
        // Of two random buttons the one tapped less often wins: with 5 taps against 2 it is the
        // second. Both picks may be the same button, and a tie goes to the first.
        const sight::Button& chosen = taps_[one.path] <= taps_[other.path] ? one : other;
        ++taps_[chosen.path];
        logInfo("RoughPlayer", chosen.path);
        return chosen.place;
    }
    void tapButton() {
        if (const std::optional<Vector2> place = anyButton()) player_.tapBlindly(*place);
    }
    void tapButtonTwice() {
        // The place is chosen once, so the second tap lands on whatever has come there in the
        // meantime.
        const Vector2 place = anyButton().value_or(anyPlace());
        player_.tapBlindly(place);
        sight::wait(random_.real(0, 0.2f));
        player_.tapBlindly(place);
    }
    void tapAnywhere() { player_.tapBlindly(anyPlace()); }
    void drag() { player_.drag(anyPlace(), anyPlace(), 0.1); }
    void watch() {
        sight::wait(2.5);
        sight::photograph(sight::topView());
    }
    void pressBack() {
        // Where no view is open and no level is played, as on the bare map, this does nothing and
        // the turn passes.
        if (!sight::topView().empty() || LevelService::IsPlayingLevel()) player_.pressBack();
    }

    // Each of the modes gets its share, which the many buttons of the map and the store would take.
    void enterMode() {
        static constexpr const char* Entries[] = {"Adventure", "Build", "Calendar", "Challenges",     "City",
                                                  "League",    "Pass",  "Race",     "PlayLevelButton"};
        // The slashes on both sides make the entry match a whole name in the path: "/Race/" isn't
        // found in "/RaceBanner/". If no button has the drawn name, nothing is tapped.
        const std::string entry =
            std::string("/") + Entries[random_.integer(0, int(std::size(Entries)))] + "/";
        for (const sight::Button& button : sight::buttons()) {
            if ((button.path + "/").find(entry) == std::string::npos) continue;
            logInfo("RoughPlayer", button.path);
            return player_.tapBlindly(button.place);
        }
    }

    // Well or badly, so that levels end both ways.
    void playOn() {
        if (sight::isOnMap()) return enterMode();
        for (int moves = 0; moves < 10 && sight::isBuilding() && sight::topView().empty(); ++moves)
            builder_.move();
        // Decided once for the whole series of taps. The careful player takes the first head,
        // whose snake can leave; the other takes the last, which may still be blocked. The heads
        // are asked for anew at each tap because snakes go away in between.
        const bool isCareful = random_.chance(0.6f);
        for (int taps = 0; taps < 25 && sight::isOnBoard() && !sight::heads().empty(); ++taps) {
            player_.tapBlindly(isCareful ? sight::heads().front() : sight::heads().back());
            sight::wait(0.2);
        }
    }

    // Half of the absences last 20 seconds, the others up to 30 hours.
    void leave() { player_.minimise(random_.chance(0.5f) ? 20 : random_.real(0, 30) * 3600); }
    // Counted from what the clock shows now, so several changes add up, on the whole forwards.
    void setClock() { clock_.utc += TimeSpan::ofDays(random_.real(-3, 9)); }
    void annoyVendors() {
        static constexpr std::pair<const char*, const char*> Mishaps[] = {{"rewarded.show", "skip"},
                                                                          {"rewarded.load", "no fill"},
                                                                          {"store.buy", "cancel"},
                                                                          {"interstitial.load", "no fill"}};
        const auto& [question, answer] = Mishaps[random_.integer(0, int(std::size(Mishaps)))];
        Device::script(question, answer);
        const auto popups = OskelnService::Instance().PopupsUI;
        // The scripted answer stays behind for whenever the game asks; the popup for a lost
        // connection comes in about three of ten cases.
        if (!popups || !random_.chance(0.3f)) return;
        popups->ShowReachabilityPopup();
        sight::wait(1);
        tapAnywhere();
        popups->HideReachabilityPopup();
    }

    Player& player_;
    SteppedClock& clock_;
    building::Builder builder_{player_};
    Random random_;
    std::map<std::string, int> taps_;
};

struct RoughPlay : testing::TestWithParam<int> {};

}  // namespace

TEST_P(RoughPlay, EndsInNoErrorAndNoDeadEnd) {
    const char* asked = std::getenv("ROUGH_RUNS");
    const Profile profile(Extras::all());
    // The profile is made once outside the loop, so a later run goes on from what the earlier ones
    // left. A failure ends the series.
    for (int run = 0; run < (asked ? std::atoi(asked) : 2) && !HasFailure(); ++run) {
        const auto session = [&](Player& player) {
            const auto clock = std::make_shared<SteppedClock>(Clock::utcNow().addDays(2 * run));
            Clock::source(clock);
            // Made before the waiting below, so errors logged while the game starts count as well.
            const sight::NoErrors watching;
            ASSERT_TRUE(player.waitUntil([] { return saga::isHome() || LevelService::IsPlayingLevel(); }));
            sight::prepareForPictures();
            if (run == 0) {
                saga::goHome(player, GetParam());
                CurrencyService::AddGoldCurrency(3000);
            }
            // Level and run have digits of their own, so the runs differ and can be repeated:
            // random seed 3, level 45 and run 2 give 34502.
            RoughPlayer rough(player, *clock,
                              std::uint64_t(GTEST_FLAG_GET(random_seed) * 10'000 + GetParam() * 100 + run));
            // Failures from the log don't stop the code where they happen, so the loop has to ask
            // for them itself.
            for (int action = 0; action < ActionsARun && !Engine::isQuitting() && !HasFailure(); ++action) {
                rough.act();
                ASSERT_GE(results::coins(), 0);
                if (action % 10 == 0) ASSERT_TRUE(rough.findsSomethingToDo()) << sight::describe();
                // With 260 actions this comes after the 100th and the 200th, and the check above
                // 26 times, first after action 0.
                if (action % 100 == 99) ASSERT_TRUE(rough.findsHisWayBack()) << sight::describe();
            }
        };
        // The third run of every three ends by quitting, the others by being killed. With the
        // usual two runs both are killed.
        play(profile, session, run % 3 == 2 ? EndOfRun::Quit : EndOfRun::Killed);
    }
}

INSTANTIATE_TEST_SUITE_P(From, RoughPlay, testing::Values(8, 20, 30, 45), testing::PrintToStringParamName());
