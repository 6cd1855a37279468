/*
 * Runs the tutorial as a chain of states from the settings. When the board is loaded and nothing
 * was saved before, a request entity starts the chain; each request moves to the next state, sets
 * its input and creates its view, and that view makes the next request when the player is done.
 * After the last state, saving and board input are turned on. The other systems show the shop hint
 * and the popups of later boards, and set the price of the spawn button by whether a state is
 * current.
 */
#include "taptobuild/tutorial/tutorial.h"

#include "components/features.h"
#include "components/input.h"
#include "components/tap_to_build_tutorial.h"
#include "ecs/contexts.h"
#include "ecs/reactive_system.h"
#include "framework/helpers/assets.h"
#include "framework/saving/player_prefs.h"
#include "taptobuild/board/board_input.h"
#include "taptobuild/board/saving.h"
#include "taptobuild/player/player_level.h"
#include "taptobuild/shell/delayed_calls.h"
#include "taptobuild/shell/fault_list.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/shell/main_config.h"
#include "taptobuild/ui/announcements.h"

namespace TapToBuild {

using M = TapToBuildMatcher;

// Shared by both definitions: lists what is wrong with the template that a view's path names, and
// is empty if nothing is.
static std::vector<std::string> faultsOfView(const std::string& asset) {
    FaultList found;
    found.expectTemplate(asset);
    return found;
}

std::vector<std::string> TutorialStateDefinition::faults() const { return faultsOfView(PathToView); }
std::vector<std::string> TutorialPopupDefinition::faults() const { return faultsOfView(PathToView); }

// The way out for a player without a tutorial and for one who has finished it. It undoes the save
// stop from the start of the tutorial.
static void letPlay() {
    mode().isSaveSystemEnabled(true);
    resumeBoardInput();
}

namespace {

struct InitializeTutorialSystem final : UnfilteredReactiveSystem<TapToBuildEntity> {
    InitializeTutorialSystem() : UnfilteredReactiveSystem(mode(), {M::LoadedBoard().Added()}) {}

    void Trigger() override {
        if (SaveGameService::HasAnyPreexistingSaveData() ||
            Configs::TapToBuild->TutorialStateDefinitions.empty())
            return letPlay();
        mode().isSaveSystemEnabled(false);
        // Even the first state is entered by a request, so CreateTutorialViewSystem is the one
        // place where states change.
        tutorial().CreateEntity().isRequestStateChange(true);
    }
};

struct CreateTutorialViewSystem final : UnfilteredReactiveSystem<TapToBuildTutorialEntity> {
    CreateTutorialViewSystem()
        : UnfilteredReactiveSystem(tutorial(), {TapToBuildTutorialMatcher::RequestStateChange().Added()}) {}

    void Trigger() override {
        if (SaveGameService::HasAnyPreexistingSaveData()) return;
        const TutorialStateDefinition* next = nextState();
        if (!next) return finish();
        // Asked before the state is replaced: only the first step has no current state, and so the
        // background is created once and stays for the later ones.
        if (!tutorial().hasCurrentState()) CreateGameCanvasView("TutorialBackground");
        // State and input are set before the view is created, so the view finds them in place when
        // it links.
        tutorial().ReplaceCurrentState(next->State);
        input().ReplaceTapToBuildInputState(next->Input);
        CreateGameCanvasView(next->PathToView);
    }

private:
    // Without a current state this is the first of the list, otherwise the one after it. With
    // states A, B and C, B leads to C, and C leads to null, which ends the tutorial.
    const TutorialStateDefinition* nextState() const {
        const auto& states = Configs::TapToBuild->TutorialStateDefinitions;
        auto next = states.begin();
        if (tutorial().hasCurrentState()) {
            next =
                std::ranges::find(states, tutorial().currentState().Value, &TutorialStateDefinition::State);
            // A state that the settings don't list gives end(), which must not be stepped past; it
            // ends the tutorial too.
            if (next != states.end()) ++next;
        }
        return next == states.end() ? nullptr : &*next;
    }

    // Removing the state brings back the spawn price, and removing the background lets its view
    // fade out and close.
    void finish() {
        if (tutorial().hasCurrentState()) tutorial().RemoveCurrentState();
        if (tutorial().hasBackground()) tutorial().RemoveBackground();
        letPlay();
    }
};

struct CreateTutorialShopViewSystem final : UnfilteredReactiveSystem<TapToBuildEntity> {
    CreateTutorialShopViewSystem() : UnfilteredReactiveSystem(mode(), {M::PlayerLevel().Added()}) {}

    void Trigger() override {
        // The level may be set before a board is there, and a player who has been to the store
        // needs no hint.
        if (mode().isTapToBuildStoreSeen() || !mode().hasLoadedBoard()) return;
        // Equal, not at least: the hand appears on reaching this level and not again on each later
        // one.
        if (playerLevel() == Configs::TapToBuild->ShopMenuUnlockLevel)
            Assets::Load<Template>("TutorialShopHand")->instantiate();
    }
};

// A popup counts as shown from the moment in which it is due.
struct LateGameTutorialPopupSystem final : UnfilteredReactiveSystem<TapToBuildEntity> {
    LateGameTutorialPopupSystem() : UnfilteredReactiveSystem(mode(), {M::LoadedBoard().Added()}) {}

    void Trigger() override {
        if (!mode().hasLoadedBoard()) return;
        for (const TutorialPopupDefinition& popup : Configs::TapToBuild->TutorialPopups) {
            // The key in PlayerPrefs is kept apart from the board's save, so coming back to the
            // board doesn't bring the popup again.
            if (popup.BoardKey != loadedBoard().SaveKey || PlayerPrefs::HasKey(popup.Key)) continue;
            PlayerPrefs::SetInt(popup.Key, 1);
            // The path is copied into both callbacks, since they run after this loop and possibly
            // after a wait for other windows.
            whileOpen().after(1.5f, [asset = popup.PathToView] {
                announcements().window([asset] { CreateGamePopup(asset); });
            });
        }
    }
};

// Reacts to the state being added as well as removed: the cost is 0 from the first state on and
// SoftCurrencyPerSpawn after the last.
struct TutorialSpawnButtonActivationCostSystem final : UnfilteredReactiveSystem<TapToBuildTutorialEntity> {
    TutorialSpawnButtonActivationCostSystem()
        : UnfilteredReactiveSystem(tutorial(), {TapToBuildTutorialMatcher::CurrentState().AddedOrRemoved()}) {
    }

    void Trigger() override {
        const int cost = tutorial().hasCurrentState() ? 0 : Configs::TapToBuild->SoftCurrencyPerSpawn;
        // Only the amount changes; the currency type is taken over from the button. A board
        // without the button is left alone.
        if (TapToBuildEntity* button = findSpawnButton())
            button->ReplaceActivationCost(button->activationCost().Type, cost);
    }
};

}  // namespace

TutorialFeature::TutorialFeature() {
    Add<InitializeTutorialSystem>();
    Add<CreateTutorialViewSystem>();
    Add<CreateTutorialShopViewSystem>();
    Add<TapToBuildTutorialEventSystems>(Contexts::sharedInstance());
    Add<LateGameTutorialPopupSystem>();
    Add<TutorialSpawnButtonActivationCostSystem>();
    Add<TapToBuildTutorialCleanupSystems>(Contexts::sharedInstance());
}

}  // namespace TapToBuild
