#include "ui/modal/modal_ui_view.h"

#include "components/app.h"
#include "components/game.h"
#include "engine/canvas/awareness.h"
#include "ui/modal/go_back.h"

void ModalUiView::Show(Completed whenDone) {
    ModalZunderView::Show();
    Awareness::opens(object());
    takeBackKey();
    arrive(ModalState::Show, std::move(whenDone));
}

void ModalUiView::Resume(Completed whenDone) {
    ModalZunderView::Resume();
    takeBackKey();  // it may never have been shown before: two views can open in one frame
    arrive(ModalState::Resume, std::move(whenDone));
}

void ModalUiView::Hide(Completed whenDone) {
    beginToLeave();
    Awareness::answered();
    returnBackKey();
    motion_ = motionTo(ModalState::Hide).whenCompleted([this, whenDone = std::move(whenDone)] {
        ModalZunderView::Hide(whenDone);
    });
}

void ModalUiView::Suspend(Completed whenDone) {
    beginToLeave();
    motion_ = motionTo(ModalState::Suspend).whenCompleted([this, whenDone = std::move(whenDone)] {
        ModalZunderView::Suspend(whenDone);
    });
}

void ModalUiView::arrive(ModalState state, Completed whenDone) {
    beginToLeave();  // it may be told twice, and must not listen twice then
    group().interactable(true);
    group().catchesTouches(true);
    motion_ = motionTo(state).whenCompleted([this, whenDone = std::move(whenDone)] {
        isListening_ = true;
        if (BackButton) BackButton->AddClickListener({this, &ModalUiView::OnBackButtonClicked});
        if (auto* self = object().get<IModalDelegate>()) self->AddListeners();
        if (whenDone) whenDone();
    });
}

UiGroup& ModalUiView::group() {
    UiGroup* group = get<UiGroup>();
    return group ? *group : object().add<UiGroup>();
}

// The group also silences the buttons that stand in the view and listen by themselves, and uncovers what lies
// behind it.
void ModalUiView::beginToLeave() {
    motion_.kill();
    group().interactable(false);
    group().catchesTouches(false);
    if (!std::exchange(isListening_, false)) return;
    if (BackButton) BackButton->RemoveAllClickListeners();
    if (auto* self = object().get<IModalDelegate>()) self->RemoveListeners();
}

bool ModalUiView::CanGoBack() const {
    return BackButton && BackButton->object().active() && LinkedEntity() && LinkedEntity()->isEnabled();
}

static bool isOnAppCanvas(GameContext& game, const GameEntity* view) {
    const GameEntity* canvas = game.appCanvasEntity();
    return view && canvas && view->hasParent() && view->parent().Value == canvas->view().Value;
}

void ModalUiView::takeBackKey() {
    if (backAction_) return;
    backAction_ = CanGoBack() ? Delegate<>(this, &ModalUiView::goBack) : withoutWayBack();
    if (!backAction_) return;
    ::takeBackKey(contexts().app, backAction_);

    // The store or an offer hides what opens on the game's canvas meanwhile, so it takes the key again.
    GameContext& game = contexts().game;
    if (isOnAppCanvas(game, LinkedEntity())) return;
    for (const GameEntity* open : *game.modalHistory().Value) {
        if (!isOnAppCanvas(game, open) || !open->hasView()) continue;
        const auto* cover = dynamic_cast<ModalUiView*>(open->view().Value.get());
        if (!cover || !cover->backAction_) continue;
        ::returnBackKey(contexts().app, cover->backAction_);
        ::takeBackKey(contexts().app, cover->backAction_);
    }
}

// The key may have been meant for what was there before.
void ModalUiView::goBack() {
    if (!Awareness::isNews(object())) Close();
}

void ModalUiView::returnBackKey() {
    if (backAction_) ::returnBackKey(contexts().app, std::exchange(backAction_, {}));
}
