/*
 * Keeps a stack of entities for each category, and a history over them, in step with the modal
 * flag. Adding the flag pushes an entity and marks it as the top of its stack; removing it takes
 * the entity out and resumes the one that is last then. The top mark feeds the history, and a
 * replaced history makes the tracking report the screen. The systems hand work on through
 * components and shared lists, not by calling each other.
 */
#include "ui/modal/modal_feature.h"

#include "components/app.h"
#include "components/game.h"
#include "ecs/reactive_system.h"
#include "framework/helpers/text_helpers.h"
#include "framework/reports/tracking.h"
#include "framework/services/oskeln_service.h"
#include "ui/modal/modal_service.h"

namespace {

// AddModalSystem makes a holder for each of these at the start, and the loops below use it without
// asking whether it is there.
constexpr ModalCategory StackedCategories[] = {ModalCategory::Screen, ModalCategory::Popup,
                                               ModalCategory::ModalPopup};
using Stack = std::vector<GameEntity*>;

// Turns a destruction into the loss of the modal flag, so that the stacks and the history need to
// know only one way of leaving.
struct RemoveModalWhenDestroyedSystem final : ReactiveSystem<GameEntity> {
    explicit RemoveModalWhenDestroyedSystem(Contexts& contexts)
        : ReactiveSystem(contexts.game, {GameMatcher::Destroyed().Added()}) {}

    bool Filter(GameEntity& entity) override { return entity.isDestroyed() && entity.isModal(); }
    void Execute(Entities entities) override {
        for (GameEntity& entity : entities) entity.isModal(false);
    }
};

// --- the history ---

// Those that came on top last stand last.
struct AddModalToHistorySystem final : ReactiveSystem<GameEntity>, IInitializeSystem {
    explicit AddModalToHistorySystem(Contexts& contexts)
        : ReactiveSystem(contexts.game, {GameMatcher::TopModal().Added()}), game_(contexts.game) {}

    // The other systems read the history without asking for it, so an empty one has to be there
    // first.
    void Initialize() override { game_.ReplaceModalHistory(std::make_shared<Stack>()); }

    bool Filter(GameEntity& entity) override { return entity.isTopModal(); }
    void Execute(Entities entities) override {
        const std::shared_ptr<Stack> history = game_.modalHistory().Value;
        for (GameEntity& entity : entities) {
            // One that comes on top again moves to the end and isn't listed twice: A, B becomes B,
            // A.
            std::erase(*history, &entity);
            history->push_back(&entity);
        }
        // The list was changed in place, which nobody notices; replacing the component, even with
        // the same pointer, is what the tracking reacts to.
        game_.ReplaceModalHistory(history);
    }

private:
    GameContext& game_;
};

struct RemoveModalFromHistorySystem final : ReactiveSystem<GameEntity> {
    explicit RemoveModalFromHistorySystem(Contexts& contexts)
        : ReactiveSystem(contexts.game, {GameMatcher::Modal().Removed()}), game_(contexts.game) {}

    // Nothing needs checking: an entity that never came on top isn't in the history, and erasing
    // it does nothing.
    bool Filter(GameEntity&) override { return true; }
    void Execute(Entities entities) override {
        const std::shared_ptr<Stack> history = game_.modalHistory().Value;
        for (GameEntity& entity : entities) std::erase(*history, &entity);
        game_.ReplaceModalHistory(history);
    }

private:
    GameContext& game_;
};

// The name is empty while no game is active.
std::string gameName(AppContext& app) {
    const AppEntity* playing = app.activeGameEntity();
    return playing ? playing->game().GameName : std::string();
}

// Tells analytics what the player looks at.
struct TrackTopModalSystem final : UnfilteredReactiveSystem<GameEntity>, IInitializeSystem, ITearDownSystem {
    // It reacts to the component and not to its last entry, so a replacement is reported even when
    // the same view stays last.
    explicit TrackTopModalSystem(Contexts& contexts)
        : UnfilteredReactiveSystem(contexts.game, {GameMatcher::ModalHistory().AddedOrRemoved()}),
          contexts_(contexts) {}

    void Initialize() override {
        OskelnService::Instance().AppPausedService.ShowingAdChanged +=
            {this, &TrackTopModalSystem::OnShowingAdChanged};
    }
    void TearDown() override {
        // Names the same object and method as Initialize did, or the service would keep a handler
        // to a system that has been torn down.
        OskelnService::Instance().AppPausedService.ShowingAdChanged -=
            {this, &TrackTopModalSystem::OnShowingAdChanged};
    }

    void Trigger() override {
        const std::string game = gameName(contexts_.app), screen = currentScreen();
        logDebug("Tracking", "TrackScreen Game: " + game + " Screen: " + screen);
        track("screen_view", 1, {{"screen_name", screen}, {"screen_class", game}});
    }

private:
    void OnShowingAdChanged(bool) { Trigger(); }

    // "DailyRaceStartPopup" is the screen "dailyracestart"; the game's own name is left out as well.
    std::string currentScreen() const {
        // An ad goes before whatever the history says, and its end reports the screen behind it
        // anew.
        if (OskelnService::Instance().AppPausedService.IsShowingAd()) return "ad";
        const std::shared_ptr<Stack> history = contexts_.game.modalHistory().Value;
        if (history->empty() || !history->back()->hasAsset()) return "game";
        std::string screen = lowerCase(history->back()->asset().Value);
        for (const std::string& word : {std::string(" "), lowerCase(gameName(contexts_.app)),
                                        std::string("popup"), std::string("menu"), std::string("screen")}) {
            // An empty word is found in any text and would keep the loop going for ever. Searching
            // from the start each time also catches a word that only an erasure has joined. In the
            // game "Race", "Race Shop Popup" becomes "shop".
            while (!word.empty() && screen.find(word) != std::string::npos)
                screen.erase(screen.find(word), word.size());
        }
        return screen;
    }

    Contexts& contexts_;
};

// --- the stacks ---

struct RemoveModalSystem final : ReactiveSystem<GameEntity> {
    explicit RemoveModalSystem(Contexts& contexts)
        : ReactiveSystem(contexts.game, {GameMatcher::Modal().Removed()}), contexts_(contexts) {}

    // An entity that has its flag back by now stays in its stack.
    bool Filter(GameEntity& entity) override { return !entity.isModal(); }
    void Execute(Entities entities) override {
        for (const ModalCategory category : StackedCategories) {
            const std::shared_ptr<Stack> stack =
                GetEntityWithModalStack(contexts_.app, category)->modalStack().Value;
            bool hasChanged = false;
            for (GameEntity& entity : entities) {
                // Being in the list decides which stack an entity leaves; its category isn't read,
                // so it needn't have one any more.
                if (std::erase(*stack, &entity) == 0) continue;
                hasChanged = true;
                // One that is no longer enabled just leaves the list, and its components are left
                // alone.
                if (!entity.isEnabled()) continue;
                entity.isTopModal(false);
                entity.ReplaceModalState(ModalState::Hide);
            }
            if (!hasChanged) continue;
            GetEntityWithModalStack(contexts_.app, category)->ReplaceModalStack(category, stack);
            if (stack->empty()) continue;
            // This also happens when one from beneath has gone: the last one is then told to
            // resume although it was on top already.
            stack->back()->isTopModal(true);
            stack->back()->ReplaceModalState(ModalState::Resume);
        }
    }

private:
    Contexts& contexts_;
};

struct AddModalSystem final : ReactiveSystem<GameEntity>, IInitializeSystem {
    explicit AddModalSystem(Contexts& contexts)
        : ReactiveSystem(contexts.game, {GameMatcher::Modal().Added()}), contexts_(contexts) {}

    void Initialize() override {
        for (const ModalCategory category : StackedCategories)
            contexts_.app.CreateEntity().AddModalStack(category, std::make_shared<Stack>());
    }

    // Execute reads the category without asking, so an entity has to have one.
    bool Filter(GameEntity& entity) override { return entity.isModal() && entity.hasModalCategory(); }
    // Of several that open together only the last one is shown; the others wait beneath it.
    void Execute(Entities entities) override {
        for (const ModalCategory category : StackedCategories) {
            Stack opened;
            for (GameEntity& entity : entities) {
                if (entity.modalCategory().Value == category) opened.push_back(&entity);
            }
            if (opened.empty()) continue;
            // The order in which the entities were collected doesn't count. Of the indices 7 and
            // 5, 5 goes in first and 7 ends on top.
            std::ranges::stable_sort(opened, {}, &GameEntity::creationIndex);

            AppEntity& holder = *GetEntityWithModalStack(contexts_.app, category);
            const std::shared_ptr<Stack> stack = holder.modalStack().Value;
            // The former top has to step back before the insertion, while it is still the last
            // one.
            if (!stack->empty()) {
                stack->back()->isTopModal(false);
                stack->back()->ReplaceModalState(ModalState::Suspend);
            }
            stack->insert(stack->end(), opened.begin(), opened.end());
            // The last one gets this too, and Show replaces it at once. If B and C open together
            // over A, then A and B end up suspended and C is shown.
            for (GameEntity* entity : opened) entity->ReplaceModalState(ModalState::Suspend);
            stack->back()->isTopModal(true);
            stack->back()->ReplaceModalState(ModalState::Show);
            holder.ReplaceModalStack(category, stack);
        }
    }

private:
    Contexts& contexts_;
};

}  // namespace

ModalFeature::ModalFeature(Contexts& contexts) {
    contexts.game.SetModalCategories(std::make_shared<std::vector<ModalCategory>>(
        std::begin(StackedCategories), std::end(StackedCategories)));
    ModalService::Instance().Init(contexts);

    Add<RemoveModalWhenDestroyedSystem>(contexts);
    Add<AddModalToHistorySystem>(contexts);
    Add<RemoveModalFromHistorySystem>(contexts);
    Add<TrackTopModalSystem>(contexts);
    // Removing stands before adding. When B leaves the stack A, B and C opens, A is resumed first
    // and then suspended again under C.
    Add<RemoveModalSystem>(contexts);
    Add<AddModalSystem>(contexts);
}
