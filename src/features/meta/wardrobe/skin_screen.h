// The wardrobe: a page for each type of skin, and on it the skins in groups by the way to get them.
//
// The screen owns what concerns a whole page: a skin drawn for coins, one drawn for a video, and coins for a
// video. It is pooled, and built anew from the settings each time; a page gets its cells when it is first
// turned to.
#pragma once

#include "engine/scene/template.h"
#include "features/meta/wardrobe/draw_frame.h"
#include "features/meta/wardrobe/skin_pages.h"
#include "features/shared/skins/skin_cell.h"
#include "ui/modal/modal_ui_screen.h"

struct SkinPage;

class SkinScreenView final : public ModalUiScreen,
                             public IModalDelegate,
                             public IAnySkinCostListener,
                             public IAnySkinSelectedListener,
                             public IAnySkinScreenClosedListener {
public:
    using Sprites = std::vector<std::shared_ptr<Sprite>>;

    TemplateOf<SkinScreenPageView> PagePrefab;
    TemplateOf<SkinTabButtonView> HeadTabPrefab;
    TemplateOf<SkinScreenHeadingView> HeadingPrefab;
    TemplateOf<SceneObject> RowPrefab;
    std::int32_t Columns = 3;
    Ref<UiRect> PageContainer, BottomContainer, TabContainer;
    Ref<UiButtonBase> UnlockRandomMoneyButton, GetMoneyThroughAdsButton, UnlockRandomRewardedButton;
    Ref<TextBox> SkinCostText, AdRewardText, WornName;
    Ref<UiLabel> Title;
    Ref<UiGroup> MoneyPool;
    Ref<Picture> TabImage, WornIcon;
    Sprites ActiveTabs1, ActiveTabs2, ActiveTabs3, ActiveTabs4;  // for so many pages, by the open one
    Ref<SceneObject> SkinCostCoin, AllDrawn, TouchBlocker;
    Ref<SkinDrawFrame> DrawFrame;
    FIELDS(ModalUiScreen, PagePrefab, HeadTabPrefab, HeadingPrefab, RowPrefab, Columns, PageContainer,
           BottomContainer, TabContainer, UnlockRandomMoneyButton, GetMoneyThroughAdsButton,
           UnlockRandomRewardedButton, SkinCostText, AdRewardText, WornName, Title, MoneyPool, TabImage,
           WornIcon, ActiveTabs1, ActiveTabs2, ActiveTabs3, ActiveTabs4, SkinCostCoin, AllDrawn, TouchBlocker,
           DrawFrame)

    static void open();

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnDestroyed(GameEntity& entity) override;
    void AddListeners() override;
    void RemoveListeners() override;
    void OnAnySkinCost(GameEntity&, const std::string&, std::int32_t) override { CheckButtonState(); }
    void OnAnySkinSelected(GameEntity&, const std::string&, const std::string&, const std::string&) override;
    void OnAnySkinScreenClosed(GameEntity&) override { Close(); }

    std::int32_t GetPage() const { return page_; }
    void SetPage(std::int32_t page, bool isInitial);

private:
    struct Page {
        const SkinPage* settings = nullptr;
        Ref<SkinScreenPageView> view;
        Ref<SkinTabButtonView> tab;
        std::vector<std::pair<std::string, Ref<SkinSelectionBase>>> cells = {};  // by skin id, as they stand
        bool isFilled = false;
        bool drawsForCoins = false, drawsForVideo = false, showsCoins = false;

        bool hasButtons() const { return drawsForCoins || drawsForVideo; }
        SkinSelectionBase* cell(const std::string& id) const;
    };

    void addPage(const SkinPage& settings);
    void fill(Page& page);
    void addRow(Page& page, std::span<const std::shared_ptr<SkinData>> skins);
    void addCell(Page& page, SceneObject& row, const TemplateOf<SkinSelectionBase>& look, GameEntity& skin);
    void addInstagramCell(Page& page, SceneObject& row);

    const Page& page() const { return pages_[std::size_t(page_)]; }
    void turnTo(std::int32_t page);
    void showTabs();
    void showWorn();
    void slide(const Page& from, float direction);
    void showBottom(bool isShown);

    std::int32_t cost() const;
    void OnBalanceChanged(const std::string&, std::int32_t) { CheckButtonState(); }
    void CheckButtonState();
    std::vector<std::string> lockedIds(SkinUnlockType way) const;
    void drawForCoins(UiButtonBase&);
    void drawForVideo(UiButtonBase&);
    void runHighlight(std::vector<std::string> ids, std::function<void()> whenStopped);
    void showDrawn(const std::string& id);
    void GetMoneyThroughAds(UiButtonBase&);

    std::vector<Page> pages_;
    std::int32_t page_ = 0;
    Tween pageChange_, highlight_;
    std::string paidFor_;  // the skin that a video has won, until the highlight stops on it
};
