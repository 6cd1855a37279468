#include "features/meta/chests/chests.h"

#include "device/debug_console.h"
#include "device/vibrator.h"
#include "engine/canvas/user_input.h"
#include "engine/platform/phone.h"
#include "features/meta/chests/chests_popup.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/settings/level_settings.h"
#include "features/shared/skins/skin_config.h"
#include "features/shared/skins/skin_feature.h"
#include "features/shared/skins/skin_service.h"
#include "framework/audio/audio.h"
#include "framework/helpers/sequences.h"
#include "ui/modal/opening_views.h"

ChestsFeature::ChestsFeature(Contexts& contexts) {
    Add<ChestSystem>(contexts);
    if (Phone::isDebugBuild()) Add<ChestsCheats>();
}

ChestSystem::ChestSystem(Contexts& contexts)
    : ReactiveSystem(contexts.game, {GameMatcher::LevelComplete().Added()}), game_(contexts.game) {}

static bool areChestsWorthOpening() {
    if (!SkinService::GetLockedSkins(SkinUnlockType::Chest).empty()) return true;
    return Configs::Skin->ChestWithoutSkinsEnabled &&
           !SkinService::GetAllSkinsByType(SkinUnlockType::Chest).empty();
}

// The level that was just won isn't counted yet.
void ChestSystem::Execute(Entities) {
    if (LevelService::CurrentLevelType() != LevelKind::Normal) return;
    const PrefabSkinConfig& config = *Configs::Skin;
    const bool isDue = IsInIntervalSequence(LevelService::CompletedLevels(), config.ChestLevelStart - 1,
                                            config.ChestLevelInterval);
    game_.isChestReady(isDue && areChestsWorthOpening());
}

void OpenChestPopupSystem::Execute() {
    const auto isY = [](const InputEvent& event) {
        return event.kind == InputEvent::KeyDown && event.key == 'y';
    };
    if (std::ranges::any_of(UserInput::events(), isY)) ChestsPopupView::open();
}

void AbstractDefaultSkinLevelProvider::OnLevelComplete() {
    if (LevelService::CurrentLevelType() != LevelKind::Normal) return CustomLevelProvider::OnLevelComplete();
    playConfetti();
    const bool hasProgress = !SkinService::GetLockedSkins(SkinUnlockType::Progress).empty() &&
                             LevelService::CurrentLevel() >= Configs::Skin->MinLevelForProgressSkin - 1;
    OpenDefaultCompletePopup(
        popupOfActiveGame(hasProgress ? "LevelCompleteSkinPopup" : "LevelCompletePopup"));
}

void AbstractDefaultSkinLevelProvider::OpenDefaultCompletePopup(std::string popup) {
    popup_ = callLater(nullptr, Configs::Level->WinAnimationDuration, [popup = std::move(popup)] {
        Contexts& contexts = Contexts::sharedInstance();
        Vibrator::play(VibrationPreset::Success);
        CreateGameAudio(contexts.audio, Configs::Level->LevelCompleteSfx);
        if (contexts.game.isChestReady())
            ChestsPopupView::open();
        else
            CreateGamePopup(contexts.game, popup, true);
    });
}

// --- for the debug console ---

namespace {

struct ChestsLevelProvider final : AbstractDefaultSkinLevelProvider {
    explicit ChestsLevelProvider(Contexts& contexts) : AbstractDefaultSkinLevelProvider(contexts) {}
};

bool isKeyArmed = false;

void openChests() {
    SkinsCheats::lendSkinTo(SkinUnlockType::Chest);
    ChestsPopupView::open();
}

void endLevelsWithChests() {
    SkinsCheats::lendSkinTo(SkinUnlockType::Chest);
    Contexts& contexts = Contexts::sharedInstance();
    contexts.game.ReplaceLevelProvider(std::make_shared<ChestsLevelProvider>(contexts));
}

}  // namespace

void ChestsCheats::Initialize() {
    DebugConsole::option({"Chests", "OpenChests", openChests});
    DebugConsole::option({"Chests", "EndLevelsWithChests", endLevelsWithChests});
    DebugConsole::option({"Chests", "OpenWithKeyY", [] { isKeyArmed = true; }});
}

void ChestsCheats::Execute() {
    if (isKeyArmed) OpenChestPopupSystem().Execute();
}
