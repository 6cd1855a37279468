/*
 * Runs the cells of the skin screen: how a locked skin looks and what a tap on it does. Link and
 * Unlink pair up the subscriptions to the wallet or the skin, RefreshView derives the look from
 * the skin's state, and OnLockedClicked starts a purchase, a video or a link. What is won goes
 * through claim by the skin's id, and the coin and video cells then shine. The time cell runs a
 * countdown routine instead.
 */
#include "features/meta/wardrobe/skin_cells.h"

#include "engine/base/format.h"
#include "engine/platform/phone.h"
#include "engine/scene/delayed_call.h"
#include "features/economy/coins/currency.h"
#include "features/meta/wardrobe/skin_popups.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/skins/skin_config.h"
#include "features/shared/skins/skin_reports.h"
#include "features/shared/skins/skin_service.h"
#include "framework/audio/audio.h"
#include "framework/helpers/scene_helpers.h"
#include "framework/helpers/time_helpers.h"
#include "framework/saving/wallet.h"
#include "framework/text/localization.h"
#include "ui/screens/game_ads.h"

void SkinSelectionShiningView::whenCreated() {
    SkinSelectionBase::whenCreated();
    BuyButton->AddClickListener({this, &SkinSelectionShiningView::OnClicked});
}

void SkinSelectionShiningView::Unlink() {
    // Completing the tween rather than killing it runs whenCompleted, so a cell that is linked
    // again doesn't keep a lit rotator.
    shine_.complete();
    SkinSelectionBase::Unlink();
}

void SkinSelectionShiningView::shine(float degrees, float fadeOutSeconds) {
    constexpr float Seconds = 2;
    shine_.complete();
    View->Icon->material(Configs::Skin->SkinProgressUnlockedIcon);
    RotatorImage->object().active(true);
    RotatorImage->alpha(0);
    // Fade-in, spin and fade-out share one clock: with a fadeOutSeconds of 0.2 the last fade
    // starts at 1.8 and ends with the spin at 2 seconds. A value above 2 would give a negative
    // start.
    shine_ = TweenSequence(this)
                 .insert(0, Tween::fade(RotatorImage, 1, 0.3f))
                 .insert(0, Tween::spin(RotatorImage, {0, 0, degrees}, Seconds).ease(Ease::Linear))
                 .insert(Seconds - fadeOutSeconds, Tween::fade(RotatorImage, 0, fadeOutSeconds))
                 .whenCompleted([this] { RotatorImage->object().active(false); });
}

// --- for coins ---

void SkinSelectionBuyUnlockView::Link(Contexts& contexts, GameEntity& skin) {
    SkinSelectionShiningView::Link(contexts, skin);
    CostLabel->text(toText(price(), "# ###"));
    // The wallet keeps a callback to this cell until Unlink takes it off, so each Link needs its
    // Unlink.
    Wallet::Instance().OnBalanceChanged += {this, &SkinSelectionBuyUnlockView::OnBalanceChanged};
}

void SkinSelectionBuyUnlockView::Unlink() {
    Wallet::Instance().OnBalanceChanged -= {this, &SkinSelectionBuyUnlockView::OnBalanceChanged};
    SkinSelectionShiningView::Unlink();
}

std::int32_t SkinSelectionBuyUnlockView::price() const { return skin().skinUnlockOrder().Value; }

void SkinSelectionBuyUnlockView::RefreshView() {
    SkinSelectionShiningView::RefreshView();
    UpdateCurrency();
}

void SkinSelectionBuyUnlockView::OnBalanceChanged(const std::string& id, std::int32_t) {
    if (id == CurrencyService::GoldCurrencyId) UpdateCurrency();
}

// A tap on the grey price goes through to the cell, which tells the player what he lacks.
void SkinSelectionBuyUnlockView::UpdateCurrency() {
    // A price equal to the balance can be paid. An owned skin turns the button off whatever the
    // balance.
    const bool canBuy = !skin().isSkinUnlocked() && CurrencyService::GetGoldCurrencyBalance() >= price();
    BuyButton->IsEnabled(canBuy);
    BuyButton->Image->catchesTouches(canBuy);
}

void SkinSelectionBuyUnlockView::OnLockedClicked() {
    // The coins are taken before anything is given; if that fails, the popup opens and neither the
    // report nor the claim happens.
    if (!CurrencyService::TryTakeGoldCurrency(price())) return SkinBuyNoMoneyPopup::open();
    reportCurrencySpent("skin", skin().skinType().Value, price());
    claim(skin().skinId().Value);
    shine(90, 0.2f);
}

// --- for a video ---

void SkinSelectionRewardedUnlockView::unlockForVideo(const char* location) {
    ShowRewardedVideo(*BuyButton, {"skin", location, ""},
                      [cell = Ref<SkinSelectionRewardedUnlockView>(this), id = skin().skinId().Value] {
                          claim(id);
                          // The claim needs no cell, but the shine does: one that still exists and
                          // is linked to a skin.
                          if (cell && cell->LinkedEntity()) cell->shine(180, 0.3f);
                      });
}

void SkinSelectionProgressUnlockView::Link(Contexts& contexts, GameEntity& skin) {
    SkinSelectionRewardedUnlockView::Link(contexts, skin);
    skin.AddSkinUnlockableListener(*this);
    skin.AddSkinUnlockableRemovedListener(*this);
}

void SkinSelectionProgressUnlockView::Unlink() {
    // The listeners sit on the skin's own entity, so they come off while the cell still has it,
    // before the base unlinks.
    if (hasSkin()) {
        skin().RemoveSkinUnlockableListener(*this);
        skin().RemoveSkinUnlockableRemovedListener(*this);
    }
    SkinSelectionRewardedUnlockView::Unlink();
}

void SkinSelectionProgressUnlockView::RefreshView() {
    SkinSelectionRewardedUnlockView::RefreshView();
    const PrefabSkinConfig& config = *Configs::Skin;
    const bool isOwned = skin().isSkinUnlocked(), isEarned = skin().isSkinUnlockable();
    // Owned wins over earned, and earned over locked, so a skin that is both gets the unlocked
    // material and no button.
    View->Icon->material(isOwned    ? config.SkinProgressUnlockedIcon
                         : isEarned ? config.SkinProgressUnlockableIcon
                                    : config.SkinProgressLockedIcon);
    BuyButton->object().active(isEarned && !isOwned);
    BuyButton->IsEnabled(isEarned);
    SetAllActive(ShowObjects, !isEarned && !isOwned);
}

void SkinSelectionProgressUnlockView::OnLockedClicked() {
    if (skin().isSkinUnlockable()) unlockForVideo("unlock_progress_skin");
}

void CustomSkinSelectionProgressUnlockView::RefreshView() {
    SkinSelectionProgressUnlockView::RefreshView();
    // Has to follow the base call, which sets a material by state.
    View->Icon->material(Configs::Skin->SkinProgressUnlockedIcon);
    LockIcon->active(!BuyButton->object().active());
}

// --- for levels, for following, for waiting ---

void SkinSelectionLevelUnlockView::Link(Contexts& contexts, GameEntity& skin) {
    SkinSelectionBase::Link(contexts, skin);
    skin.AddAnyCurrentLevelListener(*this);
}

void SkinSelectionLevelUnlockView::Unlink() {
    if (hasSkin()) skin().RemoveAnyCurrentLevelListener(*this);
    SkinSelectionBase::Unlink();
}

void SkinSelectionLevelUnlockView::RefreshView() {
    SkinSelectionBase::RefreshView();
    LevelText->text(Localization::SkinSelectorSkinButtonLevelLock(toText(LevelService::CompletedLevels()),
                                                                  toText(skin().skinUnlockOrder().Value)));
}

void SkinSelectionInstagramUnlockView::OnLockedClicked() {
    TrackInstagramSkinButton();
    Phone::open(Localization::LinksInstagram());
    // The id is read at the tap, since the cell may show another skin or none half a second later.
    callLater(nullptr, 0.5f, [id = skin().skinId().Value] { claim(id); }).realTime();
}

void SkinSelectionTimeUnlockView::Link(Contexts& contexts, GameEntity& skin) {
    SkinSelectionBase::Link(contexts, skin);
    restartCountdown();
}

void SkinSelectionTimeUnlockView::whenEnabled() {
    SkinSelectionBase::whenEnabled();
    restartCountdown();
}

// Link and whenEnabled both come here; stopping first keeps a second countdown from running beside
// the first.
void SkinSelectionTimeUnlockView::restartCountdown() {
    stopAll();
    if (isRunning()) start(countDown());
}

// It wakes with each whole second of the clock.
Routine SkinSelectionTimeUnlockView::countDown() {
    // Ends when the skin or its unlock time is gone; the label then keeps its last text.
    while (hasSkin() && skin().hasSkinUnlockTime()) {
        const DateTime now = Clock::utcNow();
        const TimeSpan remaining = skin().skinUnlockTime().Value - now;
        RemainingTime->text(GetReadableTimeSpan(remaining));
        // Checked after the label is written, so the last text shown is that of zero or less.
        if (remaining.ticks <= 0) break;
        // At 250 milliseconds past the second it waits 0.75 seconds, at 0 a full second; the wait
        // is never zero, so the loop can't spin.
        co_await Wait::realSeconds(float(1000 - now.millisecond()) / 1000);
    }
}

// --- given elsewhere ---

void SkinsSelectionRewardedPopup::RefreshView() {
    SkinSelectionBase::RefreshView();
    LockIcon->active(!skin().isSkinUnlocked());
}

void SkinsSelectionRewardedPopup::OnSkinUnlocked(GameEntity& skin) {
    SkinSelectionBase::OnSkinUnlocked(skin);
    ApplySkin(skin);
}

void SkinsSelectionSound::whenCreated() {
    SkinsSelectionRewardedPopup::whenCreated();
    Button->AddClickListener({this, &SkinsSelectionSound::letHear});
}

void SkinsSelectionSound::Link(Contexts& contexts, GameEntity& skin) {
    SkinsSelectionRewardedPopup::Link(contexts, skin);
    SoundNameText->text(Localization::find(skin.skinData().Value->LocalizedName));
}

// An empty cell, a locked skin or data of another type than SoundSkinData stays silent.
void SkinsSelectionSound::letHear(UiButtonBase&) {
    if (!hasSkin() || !skin().isSkinUnlocked()) return;
    if (const auto* sound = dynamic_cast<const SoundSkinData*>(skin().skinData().Value.get()))
        CreateGameAudio(audio(), sound->SoundClip).AddVolume(0.25f);  // as on the board
}
