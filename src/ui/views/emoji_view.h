// Faces that tell how a level went: one of several, moving without end while it is shown.
#pragma once

#include "engine/canvas/picture.h"
#include "engine/core/curve.h"
#include "engine/scene/tween.h"

class EmojiView : public Behaviour {
public:
    Ref<Picture> Image;
    std::vector<std::shared_ptr<Sprite>> Emojis;
    float SqueezeInDuration = 0.25f, SqueezeOutDuration = 0.35f;  // seconds
    FIELDS(Behaviour, Image, Emojis, SqueezeInDuration, SqueezeOutDuration)

protected:
    void whenEnabled() override;
    void whenDisabled() override { motion_.kill(); }
    // One round of it.
    virtual TweenSequence motion();

private:
    Tween motion_;
};

// Sighs.
class FailEmojiView final : public EmojiView {
public:
    FailEmojiView() {
        SqueezeInDuration = 0.7f;
        SqueezeOutDuration = 1;
    }
    FIELDS(EmojiView)
};

// Also jumps for joy and turns its head this way and that.
class SuccessEmojiView final : public EmojiView {
public:
    Curve JumpCurve = Curve::through({{0, 0}, {0.5f, 1}, {1, 0}});
    float JumpDuration = 0.8f, JumpHeight = 60, RotationDelay = 0.1f;
    std::vector<float> JumpRotations, JumpRotationDurations;  // degrees, seconds
    FIELDS(EmojiView, JumpCurve, JumpDuration, JumpHeight, RotationDelay, JumpRotations,
           JumpRotationDurations)

protected:
    void whenCreated() override { home_ = Image->rect().anchoredPosition(); }
    TweenSequence motion() override;

private:
    Vector2 home_;
};
