#include "taptobuild/player/player_level.h"

#include "ecs/reactive_system.h"
#include "engine/canvas/user_input.h"
#include "engine/platform/phone.h"
#include "framework/helpers/sequences.h"
#include "framework/services/app_rating_service.h"
#include "framework/services/oskeln_service.h"
#include "taptobuild/board/saving.h"
#include "taptobuild/currency/currencies.h"
#include "taptobuild/shell/ads.h"
#include "taptobuild/shell/cheats.h"
#include "taptobuild/shell/delayed_calls.h"
#include "taptobuild/shell/main_config.h"
#include "taptobuild/shell/tracking.h"
#include "taptobuild/ui/announcements.h"
#include "taptobuild/ui/effects_config.h"
#include "taptobuild/ui/overlay_effects.h"

namespace TapToBuild {

bool CanGainXp(Contexts& contexts) {
    TapToBuildContext& game = contexts.tapToBuild;
    if (!game.hasLoadedBoard() || !isOnWorldBoard(game)) return false;
    if (Configs::TapToBuild->IsMaxLevel(game.playerLevel().Value)) return false;
    const OrderStatus order = loadedBoard(game).GetOrderStatus(game);
    return order != OrderStatus::Active && order != OrderStatus::Completed;
}

bool CanGainPoints(Contexts& contexts) {
    return contexts.tapToBuild.hasLoadedBoard() && isOnEventBoard(contexts.tapToBuild);
}

static std::int32_t sumOf(std::int32_t a, std::int32_t b) { return AsInt(BigInteger(a) + b); }

void gainXp(TapToBuildContext& mode, int amount, Vector3 pixel, bool isMultiplied) {
    mode.ReplacePlayerXp(sumOf(mode.playerXp().Value, amount));
    mode.CreateEntity().AddPlayerXpAnimation(
        amount, pixel, isMultiplied ? XpAnimationType::Multiplied : XpAnimationType::Standard);
}

void gainPoints(TapToBuildContext& mode, int amount, Vector3 pixel, bool isMultiplied) {
    mode.ReplacePlayerEventPoints(
        sumOf(mode.hasPlayerEventPoints() ? mode.playerEventPoints().Value : 0, amount));
    mode.CreateEntity().AddPlayerEventPointsAnimation(
        amount, pixel, isMultiplied ? PointsAnimationType::Multiplied : PointsAnimationType::Standard);
}

// What the present level still asks for.
static int missingXp(TapToBuildContext& game) {
    return Configs::TapToBuild->GetXpRequiredToLevelUp(game.playerLevel().Value) - game.playerXp().Value;
}

// One level for each change of the experience; a surplus that covers the next one waits for the next change.
class PlayerXpGainSystem final : public UnfilteredReactiveSystem<TapToBuildEntity>,
                                 public IInitializeSystem,
                                 public ITearDownSystem {
public:
    explicit PlayerXpGainSystem(Contexts& contexts)
        : UnfilteredReactiveSystem(contexts.tapToBuild, {TapToBuildMatcher::PlayerXp().Added()}),
          contexts_(contexts),
          game_(contexts.tapToBuild) {}

    void Initialize() override {
        const SavedPlayerData player = SaveGameService::LoadPlayerData(game_);
        game_.ReplacePlayerLevel(player.Level);
        game_.ReplacePlayerXp(player.Xp);
    }
    void TearDown() override { later_.kill(); }

protected:
    void Trigger() override {
        const int surplus = -missingXp(game_);
        if (!CanGainXp(contexts_) || surplus < 0) return;
        game_.ReplacePlayerLevel(game_.playerLevel().Value + 1);
        game_.ReplacePlayerXp(surplus);
        later_.after(0.5f, [this] {
            announcements().word([&game = game_] {
                requestUiEffect(game, UiEffectType::LevelUp);
                playSound(Configs::TapToBuildEffects->LevelUpAudio);
            });
        });
        later_.after(3, [this] { announcements().window([this] { askForRating(); }); });
        TapToBuildAdService::ShowLevelUpInterstitial();
        TrackPlayerState("level_up");
    }

private:
    void askForRating() const {
        const ScriptableTapToBuildConfig& config = *Configs::TapToBuild;
        const auto& rating = OskelnService::Instance().AppRating;
        if (!rating || rating->IsAppRated()) return;
        if (IsInIntervalSequence(game_.playerLevel().Value, config.RatePopupLevelStart,
                                 config.RatePopupLevelInterval))
            rating->RateOrganically("level_complete", true);
    }

    Contexts& contexts_;
    TapToBuildContext& game_;
    DelayedCalls later_;
};

// The key L brings the next level, or ten points of an event.
class LevelUpCheatSystem final : public IExecuteSystem {
public:
    explicit LevelUpCheatSystem(TapToBuildContext& game) : game_(game) {}

    void Execute() override {
        for (const InputEvent& event : UserInput::events()) {
            if (event.kind != InputEvent::KeyUp || event.key != 'l') continue;
            if (isOnWorldBoard(game_)) gainXp(game_, missingXp(game_), screenCenter());
            if (isOnEventBoard(game_)) gainPoints(game_, 10, screenCenter());
        }
    }

private:
    TapToBuildContext& game_;
};

static void addLevelCheats() {
    const auto gain = [](const char* name, int (*amount)(TapToBuildContext&)) {
        addCheat("Player level", name,
                 [=](TapToBuildContext& game) { gainXp(game, amount(game), screenCenter()); });
    };
    gain("LevelUp", &missingXp);
    gain("AlmostLevelUp", [](TapToBuildContext& game) { return missingXp(game) - 1; });
    gain("GetOneXp", [](TapToBuildContext&) { return 1; });
    addCheat("Player level", "PlayLevelCompleteAnimation",
             [](TapToBuildContext& game) { requestUiEffect(game, UiEffectType::LevelUp); });
}

PlayerLevelFeature::PlayerLevelFeature(Contexts& contexts) {
    Add<PlayerXpGainSystem>(contexts);
    if (Phone::isDebugBuild()) Add<LevelUpCheatSystem>(contexts.tapToBuild);
    addLevelCheats();
}

}  // namespace TapToBuild
