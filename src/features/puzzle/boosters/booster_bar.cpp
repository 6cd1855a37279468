/*
 * Shows or hides a booster bar as the level type comes and goes, and runs the bubble that names a
 * booster. Both level events lead to one refresh, which works out the answer afresh from the
 * settings, the level and what suitsLevel says in the subclass.
 */
#include "features/puzzle/boosters/booster_bar.h"

#include "components/game.h"
#include "ecs/contexts.h"
#include "engine/canvas/user_input.h"
#include "features/shared/levels/level_service.h"

void BoostersContainerView::whenCreated() {
    GameEntity& listener = listener_.create(game());
    listener.AddAnyLevelTypeListener(*this);
    listener.AddAnyLevelTypeRemovedListener(*this);
    // The level may have begun before this bar existed, so the present state is read once by hand.
    RefreshVisibility();
}

void BoostersContainerView::RefreshVisibility() {
    object().active(Configs::Boosters->BoostersEnabled && LevelService::IsPlayingLevel() && suitsLevel());
}

bool BoostersMainContainerView::suitsLevel() const {
    return LevelService::CurrentLevelType() == LevelKind::Normal &&
           LevelService::CurrentLevel() >= Configs::Boosters->BoosterMainMinLevel;
}

static constexpr float BubbleSeconds = 0.15f;

void BoosterTutorialBubbleView::Setup(BoosterType type) {
    Name->SetLocalizedText(BoosterService::GetBoosterNameKey(type));
    Description->SetLocalizedText(BoosterService::GetBoosterShortDescriptionKey(type));
    object().localScale({0, 1, 1});
    opening_ = Tween::scale(*this, 1, BubbleSeconds).delay(0.5f).ease(Ease::OutBack);
    isListening_ = true;
}

void BoosterTutorialBubbleView::eachStep() {
    // Listening starts in Setup, so a touch during the half second of delay closes the bubble
    // before it has opened.
    if (!isListening_ || !UserInput::pressed()) return;
    isListening_ = false;
    // Otherwise the opening would go on writing the scale that the closing is shrinking.
    opening_.kill();
    Tween::scale(*this, 0, BubbleSeconds).ease(Ease::InBack).whenCompleted([this] { object().destroy(); });
}
