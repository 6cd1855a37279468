/*
 * Runs the board's tutorials one at a time. The stored count of completed ones is also the index
 * of the next in the list, so a new order of the list changes what a player gets next. While a
 * tutorial is current, its completion event leads back here, where it is let go and the count goes
 * up.
 */
#include "features/puzzle/tutorial/tutorial_manager.h"

#include "components/coilvane.h"
#include "ecs/contexts.h"
#include "engine/base/preferences.h"

static constexpr const char* PastTutorials = "PastTutorials";

void TutorialManager::whenCreated() { board().ReplaceTutorialManager(this); }

void TutorialManager::whenDestroyed() {
    forget();
    // Another manager may have replaced this one on the board; its entry has to stay.
    if (board().hasTutorialManager() && board().tutorialManager().Value == Ref<TutorialManager>(this))
        board().RemoveTutorialManager();
}

void TutorialManager::TryTutorial(std::int32_t level) {
    // Goes before the count is read, since closing the running tutorial may complete it and raise
    // the count.
    TryCloseTutorial();
    const auto next = std::size_t(Preferences::getInt(PastTutorials));
    if (next >= tutorials.size() || !tutorials[next]->ShouldShowTutorial(level)) return;
    current_ = tutorials[next];
    current_->OnTutorialCompleted += {this, &TutorialManager::OnTutorialCompleted};
    current_->StartTutorial();
}

void TutorialManager::TryCloseTutorial() {
    if (current_) current_->TryCloseTutorial();
}

void TutorialManager::OnTutorialCompleted() {
    forget();
    Preferences::setInt(PastTutorials, Preferences::getInt(PastTutorials) + 1);
}

void TutorialManager::forget() {
    if (current_) current_->OnTutorialCompleted -= {this, &TutorialManager::OnTutorialCompleted};
    current_ = nullptr;
}
