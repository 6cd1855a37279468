// Five weeks of somebody who never pays and never watches a video, with the game as it is shipped. He taps
// only what he sees, and keeps a diary: what interrupted him at which level, and his coins. It is printed as
// he goes.
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/engine.h"
#include "engine/platform/window.h"
#include "features/modes/adventure/adventure_levels.h"
#include "framework/services/oskeln_service.h"
#include "monetization/ad_service.h"
#include "play/map.h"
#include "play/taptobuild/scripted_builder.h"
#include "play/whole/sight.h"

namespace {

constexpr int Weeks = 5, VisitsADay = 2, LastLevel = 120;
// Up to level 30 he may be interrupted 18 times at most, interstitials included, and below level
// 12 by no interstitial at all.
constexpr int EarlyLevels = 30, MostEarlyInterruptions = 18, FirstInterstitialLevel = 12;

using sight::has;

// The level he is about to play or is playing, one past those completed.
int level() { return LevelService::CompletedLevels() + 1; }

// Belongs to one week, since each run makes a new one. Entries are printed at once, so they are
// there even when the run fails halfway.
class Diary {
public:
    void interruptedBy(const std::string& what) {
        interruptions_[{level(), LevelService::CurrentAdventureLevelIndex(), day}].push_back(what);
        std::printf("day %d, level %d: %s\n", day, level(), what.c_str());
    }
    void noteCoins() {
        // Prints once for each ten levels. The start value of -1 differs from any level, so the
        // first call prints too.
        if (std::exchange(notedLevel_, level() / 10) != level() / 10)
            std::printf("day %d, level %d: %d coins\n", day, level(), results::coins());
    }

    // Interstitials count towards the total but not towards the one new thing allowed for the same
    // level, adventure level and day.
    void check() const {
        int count = 0;
        for (const auto& [when, things] : interruptions_) {
            const int at = std::get<0>(when);
            const auto ads = std::ranges::count(things, "an interstitial");
            if (at < FirstInterstitialLevel) EXPECT_EQ(ads, 0) << "at level " << at;
            if (at <= EarlyLevels) count += int(things.size());
            EXPECT_LE(std::ssize(things) - ads, 1) << "One new thing at a time, also at level " << at;
        }
        EXPECT_LE(count, MostEarlyInterruptions);
    }

    int day = 0;

private:
    // By level, level of the adventure, and day.
    std::map<std::tuple<int, int, int>, std::vector<std::string>> interruptions_;
    int notedLevel_ = -1;
};

class Visitor {
public:
    Visitor(Player& player, Diary& diary) : player_(player), diary_(diary) {}

    void playUntil(int goal) {
        // Reaching the goal isn't enough; he also has to be back on the map, where the next entry
        // can be tapped.
        live([&] { return level() >= goal && sight::isOnMap(); }, 1200);
    }

    // He tries what it has to offer for nothing or for coins, plays the level that it may lead to, and comes
    // back.
    void lookInto(const std::string& entry) {
        // The goal is the level he has already reached, so this merely brings him back to the map.
        playUntil(level());
        const std::vector<sight::Button> buttons = sight::buttons();
        // The added slash lets the last part of a path match as a whole: Pass is found at the end
        // of a path, but not within PassMain.
        const auto found = std::ranges::find_if(
            buttons, [&](const auto& it) { return has(it.path + "/", {"/" + entry + "/"}); });
        if (found == buttons.end()) return;
        // What opens from here on is his own wish and stays out of the diary. Both values are
        // reset afterwards, or later popups would go unnoticed.
        isInvited_ = true;
        curiosity_ = 5;
        player_.tap(found->place);
        sight::wait(1.5);
        live([] { return sight::isOnMap(); }, 400);
        isInvited_ = false;
        curiosity_ = 0;
    }

    // One long evening, for which he makes an exception and watches what the mode offers.
    void buildFirstBoard() {
        playUntil(level());
        player_.tap("Build");
        ASSERT_TRUE(player_.waitUntil([] { return TapToBuild::mode().hasLoadedBoard(); }));
        const auto board = [] { return building::loadedBoard().SaveKey; };
        const std::string first = board();
        building::Builder builder(player_);
        // Goes on until another board is loaded and nothing covers it. Between two boards none is
        // loaded, so that is asked before the key is read.
        for (int moves = 0;
             !TapToBuild::mode().hasLoadedBoard() || board() == first || !sight::topView().empty(); ++moves) {
            ASSERT_TRUE(builder.move() && moves < 4000) << sight::describe();
            sight::photograph(sight::topView());
        }
        sight::wait(4);
        sight::photograph("Building");
        while (!sight::topView().empty()) builder.move();
        player_.tap("ExitButton");
        ASSERT_TRUE(player_.waitUntil([] { return !sight::isBuilding(); }));
        sight::wait(2);
    }

private:
    void live(const std::function<bool()>& isDone, int mostSteps) {
        // A failed ASSERT only leaves the function it stands in. Without this condition the loop
        // would go on tapping after a failure further down.
        for (int steps = 0; !testing::Test::HasFatalFailure(); ++steps) {
            // Asked twice with a pause between, because a popup may appear just after the map
            // does; then he carries on.
            if (isDone()) sight::wait(1.5);  // something may be about to open
            if (isDone()) return;
            if (steps == mostSteps) sight::photograph("Stuck");
            ASSERT_LT(steps, mostSteps) << "Stuck at level " << level() << ": " << sight::describe();
            step();
            diary_.noteCoins();
        }
    }

    // Takes one decision and returns. The order matters: a new view is first noted and looked at,
    // and answered in a later step, before the board or the map beneath it gets a tap.
    void step() {
        const int ads = OskelnService::Instance().AdService->TotalInterstitials();
        // The exchange stores the new total as it compares, so that an interstitial is noted once.
        if (ads > std::exchange(ads_, ads)) diary_.interruptedBy("an interstitial");
        const std::string view = sight::topView();
        if (view != std::exchange(view_, view)) return meet(view);
        if (Engine::isPaused()) return sight::wait(1);
        if (sight::isOnBoard()) return hasHadEnough() ? player_.tap("BackButton") : makeMove();
        if (!sight::isOnMap()) return answer();
        sight::photograph("Map");
        player_.tap("PlayLevelButton");
        sight::wait(1);
    }

    // An adventure leads from level to level without end; he leaves it after five.
    static bool hasHadEnough() {
        if (LevelService::CurrentLevelType() != LevelKind::Adventure) return false;
        return LevelService::CurrentAdventureLevelIndex() >= game().adventureNodeOrigin().Value + 5;
    }

    // What ends a level, offers the node that he asked for, or follows his own tap is no interruption.
    void meet(const std::string& view) {
        tapsHere_ = 0;
        if (view.empty()) return;
        if (has(view, {"Fail"})) ++losses_;
        if (has(view, {"Complete"})) losses_ = 0;
        // The second list outweighs the first: a view with both Race and Intro in its name is
        // something new and does count.
        const bool isAskedFor =
            has(view, {"Complete", "Fail", "Rank", "Token", "Saga", "Skip", "Golden", "Race", "League",
                       "Leaderboard", "CityView", "History", "StoreMain", "PassMain"}) &&
            !has(view, {"Intro", "Start"});
        // The same view again at the same level, with no other interruption between, is noted
        // once.
        if (!isInvited_ && !isAskedFor && lastInterruption_ != std::pair(level(), view))
            diary_.interruptedBy(view);
        if (!isAskedFor) lastInterruption_ = {level(), view};
        sight::wait(2.5);
        sight::photograph(sight::topView());
    }

    // He knows who is next. Where that leads to nothing he waits a little, or turns a knot in space.
    void makeMove() {
        const std::vector<Vector2> heads = sight::heads();
        if (heads.empty() || sight::isAnySliding()) return sight::wait(0.3);
        if (heads.size() < snakesLeft_ && level() > 1)
            sight::photograph("Level " + LevelService::CurrentLevelType());
        // As many snakes as at the last move means that the tap freed none. He then drags from the
        // left edge, which turns the view.
        if (heads.size() == std::exchange(snakesLeft_, heads.size())) {
            const Vector2 corner{20, float(Window::size().y) / 2};
            player_.drag(corner, corner + random_.inCircle() * 400);
            sight::wait(random_.real(0.5f, 2));
        }
        // The same timing would meet the same spike ball at every try.
        if (losses_ > 1) sight::wait(random_.real(0, 3));
        sight::letDangerPass();
        if (losses_ > 3 && random_.real(0, 1) < 0.3f) sight::wait(random_.real(0, 2));
        // Waiting for the danger takes time, in which the level may have ended. The heads are read
        // anew for the same reason: the old places may no longer be right.
        if (!sight::isOnBoard() || sight::heads().empty()) return;
        player_.tap(sight::heads().front());
        // A person takes about two seconds for a move; the pauses between advertisements count them.
        sight::wait(0.2);
        // One long frame adds 1.8 seconds to the 0.2 above without drawing what lies between.
        Engine::frame(1.8);
    }

    static int appeal(const sight::Button& button) {
        return has(button.name, {"Revive"}) && results::coins() > 600 ? 4 : sight::appeal(button);
    }

    void answer() {
        std::vector<sight::Button> buttons = sight::buttons();
        // Counts down with each answer: 5 gives five curious ones, and the sixth is ordinary
        // again.
        const bool isCurious = --curiosity_ >= 0;
        // Takes out what costs money or shows a video. Coins may be spent while he is curious; in
        // return he leaves alone the buttons of appeal 2, which he otherwise may press even in the
        // store.
        std::erase_if(buttons, [&](const sight::Button& it) {
            const bool isElsewhere = has(it.path, {"Store", "Purse", "Settings", "Pause"}) && appeal(it) != 2;
            return it.costsMoney || it.showsVideo || isElsewhere ||
                   has(it.path, {"/Hud/", "PhoneScreen", "SagaGameUi"}) ||
                   (isCurious ? appeal(it) == 2 : it.costsCoins);
        });
        // The sorts below are stable, so buttons of equal rank keep this random order and he
        // doesn't press the same one for good.
        random_.shuffle(buttons);
        // While curious he prefers what he has tapped least. Otherwise the first three answers to
        // a view go by appeal; from the fourth on, odd ones put appeal 2 first and even ones are
        // left to chance, which gets him out of a view where the best button leads nowhere.
        if (isCurious)
            std::ranges::stable_sort(buttons, {}, [&](const sight::Button& it) { return taps_[it.path]; });
        else if (++tapsHere_ < 4)
            std::ranges::stable_sort(buttons, std::greater(), appeal);
        else if (tapsHere_ % 2)
            std::ranges::stable_sort(buttons, std::greater(), [](const auto& it) { return appeal(it) == 2; });

        if (!buttons.empty()) {
            ++taps_[buttons[0].path];
            logInfo("Visitor", buttons[0].path);
            // With no button left he tries the back button at every third answer and the middle of
            // the screen at the others. In a level with nothing open he just waits.
            player_.tap(buttons[0].place);
        } else if (tapsHere_ % 3 == 2 && !sight::topView().empty()) {
            player_.pressBack();
        } else if (!LevelService::IsPlayingLevel() || !sight::topView().empty()) {
            player_.tap(Vector2{float(Window::size().x), float(Window::size().y)} / 2);
        }
        sight::wait(1.2);
    }

    Player& player_;
    Diary& diary_;
    // A fixed seed, so that a failure can be repeated with the same choices.
    Random random_{7};
    std::string view_;
    std::pair<int, std::string> lastInterruption_;
    std::map<std::string, int> taps_;
    std::size_t snakesLeft_ = 0;
    // Starts from the present total, or the interstitials of earlier weeks would be noted as a new
    // one.
    int ads_ = OskelnService::Instance().AdService->TotalInterstitials();
    int tapsHere_ = 0, curiosity_ = 0, losses_ = 0;
    bool isInvited_ = false;
};

// The first week brings him past the early levels, the others evenly to the last.
int goalOf(int visit) {
    // 14 visits lead to level 42: the first asks for 6 where the division gives 3, the third for
    // 9, the fourteenth for 42. The other 56 share the remaining 79 levels, so the last asks for
    // 121, one past LastLevel.
    constexpr int FirstWeek = 7 * VisitsADay, AfterIt = EarlyLevels + 12;
    if (visit < FirstWeek) return std::max(6, AfterIt * (visit + 1) / FirstWeek);
    return AfterIt + (LastLevel + 1 - AfterIt) * (visit + 1 - FirstWeek) / ((Weeks - 1) * FirstWeek);
}

}  // namespace

TEST(FirstMonth, GoesByWithoutErrorsDeadEndsOrNagging) {
    // One profile for all weeks, so each run carries on from the progress of the one before.
    const Profile profile(Extras::all());
    for (int week = 0; week < Weeks && !HasFailure(); ++week) {
        play(profile, [&](Player& player) {
            // The clock is moved on by the weeks already played, since each week is a run of its
            // own.
            const DateTime monday = Clock::utcNow().addDays(7 * week);
            Clock::source(std::make_shared<SteppedClock>(monday));
            const sight::NoErrors watching;
            ASSERT_TRUE(player.waitUntil([] { return saga::isHome() || LevelService::IsPlayingLevel(); }));
            sight::prepareForPictures();
            Diary diary;
            Visitor visitor(player, diary);
            for (int visit = 0; visit < 7 * VisitsADay && !HasFatalFailure(); ++visit) {
                diary.day = 7 * week + visit / VisitsADay + 1;
                visitor.playUntil(goalOf(week * 7 * VisitsADay + visit));
                static constexpr const char* Entries[] = {"Adventure", "City",     "Pass", "Calendar",
                                                          "Adventure", "Wardrobe", "Race", "Challenges",
                                                          "City",      "League"};
                // Two entries a visit, going round the list of ten in five visits: the first visit
                // takes Adventure and City, the second Pass and Calendar.
                for (int i = 0; i < 2; ++i) visitor.lookInto(Entries[(2 * visit + i) % std::size(Entries)]);
                if (week == 2 && visit == 0) visitor.buildFirstBoard();
                // Visits begin at fixed half days from the start of the week. He stays away for
                // what playing has left of the half day, so long visits don't push the later ones
                // back.
                const DateTime next = monday.addDays(double(visit + 1) / VisitsADay);
                player.minimise((next - Clock::utcNow()).totalSeconds());
            }
            if (week == 0) diary.check();
            // Leaves this week's run, not the test; what follows is asked after the last week.
            if (week < Weeks - 1) return;
            EXPECT_GT(level(), LastLevel);
            EXPECT_GT(game().cityIndex().Value, 0) << "a town";
            EXPECT_GT(game().adventuresCompleted().Value, 0) << "an adventure";
        });
    }
}
