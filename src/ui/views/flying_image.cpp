/*
 * Flies a picture from one place to another and then closes its view. CreateFlyingImage puts the
 * request on an entity as components, and Link reads them and builds the whole flight.
 */
#include "ui/views/flying_image.h"

#include "components/game.h"
#include "engine/scene/tween.h"

void FlyingImageView::Link(Contexts& contexts, GameEntity& entity) {
    ZunderView::Link(contexts, entity);
    if (entity.hasSprite()) Picture->sprite(entity.sprite().Value);
    if (entity.hasImageSize()) rect().size(entity.imageSize().Value);
    if (entity.hasPosition3()) object().position(entity.position3().Value);
    object().localScale({});
    Group->alpha(0);

    // With a Duration of 1 it fades in until 0.2, grows until 0.3, travels from 0.3 to 1, shrinks
    // from 0.5 to 1 and fades out until 1.3. The view thus lives longer than Duration.
    TweenSequence flight(this);
    flight.insert(0, Tween::scale(*this, 1, 0.3f * Duration));
    flight.insert(0, Tween::fade(Group, 1, 0.2f * Duration));
    // Without a target the picture plays the same sequence on the spot.
    if (entity.hasTargetPosition()) {
        const Vector3 to = entity.targetPosition().Value;
        flight.insert(0.3f * Duration, Tween::move(*this, to, 0.7f * Duration));
    }
    flight.insert(0.5f * Duration, Tween::scale(*this, 0.7f, 0.5f * Duration));
    flight.insert(Duration, Tween::fade(Group, 0, 0.3f * Duration));
    flight.call([this] { Close(); });
}

GameEntity& CreateFlyingImage(Contexts& contexts, Ref<IView> parent, std::shared_ptr<Sprite> sprite,
                              Vector3 from, Vector3 to, Vector2 size) {
    GameEntity& image = contexts.game.CreateEntity();
    image.AddAssetString("FlyingImage", true);
    image.AddSprite(std::move(sprite));
    image.AddPosition3(from);
    image.AddTargetPosition(to);
    image.AddImageSize(size);
    if (parent) image.AddParent(parent);
    return image;
}
