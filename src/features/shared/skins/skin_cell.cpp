/*
 * Shows one skin as locked, owned or worn and turns a tap on it into a selection. Linking
 * subscribes the cell to its skin's entity, and the events lead back to RefreshView, which reads
 * the state anew instead of storing it. A tap puts on an owned skin, while a locked one goes to
 * OnLockedClicked for derived cells to answer.
 */
#include "features/shared/skins/skin_cell.h"

#include "components/game.h"
#include "features/shared/skins/skin_config.h"
#include "features/shared/skins/skin_service.h"
#include "ui/controls/theme.h"

using State = SkinSelectionView::State;

// Sets every part on each call, so that nothing of the former state stays visible.
void SkinSelectionView::show(State state) {
    SelectedConfiguration->active(state == State::Selected);
    UnlockedConfiguration->active(state == State::Unlocked);
    for (const Ref<SceneObject>& element : LockedElements) element->active(state == State::Locked);
}

void BackgroundView::whenStarted() { Image->color(Configs::Skin->TileBackgroundColor); }

void SkinSelectionBase::whenCreated() { Button->AddClickListener({this, &SkinSelectionBase::OnClicked}); }

// The marker has stopped while its page was away.
void SkinSelectionBase::whenEnabled() {
    if (hasSkin()) RefreshView();
}

void SkinSelectionBase::Link(Contexts& contexts, GameEntity& skin) {
    ZunderView::Link(contexts, skin);
    skin.AddSkinUnlockedListener(*this);
    skin.AddSkinUnlockedRemovedListener(*this);
    skin.AddSkinSeenListener(*this);
    skin.AddSkinSeenRemovedListener(*this);
    skin.AddAnySkinSelectedListener(*this);
    View->Icon->sprite(skin.skinData().Value->Icon);
    RefreshView();
}

void SkinSelectionBase::Unlink() {
    // skin() goes through the linked entity, so the listeners have to go before the base class
    // unlinks.
    if (hasSkin()) {
        skin().RemoveSkinUnlockedListener(*this);
        skin().RemoveSkinUnlockedRemovedListener(*this);
        skin().RemoveSkinSeenListener(*this);
        skin().RemoveSkinSeenRemovedListener(*this);
        skin().RemoveAnySkinSelectedListener(*this);
    }
    ZunderView::Unlink();
}

void SkinSelectionBase::RefreshView() {
    const bool isOwned = skin().isSkinUnlocked();
    // Compares entities, not ids: the cell is worn only if its own entity is the one selected for
    // the type.
    const bool isWorn = SkinService::worn(skin().skinType().Value) == &skin();
    View->show(!isOwned ? State::Locked : isWorn ? State::Selected : State::Unlocked);
    Button->Stakes = isOwned ? Stake::Nothing : Stake::Much;  // all of a locked cell buys its skin
    Toggle(View->Animations, isOwned && !skin().isSkinSeen() && skin().skinId().Value != Configs::Theme->Id);
}

void SkinSelectionBase::UnlockBorderActive(bool isActive) {
    // Changes the view alone; the next RefreshView brings back the skin's real state.
    View->show(isActive ? State::Unlocked : State::Locked);
}

void SkinSelectionBase::OnSkinUnlocked(GameEntity&) {
    punch(0.2f, 0.25f, 0, 0.5f);
    Tween::punchScale(View->Icon, One * 0.1f, 0.4f, 5, 0.5f);
    RefreshView();
}

void SkinSelectionBase::OnAnySkinSelected(GameEntity&, const std::string& type, const std::string&,
                                          const std::string&) {
    // Cells of the same type redraw even if another skin was chosen, because the one worn before
    // must lose its mark.
    if (hasSkin() && type == skin().skinType().Value) RefreshView();
}

void SkinSelectionBase::OnClicked(UiButtonBase&) {
    if (!hasSkin()) return;
    if (!skin().isSkinUnlocked()) return OnLockedClicked();
    punch(0.15f, 0.1f, 10, 1);
    ApplySkin(skin());
}

void SkinSelectionBase::ApplySkin(GameEntity& skin) {
    SkinService::select(skin, SkinSelectionMethod::Manual);
    skin.isSkinSeen(true);
}

void SkinSelectionBase::claim(const std::string& id) {
    // An unknown id changes nothing. For a known one the unlock precedes the selection, so a skin
    // is owned by the time it is worn.
    GameEntity* skin = SkinService::find(id);
    if (!skin) return;
    SkinService::unlock(*skin);
    skin->isSkinUnlockable(false);
    ApplySkin(*skin);
}

bool SkinSelectionBase::hasSkin() const { return LinkedEntity() && LinkedEntity()->hasSkinId(); }

// A punch that began in the middle of another would end at the wrong size.
void SkinSelectionBase::punch(float strength, float seconds, int vibrations, float elasticity) {
    punch_.complete();
    punch_ = Tween::punchScale(*this, One * strength, seconds, vibrations, elasticity);
}
