/*
 * Runs the chest popup from the closed chests to the popup that follows. A tap or a watched video
 * calls a content view's OnOpen, which leads to OpenChest; that plays the chest's animation, fills
 * the content with the skin or coins, reveals it and then switches the other chests to videos.
 * Chests and ChestUiViews are matched by index. Link must run first, as it resets both and picks
 * the chest that holds the skin.
 */
#include "features/meta/chests/chests_popup.h"

#include "components/app.h"
#include "ecs/contexts.h"
#include "engine/base/format.h"
#include "features/economy/coins/currency.h"
#include "features/shared/skins/skin_config.h"
#include "features/shared/skins/skin_service.h"
#include "framework/helpers/random_service.h"
#include "ui/modal/opening_views.h"

// Needs an active game entity, whose GameName becomes the prefix.
std::string popupOfActiveGame(std::string_view popup) {
    return format("{0} {1}", app().activeGameEntity()->game().GameName, popup);
}

// --- a chest ---

// Each one waits a different while before it wiggles, so that they stay out of step.
void ChestView::Setup() {
    const float phase = Random::global().real(0, 0.5f);
    // The old motion ends first, or it would go on changing the pose that is reset here. The
    // resets undo what Open() did to the lid, the open picture and the scale.
    motion_.kill();
    object().localScale(One);
    ChestLid->object().localRotation({});
    ChestLid->alpha(1);
    Opened->alpha(0);
    TweenSequence wiggle(this);
    // The two pauses add up to 0.5 seconds whatever the phase, so each chest loops in 1.3 seconds
    // and the offsets last. A phase of 0.2 waits 0.3, wiggles for 0.8 and waits 0.2.
    wiggle.interval(0.5f - phase);
    for (const auto& [degrees, seconds] : {std::pair(0.f, 0.1f), {5, 0.2f}, {-5, 0.2f}, {5, 0.2f}, {0, 0.1f}})
        wiggle.append(Tween::rotate(*this, {0, 0, degrees}, seconds));
    motion_ = wiggle.interval(phase).loops();
}

void ChestView::Open() {
    // The wiggle loops without end and would fight over the rotation. The chest then turns upright
    // until 0.2 seconds, swaps the lid for the open picture by 0.5, and shrinks away by 0.8.
    motion_.kill();
    motion_ = TweenSequence(this)
                  .append(Tween::rotate(*this, {}, 0.2f))
                  .append(Tween::punchScale(*this, One * 0.1f, 0.3f))
                  .join(Tween::rotate(ChestLid, {40, 0, 0}, 0.3f))
                  .join(Tween::fade(ChestLid, 0, 0.15f))
                  .join(Tween::fade(Opened, 1, 0.1f))
                  .append(Tween::scale(*this, 0, 0.3f));
}

// --- what is in it ---

void ChestContentView::Setup(std::int32_t index) {
    index_ = index;
    isFree_ = true;
    isOpen_ = false;
    flareLoop_.kill();
    // Must come before the scale is set to zero: completing the reveal puts Inside at full size.
    reveal_.complete();
    Inside->object().localScale({});
    for (SceneObject* part :
         {&Flare->object(), &SkinReward->object(), CoinReward.get(), &RewardedButton->object()})
        part->active(false);
    RewardedButton->IsInteractable = true;
    // Without this, a second Setup would leave two listeners and one click would ask for two
    // videos.
    RewardedButton->RemoveAllClickListeners();
    RewardedButton->AddClickListener({this, &ChestContentView::TriggerRewardedOpen});
}

void ChestContentView::OnPointerClick(const PointerEvent&) {
    // After the first opening isFree_ is false on all chests, so taps do nothing and only the
    // video button is left.
    if (isFree_) OnOpen();
}

void ChestContentView::EnableRewarded() {
    isFree_ = false;
    RewardedButton->object().active(!isOpen_);
}

void ChestContentView::TriggerRewardedOpen(UiButtonBase& button) {
    // The video ends later, when the view may be gone or its chest already open; both are checked
    // at that point.
    ShowRewardedVideo(button, {"skin", "chest_open", ""}, [chest = Ref<ChestContentView>(this)] {
        if (chest && !chest->isOpen_) chest->OnOpen();
    });
}

void ChestContentView::SetCoins(std::int32_t amount) {
    CoinReward->active(true);
    CoinLabel->text(toText(amount));
    CollectCurrencyAt(amount, object().position().xy());
    // Reports count chests from 1, so index 0 becomes "chest_1".
    reportCurrencyReceived("chest", "", amount, format("chest_{0}", index_ + 1));
}

void ChestContentView::SetSkinReward(std::shared_ptr<Sprite> icon) {
    SkinReward->object().active(true);
    SkinReward->sprite(std::move(icon));
    Flare->object().active(true);
    // The flare starts unseen and waits 0.2 seconds, in step with the reveal in Open().
    Flare->alpha(0);
    Tween::fade(Flare, 1, 0.3f).delay(0.2f);
    flareLoop_ = Tween::spin(Flare, {0, 0, 360}, 5).ease(Ease::Linear).loops();
}

void ChestContentView::Open() {
    isOpen_ = true;
    OnOpen = {};
    // Inside starts growing at 0.2 seconds, when the chest begins to open, and is full size at
    // 0.7. Meanwhile it hops up by 80 until 0.4 and lands at 0.6; onlyY leaves its horizontal
    // place alone.
    reveal_ = TweenSequence(this)
                  .insert(0.2f, Tween::scale(Inside, 1, 0.5f))
                  .insert(0.2f, Tween::moveAnchored(Inside, {0, 80}, 0.2f).onlyY().ease(Ease::OutQuad))
                  .insert(0.4f, Tween::moveAnchored(Inside, {}, 0.2f).onlyY().ease(Ease::InQuad));
}

// --- the popup ---

static GameEntity* skinToWin() {
    // Takes the first locked skin, so Link and OpenChest agree on it as long as the list doesn't
    // change in between.
    const SkinService::Skins locked = SkinService::GetLockedSkins(SkinUnlockType::Chest);
    return locked.empty() ? nullptr : SkinService::find(locked.front()->Id);
}

void ChestsPopupView::open() { CreateGamePopup(game(), "ChestsPopup", true); }

void ChestsPopupView::Link(Contexts& contexts, GameEntity& entity) {
    ModalUiPopup::Link(contexts, entity);
    for (std::size_t i = 0; i < Chests.size(); ++i) {
        Chests[i]->Setup();
        // at() throws if a chest has no content view; the later loops index with [] and rely on
        // that pairing.
        ChestUiViews.at(i)->Setup(std::int32_t(i));
    }
    const GameEntity* skin = skinToWin();
    BestReward->active(skin);
    // Without a skin this stays empty, equals no index in OpenChest, and each chest gives coins.
    bestRewardIndex_.reset();
    if (skin) {
        BestRewardIcon->sprite(skin->skinData().Value->Icon);
        bestRewardIndex_ = RandomService::View.integer(0, int(Chests.size()));
    }
    ContinueButton->IsInteractable = false;
    ContinueButtonCanvasGroup->alpha(0);
    InfoLabelCanvasGroup->alpha(1);
}

void ChestsPopupView::AddListeners() {
    for (std::size_t i = 0; i < Chests.size(); ++i) ChestUiViews[i]->OnOpen = [this, i] { OpenChest(i); };
    ContinueButton->AddClickListener({this, &ChestsPopupView::Continue});
}

void ChestsPopupView::RemoveListeners() {
    for (const Ref<ChestContentView>& content : ChestUiViews) content->OnOpen = {};
    ContinueButton->RemoveAllClickListeners();
}

void ChestsPopupView::OpenChest(std::size_t index) {
    // exchange returns the old value, so only the first opened chest swaps the info label for the
    // Continue button.
    if (!std::exchange(ContinueButton->IsInteractable, true)) {
        Tween::fade(ContinueButtonCanvasGroup, 1, 0.3f);
        Tween::fade(InfoLabelCanvasGroup, 0, 0.3f);
    }
    Chests[index]->Open();
    ChestContentView& content = *ChestUiViews[index];
    if (GameEntity* skin = index == bestRewardIndex_ ? skinToWin() : nullptr) {
        content.SetSkinReward(skin->skinData().Value->Icon);
        SkinService::grant(*skin, SkinSelectionMethod::Automatic);
    } else {
        content.SetCoins(
            RandomService::Game.integer(Configs::Skin->ChestMinCurrency, Configs::Skin->ChestMaxCurrency));
    }
    content.Open();
    // Has to follow content.Open(), which sets isOpen_: the opened chest hides its video button
    // while the closed ones show theirs.
    for (const Ref<ChestContentView>& each : ChestUiViews) each->EnableRewarded();
}

// The popup that follows pays the level.
void ChestsPopupView::Continue(UiButtonBase&) {
    // Comes first so that another click on Continue can't create a second completion popup.
    RemoveListeners();
    CreateGamePopup(game(), popupOfActiveGame("LevelCompletePopup"), true);
    Close();
}
