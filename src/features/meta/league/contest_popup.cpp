#include "features/meta/league/contest_popup.h"

#include "components/game.h"

GameContext& ContestPopupView::game() const { return contexts().game; }

void ContestPopupView::closeWith(GameEntity& other) {
    other.OnDestroyEntity += [close = whileOpen([this] { Close(); })](Entity&) { close(); };
}
