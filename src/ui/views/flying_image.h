// A picture that flies from one place on the screen to another and vanishes there: a booster that was just
// earned, on its way to its button.
#pragma once

#include "engine/canvas/picture.h"
#include "engine/canvas/ui_group.h"
#include "ui/views/zunder_view.h"

class FlyingImageView final : public ZunderView {
public:
    Ref<::Picture> Picture;
    Ref<UiGroup> Group;
    FIELDS(ZunderView, Picture, Group)

    void Link(Contexts& contexts, GameEntity& entity) override;

    static constexpr float Duration = 0.75f;  // until it is there, in seconds
};

// Places in pixels of the screen, the size in units of the canvas.
GameEntity& CreateFlyingImage(Contexts& contexts, Ref<IView> parent, std::shared_ptr<Sprite> sprite,
                              Vector3 from, Vector3 to, Vector2 size);
