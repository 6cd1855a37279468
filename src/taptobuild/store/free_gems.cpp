#include "taptobuild/store/free_gems.h"

#include "framework/saving/player_prefs.h"
#include "taptobuild/shell/cheats.h"
#include "taptobuild/shell/tracking.h"
#include "taptobuild/store/paying.h"
#include "taptobuild/store/store_config.h"
#include "taptobuild/ui/texts.h"

namespace TapToBuild {

static constexpr const char* VideosLeftKey = "RewardedVideo.HardCurrency.ClaimedOffer";
static constexpr StoredDay RefilledOn("RewardedVideo.HardCurrency.RefilledOn");
static constexpr const char* VideoFeature = "ts_ttb_hard_currency";

static int dailyLimit() { return Configs::TapToBuildRewardedVideos->RewardedVideoDailyLimitForHardCurrency; }
static int videosLeft(TapToBuildContext& game) { return game.rewardedVideoHardCurrencyClaimedOffer().Value; }

static void setVideosLeft(TapToBuildContext& game, int videos) {
    game.ReplaceRewardedVideoHardCurrencyClaimedOffer(videos);
    PlayerPrefs::SetInt(VideosLeftKey, videos);
}

class RewardedVideoHardCurrencyClaimedOfferUserDataSystem final : public IInitializeSystem {
public:
    explicit RewardedVideoHardCurrencyClaimedOfferUserDataSystem(Contexts& contexts)
        : game_(contexts.tapToBuild) {}

    void Initialize() override {
        const int left =
            RefilledOn.isToday() ? PlayerPrefs::GetInt(VideosLeftKey, dailyLimit()) : dailyLimit();
        RefilledOn.setToday();
        setVideosLeft(game_, std::max(std::min(left, dailyLimit()), 0));
    }

private:
    TapToBuildContext& game_;
};

RewardedVideoHardCurrencyFeature::RewardedVideoHardCurrencyFeature(Contexts& contexts) {
    Add<RewardedVideoHardCurrencyClaimedOfferUserDataSystem>(contexts);
    addCheat("Store", "ResetDailyLimit", [](TapToBuildContext& game) { setVideosLeft(game, dailyLimit()); });
}

ResolveStoreOfferRewardedVideoSystem::ResolveStoreOfferRewardedVideoSystem(Contexts& contexts)
    : ReactiveSystem(contexts.tapToBuild, {TapToBuildMatcher::RequestStoreRewardedOfferClaim().Added()}),
      game_(contexts.tapToBuild) {}

void ResolveStoreOfferRewardedVideoSystem::Execute(Entities requests) {
    const int amount = Configs::TapToBuildRewardedVideos->RewardedVideoHardCurrencyAmount;
    for (std::size_t i = 0; i < requests.size() && videosLeft(game_) > 0; ++i) {
        setVideosLeft(game_, videosLeft(game_) - 1);
        ReceiveCurrency(game_, TapToBuildCurrencyType::HardCurrency, "shop", "rewarded_video_offer", amount);
        AnimateHardCurrency(game_, amount, screenCenter());
    }
}

void StoreOfferRewardedCellView::whenCreated() {
    if (!isModeRunning()) return;
    Button->AddClickListener({this, &StoreOfferRewardedCellView::OnClick});
    listener_.create(mode()).AddAnyRewardedVideoHardCurrencyClaimedOfferListener(*this);
    RefreshCell();
    TrackRewardedVideoFunnel(VideoFeature, "opportunity");
}

void StoreOfferRewardedCellView::RefreshCell() {
    if (!isModeRunning()) return;
    const int left = videosLeft(mode());
    Amount->Text(filledText("TapToBuild.Store.FreeGems", "count",
                            format("{0}/{1}", dailyLimit() - left, dailyLimit())));
    RewardText->Text(format("x{0}", Configs::TapToBuildRewardedVideos->RewardedVideoHardCurrencyAmount));
    Deactive->active(left <= 0);
    Button->object().active(left > 0);
    eachStep();
}

void StoreOfferRewardedCellView::eachStep() {
    if (!isModeRunning() || !Deactive->active()) return;
    std::string text = filledText("TapToBuild.Store.FreeGems.UsedUp", "limit", dailyLimit());
    fillPlaceholder(text, "time", countdown_.text());
    DeactiveText->Text(std::move(text));
}

void StoreOfferRewardedCellView::OnClick(UiButtonBase&) {
    if (!isModeRunning() || videosLeft(mode()) <= 0) return;
    offerVideoOrTicket(mode(),
                       {.feature = VideoFeature, .location = "ttb_store", .report = VideoOffer::WhenShown},
                       [] { mode().CreateEntity().isRequestStoreRewardedOfferClaim(true); });
}

}  // namespace TapToBuild
