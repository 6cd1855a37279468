/*
 * Gives hard currency for videos, up to a daily limit. The number of videos left lies in the
 * mode's context, where the parts meet: RefillVideosSystem fills it up on a new day, the cell's
 * button offers a video whose callback creates a claim request, and
 * ResolveStoreOfferRewardedVideoSystem takes one off and pays. The cell listens to that number and
 * redraws itself when it changes.
 */
#include "taptobuild/store/free_gems.h"

#include "framework/helpers/time_helpers.h"
#include "framework/saving/stored_day.h"
#include "framework/saving/stored_values.h"
#include "taptobuild/shell/cheats.h"
#include "taptobuild/shell/clock.h"
#include "taptobuild/shell/tracking.h"
#include "taptobuild/store/paying.h"
#include "taptobuild/store/store_config.h"
#include "taptobuild/ui/texts.h"

namespace TapToBuild {

static constexpr StoredDay RefilledOn("RewardedVideo.HardCurrency.RefilledOn");
static constexpr const char* VideoFeature = "ts_ttb_hard_currency";

static int dailyLimit() { return Configs::TapToBuildRewardedVideos->RewardedVideoDailyLimitForHardCurrency; }
static int videosLeft() { return mode().rewardedVideoHardCurrencyClaimedOffer().Value; }

static void setVideosLeft(int videos) { mode().ReplaceRewardedVideoHardCurrencyClaimedOffer(videos); }

namespace {

struct RefillVideosSystem final : NewDaySystem, IInitializeSystem {
    void Initialize() override {
        // The saved number may not fit the present limit: with a limit of 5, a saved 8 becomes 5
        // and a saved -2 becomes 0. Trigger() follows because the day may have changed while the
        // mode was closed.
        setVideosLeft(std::max(std::min(videosLeft(), dailyLimit()), 0));
        Trigger();
    }
    void Trigger() override {
        if (RefilledOn.isToday()) return;
        RefilledOn.setToday();
        setVideosLeft(dailyLimit());
    }
};

}  // namespace

RewardedVideoHardCurrencyFeature::RewardedVideoHardCurrencyFeature() {
    // Added before RefillVideosSystem, whose Initialize() already reads the number. Without a
    // saved one the player starts with the full limit.
    Add<StoredValue>(mode(), TapToBuildMatcher::RewardedVideoHardCurrencyClaimedOffer(),
                     "RewardedVideo.HardCurrency.ClaimedOffer", StoredNumber{.fallback = dailyLimit()});
    Add<RefillVideosSystem>();
    addCheat("Store", "ResetDailyLimit", [] { setVideosLeft(dailyLimit()); });
}

ResolveStoreOfferRewardedVideoSystem::ResolveStoreOfferRewardedVideoSystem()
    : ReactiveSystem(mode(), {TapToBuildMatcher::RequestStoreRewardedOfferClaim().Added()}) {}

void ResolveStoreOfferRewardedVideoSystem::Execute(Entities requests) {
    const int amount = Configs::TapToBuildRewardedVideos->RewardedVideoHardCurrencyAmount;
    // The number left is read again on each turn: of three requests with two videos left, two are
    // paid and the third gets nothing.
    for (std::size_t i = 0; i < requests.size() && videosLeft() > 0; ++i) {
        setVideosLeft(videosLeft() - 1);
        ReceiveCurrency(TapToBuildCurrencyType::HardCurrency, "shop", "rewarded_video_offer", amount);
        AnimateHardCurrency(amount, screenCenter());
    }
}

void StoreOfferRewardedCellView::whenCreated() {
    if (!isModeRunning()) return;
    Button->AddClickListener({this, &StoreOfferRewardedCellView::OnClick});
    listener_.create(mode()).AddAnyRewardedVideoHardCurrencyClaimedOfferListener(*this);
    // The listener tells of later changes only, so the first drawing is done by hand.
    RefreshCell();
    TrackRewardedVideoFunnel(VideoFeature, "opportunity");
}

void StoreOfferRewardedCellView::RefreshCell() {
    if (!isModeRunning()) return;
    const int left = videosLeft();
    // Shows the videos used, not those left: with 2 of 5 left it reads 3/5.
    Amount->Text(filledText("TapToBuild.Store.FreeGems", "count",
                            format("{0}/{1}", dailyLimit() - left, dailyLimit())));
    RewardText->Text(format("x{0}", Configs::TapToBuildRewardedVideos->RewardedVideoHardCurrencyAmount));
    Deactive->active(left <= 0);
    Button->object().active(left > 0);
    // Fills in the waiting time at once, so a cell that has just been used up doesn't show an old
    // text until the next step.
    eachStep();
}

void StoreOfferRewardedCellView::eachStep() {
    if (!isModeRunning() || !Deactive->active()) return;
    std::string text = filledText("TapToBuild.Store.FreeGems.UsedUp", "limit", dailyLimit());
    fillPlaceholder(text, "time", ToStringHMS(RefilledOn.untilTomorrow()));
    DeactiveText->Text(std::move(text));
}

void StoreOfferRewardedCellView::OnClick(UiButtonBase&) {
    // Asked again here, since the number may have changed since the button was drawn.
    if (!isModeRunning() || videosLeft() <= 0) return;
    offerVideoOrTicket({.feature = VideoFeature, .location = "ttb_store", .report = VideoOffer::WhenShown},
                       [] { mode().CreateEntity().isRequestStoreRewardedOfferClaim(true); });
}

}  // namespace TapToBuild
