/*
 * Builds the wardrobe, pages of skins grouped by how they are unlocked, and runs its draws. Link
 * makes the page views and tabs, while the cells are made when SetPage first opens a page; SetPage
 * then brings title, tabs, buttons and coin display in line and slides the page in. A draw, for
 * coins or for a video, takes its candidates from the open page and fixes the winner before the
 * highlight runs, so the page must not change until it stops. A skin paid for by video waits in
 * paidFor_, from which OnDestroyed can still hand it over.
 */
#include "features/meta/wardrobe/skin_screen.h"

#include "device/vibrator.h"
#include "ecs/contexts.h"
#include "engine/base/format.h"
#include "features/economy/coins/currency.h"
#include "features/meta/wardrobe/skin_popups.h"
#include "features/modes/adventure/adventure_config.h"
#include "features/shared/settings/level_settings.h"
#include "features/shared/skins/skin_config.h"
#include "features/shared/skins/skin_service.h"
#include "framework/audio/audio.h"
#include "framework/helpers/random_service.h"
#include "framework/helpers/sequences.h"
#include "framework/saving/wallet.h"
#include "framework/text/localization.h"
#include "ui/controls/theme.h"
#include "ui/modal/opening_views.h"
#include "ui/screens/game_ads.h"

void SkinScreenView::open() { CreateGamePopup(game(), "SkinScreen", true); }

void SkinScreenView::Link(Contexts& contexts, GameEntity& entity) {
    ModalUiScreen::Link(contexts, entity);
    for (const Page& old : std::exchange(pages_, {})) {
        old.view->object().destroy();
        old.tab->object().destroy();
    }
    for (const SkinPage& settings : Configs::CoilvaneSkins->SkinPages) addPage(settings);
    if (pages_.empty()) throw std::runtime_error("The wardrobe has no pages");
    // SetPage reads page() as the page being left, so the index has to be valid, and a page has to
    // exist, before the call.
    page_ = 0;
    SetPage(0, true);
    AdRewardText->text(format("+{0}", Configs::Skin->AdReward));
    TouchBlocker->active(false);
    DrawFrame->vanish();
    entity.AddAnySkinCostListener(*this);
    entity.AddAnySkinSelectedListener(*this);
    entity.AddAnySkinScreenClosedListener(*this);
    Wallet::Instance().OnBalanceChanged += {this, &SkinScreenView::OnBalanceChanged};
}

// The cells stay to be seen while the screen slides out, but no longer follow their skins.
void SkinScreenView::OnDestroyed(GameEntity& entity) {
    Wallet::Instance().OnBalanceChanged -= {this, &SkinScreenView::OnBalanceChanged};
    // Finished rather than cut off, so the page left behind is switched off and the button bar
    // stands where it belongs.
    pageChange_.complete();
    highlight_.kill();
    DrawFrame->vanish();
    // A killed highlight doesn't call back, so a skin that a video has already paid for is handed
    // over here. A draw for coins needs nothing, as its coins are taken when the highlight stops.
    if (!paidFor_.empty()) SkinSelectionBase::claim(std::exchange(paidFor_, {}));
    for (const Page& page : pages_) {
        for (const auto& [id, cell] : page.cells) cell->Unlink();
    }
    game().CreateEntity().isSkinChangedTrackRequest(true);
    ModalUiScreen::OnDestroyed(entity);
}

void SkinScreenView::AddListeners() {
    UnlockRandomMoneyButton->AddClickListener({this, &SkinScreenView::drawForCoins});
    UnlockRandomRewardedButton->AddClickListener({this, &SkinScreenView::drawForVideo});
    GetMoneyThroughAdsButton->AddClickListener({this, &SkinScreenView::GetMoneyThroughAds});
}

void SkinScreenView::RemoveListeners() {
    for (const auto& button : {UnlockRandomMoneyButton, UnlockRandomRewardedButton, GetMoneyThroughAdsButton})
        button->RemoveAllClickListeners();
}

// --- making the pages ---

static std::string headingOf(SkinUnlockType way) {
    switch (way) {
        using enum SkinUnlockType;
        case Money: return Localization::SkinsScreenTitleMoney();
        case Level:
        case Progress: return Localization::SkinsScreenTitleLevelProgress();
        case Buy: return Localization::SkinsScreenTitleBuy();
        case Chest: return Localization::SkinsScreenTitleChest();
        case Rewarded: return Localization::SkinsScreenTitleRewarded();
        case Time: return Localization::SkinsScreenTitleTime();
        case Goal: return Localization::SkinsScreenTitleGoal();
        case Adventure: return Localization::SkinsScreenTitleAdventure();
        case RewardedPopups:
            return Configs::Skin->AllowRewardedPopUpSkins ? Localization::SkinsScreenTitleRewardedPopup()
                                                          : Localization::SkinsScreenTitleComingSoon();
        case Seasonal_Easter: return Localization::SkinsScreenTitleEasterEvent();
        // The rest have no words, RewardedRandom among them, and their heading is a plain line.
        default: return {};
    }
}

static SkinService::Skins groupOf(const std::string& type, SkinUnlockType way) {
    // addInstagramCell places this one among the level skins instead.
    if (way == SkinUnlockType::Instagram) return {};
    if (way == SkinUnlockType::Adventure && !Configs::AdventureMode->AvailableRewards) return {};
    // A copy, so the config keeps its own list. Skins without an entity drop out, since addRow
    // dereferences what find returns; equal DisplayOrder leaves the config's order as it was.
    SkinService::Skins skins = Configs::CoilvaneSkins->GetSkins();
    std::erase_if(skins, [&](const auto& skin) {
        return skin->UnlockType != way || skin->Type() != type || !SkinService::find(skin->Id);
    });
    std::ranges::stable_sort(skins, {}, [](const auto& skin) { return skin->DisplayOrder; });
    return skins;
}

void SkinScreenView::addPage(const SkinPage& settings) {
    const auto index = std::int32_t(pages_.size());
    SkinScreenPageView& view = PagePrefab.instantiate(&PageContainer->object());
    view.object().active(index == 0);
    view.OnScroll += [this](bool isForward) { turnTo(page_ + (isForward ? 1 : -1)); };

    SkinTabButtonView& tab = HeadTabPrefab.instantiate(&TabContainer->object());
    tab.Button->Text(format("Tab {0}", index));
    tab.object().name(tab.Button->Text());
    tab.Icon->sprite(settings.PageIcon);
    tab.Button->AddClickListener([this, index](UiButtonBase&) { turnTo(index); });
    pages_.push_back({&settings, &view, &tab});
}

void SkinScreenView::fill(Page& page) {
    // A page is filled on its first visit, and the flag is set at once, so a second call adds
    // nothing.
    if (std::exchange(page.isFilled, true)) return;
    // A Columns of 0 would leave the row loop standing at the same skin for ever.
    const auto columns = std::size_t(std::max(Columns, 1));
    const std::vector<SkinUnlockType> ways = page.settings->Skins.shownTypes();
    for (const SkinUnlockType way : ways) {
        const SkinService::Skins skins = groupOf(page.settings->Type, way);
        if (skins.empty()) continue;
        HeadingPrefab.instantiate(page.view->Viewport.get()).SetText(headingOf(way));
        // Eight skins in three columns make rows of 3, 3 and 2.
        for (std::size_t first = 0; first < skins.size(); first += columns)
            addRow(page, std::span(skins).subspan(first, std::min(columns, skins.size() - first)));
        // Reached by groups that have skins, so a page whose draw skins are all absent gets no
        // draw button. Buy brings up the coins but no button.
        page.drawsForCoins |= way == SkinUnlockType::Money;
        page.drawsForVideo |= way == SkinUnlockType::RewardedRandom;
        page.showsCoins |= way == SkinUnlockType::Money || way == SkinUnlockType::Buy;
    }
    if (ways.size() == 5 && page.hasButtons()) page.view->VerticalLayoutGroup->spacing(10);
}

void SkinScreenView::addRow(Page& page, std::span<const std::shared_ptr<SkinData>> skins) {
    SceneObject& row = RowPrefab.instantiate(page.view->Viewport.get());
    const TemplateOf<SkinSelectionBase>& custom = page.settings->CustomSkinSelectionView;
    for (const auto& data : skins) {
        addCell(page, row, custom ? custom : Configs::Skin->cellFor(data->UnlockType),
                *SkinService::find(data->Id));
        // True for the first cell of every level row on the first page, but addInstagramCell skips
        // a skin that already has a cell. So it lands second in the first of these rows, which may
        // then hold one cell more than Columns.
        if (&page == &pages_.front() && data == skins.front() && data->UnlockType == SkinUnlockType::Level)
            addInstagramCell(page, row);
    }
}

void SkinScreenView::addCell(Page& page, SceneObject& row, const TemplateOf<SkinSelectionBase>& look,
                             GameEntity& skin) {
    SkinSelectionBase& cell = look.instantiate(&row);
    cell.object().name(skin.skinId().Value);
    cell.Link(contexts(), skin);
    page.cells.emplace_back(skin.skinId().Value, &cell);
}

// The skin for followers has no group of its own.
void SkinScreenView::addInstagramCell(Page& page, SceneObject& row) {
    const SkinService::Skins all = Configs::CoilvaneSkins->GetSkins();
    const auto found =
        std::ranges::find(all, SkinUnlockType::Instagram, [](const auto& skin) { return skin->UnlockType; });
    if (found == all.end() || page.cell((*found)->Id)) return;
    addCell(page, row, Configs::Skin->cellFor(SkinUnlockType::Instagram), *SkinService::find((*found)->Id));
}

SkinSelectionBase* SkinScreenView::Page::cell(const std::string& id) const {
    const auto found = std::ranges::find(cells, id, &decltype(cells)::value_type::first);
    return found == cells.end() ? nullptr : found->second.get();
}

// --- turning them ---

// In widths of its parent; to the right is positive.
static void placeAt(UiRect& rect, float widths) {
    // 0 fills the parent, 1 stands just outside its right edge and -1 outside its left, as the
    // anchors lie one width apart.
    rect.anchorMin({widths, rect.anchorMin().y});
    rect.anchorMax({widths + 1, rect.anchorMax().y});
}

static Tween glide(UiRect& rect, float from, float to) {
    placeAt(rect, from);
    return Tween::value<float>(&rect, from, to, Configs::Theme->ScreenAnimationDuration,
                               [&rect](float widths) { placeAt(rect, widths); })
        .ease(Configs::Theme->ScreenAnimationEase);
}

void SkinScreenView::turnTo(std::int32_t page) {
    // The highlight looks its cells up on the open page and wouldn't find them after a turn.
    if (isClosing() || highlight_) return;
    // A swipe past the first or the last page ends here, without wrapping round.
    if (page != page_ && page >= 0 && page < std::ssize(pages_)) SetPage(page, false);
}

void SkinScreenView::SetPage(std::int32_t index, bool isInitial) {
    // Comes before page_ changes: the end of the running slide asks page() for its buttons and has
    // to see the page that slide led to.
    pageChange_.complete();
    const Page& old = page();
    page_ = std::clamp(index, 0, std::int32_t(pages_.size()) - 1);
    // Has to precede the flags read below, since fill is what sets them.
    fill(pages_[std::size_t(page_)]);

    Title->SetLocalizedText(page().settings->LocalizedName);
    showTabs();
    showWorn();
    // While either of the two pages has buttons the bar must be there to slide; the end of the
    // slide decides anew.
    showBottom(old.hasButtons() || page().hasButtons());
    GetMoneyThroughAdsButton->object().active(page().drawsForCoins);
    UnlockRandomMoneyButton->object().active(page().drawsForCoins);
    UnlockRandomRewardedButton->object().active(page().drawsForVideo);
    CheckButtonState();
    MoneyPool->catchesTouches(page().showsCoins);
    // Both pages lie in pages_, so their addresses compare like their indexes: from page 0 to page
    // 2 gives 1, and the new page comes in from the right.
    if (isInitial || &old == &page())
        MoneyPool->alpha(page().showsCoins ? 1 : 0);
    else
        slide(old, &old < &page() ? 1 : -1);
}

void SkinScreenView::showTabs() {
    const Sprites* const strips[] = {&ActiveTabs1, &ActiveTabs2, &ActiveTabs3, &ActiveTabs4};
    // There are strips for one to four pages; with three, ActiveTabs3 is read at page_. With more
    // pages the image stays as it is.
    if (pages_.size() <= std::size(strips)) {
        if (const auto* strip = GetAtIndexWrapped(*strips[pages_.size() - 1], page_))
            TabImage->sprite(*strip);
    }
    for (const Page& each : pages_) {
        const bool hasNew = GetEntityWithUnseenThemes(game(), each.settings->Type);
        each.tab->NewMark->active(hasNew && &each != &page());
    }
}

void SkinScreenView::showWorn() {
    const GameEntity* worn = SkinService::worn(page().settings->Type);
    WornIcon->object().active(worn);
    WornName->text(worn ? Localization::find(worn->skinData().Value->LocalizedName) : "");
    if (worn) WornIcon->sprite(worn->skinData().Value->Icon);
}

void SkinScreenView::OnAnySkinSelected(GameEntity&, const std::string&, const std::string&,
                                       const std::string&) {
    showWorn();
}

// The bar of buttons travels with the page that has them, unless both have.
void SkinScreenView::slide(const Page& from, float direction) {
    const Page& to = page();
    to.view->object().active(true);
    TweenSequence change(this);
    // With direction 1 the old page goes from 0 to -1 and the new one from 1 to 0.
    change.insert(0, glide(from.view->rect(), 0, -direction))
        .insert(0, glide(to.view->rect(), direction, 0))
        .insert(0, Tween::fade(MoneyPool, to.showsCoins ? 1 : 0, Configs::Theme->ScreenAnimationDuration));
    if (to.hasButtons() && !from.hasButtons()) change.insert(0, glide(*BottomContainer, direction, 0));
    if (from.hasButtons() && !to.hasButtons()) change.insert(0, glide(*BottomContainer, 0, -direction));
    pageChange_ = change.realTime().whenCompleted([this, left = from.view] {
        left->object().active(false);
        showBottom(page().hasButtons());
    });
}

void SkinScreenView::showBottom(bool isShown) {
    constexpr float Margin = 100;
    BottomContainer->object().active(isShown);
    // Undoes a slide that left the bar outside its parent.
    placeAt(*BottomContainer, 0);
    PageContainer->offsetMin({PageContainer->offsetMin().x, isShown ? BottomContainer->size().y : Margin});
}

// --- the buttons of a page ---

std::int32_t SkinScreenView::cost() const {
    const GameEntity* price = GetEntityWithSkinCost(game(), page().settings->Type);
    return price ? price->skinCost().Value : 0;
}

void SkinScreenView::CheckButtonState() {
    const auto hasLocked = [&](SkinUnlockType way) {
        // Asks about the whole type, whereas lockedIds keeps to the cells of the page; the draws
        // therefore check their own list for being empty.
        return !SkinService::GetLockedSkins(page().settings->Type, way).empty();
    };
    const bool canDraw = hasLocked(SkinUnlockType::Money);
    SkinCostText->text(toText(cost()));
    SkinCostText->object().active(canDraw);
    SkinCostCoin->active(canDraw);
    AllDrawn->active(!canDraw);
    UnlockRandomMoneyButton->IsEnabled(canDraw && CurrencyService::GetGoldCurrencyBalance() >= cost());
    UnlockRandomRewardedButton->IsEnabled(hasLocked(SkinUnlockType::RewardedRandom));
}

std::vector<std::string> SkinScreenView::lockedIds(SkinUnlockType way) const {
    // Limited to skins with a cell, because runHighlight dereferences the winner's cell. The first
    // id of the result is the winner of a draw.
    std::vector<std::string> onPage, locked;
    for (const auto& [id, cell] : page().cells) onPage.push_back(id);
    for (const auto& skin : SkinService::GetLockedSkins(onPage, way)) locked.push_back(skin->Id);
    return locked;
}

// Coins and skin change hands in one moment, when the highlight has stopped.
void SkinScreenView::drawForCoins(UiButtonBase&) {
    const std::vector<std::string> ids = lockedIds(SkinUnlockType::Money);
    if (ids.empty()) return CheckButtonState();
    runHighlight(ids, [this, winner = ids.front()] {
        // The cost is read and taken when the highlight stops; if the coins are short by then, the
        // border goes off and the skin stays locked.
        if (CurrencyService::TryTakeGoldCurrency(cost())) return SkinSelectionBase::claim(winner);
        page().cell(winner)->UnlockBorderActive(false);
        SkinBuyNoMoneyPopup::open();
    });
}

// The video has paid before the highlight runs, so the skin is stored at once and only shown later.
void SkinScreenView::drawForVideo(UiButtonBase& button) {
    const std::vector<std::string> ids = lockedIds(SkinUnlockType::RewardedRandom);
    if (ids.empty()) return CheckButtonState();
    // The ids are settled before the video, so the winner is the same whether or not the screen is
    // still there.
    const auto draw = [screen = Ref<SkinScreenView>(this), ids] {
        if (!screen || screen->isClosing()) return SkinSelectionBase::claim(ids.front());
        SkinService::storeId(SkinService::SkinUnlockedKey(), ids.front(), true);
        // Lets OnDestroyed give the skin if the screen closes during the highlight; the callback
        // empties it as it claims, so the skin isn't claimed twice.
        screen->paidFor_ = ids.front();
        screen->runHighlight(ids,
                             [screen] { SkinSelectionBase::claim(std::exchange(screen->paidFor_, {})); });
    };
    ShowRewardedVideo(button, {"skin", "skin_unlock_rewarded_random", ""}, draw);
}

static void glideTo(ScrollArea& area, const UiRect& inside) {
    // The call to show jumps straight to the cell and so serves to find the target; the old
    // position is then put back, and the tween covers the way in 0.3 seconds.
    const float from = area.verticalPosition();
    area.show(inside);
    const float to = area.verticalPosition();
    area.verticalPosition(from);
    Tween::value<float>(&area, from, to, 0.3f, [&area](float at) { area.verticalPosition(at); });
}

// Ten steps over the cells in any order, and the last one onto the first of them.
void SkinScreenView::runHighlight(std::vector<std::string> ids, std::function<void()> whenStopped) {
    constexpr int LastStep = 10;
    // Read before the shuffle, which mixes merely the order in which the border wanders.
    const std::string winner = ids.front();
    RandomService::View.shuffle(ids);
    const auto light = [this, ids, winner](float way) {
        // The value runs from 0 to 10.9, and cutting off the fraction gives steps 0 to 10; from
        // 10.0 on the winner is lit. With three ids, step 7 lights the one at 7 % 3 = 1 of the
        // shuffled list.
        const int step = int(way);
        const std::string& lit = step == LastStep ? winner : *GetAtIndexWrapped(ids, step);
        for (const std::string& id : ids) {
            if (SkinSelectionBase* cell = page().cell(id)) cell->UnlockBorderActive(id == lit);
        }
        DrawFrame->jumpTo(page().cell(lit)->object());
    };
    glideTo(*page().view->get<PageScrollView>()->Scroll, page().cell(winner)->rect());
    // Keeps touches from starting a second draw while this one runs.
    TouchBlocker->active(true);
    highlight_ = Tween::value<float>(this, 0, LastStep + 0.9f, ids.size() < 2 ? 0 : 3, light)
                     .realTime()
                     .whenCompleted([this, winner, whenStopped = std::move(whenStopped)] {
                         TouchBlocker->active(false);
                         // First the claim, then showDrawn, which asks whether the skin is
                         // unlocked, and last the buttons, which depend on what was spent and what
                         // is still locked.
                         whenStopped();
                         showDrawn(winner);
                         CheckButtonState();
                     });
}

// The coins may have gone elsewhere while the highlight ran.
void SkinScreenView::showDrawn(const std::string& id) {
    if (!SkinService::find(id)->isSkinUnlocked()) return DrawFrame->vanish();
    DrawFrame->celebrate();
    Vibrator::play(VibrationPreset::Success);
    CreateGameAudio(audio(), Configs::Level->LevelCompleteConfettiSfx).AddVolume(0.3f);
}

void SkinScreenView::GetMoneyThroughAds(UiButtonBase& button) {
    // The place is read at the press and kept by value, so the coins fly from there whatever
    // becomes of the button meanwhile.
    ShowRewardedVideo(button, {"skin", "skin_get_money", ""}, [from = button.object().position().xy()] {
        const std::int32_t coins = Configs::Skin->AdReward;
        game().CreateEntity().AddStartFlyingParticles({"Currency"}, from,
                                                      CurrencyService::GetParticlesCountForReward(coins));
        CurrencyService::AddGoldCurrency(coins);
        reportCurrencyReceived("rewarded_ad", "", coins);
    });
}
