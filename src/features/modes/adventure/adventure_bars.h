// The interface around an adventure: its button on the menu, the frame of its map, and the bar above its
// levels.
#pragma once

#include "features/flow/level/game_ui.h"
#include "features/modes/saga_map/map_entry.h"
#include "features/modes/shared/hud_counter.h"
#include "features/modes/shared/map_pull.h"

class AdventureButton final : public MapEntry {
public:
    FIELDS(MapEntry)

protected:
    bool isShown() const override;
    void update() override;
    void open() override;
};

// Dresses a screen or a popup in the theme: the current one, or the one that was just completed.
class AdventureThemeView final : public Behaviour {
public:
    Ref<UiImage> TopBackgroundImage, BottomBackgroundImage;
    RefOrNone<UiImage> EmojiHat;
    RefOrNone<UiLabel> Name;
    FIELDS(Behaviour, TopBackgroundImage, BottomBackgroundImage, EmojiHat, Name)

protected:
    void whenEnabled() override;
};

class AdventureRemainingTimeController final : public Behaviour {
public:
    Ref<UiLabel> RemainingTime;
    FIELDS(Behaviour, RemainingTime)

protected:
    void eachStep() override;

private:
    std::optional<std::int64_t> shown_;
};

// A finger moves the camera along the map, between its first node and its last; let go, it glides on.
class AdventureScrollingController final : public Behaviour,
                                           public PointerDownHandler,
                                           public PointerUpHandler,
                                           public DragHandler {
public:
    FIELDS(Behaviour)

    void OnPointerDown(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent&) override { pull_.end(); }

protected:
    void whenDisabled() override { pull_ = {}; }
    void eachLateStep() override;

private:
    MapPull pull_;
    float released_ = 0;  // where the finger left the camera
};

class AdventureNavigationUIView final : public CoilvaneGameUiView,
                                        public IAnyAdventureNavigationMenuListener,
                                        public IAnyAdventureNavigationMenuRemovedListener {
public:
    Ref<UiButtonBase> HomeButton, LevelButton;
    Ref<UiLabel> LevelButtonLabel;
    Ref<SceneObject> Pulse;  // what the level button stands on
    FIELDS(CoilvaneGameUiView, HomeButton, LevelButton, LevelButtonLabel, Pulse)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnAnyAdventureNavigationMenu(GameEntity& entity) override;
    void OnAnyAdventureNavigationMenuRemoved(GameEntity& entity) override;

protected:
    void whenCreated() override;
    void whenDestroyed() override;
    bool IsVisible() const override;
    void UpdateVisible() override;

private:
    void GoHome();
    void PlayLevel();

    Tween pulsing_;
};

class AdventureMovesUiView final : public CoilvaneGameUiView,
                                   public IAnyLevelTypeListener,
                                   public IAnyLevelTypeRemovedListener,
                                   public IAnyAdventureLevelMovesListener {
public:
    Ref<UiButtonBase> BackButton;
    Ref<UiLabel> RemainingMovesLabel, CurrentLevelLabel;
    Ref<SceneObject> Moves, HardIdentifierUiElement;
    FIELDS(CoilvaneGameUiView, BackButton, RemainingMovesLabel, CurrentLevelLabel, Moves,
           HardIdentifierUiElement)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnAnyLevelType(GameEntity& entity, const std::string& type) override;
    void OnAnyLevelTypeRemoved(GameEntity&) override { UpdateVisible(); }
    void OnAnyAdventureLevelMoves(GameEntity& entity, std::int32_t moves) override;

protected:
    void whenCreated() override;
    bool IsVisible() const override;

private:
    static std::string textOf(float moves);

    HudCounter moves_{{textOf, true}};
};
