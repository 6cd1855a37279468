#include "taptobuild/tutorial/tutorial.h"

#include "components/features.h"
#include "components/input.h"
#include "components/tap_to_build_tutorial.h"
#include "ecs/reactive_system.h"
#include "framework/helpers/assets.h"
#include "framework/saving/player_prefs.h"
#include "taptobuild/board/saving.h"
#include "taptobuild/shell/delayed_calls.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/shell/main_config.h"
#include "taptobuild/ui/announcements.h"

namespace TapToBuild {

using M = TapToBuildMatcher;

static std::vector<std::string> faultsOfView(const std::string& asset) {
    if (Addressables::exists<Template>(asset)) return {};
    return {"there is no template \"" + asset + "\""};
}

std::vector<std::string> TutorialStateDefinition::faults() const { return faultsOfView(PathToView); }
std::vector<std::string> TutorialPopupDefinition::faults() const { return faultsOfView(PathToView); }

static void letPlay(Contexts& contexts) {
    contexts.tapToBuild.isSaveSystemEnabled(true);
    contexts.input.ReplaceTapToBuildInputState(InputState::All);
}

class InitializeTutorialSystem final : public UnfilteredReactiveSystem<TapToBuildEntity> {
public:
    explicit InitializeTutorialSystem(Contexts& contexts)
        : UnfilteredReactiveSystem(contexts.tapToBuild, {M::LoadedBoard().Added()}), contexts_(contexts) {}

protected:
    void Trigger() override {
        if (SaveGameService::HasAnyPreexistingSaveData() ||
            Configs::TapToBuild->TutorialStateDefinitions.empty())
            return letPlay(contexts_);
        contexts_.tapToBuild.isSaveSystemEnabled(false);
        contexts_.tapToBuildTutorial.CreateEntity().isRequestStateChange(true);
    }

private:
    Contexts& contexts_;
};

class CreateTutorialViewSystem final : public UnfilteredReactiveSystem<TapToBuildTutorialEntity> {
public:
    explicit CreateTutorialViewSystem(Contexts& contexts)
        : UnfilteredReactiveSystem(contexts.tapToBuildTutorial,
                                   {TapToBuildTutorialMatcher::RequestStateChange().Added()}),
          contexts_(contexts),
          tutorial_(contexts.tapToBuildTutorial) {}

protected:
    void Trigger() override {
        if (SaveGameService::HasAnyPreexistingSaveData()) return;
        const TutorialStateDefinition* next = nextState();
        if (!next) return finish();
        if (!tutorial_.hasCurrentState()) CreateGameCanvasView(contexts_.tapToBuild, "TutorialBackground");
        tutorial_.ReplaceCurrentState(next->State);
        contexts_.input.ReplaceTapToBuildInputState(next->Input);
        CreateGameCanvasView(contexts_.tapToBuild, next->PathToView);
    }

private:
    const TutorialStateDefinition* nextState() const {
        const auto& states = Configs::TapToBuild->TutorialStateDefinitions;
        auto next = states.begin();
        if (tutorial_.hasCurrentState()) {
            next = std::ranges::find(states, tutorial_.currentState().Value, &TutorialStateDefinition::State);
            if (next != states.end()) ++next;
        }
        return next == states.end() ? nullptr : &*next;
    }

    void finish() {
        if (tutorial_.hasCurrentState()) tutorial_.RemoveCurrentState();
        if (tutorial_.hasBackground()) tutorial_.RemoveBackground();
        letPlay(contexts_);
    }

    Contexts& contexts_;
    TapToBuildTutorialContext& tutorial_;
};

class CreateTutorialShopViewSystem final : public UnfilteredReactiveSystem<TapToBuildEntity> {
public:
    explicit CreateTutorialShopViewSystem(TapToBuildContext& game)
        : UnfilteredReactiveSystem(game, {M::PlayerLevel().Added()}), game_(game) {}

protected:
    void Trigger() override {
        if (game_.isTapToBuildStoreSeen() || !game_.hasLoadedBoard()) return;
        if (game_.playerLevel().Value == Configs::TapToBuild->ShopMenuUnlockLevel)
            Assets::Load<Template>("TutorialShopHand")->instantiate();
    }

private:
    TapToBuildContext& game_;
};

// A popup counts as shown from the moment in which it is due.
class LateGameTutorialPopupSystem final : public UnfilteredReactiveSystem<TapToBuildEntity>,
                                          public ITearDownSystem {
public:
    explicit LateGameTutorialPopupSystem(TapToBuildContext& game)
        : UnfilteredReactiveSystem(game, {M::LoadedBoard().Added()}), game_(game) {}
    void TearDown() override { later_.kill(); }

protected:
    void Trigger() override {
        if (!game_.hasLoadedBoard()) return;
        for (const TutorialPopupDefinition& popup : Configs::TapToBuild->TutorialPopups) {
            if (popup.BoardKey != loadedBoard(game_).SaveKey || PlayerPrefs::HasKey(popup.Key)) continue;
            PlayerPrefs::SetInt(popup.Key, 1);
            later_.after(1.5f, [this, asset = popup.PathToView] {
                announcements().window([&game = game_, asset] { CreateGamePopup(game, asset); });
            });
        }
    }

private:
    TapToBuildContext& game_;
    DelayedCalls later_;
};

class TutorialSpawnButtonActivationCostSystem final
    : public UnfilteredReactiveSystem<TapToBuildTutorialEntity> {
public:
    explicit TutorialSpawnButtonActivationCostSystem(Contexts& contexts)
        : UnfilteredReactiveSystem(contexts.tapToBuildTutorial,
                                   {TapToBuildTutorialMatcher::CurrentState().AddedOrRemoved()}),
          contexts_(contexts) {}

protected:
    void Trigger() override {
        const int cost =
            contexts_.tapToBuildTutorial.hasCurrentState() ? 0 : Configs::TapToBuild->SoftCurrencyPerSpawn;
        if (TapToBuildEntity* button = findSpawnButton(contexts_.tapToBuild))
            button->ReplaceActivationCost(button->activationCost().Type, cost);
    }

private:
    Contexts& contexts_;
};

TutorialFeature::TutorialFeature(Contexts& contexts) {
    Add<InitializeTutorialSystem>(contexts);
    Add<CreateTutorialViewSystem>(contexts);
    Add<CreateTutorialShopViewSystem>(contexts.tapToBuild);
    Add<TapToBuildTutorialEventSystems>(contexts);
    Add<LateGameTutorialPopupSystem>(contexts.tapToBuild);
    Add<TutorialSpawnButtonActivationCostSystem>(contexts);
    Add<TapToBuildTutorialCleanupSystems>(contexts);
}

}  // namespace TapToBuild
