// The counter above a board with gems: one sign for each kind, with how many of it are still to be freed. A
// gem counts when it has flown there.
#pragma once

#include "engine/canvas/picture.h"
#include "engine/canvas/text_box.h"
#include "engine/scene/template.h"
#include "features/puzzle/obstacles/gem.h"
#include "ui/screens/game_ui_view.h"

class GemUiElement final : public Behaviour {
public:
    Ref<Picture> GemImage;
    Ref<TextBox> GemRecountLabel;
    Ref<SceneObject> Tick;
    FIELDS(Behaviour, GemImage, GemRecountLabel, Tick)

    void Show(const GemData& look, std::int32_t total);
    void countOne();
    void knock() { Tween::punchScale(*this, One * 0.5f, 0.3f, 1); }
    ::GemType GemType() const { return type_; }

private:
    ::GemType type_{};
    std::int32_t left_ = 0;
    Tween counting_;
};

// Puts the counter on the screen, where it waits for levels with gems.
struct GemsInitializeSystem final : IInitializeSystem {
    void Initialize() override;
};

class GemsUiView final : public GameUiView,
                         public IAnyLevelTypeListener,
                         public IAnyMainMenuListener,
                         public IAnyMainMenuRemovedListener,
                         public IAnyAdventureNavigationMenuListener,
                         public IAnyAdventureNavigationMenuRemovedListener,
                         public IAnyGemsToCollectListener,
                         public IAnyGemsCollectedListener {
public:
    using GemCounts = std::shared_ptr<std::map<GemType, std::int32_t>>;

    TemplateOf<GemUiElement> GemElement;
    Ref<SceneObject> GemsContainer;
    FIELDS(GameUiView, GemElement, GemsContainer)

    // As far from the camera as a place on the board, and covered by the sign of that kind.
    Vector3 behindSignOf(GemType type, Vector3 place) const;

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnAnyLevelType(GameEntity&, const std::string&) override { UpdateVisible(); }
    void OnAnyMainMenu(GameEntity&) override { UpdateVisible(); }
    void OnAnyMainMenuRemoved(GameEntity&) override { UpdateVisible(); }
    void OnAnyAdventureNavigationMenu(GameEntity&) override { UpdateVisible(); }
    void OnAnyAdventureNavigationMenuRemoved(GameEntity&) override { UpdateVisible(); }
    void OnAnyGemsToCollect(GameEntity& entity, const GemCounts& value) override;
    void OnAnyGemsCollected(GameEntity& entity, GemType type, const GemCounts& currentCollected) override;

protected:
    bool IsVisible() const override;

private:
    GemUiElement* signOf(GemType type) const;

    std::vector<Ref<GemUiElement>> elements_;
};
