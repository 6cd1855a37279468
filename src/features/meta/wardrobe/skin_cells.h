// The cells of the skin screen, one for each way to get a skin.
//
// A cell may be gone by the time a video or a link answers, so what is given goes to the skin by its id.
#pragma once

#include "engine/scene/routine.h"
#include "features/shared/skins/skin_cell.h"

// Celebrates a skin that was unlocked through it.
class SkinSelectionShiningView : public SkinSelectionBase {
public:
    Ref<UiButton> BuyButton;
    Ref<UiGroup> RotatorImage;
    FIELDS(SkinSelectionBase, BuyButton, RotatorImage)

    void Unlink() override;

protected:
    void whenCreated() override;
    void shine(float degrees, float fadeOutSeconds);

private:
    Tween shine_;
};

class SkinSelectionBuyUnlockView final : public SkinSelectionShiningView {
public:
    Ref<TextBox> CostLabel;
    FIELDS(SkinSelectionShiningView, CostLabel)

    void Link(Contexts& contexts, GameEntity& skin) override;
    void Unlink() override;

protected:
    void RefreshView() override;
    void OnLockedClicked() override;

private:
    std::int32_t price() const;
    void OnBalanceChanged(const std::string& id, std::int32_t);
    void UpdateCurrency();
};

class SkinSelectionRewardedUnlockView : public SkinSelectionShiningView {
public:
    FIELDS(SkinSelectionShiningView)

protected:
    void OnLockedClicked() override { unlockForVideo("skin_unlock_rewarded"); }
    void unlockForVideo(const char* location);
};

// A skin that was filled and let go can still be had here, for a video.
class SkinSelectionProgressUnlockView : public SkinSelectionRewardedUnlockView,
                                        public ISkinUnlockableListener,
                                        public ISkinUnlockableRemovedListener {
public:
    std::vector<Ref<SceneObject>> ShowObjects;  // until it is earned
    FIELDS(SkinSelectionRewardedUnlockView, ShowObjects)

    void Link(Contexts& contexts, GameEntity& skin) override;
    void Unlink() override;
    void OnSkinUnlockable(GameEntity&) override { RefreshView(); }
    void OnSkinUnlockableRemoved(GameEntity&) override { RefreshView(); }

protected:
    void RefreshView() override;
    void OnLockedClicked() override;
};

class SkinSelectionLevelUnlockView : public SkinSelectionBase, public IAnyCurrentLevelListener {
public:
    Ref<TextBox> LevelText;
    FIELDS(SkinSelectionBase, LevelText)

    void Link(Contexts& contexts, GameEntity& skin) override;
    void Unlink() override;
    void OnAnyCurrentLevel(GameEntity&, std::int32_t) override { RefreshView(); }

protected:
    void RefreshView() override;
};

class SkinSelectionInstagramUnlockView : public SkinSelectionBase {
public:
    FIELDS(SkinSelectionBase)

protected:
    void OnLockedClicked() override;
};

class SkinSelectionTimeUnlockView final : public SkinSelectionBase {
public:
    Ref<TextBox> RemainingTime;
    FIELDS(SkinSelectionBase, RemainingTime)

    void Link(Contexts& contexts, GameEntity& skin) override;

protected:
    void whenEnabled() override;

private:
    void restartCountdown();
    Routine countDown();
};

// For skins that are given elsewhere. One that arrives while its cell is there is put on.
class SkinsSelectionRewardedPopup : public SkinSelectionBase {
public:
    Ref<SceneObject> LockIcon;
    FIELDS(SkinSelectionBase, LockIcon)

    void OnSkinUnlocked(GameEntity& skin) override;

protected:
    void RefreshView() override;
};

class SkinsSelectionAdventure final : public SkinsSelectionRewardedPopup {
public:
    FIELDS(SkinsSelectionRewardedPopup)
};

// A sound can't be seen, so its cell names it and plays it when it is chosen.
class SkinsSelectionSound final : public SkinsSelectionRewardedPopup {
public:
    Ref<TextBox> SoundNameText;
    FIELDS(SkinsSelectionRewardedPopup, SoundNameText)

    void Link(Contexts& contexts, GameEntity& skin) override;

protected:
    void whenCreated() override;

private:
    void letHear(UiButtonBase&);
};

// For pages that bring a cell of their own.
class CustomSkinSelectionLevelUnlockView final : public SkinSelectionLevelUnlockView {
public:
    FIELDS(SkinSelectionLevelUnlockView)
};

class CustomSkinSelectionInstagramUnlockView final : public SkinSelectionInstagramUnlockView {
public:
    FIELDS(SkinSelectionInstagramUnlockView)
};

// Its picture is always in full colour; a lock tells what can't be had yet.
class CustomSkinSelectionProgressUnlockView final : public SkinSelectionProgressUnlockView {
public:
    Ref<SceneObject> LockIcon;
    FIELDS(SkinSelectionProgressUnlockView, LockIcon)

protected:
    void RefreshView() override;
};
