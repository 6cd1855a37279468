/*
 * Showing or hiding the page switches its whole object on or off.
 */
#include "ui/controls/tab_screen.h"

void TabScreen::OnVisible() { object().active(true); }
void TabScreen::OnHidden() { object().active(false); }

Vector2 TabScreen::GetAnchoredPosition() const { return rect().anchoredPosition(); }
