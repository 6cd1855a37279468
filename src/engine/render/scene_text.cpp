/*
 * Lays text out around the object's middle and draws it with the object's matrix. Moving the
 * object therefore needs no new layout; only a change of text, color or room does.
 */
#include "engine/render/scene_text.h"

#include "engine/render/drawing.h"

// It has to be one shared instance, because draw() compares pointers to tell it from a material
// that was set on purpose.
static const std::shared_ptr<Material>& flatMaterial() {
    static const auto flat = [] {
        const auto made = std::make_shared<Material>();
        made->shader = Shader::Flat;  // throws no shadow
        return made;
    }();
    return flat;
}

SceneText::SceneText() { size_ = 1; }

void SceneText::whenCreated() {
    ensureStyle();
    // A color set before creation wins over the style's.
    if (style_ && color_ == FromStyle) color(style_->color);
    if (!material()) material(flatMaterial());
}

Box SceneText::bounds() { return object().matrix() * Box{{}, {room_.x / 2, room_.y / 2, 0}}; }

void SceneText::draw() {
    if (!std::exchange(isPainted_, true)) {
        painting_.clear();
        paintText(painting_, {-room_.x / 2, -room_.y / 2, room_.x, room_.y}, color_);
        painter_.fill(painting_.vertices());
    }
    std::vector<Painter::Run> runs;
    for (const Painting::Part& part : painting_.parts())
        runs.push_back({.part = part,
                        .state = {.depth = isOnTop ? GpuState::Ignore : GpuState::Test},
                        .material = material() == flatMaterial() ? nullptr : material().get()});
    painter_.draw(runs, Drawing::view(object().matrix()));
}
