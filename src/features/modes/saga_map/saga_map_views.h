// The map in the scene: a meadow, and on it the road with its nodes. The camera rests; the road moves.
#pragma once

#include "ecs/listener_entity.h"
#include "engine/canvas/picture.h"
#include "engine/canvas/pointer.h"
#include "engine/render/scene_text.h"
#include "engine/render/sprite_view.h"
#include "engine/scene/tween.h"
#include "features/modes/shared/map_pull.h"
#include "ui/views/zunder_view.h"

// All of the map lies below it, and is there until a level begins.
class SagaMapContainerView final : public ZunderView,
                                   public IAnyLevelTypeListener,
                                   public IAnyMainMenuListener,
                                   public IPosition3Listener {
public:
    FIELDS(ZunderView)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnAnyLevelType(GameEntity&, const std::string&) override { object().active(false); }
    void OnAnyMainMenu(GameEntity&) override { object().active(true); }
    void OnPosition3(GameEntity&, const Vector3& value) override { object().position(value); }
};

// One stretch of meadow, repeated without end.
class SagaMapBackgroundView final : public ZunderView,
                                    public IPosition3Listener,
                                    public IAnySagaNodeParentMovementListener {
public:
    Ref<SceneObject> Stretch;
    float StretchLength = 1;
    FIELDS(ZunderView, Stretch, StretchLength)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnPosition3(GameEntity&, const Vector3&) override { follow(); }
    void OnAnySagaNodeParentMovement(GameEntity&, float, float) override { follow(); }

protected:
    void whenCreated() override;

private:
    void follow();
};

// Carries the nodes. When the player comes home further on than he left, it slides there.
class SagaNodesParent final : public ZunderView,
                              public IPosition3Listener,
                              public IAnyMainMenuListener,
                              public IAnyMainMenuRemovedListener {
public:
    Ref<SceneObject> Mascot;                 // waits beside the node that is played next
    Ref<SceneObject> MistAhead, MistBehind;  // where the nodes end
    FIELDS(ZunderView, Mascot, MistAhead, MistBehind)

    Tween MoveTween;
    float place() const { return object().position().z; }
    void moveTo(float place, float delta = 0);

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnPosition3(GameEntity&, const Vector3& value) override { object().position(value); }
    void OnAnyMainMenu(GameEntity&) override;
    void OnAnyMainMenuRemoved(GameEntity&) override;

private:
    void showNode(std::int32_t level);
    void layMist();

    std::int32_t shownLevel_ = 0;
};

class SagaMapNodeView final : public ZunderView,
                              public IPosition3Listener,
                              public ISagaNodeIndexListener,
                              public ISagaNodeLevelTypeListener {
public:
    Ref<SceneText> Text;
    Ref<SpriteView> Renderer;  // the cap, whose colour tells the node's state
    Ref<SpriteView> BannerSprite, BannerIcon;
    Ref<SceneObject> Banner, ConnectorsParent, NodeBody, Halo, Tick;
    FIELDS(ZunderView, Text, Renderer, BannerSprite, BannerIcon, Banner, ConnectorsParent, NodeBody, Halo,
           Tick)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnPosition3(GameEntity& entity, const Vector3& value) override;
    void OnSagaNodeIndex(GameEntity& entity, std::int32_t number) override;
    void OnSagaNodeLevelType(GameEntity& entity, LevelTypeEnum type) override;

private:
    void grow(bool changesColor);

    Vector3 bodyScale_;
    Tween growing_;
};

// Lets a finger pull the road, which glides on a little when it is let go.
class SagaScroller final : public Behaviour,
                           public PointerDownHandler,
                           public PointerUpHandler,
                           public DragHandler,
                           public IAnyMainMenuListener,
                           public IAnyMainMenuRemovedListener {
public:
    Ref<Picture> InputImage;
    FIELDS(Behaviour, InputImage)

    void OnPointerDown(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent&) override { pull_.end(); }
    void OnAnyMainMenu(GameEntity&) override { followMenu(); }
    void OnAnyMainMenuRemoved(GameEntity&) override { followMenu(); }

protected:
    void whenCreated() override;
    void whenDisabled() override { pull_ = {}; }
    void eachLateStep() override;

private:
    void followMenu();

    ListenerEntity<GameEntity> listener_;
    MapPull pull_;
    float released_ = 0;  // where the finger left the road
};
