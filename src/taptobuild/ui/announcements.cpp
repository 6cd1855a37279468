/*
 * Holds back queued words and windows until nothing stands in their way, then lets out at most one
 * in a step. The system steps the one shared queue and empties it on teardown, since the queue
 * itself outlives the mode.
 */
#include "taptobuild/ui/announcements.h"

#include "components/app.h"
#include "components/input.h"
#include "components/tap_to_build.h"
#include "ecs/contexts.h"
#include "engine/canvas/user_input.h"
#include "framework/services/oskeln_service.h"
#include "taptobuild/board/board_loading.h"
#include "taptobuild/shell/kinds.h"
#include "taptobuild/ui/overlay_effects.h"
#include "ui/modal/modal_service.h"

namespace TapToBuild {

Announcements& announcements() {
    static Announcements& ofTheMode = *new Announcements;
    return ofTheMode;
}

// Touches that the board refuses are no play.
static bool isPlaying() {
    return (UserInput::touches() > 0 || UserInput::released()) && input().hasTapToBuildInputState() &&
           input().tapToBuildInputState().Value != InputState::None;
}

// Clouds hide the screen, and a window may ask for the board.
static bool isBetweenBoards() { return !mode().hasLoadedBoard() || World::find<BoardLoadingScreenView>(); }

void Announcements::step() {
    constexpr double RestSeconds = 0.6;
    // Comes before the returns below, so that play is noted even while something else holds the
    // queue back.
    if (isPlaying()) disturbedAt_ = Clock::monotonicSeconds();
    if (waiting_.empty() || ModalService::Instance().HasAnyModalUi() || app().isAsyncLoading() ||
        OskelnService::Instance().AppPausedService.IsShowingAd())
        return;
    const bool isResting = Clock::monotonicSeconds() - disturbedAt_ >= RestSeconds;
    // The first entry that may go now. While the finger is busy a word overtakes the windows
    // before it; after 0.6 seconds of rest the oldest entry goes, whatever it is.
    const auto next =
        std::ranges::find_if(waiting_, [&](const Waiting& each) { return isResting || !each.isWindow; });
    if (next == waiting_.end() || World::find<OverlayEffectView>() || isBetweenBoards()) return;
    if (next->isWindow) disturbedAt_ = Clock::monotonicSeconds();  // it is about to arrive
    // Taken out before it is called: tell() may queue something new, which could move the vector's
    // contents and leave next dangling.
    const Tell tell = std::move(next->tell);
    waiting_.erase(next);
    tell();
}

namespace {

struct AnnouncementsSystem final : IExecuteSystem, ITearDownSystem {
    void Execute() override { announcements().step(); }
    void TearDown() override { announcements().clear(); }
};

}  // namespace

AnnouncementsFeature::AnnouncementsFeature() { Add<AnnouncementsSystem>(); }

}  // namespace TapToBuild
