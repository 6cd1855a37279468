/*
 * Lays the snake's path around the nodes and draws it as far as the player has come. Link builds
 * the spline and the list of stops, and the other methods rely on both. A new destination sets
 * reached_, at once or through a tween, and UpdateClipValues turns it into a clipped stretch of
 * the mesh with the head fitted to it.
 */
#include "features/modes/adventure/adventure_snake_view.h"

#include "components/game.h"
#include "device/vibrator.h"
#include "engine/render/camera.h"
#include "features/modes/adventure/adventure_service.h"
#include "features/puzzle/snakes/snake_head.h"

static const ScriptableAdventureModeConfig& config() { return *Configs::AdventureMode; }

static void setState(std::int32_t index, NodeState state) {
    if (GameEntity* node = GetEntityWithAdventureNode(game(), index)) node->ReplaceAdventureNodeState(state);
}

void AdventureSnakeView::Link(Contexts& contexts, GameEntity& entity) {
    AdventureMapView::Link(contexts, entity);
    entity.AddAdventureDestinyNodeIndexListener(*this);
    entity.AddAdventureSnakeColorListener(*this);
    entity.AddAnyAdventureSnakeSkinListener(*this);
    entity.AddAnyAdventureNavigationMenuRemovedListener(*this);
    // The path must come before the skin, because wear ends in UpdateClipValues, which needs the
    // stops.
    layPath();
    wear(game().hasAdventureSnakeSkin() ? game().adventureSnakeSkin().Value : SkinEnum::Skin1A);
}

const std::vector<Vector3>& AdventureSnakeView::nodes() const {
    return *LinkedEntity()->adventureNodePositions().Value;
}

// --- the path ---

// Straight runs between the rows of nodes, and half a circle around each node. The first run lies at the
// base, so the first bend is a taller one.
void AdventureSnakeView::layPath() {
    constexpr int BendSteps = 6;
    const Vector3 base = config().BasePosition;
    const float radius = config().NodePositionIncrement / 2;
    std::vector<SplinePoint> path{{base}};
    std::vector<Vector3> bends;
    // A bend's outermost point lies NodePositionOffset beyond its node. With the base at 0 and a
    // step of 2, the radius is 1: node 0 at z 2 has its run at 2 - 1 - 1 = 0 and its bend from 0
    // to 3, and node 1 at z 4 has its run at 3, where the first bend ended.
    for (const Vector3& node : nodes()) {
        const Vector3 outward = node.x > base.x ? Right : -Right;
        const Vector3 middle = node + outward * (config().NodePositionOffset - radius);
        const float lowered = bends.empty() ? radius : 0;
        const Vector3 runStart = path.back().position, runEnd = middle - Forward * (radius + lowered);
        const int runSteps = std::max(int(distance(runStart, runEnd) / (radius / 2)), 1);
        for (int i = 1; i < runSteps; ++i)
            path.push_back({lerp(runStart, runEnd, float(i) / float(runSteps))});
        for (int i = 0; i <= BendSteps; ++i) {
            const float angle = 180 * DegreesToRadians * float(i) / BendSteps;
            const Vector3 point = middle + (outward * std::sin(angle) - Forward * std::cos(angle)) * radius;
            // Lowering only the first half leaves a straight piece between the halves, so the
            // point at 90 degrees is laid twice, once for each.
            if (lowered > 0 && i <= BendSteps / 2) path.push_back({point - Forward * lowered});
            if (lowered == 0 || i >= BendSteps / 2) path.push_back({point});
        }
        bends.push_back(middle + outward * radius);
    }
    Spline->points(path);
    stops_ = {0};
    for (const Vector3& bend : bends) stops_.push_back(Spline->nearest(bend));
    layTrail(std::move(path));
}

// The trail comes from below the screen, and leads on from the last node to the goal.
void AdventureSnakeView::layTrail(std::vector<SplinePoint> path) {
    constexpr float DotSpacing = 1.7f;
    constexpr Vector3 Approach[] = {{-0.5f, 0, 0},     {-1, 0, -0.15f},  {-1.25f, 0, -0.7f},
                                    {-0.9f, 0, -1.4f}, {0.1f, 0, -2.1f}, {0.5f, 0, -3},
                                    {0, 0, -4.2f},     {-0.3f, 0, -6},   {0, 0, -9}};
    const Vector3 base = config().BasePosition, end = path.back().position;
    const float step = config().NodePositionIncrement;
    // Each point goes to the front, so the last entry, 9 steps back, begins the trail.
    for (const Vector3& point : Approach) path.insert(path.begin(), {base + point * step});
    const float aside = end.x - base.x;
    for (const Vector2 point : {Vector2{0.7f, 0}, Vector2{0.35f, 0}, Vector2{0.08f, 0.08f}, Vector2{0, 0.4f}})
        path.push_back({{base.x + aside * point.x, end.y, end.z + step * point.y}});
    const Vector3 below = Trail->object().position() - object().position();
    for (SplinePoint& point : path) point.position += below;
    Trail->points(path);

    const AdventureTheme& theme = AdventureModeService::GetCurrentTheme();
    Sand->ownValues.set("_BaseColor", theme.TrailColor);
    Edge->ownValues.set("_BaseColor", theme.TrailEdgeColor);
    const int dots = int(Trail->length() / DotSpacing);
    for (int i = 1; i < dots; ++i) copyOf(*Dot, Dot->parent()).position(Trail->at(double(i) / dots).position);
    Dot->active(false);
}

// Stop 2.25 lies a quarter of the way from stops_[2] to stops_[3]. The limit lets the last stop
// work: with 3 nodes, stop 3 becomes the far end of the stretch from 2. Needs at least one node
// and a stop of 0 or more.
double AdventureSnakeView::fractionAt(float stop) const {
    const std::size_t before = std::min(std::size_t(stop), stops_.size() - 2);
    return std::lerp(stops_[before], stops_[before + 1], double(stop) - double(before));
}

// --- its way ---

// It sets out from the node whose level was last started from the map. On a closed map it is simply there.
void AdventureSnakeView::OnAdventureDestinyNodeIndex(GameEntity&, std::int32_t node) {
    const auto count = std::int32_t(nodes().size());
    if (node < 0 || node >= count) return;
    const bool isSeen = game().isAdventureNavigationMenu();
    const std::int32_t origin =
        isSeen && game().hasAdventureNodeOrigin() ? game().adventureNodeOrigin().Value : node;
    // With node 5 and origin 3 the way starts at stop 3, with nodes 0 to 2 already completed; an
    // origin of 8 is cut to 5. Node 0 is handled apart, since clamp needs a lower bound no higher
    // than the upper.
    const std::int32_t from = node == 0 ? 0 : std::clamp(origin, 1, node);
    travel_.kill();
    for (std::int32_t i = 0; i < count; ++i) setState(i, i < from ? NodeState::Completed : NodeState::Idle);
    if (isSeen && node > 0) return travel(from, node);
    reached_ = float(node + 1);
    setState(node, NodeState::Next);
    UpdateClipValues();
}

void AdventureSnakeView::travel(std::int32_t from, std::int32_t to) {
    const auto crawl = [this, to](float stop) {
        // A frame may skip stops: from 3.9 to 5.2 this completes nodes 3 and 4. The destination is
        // left out, and becomes Next when the way ends.
        for (std::int32_t passed = std::int32_t(reached_); passed < std::int32_t(stop) && passed < to;
             ++passed) {
            setState(passed, NodeState::Completed);
            Vibrator::play(VibrationPreset::Light);
        }
        reached_ = stop;
        UpdateClipValues();
    };
    reached_ = float(from);
    UpdateClipValues();
    travel_ = Tween::value<float>(this, reached_, float(to + 1),
                                  config().SnakeMovementDuration * float(to - from + 1), crawl)
                  .ease(Ease::Linear)
                  .whenCompleted([to] { setState(to, NodeState::Next); });
}

// With nodes 4 to 8 in sight, a margin of 2 and stop 12 reached, a scrolled map draws stops 2 to
// 10, any other 2 to 12. With no node in sight, everything from the base to reached_ is drawn.
void AdventureSnakeView::UpdateClipValues() {
    constexpr float TailLength = 11;
    const auto margin = float(config().VisibilityNodesMargin);
    const auto isOnScreen = [](Vector3 node) { return game().camera().Value->sees({node, {}}); };
    float tail = 0, head = reached_;
    if (const auto first = std::ranges::find_if(nodes(), isOnScreen); first != nodes().end()) {
        const auto last = std::find_if(nodes().rbegin(), nodes().rend(), isOnScreen);
        if (game().isAdventureScrolled()) head = std::min(head, float(nodes().rend() - last - 1) + margin);
        tail = std::max(std::min(float(first - nodes().begin()) - margin, head - 1), 0.0f);
    }
    const double from = fractionAt(tail), to = fractionAt(head);
    // Comes before the early return, because a head that wear has just made needs placing even
    // when the stretch is unchanged.
    if (head_) head_->Positioner->clip(from, to);
    if (from == SplineMesh->clipFrom() && to == SplineMesh->clipTo()) return;
    // The tail is a share of the drawn stretch: 11 of 110 is 0.1, and a short snake gives it half
    // at most.
    SplineMesh->tailLength = std::min(TailLength / float((to - from) * Spline->length()), 0.5f);
    SplineMesh->clip(from, to);
}

// --- its looks ---

void AdventureSnakeView::wear(SkinEnum skin) {
    const std::shared_ptr<SnakeSkin> found = SnakeSkinService::GetSnakeSkin(skin);
    if (!found || found == skin_) return;
    skin_ = found;
    if (head_) head_->object().destroy();
    head_ = skin_->Head.instantiate(&object()).get<SnakeHead>();
    head_->Positioner->spline(Spline.get());
    head_->wear(skin_->Crest);
    if (const auto& hat = AdventureModeService::GetCurrentTheme().HatAccessory; hat && head_->HeadParent)
        hat.instantiate(head_->HeadParent.get());
    SplineMesh->body = skin_->Body;
    SplineMesh->tail = skin_->Tail;
    SplineMesh->rebuild();
    RenderSnakeMaterial();
    UpdateClipValues();
}

void AdventureSnakeView::RenderSnakeMaterial() {
    // Once skin_ is set, wear has made the head too before it calls this, so head_ needs no check
    // of its own.
    if (!skin_) return;
    const std::shared_ptr<Material> material =
        skin_->materialFor(LinkedEntity()->adventureSnakeColor().Value);
    get<MeshView>()->material(material);
    head_->Renderer->material(material);
}
