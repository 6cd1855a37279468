/*
 * Decides when the bar below the board may be seen and fades it accordingly. Each level start
 * compares the number of completed levels with that of the previous start, which tells a retry
 * from a new level. IsVisible() joins the result with the blockers, the menu, the level's end and
 * the minimum level, and UpdateVisible() turns the answer into a fade.
 */
#include "ui/screens/bottom_ui_view.h"

#include "components/coilvane.h"
#include "components/game.h"

static constexpr float FadeSeconds = 0.5f;

void BottomUiButton::SetEnabled(bool isEnabled) {
    Button->IsEnabled(isEnabled);
    Button->IsInteractable = isEnabled;
}

void BottomUiView::whenCreated() {
    // The buttons' contexts() dereferences a null pointer until Setup() has run.
    for (BottomUiButton* button : Buttons->allBelow<BottomUiButton>(true))
        button->Setup(Contexts::sharedInstance());
}

void BottomUiView::Link(Contexts& contexts, GameEntity& entity) {
    DefaultGameUiView::Link(contexts, entity);
    entity.AddAnyCurrentLevelListener(*this);
    entity.AddAnyLevelCompleteListener(*this);
    entity.AddAnyLevelCompleteRemovedListener(*this);
    entity.AddAnyLevelFailedListener(*this);
    entity.AddAnyLevelFailedRemovedListener(*this);
    object().makeFirstSibling();
    // No count of completed levels equals -1, so the first start is not taken for a retry.
    lastLevel_ = -1;
    // The base Link() has already called UpdateVisible() and so started a fade; the bar is to
    // begin hidden at once.
    fade_.kill();
    CanvasGroup->alpha(0);
    Buttons->active(false);
}

void BottomUiView::OnAnyCurrentLevel(GameEntity&, std::int32_t) {
    if (!contexts().coilvane.isInputEnabled()) return;  // its board isn't there yet, so nothing was tried
    GameContext& game = contexts().game;
    const std::int32_t level = game.hasCompletedLevels() ? game.completedLevels().Value : 0;
    // After a win the count goes from 4 to 5, which differs from the last start, so the bar stays
    // away unless there is a hint. Starting again without a win finds 5 and 5, and allows it.
    isAllowed_ = level == lastLevel_ || game.hasLevelHint();
    lastLevel_ = level;
    UpdateVisible();
}

bool BottomUiView::IsVisible() const {
    GameContext& game = contexts().game;
    return DefaultGameUiView::IsVisible() && isAllowed_ && !game.isMainMenu() && !game.isLevelComplete() &&
           !game.isLevelFailed() && game.hasCompletedLevels() && game.completedLevels().Value >= minLevel();
}

// The bar itself stays active, so that it goes on listening and can fade.
void BottomUiView::UpdateVisible() {
    fade_.kill();
    if (IsVisible()) {
        Buttons->active(true);
        fade_ = Tween::fade(CanvasGroup, 1, FadeSeconds);
    } else {
        fade_ = Tween::fade(CanvasGroup, 0, FadeSeconds).whenCompleted([this] { Buttons->active(false); });
    }
}
