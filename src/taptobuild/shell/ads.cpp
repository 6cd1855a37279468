#include "taptobuild/shell/ads.h"

#include "components/tap_to_build.h"
#include "ecs/contexts.h"
#include "framework/services/oskeln_service.h"
#include "framework/services/sessions_service.h"
#include "monetization/ad_service.h"
#include "taptobuild/player/player_level.h"
#include "taptobuild/shell/delayed_calls.h"
#include "taptobuild/shell/tracking.h"
#include "ui/modal/modal_service.h"
#include "ui/screens/system_popups.h"

namespace TapToBuild {

static double secondsSince(DateTime time) { return (Clock::utcNow() - time).totalSeconds(); }

int ScriptableTapToBuildAdsConfig::GetAdFreeSeconds() const {
    const double inSession = secondsSince(OskelnService::Instance().SessionsService->SessionStartTime());
    return inSession >= InitialAdFreeSecondsDuration ? AdFreeSeconds : InitialAdFreeSeconds;
}

bool ScriptableTapToBuildAdsConfig::IsOnAdBreak() const {
    return secondsSince(OskelnService::Instance().AdService->LastInterstitialTime()) < GetAdFreeSeconds();
}

// The player watches or buys something, or reads that this came to nothing.
static bool isAnsweringPlayer() {
    const AppPausedService& pauses = OskelnService::Instance().AppPausedService;
    const ModalService& open = ModalService::Instance();
    return pauses.IsShowingAd() || pauses.IsPurchasing || open.HasModal<NoAdsAvailablePopupView>() ||
           open.HasModal<IapFailedView>();
}

static double sparedUntil = 0;  // in real seconds since the start

void TapToBuildAdService::sparePlayer() {
    constexpr double AtOnce = 30;  // seconds
    sparedUntil = Clock::monotonicSeconds() + AtOnce;
}

bool TapToBuildAdService::ShouldShowInterstitial() {
    if (!mode().hasPlayerLevel() || playerLevel() < Configs::TapToBuildAds->AdUnlockLevel) return false;
    if (Clock::monotonicSeconds() < sparedUntil) return false;
    return OskelnService::Instance().AdService && !isAnsweringPlayer() &&
           !Configs::TapToBuildAds->IsOnAdBreak();
}

struct WantedInterstitial {
    const char *feature, *location;
};
static std::optional<WantedInterstitial> due;            // at the next pause
static TimerHandle& lookAtNewLand = *new TimerHandle();  // a pause that has begun

static void showIfAllowed(const WantedInterstitial& wanted) {
    due.reset();
    if (!TapToBuildAdService::ShouldShowInterstitial()) return;
    OskelnService::Instance().AdService->ShowInterstitial({wanted.feature, wanted.location, ""},
                                                          [](AdInterstitialResult ad) {
                                                              if (ad.Success)
                                                                  TrackPlayerState("interstitials");
                                                          });
}

static void wantLater(float delay, const WantedInterstitial& wanted) {
    whileOpen().after(delay, [wanted] {
        if (TapToBuildAdService::ShouldShowInterstitial()) due = wanted;
    });
}

void TapToBuildAdService::ShowEvolutionInterstitial() {
    wantLater(Configs::TapToBuildAds->AdDelayEvolution, {"ttb_board", "ttb_evolution"});
}
void TapToBuildAdService::ShowCrateDepletionInterstitial() {
    wantLater(Configs::TapToBuildAds->AdDelayCrateDepletion, {"ttb_board", "ttb_crate_depletion"});
}
void TapToBuildAdService::ShowLevelUpInterstitial() {
    wantLater(Configs::TapToBuildAds->AdDelayLevelUp, {"ttb_player", "ttb_level_up"});
}

// The player looks at his new land, which is a pause already, unless he has opened a window meanwhile.
void TapToBuildAdService::ShowGridUnlockInterstitial() {
    const auto endLook = [] {
        due = {"ttb_board", "ttb_grid_unlock"};
        if (!ModalService::Instance().HasAnyModalUi()) showIfAllowed(WantedInterstitial(*due));
    };
    lookAtNewLand = callLater(nullptr, Configs::TapToBuildAds->AdDelayGridUnlock, endLook).realTime();
}

namespace {

// The other pause is the end of a window. From when the player asks for a video or a purchase until he is
// back at his board, nothing is due. The tap that closes a window may ask, so the frame's requests come
// first.
struct ClosedWindowInterstitialSystem final : ICleanupSystem, ITearDownSystem {
    void Cleanup() override {
        const bool isOpen = ModalService::Instance().HasAnyModalUi();
        const bool hasClosed = std::exchange(wasOpen_, isOpen) && !isOpen;
        hasAsked_ = isAnsweringPlayer() || (hasAsked_ && (isOpen || hasClosed));
        if (hasAsked_) lookAtNewLand.kill();
        if (hasAsked_ || !TapToBuildAdService::ShouldShowInterstitial()) due.reset();
        if (due && hasClosed) showIfAllowed(WantedInterstitial(*due));
    }
    void TearDown() override {
        due.reset();
        lookAtNewLand.kill();
    }

private:
    bool wasOpen_ = false, hasAsked_ = false;
};

// An emptied crate has left its cell before this system's turn comes, so it is counted in the moment in which
// its last item goes.
struct CrateOpenedInterstitialSystem final : IInitializeSystem, IExecuteSystem, ITearDownSystem {
    CrateOpenedInterstitialSystem() : stacks_(mode().GetGroup(TapToBuildMatcher::StackSize())) {}

    void Initialize() override {
        mode().ReplaceCratesOpened(0);
        stacks_.OnEntityAdded += {this, &CrateOpenedInterstitialSystem::count};
    }
    void TearDown() override { stacks_.OnEntityAdded -= {this, &CrateOpenedInterstitialSystem::count}; }

    void Execute() override {
        if (emptied_ == 0) return;
        const int opened = mode().cratesOpened().Value + std::exchange(emptied_, 0);
        const bool isDue = opened > Configs::TapToBuildAds->AdCrateDepletionThreshold;
        mode().ReplaceCratesOpened(isDue ? 0 : opened);
        if (isDue) TapToBuildAdService::ShowCrateDepletionInterstitial();
    }

private:
    void count(IGroup&, Entity& changed, int, IComponent&) {
        const auto& stack = static_cast<const TapToBuildEntity&>(changed);
        if (stack.stackSize().Value == 0 && stack.hasBoardPosition() && stack.boardPosition().Value.y < 0)
            ++emptied_;
    }

    IGroup& stacks_;
    int emptied_ = 0;
};

}  // namespace

TapToBuildAdsFeature::TapToBuildAdsFeature() {
    Add<CrateOpenedInterstitialSystem>();
    Add<ClosedWindowInterstitialSystem>();
}

}  // namespace TapToBuild
