// The win streak as a beanstalk to climb, a leaf for each win, and the button that leads there.
#pragma once

#include "engine/scene/routine.h"
#include "engine/scene/template.h"
#include "ui/controls/ui_button.h"
#include "ui/modal/modal_ui_screen.h"
#include "ui/views/entity_cells.h"
#include "ui/views/listener_views.h"

// The way into the screen. Its visibility is decided at the start and again whenever the completed
// levels are set, even to the same number. While enabled it listens to the streak and runs the
// countdown; whenDisabled takes the listener away again.
class WinStreakButton final : public ZunderListenerView, public IAnyCompletedLevelsListener {
public:
    Ref<UiButtonBase> Button;
    Ref<TextBox> TimeLabel, StreakLabel;
    FIELDS(Behaviour, Button, TimeLabel, StreakLabel)

    void OnAnyCompletedLevels(GameEntity&, std::int32_t) override { updateVisibility(); }

protected:
    void AddListeners(Contexts& contexts, GameEntity& listener) override;
    void whenStarted() override { updateVisibility(); }
    void whenEnabled() override;
    void whenDisabled() override;

private:
    void updateVisibility();
    void OnStreakChanged(std::int32_t, std::int32_t streak);
    Routine countDown(std::int64_t end);
};

// One node of the path, filled by index through SetupCell. Index 0 is node 1, the first win.
class WinStreakCell final : public Behaviour, public ICell {
public:
    Ref<TextBox> IndexLabel;
    Ref<Picture> StreakBadgeImage, ChestIcon;
    Color EarnedColor, LockedColor;
    Ref<UiRect> BadgeRoot;
    Ref<SceneObject> ChestRoot;
    FIELDS(Behaviour, IndexLabel, StreakBadgeImage, ChestIcon, EarnedColor, LockedColor, BadgeRoot, ChestRoot)

    void SetupCell(std::int32_t index);
    // Required by ICell, but it just logs an error; callers have to use SetupCell.
    void Setup(Contexts&, GameEntity&) override;  // it shows no entity
};

// For a list that reuses its cells.
struct WinStreakDataSource {
    // SetupCell sets every part that depends on the node, so a reused cell keeps nothing of its
    // former one.
    void ProvideData(WinStreakCell& cell, std::int32_t index) const { cell.SetupCell(index); }
};

class WinStreakScreen final : public ModalUiScreen {
public:
    Ref<UiRect> TrunkRoot, CloudsRoot, CellsRoot;
    TemplateOf<SceneObject> TrunkTemplate;
    TemplateOf<WinStreakCell> CellTemplate;
    FIELDS(ModalUiScreen, TrunkRoot, CloudsRoot, CellsRoot, TrunkTemplate, CellTemplate)

    static void open();
    void Link(Contexts& contexts, GameEntity& entity) override;

protected:
    // Runs late in the frame, so the backdrop follows the place to which the cells have been
    // scrolled by then.
    void eachLateStep() override;

private:
    void SetupCells();
};
