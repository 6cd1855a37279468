/*
 * Draws the rows of the reward track and carries out the claims made on them. A row sets up its
 * level number and a button for each side that has a reward; after that,
 * UpdateToCurrentEntityState passes down the row, and each button reads its reward's state, picks
 * the theme's look for it and has its content view draw the reward. A tap goes to Claim, which
 * collects, starts a video first, or explains why there is nothing to take. The tutorial finger
 * alone follows events; the rest is redrawn on request.
 */
#include "features/meta/battle_pass/reward_cells.h"

#include "features/meta/battle_pass/battle_pass_service.h"
#include "framework/helpers/scene_helpers.h"
#include "ui/screens/game_ads.h"

void BattlePassRewardContentView::show(const InitializeBattlePassRewardData& reward, RewardState state,
                                       const RewardStateDisplayConfig& look) {
    const bool isClaimed = state == RewardState::Claimed;
    RewardCanvasGroup->alpha(isClaimed ? ClaimedAlpha : NormalAlpha);
    CollectedMark->active(isClaimed);
    RewardLabel->SetStaticText(reward.NameText);
    RewardLabel->object().active(!reward.HideRewardLabel);
    layOut(state);
    // DefaultUiSetting leaves the background and frame as they are set on the objects.
    if (reward.BackgroundDisplayMode != RewardBackgroundDisplayMode::DefaultUiSetting) {
        SetAllActive(std::array{RewardBackground, RewardFrame},
                     reward.BackgroundDisplayMode == RewardBackgroundDisplayMode::Show);
    }
    if (reward.Sprite)
        Icon->sprite(reward.Sprite);
    else
        SetRewardIconAsync(reward.SpriteRef);
    Icon->color(look.IconColor);
    Icon->material(look.IconMaterial);
    Icon->object().localScale(look.IconScale);
}

void BattlePassRewardContentView::layOut(RewardState state) {
    Margins padding = LayoutGroup->margins();
    padding.bottom = state == RewardState::Claimable ? ClaimableContentLayoutPaddingBottom : 0;
    if (state == RewardState::Claimed) {
        padding.top = ClaimedContentLayoutPaddingTop;
        RewardLabelLayoutElement->preferredHeight(ClaimedRewardLabelPreferredHeight);
        // Turns the two margins into a size and an offset. With -20 and 5 the height delta is 15
        // and the shift is 12.5 upwards, so the label reaches 20 past the top and stays 5 off the
        // bottom. This counts on vertically stretched anchors and a centred pivot.
        const float top = ClaimedRewardLabelMarginTop, bottom = ClaimedRewardLabelMarginBottom;
        UiRect& label = RewardLabel->rect();
        label.sizeDelta({label.sizeDelta().x, -(top + bottom)});
        label.anchoredPosition({label.anchoredPosition().x, (bottom - top) / 2});
    }
    LayoutGroup->margins(padding);
}

Task<> BattlePassRewardContentView::SetRewardIconAsync(AssetReference icon) {
    if (!icon.hasValidKey()) co_return;
    iconLoad_.release();
    const AssetLoad load = iconLoad_ = Addressables::load<Sprite>(icon.address());
    co_await load.task();
    // While the load ran, the view may have been destroyed or a later call may have put another
    // load in iconLoad_; a late picture must not replace the newer one.
    if (!isDestroyed() && load == iconLoad_) Icon->sprite(load.result<Sprite>());
}

// --- a reward's button ---

void BattlePassRewardButtonView::whenCreated() {
    Button->AddClickListener({this, &BattlePassRewardButtonView::Claim});
    // Taken before any notice has moved it, as the place that each one starts from and returns to.
    noticePlace_ = Notification->rect().anchoredPosition();
}

void BattlePassRewardButtonView::whenDestroyed() {
    // A button without a reward never registered, so there is nothing to undo.
    if (!reward_ || !reward_->hasBattlePassTutorialTargetListener()) return;
    reward_->RemoveBattlePassTutorialTargetListener(*this);
    reward_->RemoveBattlePassTutorialTargetRemovedListener(*this);
}

void BattlePassRewardButtonView::Setup(BattlePassEntity& reward) {
    reward_ = &reward;
    reward.AddBattlePassTutorialTargetListener(*this);
    reward.AddBattlePassTutorialTargetRemovedListener(*this);
    RefreshTutorialFinger();
}

const RewardStateDisplayConfig& BattlePassRewardButtonView::look() const {
    const BattlePassThemeConfiguration& theme = themeOf(passOf(*reward_));
    const RewardDisplayConfig& track =
        isPremium(*reward_) ? theme.PremiumRewardDisplay : theme.FreeRewardDisplay;
    return track.GetDisplayStateConfig(stateOf(*reward_));
}

void BattlePassRewardButtonView::UpdateToCurrentEntityState() {
    if (!reward_) return logError("BattlePass", "Reward data is null or empty, this should never be called");
    const InitializeBattlePassRewardData shown = BattlePassService::GetInitializeRewardData(*reward_);
    const RewardState state = stateOf(*reward_);
    // Comes before show(), as the reward may bring another view than the one in place, and on the
    // first call there is none yet.
    RefreshRewardContentView(shown.CustomRewardContentViewInstance);
    content_->show(shown, state, look());

    const bool isClaimable = state == RewardState::Claimable, needsVideo = isClaimable && isPremium(*reward_);
    Button->Stakes = needsVideo ? Stake::Much : Stake::Nothing;
    // A flash still running would go on writing its own colours over the one set next.
    flash_.kill();
    Background->color(look().BackgroundColor);
    Locked->active(state == RewardState::Locked);
    Unlocked->active(isClaimable);
    Shine->active(isClaimable);
    AdIcon->active(needsVideo);
    pulse_.kill();
    // The killed pulse may have stopped anywhere up to 1.1, so the size is reset before a new one
    // starts or the button comes to rest.
    object().localScale(One);
    if (isClaimable) pulse_ = Tween::scale(*this, {1.1f, 1.1f, 1}, 0.5f).ease(Ease::InOutSine).yoyo();
}

void BattlePassRewardButtonView::RefreshRewardContentView(const Ref<BattlePassRewardContentView>& custom) {
    // A custom view in place is changed when another one, or none, is given; a default one only
    // when a custom one is given. So default to default keeps the instance, and custom to none
    // destroys it and makes a default.
    const bool isChanged = isContentCustom_ ? custom != content_ : bool(custom);
    if (content_ && !isChanged) return;
    if (content_) content_->object().destroy();
    isContentCustom_ = bool(custom);
    if (custom) {
        content_ = custom;
        content_->object().parent(ContentViewContainer.get(), false);
    } else {
        content_ = &DefaultContentView.instantiate(ContentViewContainer.get());
    }
}

void BattlePassRewardButtonView::Claim(UiButtonBase&) {
    const RewardState state = stateOf(*reward_);
    if (state != RewardState::Claimable) {
        const BattlePassThemeConfiguration& theme = themeOf(passOf(*reward_));
        ClickFeedback();
        return SendNotification(state == RewardState::Claimed ? theme.AlreadyClaimedKey
                                                              : theme.EarnMoreTokensKey);
    }
    // A video takes its time: by its end the reward may be paid, or this button gone.
    const auto collect = [self = Ref(this), reward = reward_,
                          place = object().position().xy()](bool isEarned) {
        if (!isEarned || stateOf(*reward) != RewardState::Claimable) return;
        // The place was taken at the tap, so paying doesn't need the button to be there still.
        BattlePassService::collect({*reward, place, true}, false);
        if (self) self->UpdateToCurrentEntityState();
    };
    if (isPremium(*reward_)) {
        // The stored level counts from 0: level 4 is reported as "level_5".
        const std::string level = format("level_{0}", reward_->battlePassRewardLevel().Value + 1);
        GameAdService::ShowRewardedVideo({"battlepass", idOf(*reward_) + "_premium", level}, collect);
    } else {
        collect(true);
    }
    // Last on purpose: a free claim has just redrawn the button, which kills flash_. Started here,
    // the flash survives and settles on the colour of the new state.
    ClickFeedback();
}

void BattlePassRewardButtonView::ClickFeedback() {
    // Flashes 30% towards black and back, 0.1 seconds each way: a channel of 0.8 dips to 0.56.
    const Color resting = look().BackgroundColor;
    flash_.kill();
    flash_ = TweenSequence(this)
                 .append(Tween::color(Background, lerp(resting, Color{0, 0, 0, 1}, 0.3f), 0.1f))
                 .append(Tween::color(Background, resting, 0.1f));
}

void BattlePassRewardButtonView::SendNotification(const std::string& key) {
    constexpr float ReadingSeconds = 2;
    // A second tap cuts the running notice short and starts again from the resting place. At 0.2
    // seconds a fade, a notice takes 2.4 seconds.
    notice_.kill();
    Notification->object().active(true);
    Notification->rect().anchoredPosition(noticePlace_);
    NotificationLabel->SetLocalizedText(key);
    notice_ =
        TweenSequence(this)
            .append(Tween::fade(Notification, 1, NotificationDuration))
            .join(Tween::moveAnchored(Notification, noticePlace_ + NotificationOffset, NotificationDuration))
            .interval(ReadingSeconds)
            .append(Tween::fade(Notification, 0, NotificationDuration))
            .join(Tween::moveAnchored(Notification, noticePlace_, NotificationDuration))
            .call([this] { Notification->object().active(false); });
}

void BattlePassRewardButtonView::RefreshTutorialFinger() {
    // Enabling can come before Setup, and a side without a reward gets no Setup at all.
    if (!reward_) return;
    fingerDelay_.kill();
    TutorialFinger->active(false);
    if (!reward_->isBattlePassTutorialTarget()) return;
    float delay = 0;
    if (reward_->hasBattlePassTutorialTargetDelay()) {
        delay = reward_->battlePassTutorialTargetDelay().Value;
        // The delay is used up by the first refresh that reads it; later ones, such as after
        // hiding and showing the row, wait 0 seconds.
        reward_->RemoveBattlePassTutorialTargetDelay();
    }
    fingerDelay_ = callLater(this, delay, [this] { TutorialFinger->active(true); }).realTime();
}

// --- the row ---

void BattlePassRewardLevelView::Setup(BattlePassEntity& pass, std::int32_t level) {
    pass_ = &pass;
    number_ = level + 1;
    LevelLabel->SetStaticText(toText(number_));
}

void BattlePassRewardLevelView::UpdateToCurrentEntityState() {
    const RewardLevelDisplayConfig& looks = themeOf(*pass_).RewardLevelDisplay;
    // Row level 3 carries number 4 and is reached once the pass's level is 4, when levels 0 to 3
    // are complete.
    const bool isReached = levelOf(*pass_) >= number_;
    LevelLabel->color((isReached ? looks.Unlocked : looks.Locked).TextColor);
    SetAllActive(Reached, isReached);
    SetAllActive(Unreached, !isReached);
}

static void setUpSide(BattlePassRewardButtonView& button, SceneObject& line, BattlePassEntity& reward) {
    // An empty side is hidden and its button left without Setup. The row's update skips inactive
    // buttons, which would otherwise log an error for their missing reward.
    const bool isThere = !isEmptyReward(contentOf(reward));
    button.object().active(isThere);
    line.active(isThere);
    if (isThere) button.Setup(reward);
}

void BattlePassRewardUiViewCell::Setup(BattlePassEntity& pass, BattlePassEntity& free,
                                       BattlePassEntity& premium) {
    LevelView->Setup(pass, free.battlePassRewardLevel().Value);
    setUpSide(*FreemiumView, *LineToFreemium, free);
    setUpSide(*PremiumView, *LineToPremium, premium);
}

void BattlePassRewardUiViewCell::UpdateToCurrentEntityState() {
    LevelView->UpdateToCurrentEntityState();
    for (const Ref<BattlePassRewardButtonView>& button : {FreemiumView, PremiumView}) {
        if (button->object().active()) button->UpdateToCurrentEntityState();
    }
}
