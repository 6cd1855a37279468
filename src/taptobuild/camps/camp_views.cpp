/*
 * Shows the camps of the selected world and turns clicks into requests. The views change no camp
 * themselves: they set a request on the camp or create a request entity, and see the result when
 * they compare the camp's level or the collection time with what they showed last. The menu makes
 * one cell for each board and hands the clicked board to the one upgrade panel they share. Camps
 * are looked up by their board's key each time, so no view holds on to an entity.
 */
#include "taptobuild/camps/camp_views.h"

#include "framework/helpers/numbers.h"
#include "framework/text/localization.h"
#include "taptobuild/camps/camps.h"
#include "taptobuild/currency/currencies.h"
#include "taptobuild/objects/number_texts.h"
#include "taptobuild/objects/object_config.h"
#include "taptobuild/progress/experts.h"
#include "taptobuild/progress/world_config.h"
#include "taptobuild/shell/clock.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/shell/main_config.h"
#include "ui/modal/go_back.h"

namespace TapToBuild {

using M = TapToBuildMatcher;
static constexpr float PanelSeconds = 0.15f;
static constexpr Vector2 PanelDrop{0, -200};

// None before the board is finished, and once the mode closes.
static TapToBuildEntity* campOf(const std::shared_ptr<BoardMapData>& board) {
    if (!board || !isModeRunning()) return nullptr;
    return GetEntityWithTapToBuildCampObject(mode(), board->CampLevelSaveKey());
}

bool CampButtonView::isShown() const {
    return !Configs::TapToBuildExperts->ExpertsEnabled &&
           mode().GetGroup(M::TapToBuildCampObject()).count() > 0;
}

void CampButtonView::OnClick() { CreateGameScreen("CampMenu"); }

// Full camps come first: when both conditions hold, refresh() shows the coin icon and not the
// upgrade icon.
bool CampUpgradeAvailableView::isShown() const {
    static const auto upgradable = M::AllOf(M::TapToBuildCampObject(), M::Affordable());
    return mode().areTapToBuildCampsFull() || mode().GetGroup(upgradable).count() > 0;
}

void CampUpgradeAvailableView::refresh() {
    Icon->sprite(mode().areTapToBuildCampsFull()
                     ? GetCurrencyConfig(TapToBuildCurrencyType::SoftCurrency).Icon
                     : UpgradeIcon);
}

void CampCellView::Link(std::shared_ptr<BoardMapData> board) {
    board_ = std::move(board);
    const bool hasCamp = campOf(board_);
    Button->object().active(hasCamp);
    Outline->active(!hasCamp);
    const BoardObjectConfig* beacon = findObject(board_->Quest.TargetId);
    if (hasCamp && beacon && !beacon->UiObject.address().empty())
        TemplateOf<SceneObject>(AssetLibrary::load<Template>(beacon->UiObject.address()))
            .instantiate(PictureAnchor.get());
    // Fills the texts at once. As shownLevel_ starts at -1, even a camp at level 0 counts as
    // changed.
    eachLateStep();
}

void CampCellView::eachLateStep() {
    const TapToBuildEntity* camp = campOf(board_);
    if (!camp) return;
    if (UpgradeAvailable->active() != camp->isAffordable()) UpgradeAvailable->active(camp->isAffordable());
    const int level = camp->tapToBuildCampObject().Level;
    // Income depends on the level alone, so both texts are written only when it changes. Levels
    // count from 0 and are shown from 1.
    if (std::exchange(shownLevel_, level) == level) return;
    IncomeText->Text(CampService::FormatIncome(camp->tapToBuildCampIncome().Value));
    LevelText->Text(format(Localization::find("TapToBuild.Camp.Level"), level + 1));
}

// The resting place must be read before the first animation moves the panel, because opening and
// closing both measure from it.
void CampUpgradeView::whenCreated() {
    restingPlace_ = Visuals->anchoredPosition();
    CloseButton->AddClickListener([this](UiButtonBase&) { close(); });
    UpgradeButton->AddClickListener([this](UiButtonBase&) {
        // Only marks the camp; UpgradeCampLevelSystem takes the payment and raises the level,
        // which eachLateStep then notices.
        if (TapToBuildEntity* camp = campOf(board_)) camp->isTapToBuildRequestCampLevelUpgrade(true);
    });
}

// Taking and returning the key must name the same object and method. The key goes back when the
// object is switched off, which close() does only after its animation.
void CampUpgradeView::whenEnabled() { takeBackKey(app(), {this, &CampUpgradeView::close}); }
void CampUpgradeView::whenDisabled() { returnBackKey(app(), {this, &CampUpgradeView::close}); }

void CampUpgradeView::ShowFor(std::shared_ptr<BoardMapData> board) {
    board_ = std::move(board);
    object().active(true);
    const std::string& beacon = board_->Quest.TargetSprite.address();
    BeaconImage->sprite(beacon.empty() ? nullptr : AssetLibrary::load<Sprite>(beacon));
    // Also sets shownLevel_ to this camp's level, so that the next late step doesn't take a change
    // of board for an upgrade.
    fill();
    motion_ =
        TweenSequence(this)
            .append(Tween::fade(Fade, 1, 2 * PanelSeconds).from(0.))
            .join(Tween::moveAnchored(Visuals, restingPlace_, PanelSeconds).from(restingPlace_ + PanelDrop))
            .join(Tween::scale(Visuals, 1, PanelSeconds).from(One * 0.1f));
}

void CampUpgradeView::close() {
    // Without a board campOf finds nothing, so during the closing animation the panel no longer
    // updates and its upgrade button has no effect.
    board_ = nullptr;
    motion_ = TweenSequence(this)
                  .append(Tween::fade(Fade, 0, PanelSeconds))
                  .join(Tween::moveAnchored(Visuals, restingPlace_ + PanelDrop, PanelSeconds))
                  .join(Tween::scale(Visuals, 0.1f, PanelSeconds))
                  .call([this] { object().active(false); });
}

// Levels count from 0: level 2 of 10 reads as 3 of 10, and the bar gets 2 out of 9, so that the
// last level fills it. The improvement is the next reward less the present one: from 600 to 900 an
// hour is 300, shown as 5 a minute. The cost is that of leaving the present level. At the last
// level the improvement and the button are hidden.
void CampUpgradeView::fill() {
    const TapToBuildEntity* camp = campOf(board_);
    if (!camp) return;
    shownLevel_ = camp->tapToBuildCampObject().Level;
    const QuestData& quest = board_->Quest;
    const int levels = int(quest.CampLevels.size());
    const BigInteger income = quest.GetCampLevel(shownLevel_).GetReward();
    const BigInteger improvement = quest.GetCampLevel(shownLevel_ + 1).GetReward() - income;
    LevelLabel->Text(format(Localization::find("TapToBuild.Camp.LevelOf"), shownLevel_ + 1, levels));
    LevelProgress->fill(GetNormalizedFactor(shownLevel_, levels - 1));
    Reward->Text(CampService::FormatIncome(income));
    RewardImprovement->Text("+" + CampService::FormatIncome(improvement.asNumber()));
    Cost->Text(ToAA(quest.GetCampLevel(shownLevel_).GetCost()));
    RewardImprovement->object().active(!camp->isUpgradeMaxed());
    UpgradeButton->object().active(!camp->isUpgradeMaxed());
    MaxLevelReachedNode->active(camp->isUpgradeMaxed());
}

void CampUpgradeView::eachLateStep() {
    const TapToBuildEntity* camp = campOf(board_);
    if (!camp) return;
    if (UpgradeButton->IsEnabled() != camp->isAffordable()) UpgradeButton->IsEnabled(camp->isAffordable());
    const int level = camp->tapToBuildCampObject().Level;
    if (std::exchange(shownLevel_, level) == level) return;
    // Ends a punch still under way, so that the new one starts from the normal scale. The numbers
    // change 0.2 seconds into it; if the panel has been closed by then, fill() finds no camp and
    // does nothing.
    Tween::completeAll(Reward->object());
    Tween::punchScale(Reward, One * 0.5f, 0.6f, 4);
    refill_ = callLater(this, 0.2f, [this] { fill(); });
}

void CampMenuView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ModalUiScreen::Link(contexts, entity);
    for (const auto& board : selectedWorld().Sequence) {
        CampCellView& cell = CellTemplate.instantiate(Layout.get());
        cell.Link(board);
        on(*cell.Button, [this, board] { UpgradeView->ShowFor(board); });
    }
    on(*CollectButton, [this] { requestCollection(*CollectButton, false); });
    on(*CollectDoubleButton, [this] { requestCollection(*CollectDoubleButton, true); });
    refresh();
}

void CampMenuView::requestCollection(const UiButtonBase& button, bool isDoubled) {
    // Creates the request with the button's position, from which the coins are animated.
    // CollectCampSystem checks the time again before it pays.
    if (CampService::IsCampCollectionAvailable())
        mode().CreateEntity().AddTapToBuildRequestCampCollection(isDoubled, button.object().position());
}

void CampMenuView::eachLateStep() {
    if (!LinkedEntity() || !isModeRunning()) return;
    const std::pair times{TotalSeconds(), mode().tapToBuildCampLastCollected().Value};
    // Refreshes when the clock's second changes, and also on a collection, which needn't wait for
    // the next second.
    if (std::exchange(shownTimes_, times) != times) refresh();
}

void CampMenuView::refresh() {
    const bool isAvailable = CampService::IsCampCollectionAvailable();
    const bool isFull = CampService::IsCampCollectionMaxedOut();
    const BigInteger amount = CampService::GetCurrentCollectableAmount();
    CollectAmountLabel->Text(
        isAvailable ? ToAA(amount)
                    : "<size=50%>" + format(Localization::find("TapToBuild.Camp.NextCollection"),
                                            ToPrettyLongTimer(CampService::secondsUntilCollection())));
    CollectButton->IsEnabled(isAvailable);
    CollectDoubleButton->IsEnabled(isAvailable);
    CoinIcon->active(isAvailable);
    FullTag->active(isFull);
    // The exchange stands first so that the amount is remembered even when nothing moves. The
    // label pulses only for a new amount above zero, and no more once the camps are full.
    if (std::exchange(shownAmount_, amount) == amount || amount <= 0 || isFull) return;
    ping_.complete();
    ping_ = Tween::punchScale(CollectAmountLabel, One * 0.25f, 0.2f);
}

}  // namespace TapToBuild
