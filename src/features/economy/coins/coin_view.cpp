/*
 * Plays one coin's sound and motion from a fresh start, then closes the view.
 */
#include "features/economy/coins/coin_view.h"

#include "components/coilvane.h"
#include "components/game.h"
#include "engine/scene/tween.h"
#include "features/economy/coins/coin_service.h"
#include "framework/audio/audio.h"

void CoinView::Link(Contexts& contexts, GameEntity& entity) {
    constexpr float Seconds = 0.75f;
    ZunderView::Link(contexts, entity);
    object().localPosition(entity.position3().Value);
    // The motion ends with the coin shrunk to nothing, moved and turned, so a view linked again
    // would otherwise begin with it invisible.
    Coin->localScale(One);
    Coin->localPosition({});
    Coin->localRotation({});
    CreateGameAudio(audio(), Configs::Coin->CollectSound).AddVolume(0.1f);
    // In a level that is built in space there is no upwards.
    const Vector3 rise = board().isPlexen3DEnabled() ? Vector3{0, 0, PositionOffset.z} : PositionOffset;
    // The three tweens run side by side for 0.75 seconds, and only then does the last step close
    // the view.
    TweenSequence(this)
        .append(Tween::scale(Coin, 0, Seconds).ease(Ease::InBack))
        .join(Tween::moveLocal(Coin, rise, Seconds))
        .join(Tween::spin(Coin, RotationOffset, Seconds).ease(Ease::Linear))
        .call([this] { Close(); });
}
