/*
 * Shows the lives and the time to the next one, and runs the popup that gives or sells more. Both
 * views listen for changes of the lives and read the current values once at the start, since
 * listening brings only later changes.
 */
#include "features/modes/challenges/life_views.h"

#include "components/game.h"
#include "features/modes/challenges/lives.h"
#include "features/modes/shared/level_clock.h"
#include "framework/services/oskeln_service.h"
#include "framework/text/localization.h"
#include "ui/controls/price_text.h"

void LifeUiView::whenEnabled() {
    listener_.create(game()).AddAnyLifeListener(*this);
    listener_->AddAnyLifeTimerListener(*this);
    showCount();
    showTimer();
}

void LifeUiView::whenDisabled() {
    listener_.destroy();
    beat_.kill();
    // A beat cut short would leave the icon at a size in between.
    Icon->localScale(One);
}

void LifeUiView::OnAnyLife(GameEntity&, std::int32_t) {
    if (ParticleSystem) {
        ParticleSystem->stop();
        ParticleSystem->play();
    }
    // Only the newest beat runs on. The label changes when it ends and reads the count at that
    // moment, so quick changes in a row still end on the right number.
    beat_.kill();
    beat_ = TweenSequence(this)
                .append(Tween::punchScale(Icon, One * 1.3f, 0.5f, 2, 0.8f))
                .append(Tween::scale(Icon, 1, 0.2f))
                .whenCompleted([this] { showCount(); });
    showTimer();
}

void LifeUiView::showCount() { LifeLabel->SetStaticText(Localization::LifeAmount(toText(Lives::count()))); }

void LifeUiView::showTimer() {
    if (!game().hasLifeTimer()) return TimerLabel->SetLocalizedText("Life.Store.GetButton.Title.Full");
    TimerLabel->SetStaticText(
        Localization::LifeCooldown(minutesAndSeconds(std::ceil(game().lifeTimer().Value))));
}

// --- the store ---

void LifeStorePopupView::Link(Contexts& contexts, GameEntity& entity) {
    ChoicePopupView::Link(contexts, entity);
    entity.AddAnyLifeListener(*this);
    OnAnyLife(entity, Lives::count());
    showPrice(*PriceLebel, LifeProduct);
}

void LifeStorePopupView::AddListeners() {
    on(*GetButton, [this] { Get(); });
    on(*FillButton, [this] {
        if (const auto store = OskelnService::Instance().Iap)
            store->PurchaseProduct(LifeProduct, "life_store");
    });
}

void LifeStorePopupView::OnAnyLife(GameEntity&, std::int32_t lives) {
    const bool isFull = lives >= Lives::FullSet;
    FullLabel->object().active(isFull);
    LifeCanvas->alpha(isFull ? 0 : 1);
    GetButton->IsEnabled(!isFull);
}

// The video belongs to no level, so it isn't counted with those of one. Its life comes even if the popup has
// gone.
void LifeStorePopupView::Get() {
    const auto ads = OskelnService::Instance().AdService;
    if (!ads) return;
    // Stays off until the answer comes, so a second tap can't ask for another video.
    GetButton->IsInteractable = false;
    // Holds the button and not the popup, which may be gone by then; hence the check before use.
    const auto answer = [button = GetButton](bool isWatched) {
        if (isWatched) Lives::give(1);
        if (button) button->IsInteractable = true;
    };
    // A failure takes the same path as an unwatched video: no life, but the button works again.
    ads->ShowRewardedVideo({"life", "get_life", ""}, answer, [answer] { answer(false); });
}
