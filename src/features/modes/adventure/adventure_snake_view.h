// The snake that shows how far the player has come: it grows along the trail, which bends around each node.
//
// Places on the trail are counted in stops: the base is stop 0, and the bend around node v is stop v + 1.
// Only the stretch around the nodes on the screen is drawn.
#pragma once

#include "engine/splines/spline_mesh.h"
#include "features/modes/adventure/adventure_map_views.h"

class SnakeHead;
struct SnakeSkin;

class AdventureSnakeView final : public AdventureMapView,
                                 public IAdventureDestinyNodeIndexListener,
                                 public IAdventureSnakeColorListener,
                                 public IAnyAdventureSnakeSkinListener,
                                 public IAnyAdventureNavigationMenuRemovedListener {
public:
    Ref<::Spline> Spline, Trail;
    Ref<::SplineMesh> SplineMesh;
    Ref<Drawable> Sand, Edge;  // of the trail
    Ref<SceneObject> Dot;      // copies of it mark the way ahead
    FIELDS(AdventureMapView, Spline, Trail, SplineMesh, Sand, Edge, Dot)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnAdventureDestinyNodeIndex(GameEntity& entity, std::int32_t node) override;
    void OnAdventureSnakeColor(GameEntity&, ColorEnum) override { RenderSnakeMaterial(); }
    void OnAnyAdventureSnakeSkin(GameEntity&, SkinEnum skin) override { wear(skin); }
    void OnAnyAdventureNavigationMenuRemoved(GameEntity&) override { travel_.kill(); }

    Vector3 headPosition() const { return Spline->at(fractionAt(reached_)).position; }
    void UpdateClipValues();
    void RenderSnakeMaterial();

private:
    const std::vector<Vector3>& nodes() const;
    void layPath();
    void layTrail(std::vector<SplinePoint> path);
    double fractionAt(float stop) const;
    void wear(SkinEnum skin);
    void travel(std::int32_t from, std::int32_t to);

    std::vector<double> stops_;  // as fractions of the path
    float reached_ = 1;
    std::shared_ptr<SnakeSkin> skin_;
    Ref<SnakeHead> head_;
    Tween travel_;
};
