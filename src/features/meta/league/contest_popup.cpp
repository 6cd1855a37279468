/*
 * Lets one view close itself when another entity is destroyed.
 */
#include "features/meta/league/contest_popup.h"

#include "components/game.h"

void ContestPopupView::closeWith(GameEntity& other) {
    other.OnDestroyEntity += [close = whileOpen([this] { Close(); })](Entity&) { close(); };
}
