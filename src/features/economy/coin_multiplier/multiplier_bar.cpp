/*
 * Runs the bar on which a light wanders over multipliers until the player stops it with a video or
 * takes the plain amount. Link builds the pieces and sets everything to its unseen, unlocked
 * start; the popup then sets the amount, fades the bar in and makes it interactable. Changes of
 * the state component move the light and refresh the amounts. A click locks the bar, and paying
 * goes through Collect, Track and then OnSuccess or OnCancel. The linked entity holds the light's
 * index and whether it moves, so most of the work needs a live link.
 */
#include "features/economy/coin_multiplier/multiplier_bar.h"

#include "engine/scene/delayed_call.h"
#include "features/economy/coin_multiplier/coin_multiplier.h"
#include "features/economy/coin_multiplier/multiplier_sweep.h"
#include "features/economy/coins/currency.h"
#include "features/economy/coins/level_currency.h"
#include "framework/text/localization.h"
#include "ui/screens/game_ads.h"

using Service = InteractiveCoinMultiplierService;

void InteractiveCoinMultiplierPiece::setMultiplier(float multiplier) {
    multiplier_ = multiplier;
    Text->text(format("x{0}", multiplier));
}

void InteractiveCoinMultiplierPiece::SetOverlayActive(bool isActive) {
    Light->active(!isActive);
    if (!isActive) object().makeLastSibling();  // its light reaches over its neighbours
    shade_.kill();
    shade_ = Tween::fade(Overlay, isActive ? 0.6f : 0, 0.1f);
}

void InteractiveCoinMultiplierPiece::Punch(float scale) {
    // The last punch is brought to its end and not just stopped, so the text is back at its own
    // size before the next one starts from there.
    punch_.complete();
    punch_ = Tween::punchScale(Text, Vector3{1.1f, 1.25f, 1} * scale, 0.2f, 0, 2);
}

// --- coming and going ---

void InteractiveCoinMultiplierView::Link(Contexts& contexts, GameEntity& entity) {
    // The base class comes first, because lock and the amounts below go through the linked entity.
    ZunderView::Link(contexts, entity);
    entity.AddInteractiveCoinMultiplierStateListener(*this);
    entity.AddAnyCoinMultiplierEnabledListener(*this);
    entity.AddAnyCoinMultiplierUpgradedListener(*this);
    RvButton->AddClickListener({this, &InteractiveCoinMultiplierView::OnRvButtonClick});
    // The pieces must stand before CustomEndCurrency below, which reads the multiplier of the lit
    // one. For the same reason the entity must already have its state component.
    layOutPieces();
    UpgradedPiece->object().active(false);
    Group->alpha(0);
    CancelGroup->alpha(0);
    Interactable(false);
    lock(false);
    CustomEndCurrency(0);
    showBoughtMultiplier();
}

// Side by side, each as wide as the others.
void InteractiveCoinMultiplierView::layOutPieces() {
    // The pieces outlive a link, as OnDestroyed leaves them in place, so a second Link uses them
    // again.
    if (!pieces_.empty()) return;
    const std::vector<float> multipliers = Service::GetMultipliers(false);
    // The anchors are parts of the parent's width: five multipliers give 0.2 each, and the second
    // piece reaches from 0.2 to 0.4.
    const float width = 1 / float(multipliers.size());
    for (std::size_t i = 0; i < multipliers.size(); ++i) {
        // The first place is tested before the last, so a single piece gets the left look.
        const auto& look = i == 0 ? LeftPiece : i + 1 == multipliers.size() ? RightPiece : MiddlePiece;
        InteractiveCoinMultiplierPiece& piece = look.instantiate(Pieces.get());
        piece.rect().anchorMin({width * float(i), 0});
        piece.rect().anchorMax({width * float(i + 1), 1});
        piece.setMultiplier(multipliers[i]);
        if (!Colors.empty()) piece.Body->color(Colors[i % Colors.size()]);
        pieces_.push_back(&piece);
    }
    // The gilded picture lies over the fourth place, with five pieces from 0.6 to 0.8. It is
    // placed even if it is not shown.
    UpgradedPiece->rect().anchorMin({width * UpgradedPlace, 0});
    UpgradedPiece->rect().anchorMax({width * (UpgradedPlace + 1), 1});
}

// Taking the coins as they are is offered a second later.
void InteractiveCoinMultiplierView::FadeIn(float duration) {
    Tween::fade(Group, 1, duration);
    const auto upgrade = [this] {
        if (game().isCoinMultiplierUpgraded()) showUpgrade();
    };
    const auto offerCancel = [this] {
        // FadeIn may be called again, and a listener left from before would then handle one click
        // twice.
        CancelButton->RemoveAllClickListeners();
        CancelButton->AddClickListener({this, &InteractiveCoinMultiplierView::OnCancelButtonClick});
    };
    arrival_.kill();
    arrival_ = TweenSequence(this)
                   .callAt(0.1f, upgrade)
                   .callAt(1, offerCancel)
                   .insert(1, Tween::fade(CancelGroup, 1, duration))
                   .realTime();
}

void InteractiveCoinMultiplierView::Interactable(bool isInteractable) {
    Group->interactable(isInteractable);
    Group->catchesTouches(isInteractable);
}

// The bar's object stays, because it is a part of the popup.
void InteractiveCoinMultiplierView::OnDestroyed(GameEntity&) {
    // Pending calls are stopped and listeners removed before the link is cut, so that neither a
    // late video request nor a click works on a bar without an entity. The events are cleared as
    // well, because the bar may be linked again and the popup would otherwise be told twice.
    isClosing(true);
    arrival_.kill();
    video_.kill();
    RvButton->RemoveAllClickListeners();
    CancelButton->RemoveAllClickListeners();
    OnSuccess.clear();
    OnCancel.clear();
    Unlink();
}

// --- what it shows ---

std::size_t InteractiveCoinMultiplierView::litPiece() const {
    return std::size_t(LinkedEntity()->interactiveCoinMultiplierState().Index);
}

void InteractiveCoinMultiplierView::OnInteractiveCoinMultiplierState(GameEntity&, std::int32_t) {
    if (!LinkedEntity()) return;
    const std::size_t lit = litPiece();
    for (std::size_t i = 0; i < pieces_.size(); ++i) {
        pieces_[i]->SetOverlayActive(i != lit);
        // The shadow falls on the piece to the right of the light. With the last piece lit, no
        // index matches and no edge is shown.
        pieces_[i]->Edge->enabled(i == lit + 1);
    }
    pieces_[lit]->Punch(0.45f);
    lightUpgradedPiece(lit == UpgradedPlace);
    showAmounts();
}

void InteractiveCoinMultiplierView::lightUpgradedPiece(bool isLit) {
    if (!UpgradedPiece->object().active()) return;
    Tween::color(UpgradedPiece, isLit ? Color() : Color::hex(0xb4aea2), 0.1f);
    if (!isLit) return;
    // This also ends the bounce with which showUpgrade brings the picture in, so the punch starts
    // from full size.
    Tween::completeAll(UpgradedPiece->object());
    Tween::punchScale(UpgradedPiece, {0.275f, 0.3125f, 0.25f}, 0.3f, 2, 0.5f);
}

// Link sets this back to 0, so a popup has to give its amount after linking. With 0, amount()
// falls back to LevelEndCurrency.
void InteractiveCoinMultiplierView::CustomEndCurrency(std::int32_t coins) {
    customAmount_ = coins;
    if (LinkedEntity()) showAmounts();
}

void InteractiveCoinMultiplierView::showAmounts() {
    const std::int32_t times = pieces_[litPiece()]->MultiplierValue();
    RvButton->Text(Localization::InteractiveCoinMultiplierGetMultiplierLabel(toText(times)));
    RvButtonCoinLabel->text(toText(multipliedCoins(amount(), float(times))));
    CancelButtonCoinLabel->text(toText(amount()));
}

void InteractiveCoinMultiplierView::showBoughtMultiplier() {
    if (!CancelButtonMultiplierLabel) return;
    const std::string word = CoinMultiplier::word("Done");
    // The word is empty for factors other than 2 and 3, and the label is then hidden even though
    // the multiplier is owned.
    CancelButtonMultiplierLabel->object().active(game().isCoinMultiplierEnabled() && !word.empty());
    CancelButtonMultiplierLabel->text(Localization::ICMCancelButtonCoinMultiplierLabel(word));
}

void InteractiveCoinMultiplierView::showUpgrade() {
    if (!LinkedEntity()) return;
    const std::vector<float> multipliers = Service::GetMultipliers(true);
    // There must be a number for each piece here, as the pieces were laid out from the usual list.
    for (std::size_t i = 0; i < pieces_.size(); ++i) pieces_[i]->setMultiplier(multipliers[i]);
    showAmounts();
    // With three pieces or fewer there is nothing to gild, but the new numbers are shown all the
    // same.
    if (pieces_.size() <= UpgradedPlace) return;
    UpgradedPieceText->text(pieces_[UpgradedPlace]->Text->text());
    UpgradedPiece->object().active(true);
    Tween::scale(UpgradedPiece, 1, 0.5f).from(Vector3()).ease(Ease::OutBounce);
}

// --- paying ---

void InteractiveCoinMultiplierView::lock(bool isLocked) {
    // The light and both buttons go together: a standing light keeps litPiece the same from the
    // click to the payment, and the dead buttons keep a second click from paying again.
    LinkedEntity()->isInteractiveCoinMultiplierMoving(!isLocked);
    RvButton->IsEnabled(!isLocked);
    CancelButton->IsEnabled(!isLocked);
}

// The player has half a second to see where the light has stopped.
void InteractiveCoinMultiplierView::OnRvButtonClick(UiButtonBase&) {
    // Clicks are counted here, whether or not the video is then watched. The count helps decide
    // when the upgrade is offered, and the interested flag picks how often the multiplier is
    // offered again.
    game().ReplaceInteractiveCoinMultiplierInteractionCount(
        game().interactiveCoinMultiplierInteractionCount().Value + 1);
    game().isCoinMultiplierInterestedUser(true);
    lock(true);
    // The answer can come long after the click, when the popup may be closed. Both the view and
    // its link are checked, because the bar's object can outlive its entity.
    const auto answer = [self = Ref<InteractiveCoinMultiplierView>(this)](bool isWatched) {
        if (self && self->LinkedEntity()) self->OnRv(isWatched);
    };
    // The piece for the report is read now, at the click, while the request itself waits. The last
    // callback answers with false, so that way out unlocks the bar, too.
    const auto ask = [answer, video = AdCallParameters{"coin_multiplier", Location,
                                                       format("Multiplier={0}", litPiece())}] {
        GameAdService::ShowRewardedVideo(video, answer, [answer] { answer(false); });
    };
    video_ = callLater(this, 0.5f, ask).realTime();
}

void InteractiveCoinMultiplierView::OnRv(bool isWatched) {
    // Without a watched video nothing is paid, and the light moves on for another try.
    if (!isWatched) return lock(false);
    const std::int32_t coins = multipliedCoins(amount(), Service::GetMultipliers(true)[litPiece()]);
    // The bar stays locked from here on. What happens next is up to whoever listens to OnSuccess.
    Collect(RvButton->object().position().xy(), coins);
    Track(coins, Location + "_multiplier");
    OnSuccess();
}

void InteractiveCoinMultiplierView::OnCancelButtonClick(UiButtonBase&) {
    lock(true);
    Collect(CancelButton->object().position().xy(), amount());
    Track(amount(), Location);
    OnCancel();
}

std::int32_t InteractiveCoinMultiplierView::LevelEndCurrency() const { return levelEndCurrency(); }

void InteractiveCoinMultiplierView::Collect(Vector2 position, std::int32_t amount) {
    CollectCurrencyAt(amount, position);
}

void InteractiveCoinMultiplierView::Track(std::int32_t amount, const std::string& location) {
    reportCurrencyReceived(location, SubLocation, amount, paidLevelNumber());
}
