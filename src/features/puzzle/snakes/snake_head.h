// The head shows what happens to a snake: it looks ahead, knocks against others, dies and comes back to life,
// and a face pops up above it.
#pragma once

#include "engine/animation/animator.h"
#include "engine/animation/feedback_player.h"
#include "engine/render/mesh_view.h"
#include "engine/render/particles.h"
#include "engine/render/sprite_view.h"
#include "engine/splines/spline_positioner.h"

class Emoji : public Behaviour {
public:
    RefOrNone<SpriteView> Image;
    std::vector<std::shared_ptr<Sprite>> HappySprites;
    std::shared_ptr<Sprite> Sad, Angry, Frozen, Disgusted;
    FIELDS(Behaviour, Image, HappySprites, Sad, Angry, Frozen, Disgusted)

    // Not every snake that could be happy shows it.
    void TryMakeHappy();
    void TryMakeFrozen() { perhaps(Frozen); }
    void MakeRandomHappy();
    void MakeSad() { make(Sad); }
    void MakeAngry() { make(Angry); }
    void MakeDisgusted() { make(Disgusted); }

    void ShowFor(float duration);
    void Hide();
    Quaternion view = Quaternion::euler({90, 0, 0});  // of the player, from straight above

protected:
    void eachLateStep() override;

private:
    void make(const std::shared_ptr<Sprite>& face);
    void perhaps(const std::shared_ptr<Sprite>& face);
    const std::shared_ptr<Sprite>& randomHappy() const;
};

class SnakeHead : public Behaviour {
public:
    Ref<SplinePositioner> Positioner;
    Ref<MeshView> Renderer;  // wears the body's material
    RefOrNone<StateAnimator> HitAnimator;
    RefOrNone<ParticleEmitter> HitParticles;
    RefOrNone<::Emoji> Emoji;
    RefOrNone<FeedbackPlayer> Feedback;  // what a living head does by itself
    RefOrNone<SceneObject> HeadParent;   // where others put things on the head
    RefOrNone<SpriteView> Crest;
    std::shared_ptr<Sprite> LiveEyes, DeadEyes;  // the whole face
    RefOrNone<SceneObject> Tongue;
    std::shared_ptr<Mesh> LooseMesh;  // worn while it turns on its neck as on a joint
    FIELDS(Behaviour, Positioner, Renderer, HitAnimator, HitParticles, Emoji, Feedback, HeadParent, Crest,
           LiveEyes, DeadEyes, Tongue, LooseMesh)

    void SetSize(float size) { object().localScale(One * size); }
    void SetAnimated(bool animated);
    void HideTongue();
    void wear(const std::shared_ptr<Sprite>& crest);
    void loosen(bool isLoose);
    void turnFaceTo(const SceneObject& viewer);  // it points the same way as before
    void PlayBump();
    void PlayTrapped();
    void KillSnake();
    void ReviveSnake();
    void PlayLeaveScreen(std::int32_t coinsAmount);

protected:
    void whenCreated() override;

private:
    void showEyes(bool alive);
    void showDepth(float behindMiddle);

    std::shared_ptr<Mesh> stiffMesh_;
    Vector3 top_;  // where its upper side looked last
    Vector3 tonguePlace_;
    Quaternion tongueRotation_;
    Tween bump_;
};
