/*
 * Ties the drawings of the adventure map to their entities. Each Link runs that of its base first,
 * then registers for changes and takes over what the entity already holds; later changes arrive
 * through the On... methods. The container starts hidden, is the parent of the map views, and
 * follows the navigation menu and the level type. A node plays a motion and changes its look
 * partway through it, while the music fades in and out with the menu.
 */
#include "features/modes/adventure/adventure_map_views.h"

#include "components/game.h"
#include "features/modes/adventure/adventure_service.h"
#include "features/shared/levels/level_kind.h"
#include "framework/helpers/random_service.h"

void AdventureContainerView::Link(Contexts& contexts, GameEntity& entity) {
    ZunderView::Link(contexts, entity);
    entity.AddAnyLevelTypeListener(*this);
    entity.AddAnyAdventureNavigationMenuListener(*this);
    object().active(false);
}

void AdventureContainerView::OnAnyLevelType(GameEntity&, const std::string& type) {
    // The start of an adventure level leaves the container as it is; only another kind hides it.
    if (type != LevelKind::Adventure) object().active(false);
}

void AdventureMapView::Link(Contexts& contexts, GameEntity& entity) {
    ZunderView::Link(contexts, entity);
    entity.AddPosition3Listener(*this);
    object().parent(&AdventureModeService::GetContainer());
    // A place that the entity holds already is taken over here, without waiting for its next
    // change.
    if (entity.hasPosition3()) object().position(entity.position3().Value);
}

void AdventureNavigationBackgroundView::Link(Contexts& contexts, GameEntity& entity) {
    constexpr float Overlap = 0.995f;  // no seam shows between two tiles
    AdventureMapView::Link(contexts, entity);
    // The picture has to be set before the next line measures it.
    if (entity.hasMaterial() && entity.material().Value) Tile->sprite(entity.material().Value->sprite);
    // The distance between tiles is a little less than their width, so that neighbours overlap. A
    // picture 512 wide at scale 1 gives 5.12 * 0.995 = 5.0944.
    const float side = Tile->sprite()->size().x / 100 * Tile->object().localScale().x * Overlap;
    const Vector3 panel = entity.scale3().Value;
    // Columns are counted to each side of the middle one. Rounding to the nearest is enough,
    // because a tile reaches half a side beyond its centre. With a panel 10 wide, an overhang of 3
    // and a side of 5.0944, 8 / 5.0944 = 1.57 gives 2, so five columns reach 12.7 to each side
    // where 8 are needed.
    const int columns = int(std::round((panel.x / 2 + Overhang.x) / side));
    const int rows = int(std::round((panel.z / 2 + Overhang.y) / side));
    for (int row = -rows; row <= rows; ++row) {
        for (int column = -columns; column <= columns; ++column) {
            // The middle place is taken by Tile itself. The copies are children of this object, so
            // they move along with it.
            if (row != 0 || column != 0)
                copyOf(Tile->object(), &object()).localPosition({float(column) * side, 0, float(row) * side});
        }
    }
}

void AdventurePathDecoratorView::Link(Contexts& contexts, GameEntity& entity) {
    AdventureMapView::Link(contexts, entity);
    entity.AddPathDecoratorPlacementListener(*this);
}

// Right and left are as seen from the goal: the right side lies towards -x.
void AdventurePathDecoratorView::OnPathDecoratorPlacement(GameEntity&, PathDecoratorSide side, float depth,
                                                          float height) {
    const ScriptableAdventureModeConfig& config = *Configs::AdventureMode;
    // A side that is neither right nor left gives 0, which puts the decorator on the middle line.
    const float sign = side == PathDecoratorSide::Right  ? -1.0f
                       : side == PathDecoratorSide::Left ? 1.0f
                                                         : 0.0f;
    // With an increment of 2 and a margin of 1, a decorator on the right stands 3 towards -x from
    // the base position and is mirrored; one on the left stands 3 towards +x as drawn.
    const float aside = config.NodePositionIncrement + config.SideDecoratorMargin;
    object().position(config.BasePosition + Vector3{sign * aside, height, depth - DecoratorOriginOffset});
    object().localScale({sign < 0 ? -1.0f : 1.0f, 1, 1});
}

// --- a node ---

void AdventureNodeView::Link(Contexts& contexts, GameEntity& entity) {
    AdventureMapView::Link(contexts, entity);
    entity.AddAdventureNodeStateListener(*this);
    // Nodes count from 0, their labels from 1.
    Label->text(toText(entity.adventureNode().Value + 1));
    HardLevelIconObject->active(entity.adventureNodeDifficulty().Value == AdventureLevelDifficulty::Hard);
}

void AdventureNodeView::OnAdventureNodeState(GameEntity&, NodeState state) {
    // An earlier motion may have been caught midway. The body goes back to rest, so that the new
    // one starts from the same pose whatever came before.
    transition_.kill();
    Body->localScale(One);
    Body->localPosition({});
    Body->localRotation({});
    // A node that goes idle or can't be seen skips the motion, but it still needs its new look.
    if (state == NodeState::Idle || !object().activeInHierarchy()) return wear(state);
    TweenSequence motion(this);
    const float changeAt = move(motion, state);
    // The look changes at the moment that move() returns, while the body is in motion. A tossed
    // node sparkles on becoming the next one too, the others only on completion.
    transition_ = motion.callAt(changeAt, [this, state] {
        wear(state);
        if (state == NodeState::Completed || Transition == NodeTransition::Toss) sparkle();
    });
}

// The body's own plane is the screen's: x to the right, y up.
float AdventureNodeView::move(TweenSequence& motion, NodeState state) {
    switch (Transition) {
        case NodeTransition::Punch:
            // The new look comes at once. The jump is stronger and longer for the node that is
            // next than for a completed one.
            motion.append(state == NodeState::Next ? Tween::punchScale(Body, One * 0.7f, 0.5f, 1)
                                                   : Tween::punchScale(Body, One * 0.5f, 0.2f, 1));
            return 0;
        case NodeTransition::Open:
            // The new look comes when the body is pressed flattest, at 0.15 seconds; then it
            // springs open.
            motion.append(Tween::scale(Body, Vector3{1.1f, 0.35f, 1}, 0.15f))
                .append(Tween::scale(Body, 1, 0.35f).ease(Ease::OutBack));
            return 0.15f;
        case NodeTransition::Push:
            motion.append(Tween::moveLocal(Body, {0, -0.3f, 0}, 0.15f))
                .append(Tween::moveLocal(Body, {}, 0.3f));
            return 0.15f;
        case NodeTransition::Toss:
            // The body rises for 0.5 seconds and falls for 0.5. The turn is inserted at 0, so it
            // runs beside both and ends 0.1 seconds before the landing. The look changes at 0.3,
            // still on the way up.
            motion.append(Tween::moveLocal(Body, {0, RandomService::View.real(0.8f, 1.4f), 0}, 0.5f))
                .append(Tween::moveLocal(Body, {}, 0.5f).ease(Ease::InQuad))
                .insert(0, Tween::spin(Body, {0, 0, 360}, 0.9f));
            return 0.3f;
        case NodeTransition::Swell:
            motion.append(Tween::scale(Body, 1.35f, 0.15f)).append(Tween::scale(Body, 1, 0.3f));
            return 0.15f;
    }
    // Reached only by a value outside the enumerators: nothing moves, and the look changes at
    // once.
    return 0;
}

void AdventureNodeView::wear(NodeState state) {
    Face->sprite(state == NodeState::Idle ? Idle : state == NodeState::Next ? Next : Completed);
    Halo->active(state == NodeState::Next);
    Tick->active(state == NodeState::Completed);
}

void AdventureNodeView::sparkle() {
    StateTransitionParticles->play();
    // The icon's visibility, set in Link from the difficulty, also decides on the second burst.
    // Hiding the icon for another reason would silence that too.
    if (HardLevelIconObject->active()) HardCompleteParticles->play();
}

// --- the music ---

void AmbientMusicView::Link(Contexts& contexts, GameEntity& entity) {
    AdventureMapView::Link(contexts, entity);
    entity.AddAnyAdventureNavigationMenuListener(*this);
    entity.AddAnyAdventureNavigationMenuRemovedListener(*this);
    AudioSource->sound = entity.ambientMusicClip().Value;
    AudioSource->pitch(entity.ambientMusicPitch().Value);
    // The first fade rises from silence.
    AudioSource->volume(0);
}

void AmbientMusicView::OnAnyAdventureNavigationMenu(GameEntity&) {
    fadeTo(LinkedEntity()->ambientMusicVolume().Value);
    if (AudioSource->isPlaying())
        AudioSource->resume();
    else
        AudioSource->play();
}

void AmbientMusicView::OnAnyAdventureNavigationMenuRemoved(GameEntity&) {
    // The pause waits until the fade has ended, or the music would break off.
    fadeTo(0).whenCompleted([this] { AudioSource->pause(); });
}

// Starts from the volume heard now, so a fade that turns round midway makes no jump: one stopped
// at 0.3 on its way down climbs again from 0.3. The old fade is killed first, since two would
// write the same volume in turn. The reference is to the member, so that a caller can add what
// follows the fade.
Tween& AmbientMusicView::fadeTo(float volume) {
    fading_.kill();
    fading_ =
        Tween::value<float>(this, AudioSource->volume(), volume, Configs::AdventureMode->MusicFadeDuration,
                            [this](float now) { AudioSource->volume(now); });
    return fading_;
}
