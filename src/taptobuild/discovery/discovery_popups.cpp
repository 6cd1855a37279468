/*
 * Shows a discovered object or the board's wonder, and lets the reward fly to its counter. The
 * first popup only animates hard currency that was paid before, while the second pays soft
 * currency when its button is pressed. The first one's animation is started by a timer, by
 * AddListeners() or by RemoveListeners(), whichever comes first, and unsentReward_ keeps it to
 * one.
 */
#include "taptobuild/discovery/discovery_popups.h"

#include "framework/services/taptic_feedback_service.h"
#include "taptobuild/board/board_data.h"
#include "taptobuild/currency/currencies.h"
#include "taptobuild/objects/number_texts.h"
#include "taptobuild/objects/object_config.h"
#include "taptobuild/shell/links.h"

namespace TapToBuild {

void DiscoveryPopupView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ModalUiPopup::Link(contexts, entity);
    // Wired before the object is looked up, so that the popup can be closed even when there is
    // nothing to show.
    on(*AcceptButton, [this] { Close(); });
    const BoardObjectConfig* found =
        entity.hasVisualAsset() ? findObject(entity.visualAsset().Value) : nullptr;
    if (!found) return;
    Image->sprite(found->sprite());
    unsentReward_ = found->DiscoveryReward;
    RewardLabel->Text(format("+{0}", found->DiscoveryReward));
    Reward->active(found->DiscoveryReward > 0);
    on(*DetailsButton, [this, chain = found->Type] {
        Close();
        CreateGameScreen("DiscoveryMainScreen").AddVisualAsset(chain);
    });
}

void DiscoveryPopupView::Show(Completed whenDone) {
    ModalUiPopup::Show(std::move(whenDone));
    TapticFeedbackService::Instance().Impact(ImpactFeedback::Heavy);
    sending_ = callLater(this, 0.25f, [this] { sendReward(); }).realTime();
    object().makeLastSibling();
}

// One that came in the same frame as another is resumed without ever having been shown.
void DiscoveryPopupView::AddListeners() {
    if (!sending_.isActive()) sendReward();
}

void DiscoveryPopupView::sendReward() {
    // Taking the amount leaves 0 behind: if the timer sends 5, the later call from
    // RemoveListeners() finds 0 and does nothing.
    const int reward = std::exchange(unsentReward_, 0);
    if (reward > 0 && isModeRunning()) AnimateHardCurrency(reward, RewardIcon->object().position());
}

void BoardWonderDiscoveredPopupView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ModalUiPopup::Link(contexts, entity);
    if (!mode().hasLoadedBoard()) return Close();
    const QuestData& quest = loadedBoard().Quest;
    TapticFeedbackService::Instance().Impact(ImpactFeedback::Heavy);
    if (const BoardObjectConfig* wonder = findObject(quest.TargetId)) WonderImage->sprite(wonder->sprite());
    RewardLabel->Text("+" + ToAA(quest.GetReward()));
    // The amount is fixed as the popup opens, so the button pays what the label says.
    on(*OpenButton, [this, reward = quest.GetReward()] {
        ReceiveCurrency(TapToBuildCurrencyType::SoftCurrency, "wonder_discovery", "", reward);
        flyAfterPopup(TapToBuildCurrencyType::SoftCurrency, reward);
        // The request goes at the end of the frame with the entity that bears it.
        LinkedEntity()->isRequestBaeconOrder(true);
        LinkedEntity()->isDestroyed(true);
    });
}

}  // namespace TapToBuild
