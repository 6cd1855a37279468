/*
 * Switches the bars around the map between the menu's layout and the level's, and slides them off
 * the screen when the city takes over. The places where the bars rest are recorded once at
 * creation, and each later slide aims at those or at the places derived from them. The play button
 * takes its look from the difficulty of the level to come, read from the table of times or of
 * moves. The remaining buttons lead out of a level, or take on the map's look while the map is on.
 */
#include "features/modes/saga_map/saga_game_ui.h"

#include "components/game.h"
#include "engine/scene/delayed_call.h"
#include "features/flow/level/level_progress.h"
#include "features/flow/level/level_tables.h"
#include "features/flow/popups/leave_level_popups.h"
#include "features/flow/saga/saga_map_service.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/settings/coilvane_config.h"
#include "features/shared/settings/saga_map_config.h"

static constexpr float SlideSeconds = 0.5f;

void SagaGameUiView::whenCreated() {
    // Only the axis that is given changes: a bar resting at (40, -60) with y 200 goes away to (40,
    // 200). The places are taken here, before any slide has moved a bar.
    const auto add = [this](const Ref<SceneObject>& bar, std::optional<float> x, std::optional<float> y) {
        const Vector2 rest = bar->rect()->anchoredPosition();
        bars_.push_back({bar, rest, {x.value_or(rest.x), y.value_or(rest.y)}});
    };
    add(MenuTopBarContainer, {}, 200);
    add(GameTopBarContainer, {}, 200);
    add(LeftButtons, -300, {});
    add(RightButtons, 300, {});
    add(MenuBottomBarContainer, {}, -500);
}

void SagaGameUiView::Link(Contexts& contexts, GameEntity& entity) {
    CoilvaneGameUiView::Link(contexts, entity);
    entity.AddAnyLevelTypeListener(*this);
    entity.AddAnyMainMenuListener(*this);
    // The listeners tell only of later changes, so the first layout is chosen here.
    layOut(!LevelService::IsPlayingLevel());
}

void SagaGameUiView::OnAnyLevelType(GameEntity&, const std::string&) { layOut(false); }

void SagaGameUiView::OnAnyMainMenu(GameEntity&) {
    layOut(true);
    UpdateVisible();
}

void SagaGameUiView::layOut(bool isMenu) {
    // The game's top bar is the one bar shown in a level and hidden in the menu; for the others it
    // is the other way round.
    for (const Bar& bar : bars_) bar.object->active(isMenu != (bar.object == GameTopBarContainer));
    BackButton->active(SagaMapService::MainMenuEnabled());
}

std::function<void()> SagaGameUiView::Transition() {
    if (!Configs::SagaMap->SagaTransitionAnimationEnabled) return {};
    return [this] { slide(); };
}

// The bars make way for the city alone. What else hides them does so at once, and finds them where they
// stood.
void SagaGameUiView::slide() {
    // The city must be the only blocker. With a second one beside it, the view isn't leaving for
    // the city, and visibility is settled at once.
    const std::unordered_set<Identity>& blockers = *game().defaultGameUiBlockers().Value;
    const bool isLeaving = blockers.size() == 1 && blockers.contains(SagaMapService::CityUIBlocker());
    const auto showOrHide = [this] { object().active(IsVisible()); };
    // A hiding still pending from the last slide would otherwise strike after the bars had come
    // back.
    hiding_.kill();
    // The object stays active until the bars have had their time to move out. Visibility is asked
    // for again when the wait ends, not taken from now.
    if (isLeaving)
        hiding_ = callLater(this, SlideSeconds, showOrHide).realTime();
    else
        showOrHide();
    for (const Bar& bar : bars_) {
        const Vector2 place = isLeaving ? bar.away : bar.rest;
        // An older slide would go on pulling the bar to its former place.
        Tween::killAll(*bar.object);
        if (bar.object->rect()->anchoredPosition() != place)
            Tween::moveAnchored(bar.object, place, SlideSeconds).ease(Ease::OutCubic);
    }
}

// --- the play button ---

template <class Row>
static LevelDifficulty difficultyIn(const std::vector<Row>& table, std::int32_t row) {
    // Rows beyond the table, and negative ones, count as easy.
    return row >= 0 && row < std::ssize(table) ? table[std::size_t(row)].Difficulty : LevelDifficulty::Easy;
}

// A special node has no part in the difficulty of the normal level whose number it bears.
static LevelDifficulty nextDifficulty() {
    const ScriptableCoilvaneConfig& config = *Configs::Coilvane;
    const LevelTypeEnum type = SagaMapService::GetLevelTypeEnum(SagaMapService::CurrentLevel());
    const bool isSpecial = type != LevelTypeEnum::Normal && type != LevelTypeEnum::Challenge;
    if (isSpecial || (!config.LevelTimesEnabled && !config.LevelMovesEnabled)) return LevelDifficulty::Easy;
    const auto index = std::size_t(LevelService::ConvertLevelIndex(LevelService::CompletedLevels()));
    // Level names count from 1 and the tables from 0, so level 7 is found in row 6.
    const std::int32_t row =
        LevelService::SplitLevelName(Configs::BaseLevels->LevelNames.at(index)).level - 1;
    // When both limits are on, the table of times decides.
    return config.LevelTimesEnabled ? difficultyIn(Configs::LevelTimes->LevelTimeConfigs, row)
                                    : difficultyIn(Configs::LevelMoves->LevelMovesConfigs, row);
}

void PlayLevelButton::whenCreated() {
    listener_.create(game()).AddAnySagaCurrentLevelListener(*this);
    LevelContainer->active(Configs::SagaMap->SagaMapAlternativeView);
    Button->AddClickListener([](UiButtonBase&) {
        if (game().isMainMenu()) SagaMapService::TryPlayNextLevel();
    });
}

void PlayLevelButton::refresh() {
    // Without a level count there is no level to describe yet, and the button keeps its look.
    if (!game().hasLevelCount()) return;
    const LevelDifficulty difficulty = nextDifficulty();
    const bool isVeryHard = difficulty == LevelDifficulty::VeryHard;
    // Very hard counts as hard too, so that the warning below shows for both.
    const bool isHard = isVeryHard || difficulty == LevelDifficulty::Hard;
    // Levels are counted from 0, but shown from 1.
    Level->SetStaticText(toText(SagaMapService::CurrentLevel() + 1));
    Button->Image->sprite(isVeryHard ? VeryHardButton : isHard ? HardButton : EasyButton);
    LevelType->active(isHard);
    LevelTypeLabel->SetLocalizedText(isVeryHard ? "SagaMap.GameUI.VeryHard" : "SagaMap.GameUI.Hard");
    LevelTypeLabel->color(isVeryHard ? VeryHardColor : HardColor);
}

// --- the way back ---

void MainMenuButton::whenCreated() {
    Button->AddClickListener([](UiButtonBase&) {
        if (LevelService::canBeGivenUp()) quitLevel();
    });
}

void CancelButton::whenCreated() {
    // Without the map, the button keeps the icon, size and background it was built with.
    if (!SagaMapService::SagaMapEnabled()) return;
    ButtonIcon->sprite(Configs::SagaMap->BackIcon);
    ButtonIcon->rect().size({140, 140});
    ButtonIcon->catchesTouches(true);
    if (ButtonBackground) ButtonBackground->enabled(false);
}
