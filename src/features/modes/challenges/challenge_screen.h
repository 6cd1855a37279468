// The challenges of one difficulty as cards, with the tabs that choose it, the lives and the offer.
//
// The list is built when the screen opens and when the difficulty changes, a few cards a frame; in between
// the cards look after themselves. The screen can also show the challenges in groups, to which no button
// leads.
#pragma once

#include "engine/canvas/layouts.h"
#include "engine/canvas/scroll_area.h"
#include "engine/scene/template.h"
#include "features/modes/challenges/challenge_card.h"
#include "ui/modal/modal_ui_screen.h"

class TabButtonView final : public Behaviour {
public:
    Ref<UiButtonBase> Button;
    Ref<SceneObject> ActiveGroup, DeactiveGroup;
    FIELDS(Behaviour, Button, ActiveGroup, DeactiveGroup)
};

// A tab for each difficulty, in their order.
class TabGroupView final : public Behaviour {
public:
    std::vector<Ref<TabButtonView>> TabButtons;
    Ref<UiImage> TabImage;
    std::vector<std::shared_ptr<Sprite>> ActiveTabs;
    FIELDS(Behaviour, TabButtons, TabImage, ActiveTabs)

protected:
    void whenCreated() override;

private:
    void show(std::size_t selected);
};

// How far it is to the hard challenges.
class ChallengeProgressView final : public Behaviour {
public:
    Ref<UiGroup> ChallengeProgress;
    Ref<UiLabel> ProgressLabel;
    Ref<UiImage> ProgressImage;
    FIELDS(Behaviour, ChallengeProgress, ProgressLabel, ProgressImage)

    void Setup();
};

class ChallengeTooltipView final : public Behaviour {
public:
    Ref<UiLabel> Label;
    FIELDS(Behaviour, Label)

    void Show(const SceneObject& place, const std::string& text);  // for a moment

private:
    Tween hiding_;
};

// A row for a group of challenges. That of a group which isn't reached yet has its title alone.
class ChallengeGroupView final : public Behaviour {
public:
    Ref<UiLabel> Title;
    RefOrNone<UiButtonBase> Button;
    RefOrNone<UiLabel> PercentText;
    RefOrNone<UiImage> Bar;
    RefOrNone<UiNotification> Notification;
    FIELDS(Behaviour, Title, Button, PercentText, Bar, Notification)

    void SetData(const std::string& title, std::int32_t completed, std::int32_t all, bool hasNews);
};

// Stands behind the first few cards for all the others.
class FakeChallengeView final : public Behaviour {
public:
    Ref<UiImage> ProgressBar;
    Ref<UiLabel> ProgressLabel, LockLabel;
    FIELDS(Behaviour, ProgressBar, ProgressLabel, LockLabel)

    void SetProgress(std::int32_t completed);
};

class GroupChallengeUiView final : public ModalUiScreen,
                                   public IAnyCurrentChallengeDifficultyListener,
                                   public IAnyChallengeIAPBoughtListener {
public:
    RefOrNone<UiButtonBase> StoreButton;
    TemplateOf<ChallengeUiView> ChallengeElementMoves, ChallengeElementTime, ChallengeElementMovesAndTime;
    Ref<SceneObject> ChallengeElement, GroupElement;  // the cards, or else the groups
    Ref<ScrollArea> ScrollElemets, ScrollGroups;
    Ref<GridLayout> ChallengeContentGrid;
    TemplateOf<ChallengeGroupView> LockedElement, UnlockedElement, DoneElement;
    TemplateOf<SceneObject> BuyElement;
    TemplateOf<FakeChallengeView> FakeElement;
    Ref<ChallengeProgressView> HardLock;
    Ref<SceneObject> TabArea, HardTabLock, ChallengeTitle, LifeContainer, ChallengeIAPContainer;
    Ref<ChallengeTooltipView> Tooltip;
    FIELDS(ModalUiScreen, StoreButton, ChallengeElementMoves, ChallengeElementTime,
           ChallengeElementMovesAndTime, ChallengeElement, GroupElement, ScrollElemets, ScrollGroups,
           ChallengeContentGrid, LockedElement, UnlockedElement, DoneElement, BuyElement, FakeElement,
           HardLock, TabArea, HardTabLock, ChallengeTitle, LifeContainer, ChallengeIAPContainer, Tooltip)

    void Link(Contexts& contexts, GameEntity& entity) override;
    void OnAnyCurrentChallengeDifficulty(GameEntity& entity, ChallengeDifficulty difficulty) override;
    void OnAnyChallengeIAPBought(GameEntity&) override { RefreshChallengeIAPAvailability(); }

    // The list glides to that position, or else to the first challenge that can be unlocked or played.
    void GenerateChallengeElements(std::optional<std::size_t> target = {});
    void GenerateChallengeGroups();

protected:
    void eachStep() override;

private:
    bool beginList(bool isGrouped);
    void addCards();
    void addCard(GameEntity& challenge);
    void glideToTarget();
    void RefreshChallengeIAPAvailability();
    void addGroup(const std::vector<GameEntity*>& group, std::size_t first);
    void GenerateLowLevelElements();

    ChallengeDifficulty difficulty_ = ChallengeDifficulty::Normal;
    std::vector<GameEntity*> challenges_;  // of the list that is being built
    std::size_t built_ = 0;
    std::int64_t builtInFrame_ = 0;
    std::optional<std::size_t> target_;
    Tween glide_;
};
