/*
 * Leads into the store from a button or the purse, and draws the eye there with a shine and a
 * bounce that start after separate random delays.
 */
#include "features/economy/store/store_button.h"

#include "engine/scene/delayed_call.h"
#include "features/economy/store/store.h"
#include "features/shared/settings/coilvane_config.h"
#include "framework/helpers/random_service.h"
#include "ui/motions/offer_motions.h"

void StoreButton::whenCreated() {
    if (!CoinCounter && !Configs::Coilvane->StoreEnabled) object().active(false);
}

void StoreButton::whenEnabled() {
    const bool hasStore = Configs::Coilvane->StoreEnabled;
    if (PlusIcon) PlusIcon->active(hasStore);
    // Added at each enabling and removed at each disabling, so clicks don't pile up.
    if (hasStore) Button->AddClickListener([](UiButtonBase&) { OpenStore(); });
}

void StoreButtonAnimation::whenCreated() {
    if (ShineTarget)
        afterRandomDelay([this] { shineAgainAndAgain(*ShineTarget, ShineDuration, ShineRepeatTime); });
    if (BounceTarget) afterRandomDelay([this] { bounce(); });
}

void StoreButtonAnimation::afterRandomDelay(std::function<void()> start) {
    callLater(this, RandomService::Game.real(0, StartRandomDelay), std::move(start)).realTime();
}

void StoreButtonAnimation::bounce() {
    // Ends what still moves the target, so that two hops don't pull at its scale together.
    Tween::killAll(*BounceTarget);
    TweenSequence(this)
        .append(Tween::scale(BounceTarget, BounceScale, BounceDuration).ease(BounceCurve))
        .interval(RandomService::App.real(BounceRandomTimeMin, BounceRandomTimeMax))
        .whenCompleted([this] { bounce(); });
}
