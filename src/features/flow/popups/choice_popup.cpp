/*
 * Gives a popup one entrance and one accepted press for each time it is linked. Link begins a new
 * visit and clears both flags, Show and Resume lead to the same entrance, and the buttons
 * registered through on() are let go by RemoveListeners. Videos and timers answer late, so their
 * actions go through whileOpen, which ties them to the visit that asked.
 */
#include "features/flow/popups/choice_popup.h"

#include "components/game.h"
#include "engine/scene/delayed_call.h"
#include "framework/helpers/random_service.h"
#include "framework/helpers/text_list.h"

void ChoicePopupView::Link(Contexts& contexts, GameEntity& entity) {
    ModalUiPopup::Link(contexts, entity);
    if (EndsWithLevel) entity.isCleanUpWithLevel(true);
    ++visit_;
    hasEntered_ = isSettled_ = false;
}

void ChoicePopupView::Show(Completed whenDone) {
    ModalUiPopup::Show(std::move(whenDone));
    playEntrance();
}

// A popup that opened beneath another is seen for the first time now.
void ChoicePopupView::Resume(Completed whenDone) {
    ModalUiPopup::Resume(std::move(whenDone));
    playEntrance();
}

void ChoicePopupView::playEntrance() {
    PopupEntrance* entrance = get<PopupEntrance>();
    // The flag is set even where there is no entrance, and Show followed by Resume plays it once.
    if (std::exchange(hasEntered_, true) || !entrance) return;
    TweenSequence sequence = entrance->Play();
    enter(sequence);
}

void ChoicePopupView::on(UiButtonBase& button, Action action) {
    buttons_.push_back(&button);
    button.AddClickListener([this, action = std::move(action)](UiButtonBase&) {
        if (!isSettled_) action();
    });
}

void ChoicePopupView::RemoveListeners() {
    // The list is emptied as it is read, so a second call finds nothing to remove.
    for (const Ref<UiButtonBase>& button : std::exchange(buttons_, {})) button->RemoveAllClickListeners();
}

void ChoicePopupView::settleForVideo(const AdCallParameters& video, Action onReward, Action onFailure) {
    settle();
    // Both answers are wrapped before the video starts, which ties them to the present visit.
    const Action reward = whileOpen(std::move(onReward)), reopen = whileOpen([this] { isSettled_ = false; });
    GameAdService::ShowRewardedVideo(
        video, [=](bool isWatched) { (isWatched ? reward : reopen)(); },
        onFailure ? whileOpen(std::move(onFailure)) : reopen);
}

ChoicePopupView::Action ChoicePopupView::whileOpen(Action action) {
    // An action made in visit 3 does nothing once Link has counted to 4, even though the same view
    // is open.
    return [self = Ref<ChoicePopupView>(this), visit = visit_, action = std::move(action)] {
        if (self && self->visit_ == visit && !self->isClosing()) action();
    };
}

void ChoicePopupView::later(float realSeconds, Action action) {
    callLater(this, realSeconds, whileOpen(std::move(action))).realTime();
}

std::string ChoicePopupView::anyOf(std::string_view list) {
    const std::vector<std::string_view> entries = splitList(list);
    return entries.empty() ? "" : std::string(RandomService::View.pick(entries));
}
