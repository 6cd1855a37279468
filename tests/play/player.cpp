/*
 * Runs the game in a forked child process and moves it on in frames of fixed length. play()
 * prepares the child, starts the engine and the game, hands a Player to the session and turns
 * failed checks into an exit code for the parent. Player finds objects in the scene, queues input
 * and runs frames that take it in. What a session changes in captured variables stays in the
 * child, so results have to be checked inside it.
 */
#include "play/player.h"

#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <cstring>
#include <filesystem>

#include "device/device.h"
#include "engine/base/clock.h"
#include "engine/canvas/awareness.h"
#include "engine/canvas/text_box.h"
#include "engine/canvas/ui_canvas.h"
#include "engine/canvas/user_input.h"
#include "engine/engine.h"
#include "features/economy/rewards/booster_service.h"
#include "features/game/start_game.h"
#include "framework/helpers/collections.h"
#include "framework/helpers/random_service.h"
#include "publisher/publisher_ids.h"

static constexpr double FrameSeconds = 1.0 / 60;

// mkdtemp writes the final name over the X's, so the pattern must be a string of our own. The new
// folder is empty, by which play() knows a first run.
Profile::Profile(Extras::Names extras) : extras_(std::move(extras)) {
    std::string pattern = (std::filesystem::temp_directory_path() / "player-XXXXXX").string();
    folder_ = ::mkdtemp(pattern.data());
}
// The child leaves through _exit and runs no destructor, so the folder stays for the next run
// until the parent lets go of it.
Profile::~Profile() { std::filesystem::remove_all(folder_); }

// Rounds up to whole frames: 0.02 seconds take two, as 0.0033 are left after the first. Zero runs
// none.
void Player::wait(double seconds) {
    for (double left = seconds; left > 0 && !Engine::isQuitting(); left -= FrameSeconds)
        Engine::frame(FrameSeconds);
}

// The condition is asked before the time, so it counts even with zero seconds and once more after
// the last frame.
bool Player::waitUntil(const std::function<bool()>& condition, double seconds) {
    for (double left = seconds; !condition(); left -= FrameSeconds) {
        if (left <= 0 || Engine::isQuitting()) return false;
        Engine::frame(FrameSeconds);
    }
    return true;
}

// Closed popups wait in their pool, with the same names as the open ones.
static SceneObject* shownBelow(const SceneObject& parent, std::string_view name) {
    if (SceneObject* child = parent.child(name); child && child->activeInHierarchy()) return child;
    for (const SceneObject* child : parent.children()) {
        if (SceneObject* found = child->activeInHierarchy() ? shownBelow(*child, name) : nullptr)
            return found;
    }
    return nullptr;
}

// Names in all scenes go before texts, so a text that equals some shown object's name finds that
// object.
SceneObject* Player::find(std::string_view nameOrText) const {
    for (const auto& scene : World::scenes()) {
        for (SceneObject* root : scene->roots()) {
            if (!root->activeInHierarchy()) continue;
            if (root->name() == nameOrText) return root;
            if (SceneObject* found = shownBelow(*root, nameOrText)) return found;
        }
    }
    for (TextBox* text : World::findAll<TextBox>()) {
        if (text->text() == nameOrText) return &text->object();
    }
    return nullptr;
}

bool Player::seesWithin(double seconds, std::string_view nameOrText) {
    return waitUntil([&] { return sees(nameOrText); }, seconds);
}

// Empty both for a missing object and for one without text, so that it can be polled before the
// object exists.
std::string Player::text(std::string_view name) const {
    const SceneObject* object = find(name);
    const TextBox* text = object ? object->getBelow<TextBox>() : nullptr;
    return text ? text->text() : "";
}

static bool isKnown(Vector2 pixel) { return Awareness::knows(UiCanvas::hit(pixel), pixel); }

void Player::tap(Vector2 pixel) {
    // The result is ignored on purpose: a place still unknown after a second is tapped all the
    // same.
    waitUntil([&] { return isKnown(pixel); }, 1);
    tapBlindly(pixel);
}

void Player::tapBlindly(Vector2 pixel) {
    UserInput::put({.kind = InputEvent::PointerMove, .position = pixel});
    UserInput::put({.kind = InputEvent::PointerDown, .position = pixel});
    // Press and release get a frame each, so that the game sees the button held in between.
    Engine::frame(FrameSeconds);
    UserInput::put({.kind = InputEvent::PointerUp, .position = pixel});
    Engine::frame(FrameSeconds);
}

static Vector2 middleOf(const SceneObject& object) {
    return object.rect() ? object.rect()->screenRect().center() : object.position().xy();
}

void Player::tapBlindly(std::string_view nameOrText) {
    const SceneObject* object = find(nameOrText);
    // A failed ASSERT leaves only this method; the session goes on after it.
    ASSERT_TRUE(object) << "Nothing on the screen is called " << nameOrText;
    tapBlindly(middleOf(*object));
}

// It may still be on its way, or about to leave.
void Player::tap(std::string_view nameOrText) {
    const Ref<SceneObject> object = find(nameOrText);
    ASSERT_TRUE(object) << "Nothing on the screen is called " << nameOrText;
    Vector2 place;
    const auto isReady = [&] {
        // Frames pass while waiting, so the object may go or be hidden. Then the last place it was
        // seen at is tapped.
        if (!object || !object->activeInHierarchy()) return true;
        place = middleOf(*object);
        return isKnown(place);
    };
    waitUntil(isReady, 1);
    tapBlindly(place);
}

void Player::drag(Vector2 from, Vector2 to, double seconds) {
    UserInput::put({.kind = InputEvent::PointerDown, .position = from});
    // The share stays below 1 here, so the move after the loop is what reaches the end exactly.
    // With zero seconds the loop and its division are skipped.
    for (double passed = 0; passed < seconds; passed += FrameSeconds) {
        UserInput::put(
            {.kind = InputEvent::PointerMove, .position = lerp(from, to, float(passed / seconds))});
        Engine::frame(FrameSeconds);
    }
    UserInput::put({.kind = InputEvent::PointerMove, .position = to});
    UserInput::put({.kind = InputEvent::PointerUp, .position = to});
    Engine::frame(FrameSeconds);
}

void Player::pressBack() {
    UserInput::put({.kind = InputEvent::KeyDown, .key = Key::Back});
    Engine::frame(FrameSeconds);
    UserInput::put({.kind = InputEvent::KeyUp, .key = Key::Back});
    Engine::frame(FrameSeconds);
}

void Player::minimise(double seconds) {
    Engine::pause(true);
    // The whole absence is one long frame, spent paused.
    Engine::frame(seconds);
    Engine::pause(false);
}

void Player::closeLid(double seconds) {
    const auto clock = std::make_shared<SteppedClock>(Clock::utcNow(), Clock::zoneOffset(Clock::utcNow()));
    // Read while the old clock is still the source, so that monotonic time carries on and only the
    // sleep makes it jump.
    clock->seconds = Clock::monotonicSeconds();
    Clock::source(clock);
    clock->sleep(seconds);
    Engine::frame(FrameSeconds);
}

void Player::picture(const std::string& file) const { Engine::picture(file); }

// Tests jump to the level that they need, and shouldn't find all boosters waiting there to be introduced.
static void knowBoosters() {
    for (const BoosterType type : GetAllValues<BoosterType>()) BoosterService::SetTutorialShown(type);
}

// Every run has the same luck, so what fails once fails again. Try another with --gtest_random_seed.
static void fixLuck() {
    Random::global().seed(std::uint64_t(GTEST_FLAG_GET(random_seed)));
    for (Random* row : {&RandomService::App, &RandomService::View, &RandomService::Game})
        row->seed(Random::global()());
}

// A run that goes round in circles fails its own test. Time spent waiting for a busy machine doesn't count.
static void limitWork() {
    constexpr rlim_t Seconds = 240;
    // The soft limit sends SIGXCPU, the hard one a second later kills. Set after the fork, it
    // binds the child alone.
    const rlimit limit{Seconds, Seconds + 1};
    ::setrlimit(RLIMIT_CPU, &limit);
}

void play(const Profile& profile, const std::function<void(Player&)>& session, EndOfRun end) {
    // Output still buffered would be copied by the fork and printed twice.
    std::fflush(nullptr);
    const pid_t run = ::fork();
    if (run == 0) {
        fixLuck();
        limitWork();
        Clock::source(std::make_shared<SteppedClock>(DateTime(2026, 3, 2, 9, 0, 0, 0, DateKind::Universal)));
        EngineOptions options;
        options.contentFolder = CONTENT_FOLDER;
        options.dataFolder = profile.folder();
        options.hasWindow = false;
        // Asked before the engine starts, as that may already write to the folder.
        const bool isFirstRun = std::filesystem::is_empty(profile.folder());
        Engine::start(options, Device::phone());
        publisherIds() = {};  // a test brings its own, whoever this build belongs to
        if (isFirstRun && profile.extras() != Extras::all()) knowBoosters();
        Extras::switchOffAllBut(profile.extras());
        startGame();
        Player player;
        EXPECT_NO_THROW(session(player));
        if (end == EndOfRun::Quit) Engine::stop();
        // _exit flushes nothing itself. It also keeps the child from returning into the test
        // runner and going on with the remaining tests.
        std::fflush(nullptr);
        ::_exit(testing::Test::HasFailure() ? 1 : 0);
    }
    int status = 0;
    ::waitpid(run, &status, 0);
    EXPECT_TRUE(WIFEXITED(status)) << "The game died: " << ::strsignal(WTERMSIG(status));
    EXPECT_EQ(WEXITSTATUS(status), 0) << "See above what went wrong in this run";
}
