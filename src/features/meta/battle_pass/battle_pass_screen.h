// The pass's own screen: the track of its rewards, climbing from below. It is pooled and keeps its rows.
#pragma once

#include "engine/canvas/scroll_area.h"
#include "features/meta/battle_pass/battle_pass_widgets.h"
#include "features/meta/battle_pass/reward_cells.h"
#include "ui/modal/modal_ui_screen.h"

// Link chooses the pass that the other methods draw, so it has to come before Show and
// AddListeners. When it finds none, pass_ is null, and the overrides then skip their own part.
class BattlePassMainScreenView final : public ModalUiScreen,
                                       public IModalDelegate,
                                       public IAnyBattlePassLevelListener,
                                       public IAnyBattlePassActiveRemovedListener,
                                       public IAnyBattlePassTokensBoosterListener,
                                       public IAnyBattlePassTokensBoosterRemovedListener,
                                       public IAnyBattlePassAllRewardsClaimedListener {
public:
    Ref<BattlePassProgressView> ProgressView;
    Ref<BattlePassButtonCountdown> ButtonCountdown;
    // The rows are created beneath its Content.
    Ref<ScrollArea> Scroll;
    Ref<UiButtonBase> InfoButton, GetAllRewardsButton, GetTokensBoosterButton, ShowTokensBoosterTooltipButton;
    // AllRewardCollected and GetAllRewardsButton take turns: exactly one of them is active after
    // refreshRewards.
    Ref<SceneObject> AllRewardCollected, ActiveTokensBoosterPanel, GetTokensBoosterPanel;
    Ref<BattlePassTokensBoosterTag> TokensBoosterTag;
    Ref<BattlePassTokensBoosterCountdown> TokensBoosterCountdown;
    Ref<BattlePassTokensBoosterActiveTooltip> Tooltip;
    Ref<Picture> TokenBoosterIcon;
    // May be left empty; the booster icon then stays as it is, whether a booster runs or not.
    std::shared_ptr<Sprite> TokenBoosterActiveSprite;
    Ease ScrollAnimationEase = Ease::InOutCubic;
    FIELDS(ModalUiScreen, ProgressView, ButtonCountdown, Scroll, InfoButton, GetAllRewardsButton,
           GetTokensBoosterButton, ShowTokensBoosterTooltipButton, AllRewardCollected,
           ActiveTokensBoosterPanel, GetTokensBoosterPanel, TokensBoosterTag, TokensBoosterCountdown, Tooltip,
           TokenBoosterIcon, TokenBoosterActiveSprite, ScrollAnimationEase)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void Show(Completed whenDone = {}) override;
    void Hide(Completed whenDone = {}) override;
    void Resume(Completed whenDone = {}) override;
    void AddListeners() override;
    void RemoveListeners() override;

    void OnAnyBattlePassLevel(BattlePassEntity& pass, std::int32_t) override;
    void OnAnyBattlePassActiveRemoved(BattlePassEntity& pass) override;
    void OnAnyBattlePassTokensBooster(BattlePassEntity& pass, std::int32_t) override;
    void OnAnyBattlePassTokensBoosterRemoved(BattlePassEntity& pass) override;
    void OnAnyBattlePassAllRewardsClaimed(BattlePassEntity& pass) override;

private:
    // Destroys the old rows first, so it can be called again for another pass.
    void buildRows();
    // Also scrolls to the current level and marks the screen as seen, which refreshRewards does
    // not.
    void RefreshAllScreen();
    void refreshRewards();
    void RefreshTokensBooster();
    void ScrollToCurrentLevel(bool isAnimated);

    // Not owned. Compared by address in the event handlers.
    BattlePassEntity* pass_ = nullptr;
    // The row of level n has index n, the reverse of the sibling order in the scene.
    std::vector<Ref<BattlePassRewardUiViewCell>> rows_;  // by level
    // Exists from AddListeners to RemoveListeners and carries the registrations for events of any
    // pass.
    ListenerEntity<BattlePassEntity> listener_;
    // The icon as the first successful Link found it, put back when no booster runs.
    std::shared_ptr<Sprite> defaultBoosterIcon_;
    // At most one scroll runs: the former is killed before a new one starts, and on Hide.
    Tween scrolling_;
};
