/*
 * Fills the expert screens from the roster and the collection on mode(), and plays the popup for
 * new experts. The screens change nothing themselves: a button calls ExpertService, which edits
 * the lists and announces the roster again, and that makes the open screen rebuild all its cards.
 * Positions held by the buttons therefore last just until the next change. The popup walks its own
 * list of loot from the back, and each accept clears the expert's object off the board before the
 * next one is presented.
 */
#include "taptobuild/progress/expert_views.h"

#include "components/game.h"
#include "framework/services/taptic_feedback_service.h"
#include "taptobuild/objects/number_texts.h"
#include "taptobuild/shell/links.h"
#include "taptobuild/store/paying.h"
#include "taptobuild/ui/effects_config.h"
#include "taptobuild/ui/overlay_effects.h"
#include "taptobuild/ui/texts.h"

namespace TapToBuild {

static const ScriptableTapToBuildExpertsConfig& settings() { return *Configs::TapToBuildExperts; }
// An id that the settings don't know yields an empty mapping, so the lookup gets an empty key
// instead of failing.
static std::string nameOf(const std::string& id) {
    return Localization::find(settings().GetExpertDataMapping(id).Name);
}

static int filledSlots() {
    return int(std::ranges::count(*mode().expertRoaster().Value, false, &ExpertRoasterData::isEmpty));
}

static void showSkills(const std::vector<Ref<SkillUiView>>& views, const ExpertRoasterData& expert) {
    // Runs over the views, not the skills: with three views and two skills the third view is
    // hidden, and a skill beyond the last view isn't shown.
    for (std::size_t i = 0; i < views.size(); ++i) {
        views[i]->object().active(i < expert.ExpertSkillData.size());
        if (i < expert.ExpertSkillData.size()) views[i]->Setup(expert.ExpertSkillData[i]);
    }
}

void SkillUiView::Setup(const ExpertSkillData& skill) {
    const ExpertSkillConditionData& condition = skill.SkillConditionData;
    UnlockedImage->active(condition.IsUnlocked);
    LockedImage->active(!condition.IsUnlocked);
    // An unlocked skill tells its effect, with a Chance of 0.1 written as 10. A locked one tells
    // how many of which expert the roster needs.
    if (condition.IsUnlocked) {
        const std::string& key = settings().GetExpertSkillDataMapping(skill.SkillType).Description;
        return DescriptionLabel->Text(filledText(key, "chance", toDecimal(skill.Chance * 100)));
    }
    std::string text = filledText("TapToBuild.Experts.Condition", "amount", condition.Amount);
    fillPlaceholder(text, "name", nameOf(condition.Id));
    DescriptionLabel->Text(std::move(text));
}

void ExpertUiView::Setup(const ExpertRoasterData& expert, const UiButtonBase& shownButton) {
    // Buttons are compared by address, so shownButton has to be one of this card's own three. With
    // any other, all three would be hidden.
    for (const Ref<UiButtonBase>& button : {SwapExpertButton, AssignButton, UnassignButton})
        button->object().active(button.get() == &shownButton);
    ExpertImage->sprite(settings().GetExpertDataMapping(expert.ExpertId).Sprite);
    ExperNameLabel->Text(nameOf(expert.ExpertId));
    const ExpertRarityColors colors = settings().colorsOf(expert);
    for (const Ref<UiImage>& image : ExpertRarityImages) image->color(colors.RarityColor);
    ExpertNameHolderImage->color(colors.NameHolderColor);
    showSkills(SkillUiViews, expert);
}

void ExpertListScreen::Link(Contexts& contexts, TapToBuildEntity& entity) {
    // The base is linked first, because rebuild gives up without a linked entity.
    ModalUiScreen::Link(contexts, entity);
    entity.AddAnyExpertRoasterListener(*this);
    on(*ShopButton, [] { openStore(StoreUiTab::Experts); });
    // The listener reports later changes; this call draws the list for the first time.
    rebuild();
}

void ExpertListScreen::rebuild() {
    if (!LinkedEntity()) return;
    // Goes over a copy of the children, so that destroying a card can't disturb the loop.
    for (SceneObject* card : std::vector(ElementParent->children())) card->destroy();
    fill();
}

void ExpertsMainScreenView::fill() {
    const Experts& roster = *mode().expertRoaster().Value;
    for (int slot = 0; const auto& expert : roster) {
        // The slot number advances for free slots too, so it stays the position in the roster. For
        // an expert, a free slot and an expert, the buttons get 0, 1 and 2, and the counter reads
        // 2/3.
        const auto choose = [own = slot++] {
            CreateGameScreen("ExpertAssignScreen").AddSelectedExpertIndex(own);
        };
        if (expert->isEmpty()) {
            on(*AssignTemplate.instantiate(ElementParent.get()).AssignExpertButton, choose);
            continue;
        }
        ExpertUiView& card = ExpertTemplate.instantiate(ElementParent.get());
        card.Setup(*expert, *card.SwapExpertButton);
        on(*card.SwapExpertButton, choose);
    }
    ExpertCounter->Text(format("{0}/{1}", filledSlots(), roster.size()));
}

void ExpertAssignScreenView::fill() {
    const int slot = LinkedEntity()->selectedExpertIndex().Value;
    // The slot must lie within the roster, or at() throws.
    const ExpertRoasterData& selected = *mode().expertRoaster().Value->at(std::size_t(slot));
    Placeholder->active(selected.isEmpty());
    SelectedExpertUiView->object().active(!selected.isEmpty());
    if (!selected.isEmpty()) SelectedExpertUiView->Setup(selected, *SelectedExpertUiView->UnassignButton);
    on(*SelectedExpertUiView->UnassignButton, [slot] { ExpertService::UnassignExpertFromRoaster(slot); });

    const Experts& collection = *mode().expertCollection().Value;
    EmptyExpertCollection->active(collection.empty());
    for (int index = 0; const auto& expert : collection) {
        ExpertUiView& card = ExpertTemplate.instantiate(ElementParent.get());
        card.Setup(*expert, *card.AssignButton);
        // The button keeps the card's position in the collection and the slot of this screen. An
        // assignment shifts or swaps those positions, and the rebuild that follows hands out new
        // ones.
        on(*card.AssignButton,
           [own = index++, slot] { ExpertService::AssignExpertToRoasterFromCollection(own, slot); });
    }
}

void ExpertDiscoveryPopupView::Link(Contexts& contexts, TapToBuildEntity& entity) {
    ModalUiPopup::Link(contexts, entity);
    loot_ = entity.expertLoot().Value;
    TapticFeedbackService::Instance().Impact(ImpactFeedback::Heavy);
    on(*AcceptButton, [this] { accept(); });
    present();
}

void ExpertDiscoveryPopupView::present() {
    // Needs at least one expert left in loot_. ExpertService::Present opens no popup for an empty
    // list, and accept closes before calling this with none.
    const ExpertRoasterData& expert = *loot_->back();
    playSound(Configs::TapToBuildEffects->ExpertDiscoveredAudio);
    requestUiEffect(UiEffectType::ExpertDiscovered);
    Image->sprite(settings().GetExpertDataMapping(expert.ExpertId).Sprite);
    ExpertNameLabel->Text(nameOf(expert.ExpertId));
    // Counts the experts still to be accepted, this one included: a chest of three shows x3, x2
    // and x1.
    AmountLabel->Text(format("x{0}", loot_->size()));
    RarityImage->color(settings().colorsOf(expert).RarityColor);
    ShineImage->color(settings().colorsOf(expert).RarityColor);
    showSkills(SkillUiViews, expert);
}

void ExpertDiscoveryPopupView::accept() {
    // Must come before present, which replaces the picture that is sent flying. The id is likewise
    // read before pop_back drops the entry.
    sendOff();
    ExpertService::leaveBoard(loot_->back()->ExpertId);
    loot_->pop_back();
    if (loot_->empty())
        Close();
    else
        present();
}

// It hangs on the canvas, since the popup may close before it has arrived.
void ExpertDiscoveryPopupView::sendOff() {
    const ExpertsButtonView* button = World::find<ExpertsButtonView>(true);
    // Without the button there is nowhere to fly to, and accepting goes on without the effect.
    if (!button) return;
    UiImage& picture = ExpertTemplate.instantiate(object().parent());
    picture.sprite(Image->sprite());
    picture.object().position(Image->object().position());
    Tween::move(picture, button->rect().screenRect().center(), 0.9f);
    // Shrinking starts after 0.4 s and takes 0.5 s, so it ends with the 0.9 s move, and the copy
    // is then destroyed.
    Tween::scale(picture, 0, 0.5f).delay(0.4f).whenCompleted([&picture] { picture.object().destroy(); });
}

bool ExpertsButtonView::isShown() const {
    // Doesn't ask whether experts are enabled, so those whom the player has can still be managed
    // when no new ones come.
    return filledSlots() > 0 || !mode().expertCollection().Value->empty();
}

void ExpertsButtonView::OnClick() { CreateGameScreen("ExpertsMainScreen", true); }

}  // namespace TapToBuild
