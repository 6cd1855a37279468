/*
 * Shows a view only while the sets of blockers that concern it are empty. Blocking alters the
 * shared set in place and then replaces the component with the same pointer, so that the listening
 * views check again.
 */
#include "ui/screens/game_ui_view.h"

#include "components/game.h"

static bool change(std::unordered_set<Identity>& blockers, Identity who, bool blocks) {
    // True only if the set has changed, so repeated calls notify nobody. Blocks don't add up: one
    // release undoes two blocks by the same object.
    return blocks ? blockers.insert(who).second : blockers.erase(who) > 0;
}

void blockGameUi(GameContext& game, Identity who, bool blocks) {
    const auto blockers = game.gameUiBlockers().Value;
    if (change(*blockers, who, blocks)) game.ReplaceGameUiBlockers(blockers);
}

void blockDefaultGameUi(GameContext& game, Identity who, bool blocks) {
    const auto blockers = game.defaultGameUiBlockers().Value;
    if (change(*blockers, who, blocks)) game.ReplaceDefaultGameUiBlockers(blockers);
}

void GameUiView::Link(Contexts& contexts, GameEntity& entity) {
    ZunderView::Link(contexts, entity);
    entity.AddAnyGameUiBlockersListener(*this);
    // This is virtual, so a derived view's own checks run here before the rest of its Link().
    UpdateVisible();
}

bool GameUiView::IsVisible() const { return contexts().game.gameUiBlockers().Value->empty(); }
void GameUiView::UpdateVisible() { object().active(IsVisible()); }

void DefaultGameUiView::Link(Contexts& contexts, GameEntity& entity) {
    GameUiView::Link(contexts, entity);
    entity.AddAnyDefaultGameUiBlockersListener(*this);
}

bool DefaultGameUiView::IsVisible() const {
    return GameUiView::IsVisible() &&
           (!IsAffectedByDefaultGameUiBlockers || contexts().game.defaultGameUiBlockers().Value->empty());
}
