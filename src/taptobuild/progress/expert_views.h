// The experts' screens, and the popup that presents new ones.
#pragma once

#include "engine/scene/template.h"
#include "taptobuild/progress/experts.h"
#include "taptobuild/ui/head_up.h"
#include "ui/controls/ui_label.h"

namespace TapToBuild {

// One line for a skill, which shows either its effect or the condition that still locks it.
class SkillUiView final : public Behaviour {
public:
    Ref<UiLabel> DescriptionLabel;
    Ref<SceneObject> UnlockedImage, LockedImage;
    FIELDS(Behaviour, DescriptionLabel, UnlockedImage, LockedImage)

    void Setup(const ExpertSkillData& skill);
};

// An expert's card. Whoever places it shows one of its buttons and listens to it.
class ExpertUiView final : public Behaviour {
public:
    Ref<UiImage> ExpertImage, ExpertNameHolderImage;
    std::vector<Ref<UiImage>> ExpertRarityImages;
    Ref<UiLabel> ExperNameLabel;
    Ref<UiButtonBase> SwapExpertButton, AssignButton, UnassignButton;
    // Their number limits how many skills a card can show; spare ones are hidden.
    std::vector<Ref<SkillUiView>> SkillUiViews;
    FIELDS(Behaviour, ExpertImage, ExpertNameHolderImage, ExpertRarityImages, ExperNameLabel,
           SwapExpertButton, AssignButton, UnassignButton, SkillUiViews)

    void Setup(const ExpertRoasterData& expert, const UiButtonBase& shownButton);
};

// A free slot.
class ExpertAssignUiView final : public Behaviour {
public:
    Ref<UiButtonBase> AssignExpertButton;
    FIELDS(Behaviour, AssignExpertButton)
};

// Common part of the screens that list experts as cards. It redraws everything when the roster is
// announced, which ExpertService does after changes to the collection too, so listening to the
// roster is enough. Subclasses just supply fill.
class ExpertListScreen : public ModalUiScreen, public IAnyExpertRoasterListener {
public:
    Ref<UiButtonBase> ShopButton;
    // Holds nothing but generated cards, as rebuild destroys each child of it.
    Ref<SceneObject> ElementParent;
    TemplateOf<ExpertUiView> ExpertTemplate;
    FIELDS(ModalUiScreen, ShopButton, ElementParent, ExpertTemplate)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;
    void OnAnyExpertRoaster(TapToBuildEntity&, const std::shared_ptr<Experts>&) override { rebuild(); }

protected:
    // Called with the old cards destroyed and an entity linked; it has to add the cards and
    // refresh whatever else the screen shows.
    virtual void fill() = 0;

private:
    void rebuild();
};

// Shows every slot of the roster in order, free ones included. Choosing a slot opens the assign
// screen for it.
class ExpertsMainScreenView final : public ExpertListScreen {
public:
    TemplateOf<ExpertAssignUiView> AssignTemplate;
    Ref<UiLabel> ExpertCounter;
    FIELDS(ExpertListScreen, AssignTemplate, ExpertCounter)

protected:
    void fill() override;
};

// For the slot that its entity has as SelectedExpertIndex.
class ExpertAssignScreenView final : public ExpertListScreen {
public:
    // Shown if the slot is taken, and Placeholder if it is free. It belongs to the screen and is
    // set up again at each rebuild, unlike the cards of the collection.
    Ref<ExpertUiView> SelectedExpertUiView;
    Ref<SceneObject> Placeholder, EmptyExpertCollection;
    FIELDS(ExpertListScreen, SelectedExpertUiView, Placeholder, EmptyExpertCollection)

protected:
    void fill() override;
};

// Presents its entity's ExpertLoot one by one. They belong to the player already.
class ExpertDiscoveryPopupView final : public ModalUiPopup {
public:
    TemplateOf<UiImage> ExpertTemplate;  // flies to the experts' button
    Ref<UiImage> Image, RarityImage, ShineImage;
    Ref<UiButtonBase> AcceptButton;
    Ref<UiLabel> ExpertNameLabel, AmountLabel;
    std::vector<Ref<SkillUiView>> SkillUiViews;
    FIELDS(ModalUiPopup, ExpertTemplate, Image, RarityImage, ShineImage, AcceptButton, ExpertNameLabel,
           AmountLabel, SkillUiViews)

    void Link(Contexts& contexts, TapToBuildEntity& entity) override;

private:
    // Shows the last expert in loot_ without removing him.
    void present();
    // Finishes with the expert on show, then presents the next or closes.
    void accept();
    void sendOff();

    // Shrinks by one with each accept. The roster and the collection hold the same expert objects,
    // so dropping one here doesn't take him from the player.
    std::shared_ptr<Experts> loot_;
};

// Appears with the first expert, whether he is in the roster or the collection, and is where
// accepted pictures fly to.
class ExpertsButtonView final : public HeadUpButton {
public:
    FIELDS(HeadUpButton)

protected:
    bool isShown() const override;
    void OnClick() override;
};

}  // namespace TapToBuild
