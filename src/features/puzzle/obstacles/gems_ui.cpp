/*
 * Keeps the on-screen count of the gems still to be freed. A new set of gems to collect rebuilds
 * the signs, and each collected gem books a countdown on the sign of its kind, late by the flight
 * time so that the number drops when the gem lands. Menu and level type events only ask again
 * whether the counter is visible. The signs have to be built before a gem is collected, since a
 * kind without a sign is passed over.
 */
#include "features/puzzle/obstacles/gems_ui.h"

#include "engine/render/camera.h"
#include "engine/scene/delayed_call.h"
#include "engine/scene/ui_rect.h"
#include "ui/modal/opening_views.h"

void GemsInitializeSystem::Initialize() { CreateGameCanvasView(game(), "GemsUiView", true); }

void GemUiElement::Show(const GemData& look, std::int32_t total) {
    type_ = look.GemType;
    left_ = total;
    GemImage->sprite(look.GemIconSprite);
    GemRecountLabel->text(std::to_string(left_));
    Tick->active(false);
}

void GemUiElement::countOne() {
    GemRecountLabel->text(std::to_string(--left_));
    if (left_ <= 0) {
        Tick->active(true);
        GemRecountLabel->object().active(false);
        GemImage->color(Configs::Gems->BlockedUiElementColor);
    }
    // Finishes the punch of the gem before, so that two gems landing within 0.2 seconds don't
    // scale the same picture and label at once.
    counting_.complete();
    counting_ = TweenSequence(this)
                    .append(Tween::punchScale(GemImage, One * 0.5f, 0.2f, 1))
                    .join(Tween::punchScale(GemRecountLabel, One * 0.2f, 0.2f, 1));
}

void GemsUiView::Link(Contexts& contexts, GameEntity& entity) {
    GameUiView::Link(contexts, entity);
    entity.AddAnyLevelTypeListener(*this);
    entity.AddAnyMainMenuListener(*this);
    entity.AddAnyMainMenuRemovedListener(*this);
    entity.AddAnyAdventureNavigationMenuListener(*this);
    entity.AddAnyAdventureNavigationMenuRemovedListener(*this);
    entity.AddAnyGemsToCollectListener(*this);
    entity.AddAnyGemsCollectedListener(*this);
}

bool GemsUiView::IsVisible() const {
    return GameUiView::IsVisible() && !game().isMainMenu() && !game().isAdventureNavigationMenu() &&
           board().hasCurrentLevelConfig() && !board().currentLevelConfig().Value->Gems.empty();
}

void GemsUiView::OnAnyGemsToCollect(GameEntity&, const GemCounts& value) {
    for (const Ref<GemUiElement>& element : std::exchange(elements_, {})) element->object().destroy();
    for (const auto& [type, count] : *value) {
        const GemData* look = Configs::Gems->find(type);
        // A kind that the catalog lacks gets no sign, and its gems are later skipped through
        // signOf.
        if (!look) continue;
        elements_.emplace_back(&GemElement.instantiate(GemsContainer.get()));
        elements_.back()->Show(*look, count);
    }
}

GemUiElement* GemsUiView::signOf(GemType type) const {
    const auto sign = std::ranges::find(elements_, type, [](const auto& each) { return each->GemType(); });
    return sign == elements_.end() ? nullptr : sign->get();
}

Vector3 GemsUiView::behindSignOf(GemType type, Vector3 place) const {
    const GemUiElement* sign = signOf(type);
    if (!sign) return place;
    const ViewCamera& camera = *game().camera().Value;
    const Vector2 pixel = sign->GemImage->rect().screenRect().center();
    return camera.screenToWorld({pixel.x, pixel.y, camera.worldToScreen(place).z});
}

// The calls belong to the signs, which go with their level.
void GemsUiView::OnAnyGemsCollected(GameEntity&, GemType type, const GemCounts& currentCollected) {
    GemUiElement* sign = signOf(type);
    if (!sign) return;
    // Both maps are compared in full, kinds and counts: with two sapphires to collect, {Sapphire:
    // 1} isn't the last gem and {Sapphire: 2} is. It is settled now, not when the gem lands.
    const bool isLast = game().hasGemsToCollect() && *game().gemsToCollect().Value == *currentCollected;
    callLater(sign, Configs::Gems->flightTime(), [sign] { sign->countOne(); }).realTime();
    if (!isLast) return;
    for (const Ref<GemUiElement>& each : elements_) {
        // By 0.4 seconds after the last countdown its punch of 0.2 seconds is over; then the signs
        // of all kinds knock together.
        callLater(each.get(), Configs::Gems->flightTime() + 0.4f, [each] { each->knock(); }).realTime();
    }
}
