/*
 * Shows a skin coming out of a black silhouette and leaves it to the derived popup how it is
 * claimed. The skin arrives as a component of the entity, and its id is kept; a press on the claim
 * button ends the entrance and hands that id to claim, and rejoice cheers and closes.
 */
#include "features/meta/wardrobe/skin_presentation.h"

#include "components/game.h"
#include "ecs/contexts.h"
#include "features/shared/settings/level_settings.h"
#include "features/shared/skins/skin_service.h"
#include "framework/audio/audio.h"

void SkinPresentationPopup::Link(Contexts& contexts, GameEntity& entity) {
    ChoicePopupView::Link(contexts, entity);
    entity.AddRewardedSkinEntityListener(*this);
    // The skin may have been put on the entity before the listener was, and then nothing would
    // announce it.
    if (entity.hasRewardedSkinEntity()) OnRewardedSkinEntity(entity, entity.rewardedSkinEntity().Value);
}

void SkinPresentationPopup::OnRewardedSkinEntity(GameEntity&, GameEntity* skin) {
    skinId_ = skin->skinId().Value;
    Icon->sprite(skin->skinData().Value->Icon);
}

// The template tells when the words and buttons follow.
void SkinPresentationPopup::enter(TweenSequence& entrance) {
    Tween::spin(GlowImage, {0, 0, 360}, 15).ease(Ease::Linear).loops();
    // Read before the icon turns black, as the tween needs a colour to return to.
    const Color color = Icon->color();
    Icon->color({0, 0, 0, 1});
    Icon->object().localScale({});
    entrance.insert(0.05f, Tween::scale(Icon, 1, 0.45f).ease(IconEase))
        .insert(0.05f, Tween::color(Icon, color, 0.45f))
        .insert(0.15f, Tween::punchScale(TitleGroup, One * 0.25f, 0.36f));
    entrance_ = entrance;
}

void SkinPresentationPopup::AddListeners() {
    on(*ClaimButton, [this] {
        settle();
        if (!SkinService::find(skinId_)) {
            logError("Skins", "THE SKIN IS NOT PROPERLY LOADED, REVIEW THE TRIGGER SYSTEM");
            return Close();
        }
        entrance_.complete();
        claim(skinId_);
    });
}

void SkinPresentationPopup::rejoice() {
    ConfettiParticles->play();
    CreateGameAudio(audio(), Configs::Level->LevelCompleteConfettiSfx).AddVolume(0.3f);
    Tween::punchScale(Icon, One * 0.5f, 0.75f, 2);
    later(1.5f, [this] { Close(); });
}
