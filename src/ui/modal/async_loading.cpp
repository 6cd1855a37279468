/*
 * Puts up a cover when the loading flag is set and takes it away when the flag goes. The system
 * only asks for the cover; the view then finds the wait by itself, appears as the wait demands,
 * and closes on its removal. The close button merely clears the flag, so it leaves by the same way
 * as a wait that ends by itself.
 */
#include "ui/modal/async_loading.h"

#include "components/app.h"
#include "components/game.h"
#include "ui/modal/opening_views.h"

static constexpr float LogoSeconds = 0.5f, PatienceSeconds = 7, CloseButtonSeconds = 1;

AsyncLoadingSystem::AsyncLoadingSystem(Contexts& contexts)
    : ReactiveSystem(contexts.app, {AppMatcher::AsyncLoading().Added()}), contexts_(contexts) {}

// The flag may be gone again by the time this runs; then no cover is made.
bool AsyncLoadingSystem::Filter(AppEntity& entity) { return entity.isAsyncLoading(); }

void AsyncLoadingSystem::Execute(Entities) {
    CreateUnsafeForegroundCanvasView(contexts_.game, "AsyncLoading", true);
}

void AsyncLoadingView::Link(Contexts& contexts, GameEntity& entity) {
    ZunderView::Link(contexts, entity);
    listener_.create(contexts.app).AddAnyAsyncLoadingRemovedListener(*this);
    CloseButton->AddClickListener({this, &AsyncLoadingView::OnCloseButton});
    CloseButton->object().active(false);

    // The wait may be over before the cover is there.
    wait_ = contexts.app.asyncLoadingEntity();
    if (!wait_) return Close();
    appear(wait_->isAsyncLoadingFadeIn());
    if (wait_->isCancelable()) offerToClose();
}

// One wait may follow another within a frame; the new cover then hears of the old one's end.
void AsyncLoadingView::OnAnyAsyncLoadingRemoved(AppEntity& ended) {
    if (&ended == wait_) Close();
}

void AsyncLoadingView::OnDestroyed(GameEntity& entity) {
    // The sequences work on members of this view, so neither may run on after it.
    coming_.kill();
    closeButtonComing_.kill();
    CloseButton->RemoveAllClickListeners();
    listener_.destroy();
    ZunderView::OnDestroyed(entity);
}

void AsyncLoadingView::appear(bool fades) {
    Background->alpha(fades ? 0 : 1);
    Logo->color(Configs::Theme->AsyncLoadingOuterColor.withAlpha(fades ? 0 : 1));
    if (!fades) return;
    coming_ = TweenSequence(this)
                  .append(Tween::fade(Background, 1, Configs::Theme->AsyncLoadingFadeInDuration))
                  .append(Tween::fade(Logo, 1, LogoSeconds));
}

void AsyncLoadingView::offerToClose() {
    UiGroup& button = *CloseButton->get<UiGroup>();
    button.alpha(0);
    // The button is inactive for 7 seconds, then becomes active at alpha 0 and is fully visible
    // after 8.
    closeButtonComing_ = TweenSequence(this)
                             .interval(PatienceSeconds)
                             .call([this] { CloseButton->object().active(true); })
                             .append(Tween::fade(button, 1, CloseButtonSeconds));
}

void AsyncLoadingView::OnCloseButton(UiButtonBase&) { contexts().app.isAsyncLoading(false); }
