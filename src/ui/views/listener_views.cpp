/*
 * Ties two behaviours to their contexts through a listener entity that each creates and destroys
 * along with itself. One leaves the subscriptions to its subclass, the other follows the muted
 * flag.
 */
#include "ui/views/listener_views.h"

#include "components/audio.h"
#include "components/game.h"

void ZunderListenerView::whenCreated() {
    Contexts& contexts = Contexts::sharedInstance();
    AddListeners(contexts, listener_.create(contexts.game));
}

void MuteableAudioSourceView::whenCreated() {
    AudioContext& audio = Contexts::sharedInstance().audio;
    listener_.create(audio).AddAnyMutedListener(*this);
    listener_->AddAnyMutedRemovedListener(*this);
    // The listeners tell of changes only, so a flag that was set earlier has to be read once.
    mute(audio.isMuted());
}

void MuteableAudioSourceView::mute(bool isMuted) {
    AudioSource->muted(isMuted);
    if (isMuted) AudioSource->stop();
}
