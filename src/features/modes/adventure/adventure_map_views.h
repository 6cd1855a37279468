// What lies on an adventure's map beside its snake: ground, nodes, goal and scenery, and the music that plays
// there. All are drawings that lie flat below the camera.
#pragma once

#include "engine/render/particles.h"
#include "engine/render/scene_text.h"
#include "engine/render/sprite_view.h"
#include "engine/scene/tween.h"
#include "engine/sound/sound.h"
#include "ui/views/zunder_view.h"

// Holds all the others. It is there from the map's opening until a level of another kind begins.
class AdventureContainerView final : public ZunderView,
                                     public IAnyLevelTypeListener,
                                     public IAnyAdventureNavigationMenuListener {
public:
    FIELDS(ZunderView)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnAnyLevelType(GameEntity& entity, const std::string& type) override;
    void OnAnyAdventureNavigationMenu(GameEntity&) override { object().active(true); }
};

// Stands in the container, where its entity says.
class AdventureMapView : public ZunderView, public IPosition3Listener {
public:
    FIELDS(ZunderView)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnPosition3(GameEntity&, const Vector3& place) override { object().position(place); }
};

class AdventureGoalView final : public AdventureMapView {
public:
    FIELDS(AdventureMapView)
};

// Tiles of its material's picture cover the panel, and beyond it all that the camera can see.
class AdventureNavigationBackgroundView final : public AdventureMapView {
public:
    Ref<SpriteView> Tile;  // the others are copies of it
    Vector2 Overhang;      // to the sides and to the ends
    FIELDS(AdventureMapView, Tile, Overhang)

    void Link(Contexts& contexts, GameEntity& entity) override;
};

// Drawn for the side of +x, and mirrored on the other.
class AdventurePathDecoratorView final : public AdventureMapView, public IPathDecoratorPlacementListener {
public:
    Ref<SceneObject> SizeReference;
    float DecoratorOriginOffset = 0;
    FIELDS(AdventureMapView, SizeReference, DecoratorOriginOffset)

    Vector3 GetSizeReference() const { return SizeReference->localScale(); }
    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnPathDecoratorPlacement(GameEntity& entity, PathDecoratorSide side, float depth,
                                  float height) override;
};

// How a node gets into its new state: a stone jumps, a shell opens, a switch is pushed, a chip is tossed, a
// shield swells.
enum class NodeTransition : std::int32_t { Punch, Open, Push, Toss, Swell };
inline const char* enumNames(NodeTransition) { return "Punch, Open, Push, Toss, Swell"; }

class AdventureNodeView final : public AdventureMapView, public IAdventureNodeStateListener {
public:
    Ref<SceneObject> Body, Halo, Tick, HardLevelIconObject;
    Ref<SpriteView> Face;
    Ref<SceneText> Label;
    Ref<ParticleEmitter> StateTransitionParticles, HardCompleteParticles;
    std::shared_ptr<Sprite> Idle, Next, Completed;
    NodeTransition Transition = NodeTransition::Punch;
    FIELDS(AdventureMapView, Body, Halo, Tick, HardLevelIconObject, Face, Label, StateTransitionParticles,
           HardCompleteParticles, Idle, Next, Completed, Transition)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnAdventureNodeState(GameEntity& entity, NodeState state) override;

private:
    void wear(NodeState state);
    void sparkle();
    float move(TweenSequence& motion, NodeState state);  // says when the node takes its new look

    Tween transition_;
};

class AmbientMusicView final : public AdventureMapView,
                               public IAnyAdventureNavigationMenuListener,
                               public IAnyAdventureNavigationMenuRemovedListener {
public:
    Ref<SoundSource> AudioSource;
    FIELDS(AdventureMapView, AudioSource)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnAnyAdventureNavigationMenu(GameEntity& entity) override;
    void OnAnyAdventureNavigationMenuRemoved(GameEntity& entity) override;

private:
    Tween& fadeTo(float volume);

    Tween fading_;
};
