// One skin among others on a screen: locked, owned or worn, marked while it is new, and put on with a tap.
//
// A cell keeps nothing of its own, so whatever unlocks or selects its skin elsewhere shows at once. Cells
// that offer a way to get their skin derive from it.
#pragma once

#include "ui/controls/ui_button.h"
#include "ui/views/zunder_view.h"

class SkinSelectionView final : public Behaviour {
public:
    std::vector<Ref<SceneObject>> LockedElements;
    Ref<SceneObject> SelectedConfiguration, UnlockedConfiguration;
    UiAnimations Animations;  // play while the skin is new
    Ref<Picture> Icon;
    FIELDS(Behaviour, LockedElements, SelectedConfiguration, UnlockedConfiguration, Animations, Icon)

    enum class State { Locked, Unlocked, Selected };
    void show(State state);
};

// The ground on which a cell's picture stands.
class BackgroundView final : public Behaviour {
public:
    Ref<Picture> Image;
    FIELDS(Behaviour, Image)

protected:
    void whenStarted() override;
};

class SkinSelectionBase : public ZunderView,
                          public ISkinUnlockedListener,
                          public ISkinUnlockedRemovedListener,
                          public ISkinSeenListener,
                          public ISkinSeenRemovedListener,
                          public IAnySkinSelectedListener {
public:
    Ref<UiButtonBase> Button;
    Ref<SkinSelectionView> View;
    FIELDS(ZunderView, Button, View)

    void Link(Contexts& contexts, GameEntity& skin) override;
    void Unlink() override;

    void OnSkinUnlocked(GameEntity&) override;
    void OnSkinUnlockedRemoved(GameEntity&) override { RefreshView(); }
    void OnSkinSeen(GameEntity&) override { RefreshView(); }
    void OnSkinSeenRemoved(GameEntity&) override { RefreshView(); }
    void OnAnySkinSelected(GameEntity&, const std::string& type, const std::string&,
                           const std::string&) override;

    // The player's own choice: worn and seen.
    static void ApplySkin(GameEntity& skin);
    static void claim(const std::string& id);  // unlocks it first
    // Looks owned or locked for the moment, whatever its skin is.
    void UnlockBorderActive(bool isActive);

protected:
    bool hasSkin() const;  // not once it is unlinked, or the game has ended
    GameEntity& skin() const { return *LinkedEntity(); }
    void whenCreated() override;
    void whenEnabled() override;
    virtual void RefreshView();
    virtual void OnLockedClicked() {}
    void OnClicked(UiButtonBase&);

private:
    void punch(float strength, float seconds, int vibrations, float elasticity);

    Tween punch_;
};
