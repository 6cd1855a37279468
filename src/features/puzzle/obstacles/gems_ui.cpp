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

void GemUiElement::CountOne() {
    GemRecountLabel->text(std::to_string(--left_));
    if (left_ <= 0) {
        Tick->active(true);
        GemRecountLabel->object().active(false);
        GemImage->color(Configs::Gems->BlockedUiElementColor);
    }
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
        if (!look) continue;
        elements_.emplace_back(&GemElement.instantiate(GemsContainer.get()));
        elements_.back()->Show(*look, count);
    }
}

// Gems fly to where the counter covers the height that they have risen to, which every level's camera and
// every size of the window changes.
void GemsUiView::eachLateStep() {
    if (!LinkedEntity() || !game().hasCamera()) return;
    const Vector2 place = GemsContainer->rect()->screenRect().center();
    const Ray ray = game().camera().Value->screenRay(place);
    if (ray.direction.y >= 0) return;
    const float height = ray.at((Configs::Gems->GoUpDistance - ray.origin.y) / ray.direction.y).z;
    if (!game().hasGemsUiHeight() || game().gemsUiHeight().Value != height)
        game().ReplaceGemsUiHeight(height);
}

// The calls belong to the signs, which go with their level.
void GemsUiView::OnAnyGemsCollected(GameEntity&, GemType type, const GemCounts& currentCollected) {
    const auto element = std::ranges::find(elements_, type, [](const auto& each) { return each->GemType(); });
    if (element == elements_.end()) return;
    const bool isLast = game().hasGemsToCollect() && *game().gemsToCollect().Value == *currentCollected;
    GemUiElement* sign = element->get();
    callLater(sign, Configs::Gems->flightTime(), [sign] { sign->CountOne(); }).realTime();
    if (!isLast) return;
    for (const Ref<GemUiElement>& each : elements_) {
        callLater(each.get(), Configs::Gems->flightTime() + 0.4f, [each] { each->Knock(); }).realTime();
    }
}
