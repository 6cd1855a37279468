// The camp menu, in which all camps are collected and each is upgraded, and the way to it.
#pragma once

#include "engine/scene/delayed_call.h"
#include "engine/scene/template.h"
#include "taptobuild/board/board_data.h"
#include "taptobuild/ui/head_up.h"

namespace TapToBuild {

// Where there are experts, their entry takes its place.
class CampButtonView final : public HeadUpButton {
public:
    FIELDS(HeadUpButton)

protected:
    bool isShown() const override;
    void OnClick() override;
};

// Shows while the camps are full or one can be upgraded, and says which.
class CampUpgradeAvailableView final : public ConditionalView {
public:
    Ref<UiImage> Icon;
    std::shared_ptr<Sprite> UpgradeIcon;
    FIELDS(ConditionalView, Icon, UpgradeIcon)

protected:
    bool isShown() const override;
    void refresh() override;
};

// One board of the world: its camp, or an outline while it has none.
class CampCellView final : public IndependentView {
public:
    Ref<UiButtonBase> Button;
    Ref<SceneObject> Outline, PictureAnchor, UpgradeAvailable;
    Ref<UiLabel> IncomeText, LevelText;
    FIELDS(IndependentView, Button, Outline, PictureAnchor, UpgradeAvailable, IncomeText, LevelText)

    void Link(std::shared_ptr<BoardMapData> board);

protected:
    void eachLateStep() override;

private:
    std::shared_ptr<BoardMapData> board_;
    int shownLevel_ = -1;
};

// Lies over the menu, and takes the back key from it.
class CampUpgradeView final : public IndependentView {
public:
    Ref<UiGroup> Fade;
    Ref<UiRect> Visuals;
    Ref<UiImage> BeaconImage, LevelProgress;
    Ref<UiLabel> LevelLabel, Reward, RewardImprovement, Cost;
    Ref<UiButtonBase> UpgradeButton, CloseButton;
    Ref<SceneObject> MaxLevelReachedNode;
    FIELDS(IndependentView, Fade, Visuals, BeaconImage, LevelProgress, LevelLabel, Reward, RewardImprovement,
           Cost, UpgradeButton, CloseButton, MaxLevelReachedNode)

    void ShowFor(std::shared_ptr<BoardMapData> board);

protected:
    void whenCreated() override;
    void whenEnabled() override;
    void whenDisabled() override;
    void eachLateStep() override;

private:
    void fill();
    void close();

    std::shared_ptr<BoardMapData> board_;
    int shownLevel_ = 0;
    Vector2 restingPlace_;
    TimerHandle motion_, refill_;
};

class CampMenuView final : public ModalUiScreen {
public:
    TemplateOf<CampCellView> CellTemplate;
    Ref<SceneObject> Layout;
    Ref<SceneObject> CoinIcon, FullTag;
    Ref<UiLabel> CollectAmountLabel;
    Ref<UiButtonBase> CollectButton, CollectDoubleButton;
    Ref<CampUpgradeView> UpgradeView;
    FIELDS(ModalUiScreen, CellTemplate, Layout, CoinIcon, FullTag, CollectAmountLabel, CollectButton,
           CollectDoubleButton, UpgradeView)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;

protected:
    void eachLateStep() override;

private:
    void refresh();
    void requestCollection(const UiButtonBase& button, bool isDoubled);

    std::pair<std::int64_t, std::int32_t> shownTimes_;  // of the clock and of the last collection
    BigInteger shownAmount_;
    Tween ping_;
};

}  // namespace TapToBuild
