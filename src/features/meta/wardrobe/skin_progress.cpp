/*
 * Fills a skin a step further after a won level, then lets the level's coins in beside it. Setup
 * picks the skin and writes the new percentage to the game context, Show runs the bar, and
 * CheckUnlock either answers straight away or waits for the player to take or lose the skin. That
 * answer starts AfterSkinAnimation, which brings in the coins with the multiplier bar or the
 * continue button. Hide pays the coins unless the bar already has. Setup has to come before Show,
 * which runs between the two values it leaves.
 */
#include "features/meta/wardrobe/skin_progress.h"

#include "ecs/contexts.h"
#include "features/economy/coin_multiplier/multiplier_sweep.h"
#include "features/economy/coins/currency.h"
#include "features/economy/coins/owed_coins.h"
#include "features/shared/levels/level_service.h"
#include "features/shared/skins/skin_config.h"
#include "features/shared/skins/skin_service.h"
#include "framework/audio/audio.h"
#include "framework/helpers/random_service.h"
#include "framework/saving/user_data.h"
#include "framework/text/localization.h"

static constexpr std::int32_t Full = 100;  // percent

// Null for an unknown id as well as for a skin the player already has.
static std::shared_ptr<SkinData> lockedSkin(const std::string& id) {
    const GameEntity* skin = SkinService::find(id);
    return skin && !skin->isSkinUnlocked() ? skin->skinData().Value : nullptr;
}

// One that was never let go comes first, and the last one filled comes last.
static std::shared_ptr<SkinData> skinToFill() {
    // A skin under way goes on filling; one that was unlocked by other means meanwhile is passed
    // over.
    if (game().hasSkinProgressCurrentSkin()) {
        if (auto current = lockedSkin(game().skinProgressCurrentSkin().Value)) return current;
    }
    const std::string previous =
        game().hasSkinProgressPreviousSkin() ? game().skinProgressPreviousSkin().Value : "";
    const SkinService::Skins others = SkinService::GetLockedSkins(
        SkinUnlockType::Progress, [&](const GameEntity& skin) { return skin.skinId().Value != previous; });
    // LoseSkin is what sets isSkinUnlockable. If A was filled last and B and C are locked, with B
    // let go, C is taken; were C let go too, the pick between them is random. With no others it is
    // A again if still locked, else null.
    for (const auto& skin : others) {
        if (!SkinService::find(skin->Id)->isSkinUnlockable()) return skin;
    }
    return others.empty() ? lockedSkin(previous) : Random::global().pick(others);
}

// Stored in the frame that gives the skin: a full bar that outlived it would fill the next one too.
static void startNextSkin() {
    UserData::Instance().SetInt(SkinService::SkinProgressKey(), 0);
    game().ReplaceSkinProgressCurrentSkin("");
    game().ReplaceSkinProgress(0);
}

void SkinProgressView::Setup() {
    Stop();
    skin_ = skinToFill();
    object().active(skin_ != nullptr);
    // Without a skin both stay 0, which CheckUnlock takes as not full, so the coins can still
    // follow.
    oldProgress_ = newProgress_ = 0;
    if (!skin_) return;

    const PrefabSkinConfig& config = *Configs::Skin;
    oldProgress_ = game().hasSkinProgress() ? game().skinProgress().Value : 0;
    // Capped at 100: from 80 a step of 30 gives 100, not 110, and the rest isn't carried over to
    // the next skin.
    newProgress_ =
        std::min(oldProgress_ + RandomService::Game.integer(config.MinProgress, config.MaxProgress), Full);
    game().ReplaceSkinProgressCurrentSkin(skin_->Id);
    game().ReplaceSkinProgress(newProgress_);

    // Puts back what CheckUnlock, showGranted and LoseSkin change, in case the view is used again.
    Icon->material(config.SkinProgressLockedIcon);
    Icon->sprite(skin_->ProgressIconOverride ? skin_->ProgressIconOverride : skin_->Icon);
    for (SceneObject* swollen : {&Icon->object(), &ProgressText->object(), ImageGroup.get()})
        swollen->localScale(One);
    Flare->active(false);
    ShowOnComplete->object().active(false);
    ProgressTextCanvasGroup->alpha(1);
    showPercent(float(oldProgress_));
    GetSkinButton->AddClickListener({this, &SkinProgressView::GetSkin});
    LoseSkinButton->AddClickListener({this, &SkinProgressView::LoseSkin});
}

void SkinProgressView::Stop() {
    motion_.kill();
    // The answer in GetSkin looks at this to learn whether the view still waits, so emptying it
    // keeps a late video from touching the view.
    onComplete_ = {};
    GetSkinButton->RemoveAllClickListeners();
    LoseSkinButton->RemoveAllClickListeners();
}

void SkinProgressView::Show(float delay, std::function<void()> onComplete) {
    onComplete_ = std::move(onComplete);
    motion_ = Tween::value<float>(this, float(oldProgress_), float(newProgress_), 1.5f,
                                  [this](float percent) { showPercent(percent); })
                  .delay(delay)
                  .whenCompleted([this] { CheckUnlock(); });
}

void SkinProgressView::showPercent(float percent) {
    ProgressText->text(Localization::SkinProgressProgressLabel(toText(std::lrint(percent))));
    // At 42.6 the label says 43 while the bar stands at 0.426.
    Fill->fill(percent / Full);
}

void SkinProgressView::CheckUnlock() {
    // Taken out of the field before it is called, so it can't be called a second time and may
    // itself lead to Stop.
    if (newProgress_ != Full) return std::exchange(onComplete_, {})();
    CreateGameAudio(audio(), Configs::Skin->SkinFull);
    Icon->material(Configs::Skin->SkinProgressUnlockedIcon);
    ButtonLabel->text(Localization::SkinProgressGetSkinButton(Localization::find(skin_->LocalizedName)));
    allowChoice(true);
    ShowOnComplete->object().active(true);
    ShowOnComplete->alpha(0);
    Tween::fade(ShowOnComplete, 1, 0.5f);
    Tween::scale(ImageGroup, 1.1f, 1).ease(Ease::OutElastic);
    game().ReplaceSkinProgressPreviousSkin(skin_->Id);
    if (game().hasSkinProgressCurrentSkin()) game().RemoveSkinProgressCurrentSkin();
}

void SkinProgressView::allowChoice(bool isAllowed) {
    GetSkinButton->IsInteractable = LoseSkinButton->IsInteractable = isAllowed;
}

// The bar stays full until the video has answered, so a game that ends meanwhile offers the skin again.
void SkinProgressView::GetSkin(UiButtonBase&) {
    allowChoice(false);
    // May outlive the view: the grant needs the id alone, and the view is touched only if it
    // exists and still waits for an answer. A video that failed or was broken off gives the
    // buttons back for another try.
    const auto answer = [view = Ref<SkinProgressView>(this), id = skin_->Id](bool isWatched) {
        GameEntity* skin = isWatched ? SkinService::find(id) : nullptr;
        if (skin) {
            SkinService::grant(*skin, SkinSelectionMethod::Automatic);
            startNextSkin();
        }
        if (!view || !view->onComplete_) return;
        if (skin)
            view->showGranted();
        else
            view->allowChoice(true);
    };
    GameAdService::ShowRewardedVideo({"skin", "get_extra_skin", ""}, answer, [answer] { answer(false); });
}

void SkinProgressView::showGranted() {
    Flare->active(true);
    ProgressText->text(Localization::SkinProgressUnlockedLabel());
    Tween::scale(ProgressText, 1.1f, 1).ease(Ease::OutElastic);
    Tween::scale(Icon, 1.1f, 1).ease(Ease::OutElastic);
    endChoice();
}

void SkinProgressView::LoseSkin(UiButtonBase&) {
    allowChoice(false);
    SkinService::find(skin_->Id)->isSkinUnlockable(true);
    startNextSkin();
    // The words change at the half second, while they are invisible.
    TweenSequence(this)
        .append(Tween::fade(ProgressTextCanvasGroup, 0, 0.5f))
        .call([this] { ProgressText->text(Localization::SkinProgressLostLabel()); })
        .append(Tween::fade(ProgressTextCanvasGroup, 1, 0.5f));
    endChoice();
}

void SkinProgressView::endChoice() {
    // The fade-in begun by CheckUnlock may still be running if the player is quick, and would pull
    // against this one.
    Tween::killAll(*ShowOnComplete);
    // Kept in motion_ so that Stop can kill it together with its answer.
    motion_ = Tween::fade(ShowOnComplete, 0, 0.5f).whenCompleted([this] {
        ShowOnComplete->object().active(false);
        std::exchange(onComplete_, {})();
    });
}

// --- the popup ---

void LevelCompleteSkinPopupView::whenCreated() {
    LevelRewardPopupView::whenCreated();
    // Measured before Link calls makeRoomForCoins(0), which overwrites both; after that they would
    // read as 0.
    coinsWidth_ = CurrencyContainer->preferred().x;
    spacing_ = HorizontalLayoutGroup->spacing();
}

void LevelCompleteSkinPopupView::Link(Contexts& contexts, GameEntity& entity) {
    InteractiveCoinMultiplierService::CreateInteractiveCoinMultiplier(*Bar);
    LevelRewardPopupView::Link(contexts, entity);
    isCoinRewardGiven_ = false;
    Bar->Location = "level_end";
    Bar->SubLocation = "main";
    // Both events lead to the same handler, so a cancelled bar counts as paid too.
    Bar->OnSuccess += {this, &LevelCompleteSkinPopupView::OnPaidByBar};
    Bar->OnCancel += {this, &LevelCompleteSkinPopupView::OnPaidByBar};
    SkinProgress->Setup();

    makeRoomForCoins(0);
    CurrencyContainer->get<UiGroup>()->alpha(0);
    ContinueButton->object().active(false);
    if (Coins) Coins->Hide(0, 0);
}

void LevelCompleteSkinPopupView::OnDestroyed(GameEntity& entity) {
    arrival_.kill();
    SkinProgress->Stop();
    Bar->Close();
    LevelRewardPopupView::OnDestroyed(entity);
}

void LevelCompleteSkinPopupView::enter(TweenSequence& entrance) {
    // The bar starts to move at 0.7 seconds, 0.5 here and 0.2 of delay, and has run by 2.2.
    entrance.callAt(0.5f, whileOpen([this] { SkinProgress->Show(0.2f, [this] { AfterSkinAnimation(); }); }))
        .insert(0.6f, Tween::punchScale(SkinProgress, {0.01f, 0.01f, 0}, 0.5f, 7));
}

void LevelCompleteSkinPopupView::makeRoomForCoins(float part) {
    // At a part of 0.5, a spacing of 40 becomes 20 and a width of 200 becomes 100.
    HorizontalLayoutGroup->spacing(spacing_ * part);
    CurrencyContainer->preferredWidth(coinsWidth_ * part);
}

void LevelCompleteSkinPopupView::AfterSkinAnimation() {
    PopupEntrance& entrance = *get<PopupEntrance>();
    TweenSequence arrival(this);
    arrival.insert(0, Tween::value<float>(this, 0, 1, 0.5f, [this](float part) { makeRoomForCoins(part); }));
    EntranceStep coins;
    coins.Part = CurrencyContainer->get<UiGroup>();
    coins.Duration = 0.25f;
    coins.Rises = false;
    coins.Punch = 0.1f;
    entrance.Add(arrival, coins);
    if (Coins) Coins->Visible(true);

    if (InteractiveCoinMultiplierService::CheckMultiplierAvailable()) {
        letIn(*Bar, arrival);
    } else {
        ContinueButton->object().active(true);
        EntranceStep button;
        button.Part = ContinueButton->get<UiGroup>();
        button.At = 0.6f;
        button.UsableAt = button.At;
        entrance.Add(arrival, button);
    }
    arrival_ = arrival;
}

void LevelCompleteSkinPopupView::showReward() {
    CurrencyReward->text(format("+{0}", reward()));
    Bar->CustomEndCurrency(reward());
}

void LevelCompleteSkinPopupView::AddListeners() {
    on(*ContinueButton, [this] { Continue(); });
}

void LevelCompleteSkinPopupView::OnPaidByBar() {
    // Set before going on, since Hide would pay the level's coins as well if it found this false.
    isCoinRewardGiven_ = true;
    continueAfterFlight();
}

// However it is left, the level is paid, and once.
void LevelCompleteSkinPopupView::Hide(Completed whenDone) {
    LevelRewardPopupView::Hide(std::move(whenDone));
    // Reads the old mark and sets the new one in one go, so a second Hide stops here.
    if (std::exchange(isCoinRewardGiven_, true)) return;
    OwedCoins::settle();
    payAndReport(reward(), {}, "level_end", "main", format("lvl_{0}", LevelService::CurrentLevel()));
}
