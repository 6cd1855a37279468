/*
 * Shows what covers the land: locked areas as clouds with a marker, and vines with the count of
 * hits left. Both views read their linked entity and follow it through listeners that Link adds.
 * Clouds are made once at linking; markers are made when first needed and then only shown or
 * hidden. When an area is unlocked, its view outlives the link until the clouds have drifted away.
 */
#include "taptobuild/board/terrain_views.h"

#include "components/game.h"
#include "engine/base/random.h"
#include "engine/render/camera.h"
#include "taptobuild/board/board_data.h"
#include "taptobuild/board/grid_service.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/ui/effects_config.h"
#include "taptobuild/ui/moving.h"

namespace TapToBuild {

void LockedAreaObjectView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ZunderView::Link(contexts, entity);
    // Settled before refresh(), which picks the badge by it; it also decides which of the two
    // values is listened to.
    usesXp_ = isOnWorldBoard();
    object().position(entity.tapToBuildPosition3().Value);
    cover(entity.lockedArea().Value);
    refresh();
    entity.AddAnimatedActivationListener(*this);
    entity.AddLockedAreaLevelDisplayedListener(*this);
    if (usesXp_)
        entity.AddAnyPlayerLevelListener(*this);
    else
        entity.AddAnyPlayerEventPointsListener(*this);
}

// Where the board ends, they hang over its shore, too. A cell has the same clouds on every visit.
void LockedAreaObjectView::cover(RectInt area) {
    const BoardMapData& board = loadedBoard();
    // Each is 1 where the area touches that edge, and widens the rectangle by a cell there. On a
    // board of 8 by 14, the area {0, 10, 8, 4} is covered as {-1, 10, 10, 5}.
    const int left = area.x == 0, right = area.x + area.width == board.Width,
              above = area.y + area.height == board.Height;
    for (const Vector2Int cell :
         cellsOf({area.x - left, area.y, area.width + left + right, area.height + above})) {
        // Seeded by the cell, so the order of the draws matters: one put in between changes those
        // that follow.
        Random random(std::hash<Vector2Int>()(cell));
        SceneObject& cloud = Cloud.instantiate(Clouds.get()).object();
        const Vector2 astray{random.real(-0.07f, 0.07f), random.real(-0.04f, 0.08f)};
        const float size = random.real(1, 1.12f);
        cloud.position(GridService::GridToWorld(cell) + GridService::GridToWorld(astray));
        cloud.localScale(cloud.localScale() * Vector3{random.chance(0.5f) ? size : -size, size, 1});
    }
}

static void growIn(SceneObject& marker) {
    Tween::scale(marker, marker.localScale(), 0.25f).from(Vector3()).ease(Ease::OutBack);
}

void LockedAreaObjectView::refresh() {
    const TapToBuildEntity* area = LinkedEntity();
    if (!area) return;
    const int needed = area->lockedArea().Level;
    const bool isReady = hasReached(*area);
    const bool tellsLevel = !isReady && area->isLockedAreaLevelDisplayed();
    ReadyToUnlockParent->active(isReady);
    LevelParent->active(tellsLevel);
    // Made once; later calls find a child and only switch the parent. The number on the badge is
    // written just once, too.
    if (isReady && ReadyToUnlockParent->children().empty())
        growIn(ReadyToUnlockPrefab.instantiate(ReadyToUnlockParent.get()));
    if (tellsLevel && LevelParent->children().empty()) {
        LockedAreaLevelNode& badge = (usesXp_ ? LevelPrefab : PointsPrefab).instantiate(LevelParent.get());
        badge.Label->Text(std::to_string(needed));
        growIn(badge.object());
    }
}

// In their middle, or lower where the entries would lie over that.
void LockedAreaObjectView::eachLateStep() {
    constexpr float HalfBadge = 1.4f;
    const TapToBuildEntity* area = LinkedEntity();
    if (!area || !isModeRunning()) return;
    // With the entries' edge at 10, this object at 10 and 4 cells of size 1, highest is 8.6 and
    // lowest -2, so the markers go 1.4 below the middle. With the edge at 12 they stay in it.
    const float highest = UiService::lowerEdgeOfEntries(*game().camera().Value) - HalfBadge,
                lowest = -0.5f * CellSize * float(area->lockedArea().Value.height);
    const Vector3 place = Up * std::clamp(highest - object().position().y, lowest, 0.f);
    if (LevelParent->localPosition() == place) return;
    LevelParent->localPosition(place);
    ReadyToUnlockParent->localPosition(place);
}

void LockedAreaObjectView::OnAnimatedActivation(TapToBuildEntity&) {
    if (!LevelParent->active()) return;
    // Ends a bounce still under way, so that the new one starts from its final scale.
    Tween::completeAll(*LevelParent);
    TweenSequence(LevelParent.get())
        .append(Tween::scale(LevelParent, 1.2f, 0.05f))
        .append(Tween::scale(LevelParent, 1, 0.25f));
}

// Clouds that the player has lifted drift apart; those of a board that is left just go.
void LockedAreaObjectView::Cleanup(bool isPooled) {
    constexpr float Seconds = 0.7f;
    if (!isModeRunning() || !mode().hasLoadedBoard()) return ZunderView::Cleanup(isPooled);
    // Unlinked first, so that refresh() and eachLateStep() find no entity and leave the hidden
    // markers alone during the drift. ZunderView::Cleanup isn't called on this path; the object is
    // destroyed below, once the fading is over.
    Unlink();
    ReadyToUnlockParent->active(false);
    LevelParent->active(false);
    for (SpriteView* cloud : Clouds->allBelow<SpriteView>()) {
        const Vector3 place = cloud->object().localPosition();
        Tween::moveLocal(*cloud, {place.x * 1.6f, place.y + 2}, Seconds);
        Tween::fade(*cloud, 0, Seconds);
    }
    callLater(this, Seconds, [this] { object().destroy(); });
}

void VineAreaObjectView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ZunderView::Link(contexts, entity);
    entity.AddVineAreaListener(*this);
    entity.AddAnimatedActivationListener(*this);
    object().position(entity.tapToBuildPosition3().Value);
    // Called by hand, so that the number and the stage are right before the first hit.
    OnVineArea(entity, entity.vineArea().Value, entity.vineArea().InitialHit, entity.vineArea().Hit);
}

void VineAreaObjectView::OnVineArea(TapToBuildEntity&, const Vector2Int&, std::int32_t initialHit,
                                    std::int32_t hit) {
    expandAndCollapse();
    Label->text(std::to_string(hit));
    // The divisor is at least 1, against a division by zero. Of 5 hits, 5 or 4 left show stage 0,
    // 3 or 2 stage 1, and 1 or none stage 2.
    const float left = float(hit) / float(std::max(initialHit, 1));
    const std::size_t stage = left <= 0.33f ? 2 : left <= 0.66f ? 1 : 0;
    for (std::size_t i = 0; i < Stages.size(); ++i) Stages[i]->active(i == stage);
}

void VineAreaObjectView::OnAnimatedActivation(TapToBuildEntity& vine) {
    playSound(Configs::TapToBuildEffects->IdleUiOpenAudio);
    expandAndCollapse();
    showWhereToEvolve(vine.vineArea().Value);
}

void VineAreaObjectView::expandAndCollapse() {
    announce(*this, "Expand");
    collapse_ = callLater(this, 1, [this] { announce(*this, "Collapse"); }).realTime();
}

// One hint at a time, of all vines together.
void VineAreaObjectView::showWhereToEvolve(Vector2Int cell) {
    constexpr double Pause = 1.5;
    // Begun at -1.5, so that the first tap needn't wait. After a hint at 10.0, a tap at 11.2 shows
    // none and doesn't prolong the pause; one at 11.6 shows it again.
    static double shownAt = -Pause;
    if (Clock::monotonicSeconds() - shownAt <= Pause) return;
    shownAt = Clock::monotonicSeconds();
    for (const Vector2Int step : Neighbours) {
        if (!GridService::isOpenGround(cell + step)) continue;
        CreateEffect(Configs::TapToBuildEffects->VineNeighborVFX,
                     {.position = GridService::GridToWorld(cell + step)});
    }
}

}  // namespace TapToBuild
