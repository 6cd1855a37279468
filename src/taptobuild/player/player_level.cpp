/*
 * Keeps the player's level and experience as components of the mode. A gain writes the new total
 * and creates a separate entity for its animation; the new total then wakes the reactive system,
 * which compares it with the level's requirement and raises the level. Event points take the same
 * route but lead to no level here. Initialize must have run before experience is added, because
 * gainXp and missingXp read the component without asking whether it exists.
 */
#include "taptobuild/player/player_level.h"

#include "device/debug_screen.h"
#include "ecs/contexts.h"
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

int playerLevel() { return mode().hasPlayerLevel() ? mode().playerLevel().Value : 0; }

// Asked again by the system before it raises the level, so experience that comes in while an order
// is active or completed stays in the total and counts later.
bool CanGainXp() {
    if (!isOnWorldBoard() || Configs::TapToBuild->IsMaxLevel(playerLevel())) return false;
    const OrderStatus order = loadedBoard().GetOrderStatus();
    return order != OrderStatus::Active && order != OrderStatus::Completed;
}

bool CanGainPoints() { return isOnEventBoard(); }

// Adding as BigInteger keeps the sum from overflowing 32 bits before AsInt brings it back.
static std::int32_t sumOf(std::int32_t a, std::int32_t b) { return AsInt(BigInteger(a) + b); }

// Doesn't ask CanGainXp; that is up to the caller.
void gainXp(int amount, Vector3 pixel, bool isMultiplied) {
    mode().ReplacePlayerXp(sumOf(mode().playerXp().Value, amount));
    mode().CreateEntity().AddPlayerXpAnimation(
        amount, pixel, isMultiplied ? XpAnimationType::Multiplied : XpAnimationType::Standard);
}

void gainPoints(int amount, Vector3 pixel, bool isMultiplied) {
    // The component may not exist before the first points, which counts as 0.
    mode().ReplacePlayerEventPoints(
        sumOf(mode().hasPlayerEventPoints() ? mode().playerEventPoints().Value : 0, amount));
    mode().CreateEntity().AddPlayerEventPointsAnimation(
        amount, pixel, isMultiplied ? PointsAnimationType::Multiplied : PointsAnimationType::Standard);
}

// What the present level still asks for.
static int missingXp() {
    // Negative once there is more than enough: with 100 required and 130 collected it gives -30.
    return Configs::TapToBuild->GetXpRequiredToLevelUp(playerLevel()) - mode().playerXp().Value;
}

namespace {

// One level for each change of the experience; a surplus that covers the next one waits for the next change.
struct PlayerXpGainSystem final : UnfilteredReactiveSystem<TapToBuildEntity>, IInitializeSystem {
    PlayerXpGainSystem() : UnfilteredReactiveSystem(mode(), {TapToBuildMatcher::PlayerXp().Added()}) {}

    void Initialize() override {
        const SavedPlayerData player = SaveGameService::loadPlayerData();
        mode().ReplacePlayerLevel(player.Level);
        mode().ReplacePlayerXp(player.Xp);
    }

    void Trigger() override {
        // Taken before the level changes, since missingXp would then measure against the next
        // requirement. With 130 of 100 the surplus is 30, which the new level starts with; a
        // surplus of 0 is enough too.
        const int surplus = -missingXp();
        if (!CanGainXp() || surplus < 0) return;
        mode().ReplacePlayerLevel(playerLevel() + 1);
        mode().ReplacePlayerXp(surplus);
        whileOpen().after(0.5f, [] {
            announcements().word([] {
                requestUiEffect(UiEffectType::LevelUp);
                playSound(Configs::TapToBuildEffects->LevelUpAudio);
            });
        });
        whileOpen().after(3, [] { announcements().window(&askForRating); });
        TapToBuildAdService::ShowLevelUpInterstitial();
        TrackPlayerState("level_up");
    }

private:
    static void askForRating() {
        const ScriptableTapToBuildConfig& config = *Configs::TapToBuild;
        const auto& rating = OskelnService::Instance().AppRating;
        // The service may be absent, and a player who has rated isn't asked again.
        if (!rating || rating->IsAppRated()) return;
        if (IsInIntervalSequence(playerLevel(), config.RatePopupLevelStart, config.RatePopupLevelInterval))
            rating->RateOrganically("level_complete", true);
    }
};

// The key L brings the next level, or ten points of an event.
struct LevelUpCheatSystem final : IExecuteSystem {
    void Execute() override {
        if (DebugScreen::isOpen()) return;
        for (const InputEvent& event : UserInput::events()) {
            if (event.kind != InputEvent::KeyUp || event.key != 'l') continue;
            // Adds just what is missing, so the surplus is 0 and the system can raise the level.
            if (isOnWorldBoard()) gainXp(missingXp(), screenCenter());
            if (isOnEventBoard()) gainPoints(10, screenCenter());
        }
    }
};

}  // namespace

static void addLevelCheats() {
    // Amounts come as functions because the missing experience must be worked out when the cheat
    // is used, not when it is registered.
    const auto gain = [](const char* name, int (*amount)()) {
        addCheat("Player level", name, [=] { gainXp(amount(), screenCenter()); });
    };
    gain("LevelUp", &missingXp);
    // With 40 of 100 this adds 59; GetOneXp then completes the level.
    gain("AlmostLevelUp", [] { return missingXp() - 1; });
    gain("GetOneXp", [] { return 1; });
    addCheat("Player level", "PlayLevelCompleteAnimation", [] { requestUiEffect(UiEffectType::LevelUp); });
}

PlayerLevelFeature::PlayerLevelFeature() {
    Add<PlayerXpGainSystem>();
    if (Phone::isDebugBuild()) Add<LevelUpCheatSystem>();
    addLevelCheats();
}

}  // namespace TapToBuild
