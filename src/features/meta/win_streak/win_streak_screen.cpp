/*
 * Shows the streak as a button with a countdown and as a tall path of cells. The button follows
 * the streak through the data's change event while it is enabled, and opens the screen on a click.
 * The screen builds a cell for each node and a trunk piece for each pair, scrolls to the present
 * streak, and then moves trunk and clouds along with the cells. The cells and the screen need
 * WinStreakData to exist; the button copes without it.
 */
#include "features/meta/win_streak/win_streak_screen.h"

#include "ecs/contexts.h"
#include "engine/base/format.h"
#include "features/meta/win_streak/win_streak.h"
#include "framework/text/time_formatter.h"
#include "ui/modal/opening_views.h"

static constexpr float NodeHeight = 256, TrunkHeight = 2 * NodeHeight;

void WinStreakButton::AddListeners(Contexts&, GameEntity& listener) {
    listener.AddAnyCompletedLevelsListener(*this);
    Button->AddClickListener([](UiButtonBase&) { WinStreakScreen::open(); });
}

void WinStreakButton::updateVisibility() {
    const ScriptableWinStreakConfig& config = *Configs::WinStreak;
    const auto data = WinStreakData::current();
    // The data is tested before it is used, and the current level before its value is read; the
    // order of these conditions matters.
    object().active(config.Enabled && data && data->IsEventActive() && game().hasCurrentLevel() &&
                    game().currentLevel().Value >= config.UnlockLevel);
}

void WinStreakButton::whenEnabled() {
    const auto data = WinStreakData::current();
    Button->object().active(data != nullptr);
    if (!data) return;
    data->OnCurrentStreakChanged += {this, &WinStreakButton::OnStreakChanged};
    // The event reports later changes only, so the label is filled once by hand.
    OnStreakChanged(0, data->CurrentStreak());
    start(countDown(std::int64_t(data->EventEndDate().unixSeconds())));
}

void WinStreakButton::whenDisabled() {
    if (const auto data = WinStreakData::current())
        data->OnCurrentStreakChanged -= {this, &WinStreakButton::OnStreakChanged};
}

void WinStreakButton::OnStreakChanged(std::int32_t, std::int32_t streak) {
    StreakLabel->text(toText(streak));
}

// With the end at 1000 and the time at 940 it shows 60 seconds. At 0 the label's parent is still
// shown, below 0 it is switched off. The wait runs on real time, so a changed game speed doesn't
// disturb it.
Routine WinStreakButton::countDown(std::int64_t end) {
    while (true) {
        const std::int64_t remaining = end - GetNowTimestamp();
        TimeLabel->object().parent()->active(remaining >= 0);
        TimeLabel->text(TimeFormatter::FormatTimeDynamic3Elements(remaining));
        co_await Wait::realSeconds(1);
    }
}

void WinStreakCell::SetupCell(std::int32_t index) {
    const ScriptableWinStreakConfig& config = *Configs::WinStreak;
    const WinStreakData& data = *WinStreakData::current();
    const std::int32_t node = index + 1;
    IndexLabel->text(toText(node));
    // Badges alternate between two columns: node 1 stands at -70, node 2 at -210, node 3 at -70
    // again.
    BadgeRoot->anchoredPosition({node % 2 == 1 ? -70.f : -210.f, 0});
    StreakBadgeImage->color(data.CurrentStreak() >= node ? EarnedColor : LockedColor);
    const WinStreakChest* chest = node == config.NodesCount ? nullptr : config.chestAt(node);
    ChestRoot->active(chest);
    // The badge follows the current streak, the chest the best one. After a run of 5 that was
    // broken, badge 5 is locked again while its chest stays open.
    if (chest) ChestIcon->sprite(data.MaxStreak() >= node ? chest->OpenSprite : chest->ClosedSprite);
}

void WinStreakCell::Setup(Contexts&, GameEntity&) { logError("WinStreak", "USE SetupCell() instead!"); }

void WinStreakScreen::open() { CreateGameScreen(game(), "WinStreakScreen"); }

// The nodes hang from the lower edge of their window, so the next one to win comes to stand on that edge.
void WinStreakScreen::Link(Contexts& contexts, GameEntity& entity) {
    ModalUiScreen::Link(contexts, entity);
    SetupCells();
    const auto streak = float(WinStreakData::current()->CurrentStreak());
    // Each win moves the cells down by one node: at a streak of 3 they stand 768 below their full
    // height.
    CellsRoot->anchoredPosition({0, CellsRoot->size().y - NodeHeight * streak});
}

void WinStreakScreen::SetupCells() {
    const std::int32_t count = Configs::WinStreak->NodesCount;
    for (std::int32_t i = 0; i < count; ++i) {
        // One trunk piece spans two nodes, so it is added at every second index: i = 1, 3 and 5
        // give heights 0, -512 and -1024.
        if (i % 2 == 1)
            TrunkTemplate.instantiate(&TrunkRoot->object())
                .rect()
                ->anchoredPosition({0, -TrunkHeight * float(i / 2)});
        WinStreakCell& cell = CellTemplate.instantiate(&CellsRoot->object());
        // Each new cell goes in front of its siblings, so the highest node ends up first and node
        // 1 last.
        cell.object().makeFirstSibling();
        cell.SetupCell(i);
        if (i == count - 1) cell.rect().sizeDelta(cell.rect().sizeDelta() * Vector2{1, 2});
    }
}

// The clouds are far away.
void WinStreakScreen::eachLateStep() {
    const float height = CellsRoot->anchoredPosition().y;
    TrunkRoot->anchoredPosition({TrunkRoot->anchoredPosition().x, height});
    // If the cells stand at 1000, the trunk does too, and the clouds at 150.
    CloudsRoot->anchoredPosition({CloudsRoot->anchoredPosition().x, height * 0.15f});
}
