/*
 * Puts the offer of a special level to the player and turns the answer into a request for the
 * level or a skip. Both buttons lead to answer(), directly or by way of a video; it marks an
 * outcome, reports it, acts and closes. The map's variant reads that mark when it is destroyed, to
 * tell an answer from a mere closing.
 */
#include "features/modes/special_levels/special_level_offers.h"

#include "components/coilvane.h"
#include "components/game.h"
#include "features/flow/saga/saga_map_service.h"
#include "features/shared/levels/level_service.h"

void SpecialLevelOfferPopupView::Link(Contexts& contexts, GameEntity& entity) {
    ChoicePopupView::Link(contexts, entity);
    hasOutcome_ = false;
    refresh();
}

// The multiplier may have been bought meanwhile.
void SpecialLevelOfferPopupView::Resume(Completed whenDone) {
    ChoicePopupView::Resume(std::move(whenDone));
    refresh();
}

void SpecialLevelOfferPopupView::refresh() {
    AdIcon->active(kind().needsVideo());
    PlayButton->Stakes = kind().needsVideo() ? Stake::Much : Stake::Nothing;
    RewardContainer->active(kind().offeredReward != nullptr);
    if (kind().offeredReward) Reward->SetStaticText(format("+{0}", kind().offeredReward()));
}

void SpecialLevelOfferPopupView::AddListeners() {
    on(*PlayButton, [this] { play(); });
    on(*SkipButton, [this] { answer(false); });
}

void SpecialLevelOfferPopupView::play() {
    if (!kind().needsVideo()) return answer(true);
    // Only the first callback accepts; the second closes without an outcome, so no offer is
    // reported.
    settleForVideo({kind().name, kind().name + "_level", ""}, [this] { answer(true); }, [this] { Close(); });
}

void SpecialLevelOfferPopupView::answer(bool isAccepted) {
    settle();
    hasOutcome_ = true;
    kind().reportOffer(isAccepted);
    if (isAccepted)
        kind().request();
    else
        Skip();
    Close();
}

void SagaOfferPopupView::Skip() {
    if (SagaMapService::SagaMapEnabled()) SagaMapService::skipLevel();
}

void SagaOfferPopupView::OnDestroyed(GameEntity& entity) {
    // With a level being played or the main menu already there, the player isn't stranded.
    const bool isStranded = !hasOutcome() && !LevelService::IsPlayingLevel() && !game().isMainMenu();
    if (isStranded && board().isGameBarrierCreated()) SagaMapService::GoToMainMenu();
    SpecialLevelOfferPopupView::OnDestroyed(entity);
}
