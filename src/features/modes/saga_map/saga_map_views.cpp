/*
 * Shows the saga map and moves it, by itself or under a finger. The road is the one thing that
 * travels: whatever moves it goes through moveTo, which also publishes the place in a component
 * that the meadow follows. Coming to the menu puts the road at the current level, sliding by one
 * node if the player has advanced, while a touch ends that slide and takes over. Nodes hang below
 * the road and draw their state from their number and the current level. The road's view must
 * exist before a node gets its position.
 */
#include "features/modes/saga_map/saga_map_views.h"

#include "components/game.h"
#include "engine/base/clock.h"
#include "engine/render/camera.h"
#include "engine/scene/template.h"
#include "features/flow/saga/saga_map_service.h"
#include "features/shared/settings/saga_map_config.h"

// None while the map isn't built.
static SagaNodesParent* road() {
    const GameEntity* entity = game().sagaNodeScrollerEntity();
    return entity && entity->hasView() ? entity->view().Value->object().get<SagaNodesParent>() : nullptr;
}

void SagaMapContainerView::Link(Contexts& contexts, GameEntity& entity) {
    ZunderView::Link(contexts, entity);
    entity.AddAnyLevelTypeListener(*this);
    entity.AddAnyMainMenuListener(*this);
    entity.AddPosition3Listener(*this);
}

// --- the meadow ---

void SagaMapBackgroundView::whenCreated() {
    // One copy on either side of the original, so that the meadow still reaches far enough when it
    // is shifted by up to half a stretch.
    for (const float side : {-1.0f, 1.0f})
        copyOf(*Stretch, &object()).localPosition(Stretch->localPosition() + Forward * side * StretchLength);
}

void SagaMapBackgroundView::Link(Contexts& contexts, GameEntity& entity) {
    ZunderView::Link(contexts, entity);
    entity.AddPosition3Listener(*this);
    entity.AddAnySagaNodeParentMovementListener(*this);
    object().parent(&SagaMapService::GetContainer());
}

// Every level keeps its surroundings, whichever one the player started at today.
void SagaMapBackgroundView::follow() {
    const ScriptableSagaMapConfig& config = *Configs::SagaMap;
    const float moved = game().hasSagaNodeParentMovement() ? game().sagaNodeParentMovement().Position : 0;
    const float firstNode = moved + SagaMapService::placeOnRoad(0);
    const float shift = config.ScrollParallaxMultiplier * firstNode + config.ScrollParallaxOffset;
    // The remainder lies within half a stretch either way: with a length of 40, a shift of 50
    // becomes 10 and one of 70 becomes -10. The jump by a whole stretch doesn't show, as the
    // stretches are alike.
    object().position(LinkedEntity()->position3().Value + Forward * std::remainder(shift, StretchLength));
}

// --- the road ---

// The node that is played next rests one step below the middle of the screen.
static float restingPlace(std::int32_t level) {
    const ScriptableSagaMapConfig& config = *Configs::SagaMap;
    return (config.NodesOffset - 1) * config.NodesDistance - SagaMapService::placeOnRoad(level);
}

void SagaNodesParent::Link(Contexts& contexts, GameEntity& entity) {
    ZunderView::Link(contexts, entity);
    entity.AddPosition3Listener(*this);
    entity.AddAnyMainMenuListener(*this);
    entity.AddAnyMainMenuRemovedListener(*this);
    object().parent(&SagaMapService::GetContainer());
    // Set before showNode, so that the first showing counts as no advance and doesn't slide.
    shownLevel_ = SagaMapService::CurrentLevel();
    showNode(shownLevel_);
}

void SagaNodesParent::moveTo(float place, float delta) {
    object().position({0, 0, place});
    game().ReplaceSagaNodeParentMovement(place, delta);
}

void SagaNodesParent::OnAnyMainMenu(GameEntity&) { showNode(SagaMapService::CurrentLevel()); }

void SagaNodesParent::OnAnyMainMenuRemoved(GameEntity&) {
    if (!game().isMainMenu()) game().isLastLevelCompleted(false);
}

void SagaNodesParent::showNode(std::int32_t level) {
    const ScriptableSagaMapConfig& config = *Configs::SagaMap;
    // Compares with the level shown before and stores the new one in the same step. After a jump
    // from 3 to 6 the slide starts at 5, so it is one node long however far the player got.
    const bool hasAdvanced = level > std::exchange(shownLevel_, level);
    const std::int32_t from = hasAdvanced ? level - 1 : level;
    // Both slides must end before the places are set, or they would overwrite them in the next
    // frames.
    MoveTween.kill();
    Tween::killAll(*Mascot);
    game().isSagaScrolling(false);
    layMist();
    moveTo(restingPlace(from));
    Mascot->localPosition(Forward * SagaMapService::placeOnRoad(from));
    if (!hasAdvanced) return;
    const Ease ease([](float time) { return Configs::SagaMap->NodeIncreaseEase(time); });
    const float seconds = config.NodeIncreaseTime;
    MoveTween = Tween::value<float>(this, place(), restingPlace(level), seconds, [this](float z) {
                    moveTo(z);
                }).ease(ease);
    // Same time and same ease as the road, which moves the other way by the same distance, so the
    // mascot keeps its place on the screen while the nodes pass beneath it.
    Tween::moveLocal(Mascot, Forward * SagaMapService::placeOnRoad(level), seconds).ease(ease);
}

void SagaNodesParent::layMist() {
    const SagaScrollLimitsComponent& limits = game().sagaScrollLimits();
    // The limits are places of the road, so their negatives are places on it: with a limit of -20
    // the mist lies at 20.
    MistAhead->localPosition({0, 0, -limits.TopLimit});
    MistBehind->localPosition({0, 0, -limits.DownLimit});
    // Once the first node is there, the road really begins and no mist has to cover its end.
    MistBehind->active(!GetEntityWithSagaNodeIndex(game(), 1));
}

// --- a node ---

void SagaMapNodeView::Link(Contexts& contexts, GameEntity& entity) {
    ZunderView::Link(contexts, entity);
    entity.AddPosition3Listener(*this);
    entity.AddSagaNodeIndexListener(*this);
    entity.AddSagaNodeLevelTypeListener(*this);
    // Kept before any growing, as later scales are reckoned from it.
    bodyScale_ = NodeBody->localScale();
}

void SagaMapNodeView::OnPosition3(GameEntity&, const Vector3& value) {
    object().parent(&road()->object());
    object().localPosition(value);
}

// Numbers count from 1 and levels from 0. With current level 4, node 5 is next and has the halo,
// nodes 1 to 4 are ticked, and the connectors are coloured up to node 5. The first node has none
// before it to connect to.
void SagaMapNodeView::OnSagaNodeIndex(GameEntity& entity, std::int32_t number) {
    const ScriptableSagaMapConfig& config = *Configs::SagaMap;
    const std::int32_t next = SagaMapService::CurrentLevel() + 1;
    // A running growth would undo the scale and colour set below.
    growing_.kill();
    Text->text(toText(number));
    NodeBody->localScale(bodyScale_);
    Halo->active(number == next);
    Tick->active(number < next);
    Renderer->color(number < next ? config.CompletedColor : config.IdleColor);
    ConnectorsParent->active(number > 1);
    for (SpriteView* connector : ConnectorsParent->allBelow<SpriteView>(true))
        connector->color(number <= next ? config.CompletedColor : config.IdleColor);
    // Other types wear their own colour, so only a normal node changes its colour as it grows.
    if (number == next) grow(entity.sagaNodeLevelType().Value == LevelTypeEnum::Normal);
}

void SagaMapNodeView::grow(bool changesColor) {
    const ScriptableSagaMapConfig& config = *Configs::SagaMap;
    const float seconds = config.NodeIncreaseTime;
    TweenSequence growing(this);
    if (changesColor) {
        growing.append(Tween::color(Renderer, Color(), 0.2f * seconds))
            .append(Tween::color(Renderer, config.NextColor, 0.8f * seconds));
    }
    // Inserted at 0, the scaling runs beside the two colour steps, which share the same time as
    // 0.2 and 0.8 of it. The growth is added to each axis, not multiplied.
    growing_ = growing.insert(0, Tween::scale(NodeBody, bodyScale_ + One * 0.2f, seconds));
}

// Banners fly to the right. Those of levels in space fly to the left, unless the mascot stands there. Icons
// never stand mirrored.
void SagaMapNodeView::OnSagaNodeLevelType(GameEntity& entity, LevelTypeEnum type) {
    const std::vector<NodeLevelType>& looks = Configs::SagaMap->NodeLevelTypes;
    const auto look = std::ranges::find(looks, type, &NodeLevelType::LevelTypeEnum);
    // A special type without an entry in the configuration gets no banner either.
    const bool hasBanner = type != LevelTypeEnum::Normal && look != looks.end();
    Banner->active(hasBanner);
    if (!hasBanner) return;
    const bool isNext = entity.sagaNodeIndex().Value == SagaMapService::CurrentLevel() + 1;
    const float side = type == LevelTypeEnum::Plexen3D && !isNext ? 180 : 0;
    Banner->localAngles({0, 0, side});
    // Turned back by as much as the banner is turned, which keeps the icon upright.
    BannerIcon->object().localAngles({0, 0, -side});
    BannerSprite->color(look->LevelTypeColor);
    BannerIcon->sprite(look->IconSprite);
    Renderer->color(look->LevelTypeColor);
}

// --- the finger ---

static float withinLimits(float place) {
    // The top limit is the lower number; clamp needs them in this order.
    return std::clamp(place, game().sagaScrollLimits().TopLimit, game().sagaScrollLimits().DownLimit);
}

void SagaScroller::whenCreated() {
    GameEntity& listener = listener_.create(game());
    listener.AddAnyMainMenuListener(*this);
    listener.AddAnyMainMenuRemovedListener(*this);
    // The listeners report changes only, so the present state is taken over here.
    followMenu();
}

void SagaScroller::followMenu() {
    InputImage->enabled(game().isMainMenu() && !Configs::SagaMap->SagaMapAlternativeView);
    game().isSagaScrolling(false);
}

void SagaScroller::OnPointerDown(const PointerEvent&) {
    if (!game().isMainMenu() || !road()) return;
    // The slide to a new level would otherwise fight the finger for the road.
    road()->MoveTween.kill();
    game().isSagaScrolling(true);
    pull_.begin();
    released_ = road()->place();
}

void SagaScroller::OnDrag(const PointerEvent& event) {
    // A change of the menu during the drag clears the flag, and the rest of the drag is ignored.
    if (!pull_.isHeld() || !game().isSagaScrolling()) return;
    const float way = pull_.follow(event);
    released_ = withinLimits(road()->place() + way * Configs::SagaMap->ScrollSpeed);
    road()->moveTo(released_, way);
}

void SagaScroller::eachLateStep() {
    pull_.step();
    if (pull_.isHeld() || !game().isSagaScrolling() || !road()) return;
    const float target = released_ + pull_.momentum() * Configs::SagaMap->ScrollInertia;
    const float place = road()->place();
    // Covers a part of the remaining way equal to the frame's seconds: with 10 to go and a frame
    // of 0.02 s, the road moves 0.2. It slows as it nears the target, and the clamp keeps a frame
    // of over a second from overshooting.
    road()->moveTo(place + (withinLimits(target) - place) * clamp01(Clock::delta()), target);
}
