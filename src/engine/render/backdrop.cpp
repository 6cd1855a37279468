/*
 * Draws the sprite of the enabled backdrop with the highest order over the whole window. Backdrops
 * join and leave a shared list as they are enabled and disabled, and shown picks from it. draw
 * builds the vertices through paint, then hands them to the painter.
 */
#include "engine/render/backdrop.h"

#include "engine/platform/window.h"

static std::vector<Backdrop*> backdrops;

void Backdrop::whenEnabled() {
    // New ones go to the front and max_element keeps the first of equals, so the latest wins a
    // tie.
    backdrops.insert(backdrops.begin(), this);
    if (sprite) sprite->expect();
}
void Backdrop::whenDisabled() { std::erase(backdrops, this); }

Backdrop* Backdrop::shown() {
    return backdrops.empty() ? nullptr : *std::ranges::max_element(backdrops, {}, &Backdrop::order);
}

const GpuTexture* Backdrop::texture() {
    if (!sprite || sprite->shape()) return nullptr;
    texture_ = sprite->borrowTexture();
    return texture_.get();
}

Vector2 Backdrop::partSeen(Vector2 window) const {
    // The larger scale becomes 1: a square sprite in a window of 1000 x 2000 shows (0.5, 1), its
    // middle half.
    const Vector2 scale = window / sprite->size();
    return scale / std::max(scale.x, scale.y);
}

void Backdrop::paint(Painting& painting, Vector2 window) {
    const GpuTexture* picture = texture();
    if (!picture) return;
    const Vector2 part = partSeen(window);
    painting.picture({0, 0, window.x, window.y}, *picture,
                     {(1 - part.x) / 2, (1 - part.y) / 2, part.x, part.y}, {}, {});
}

void Backdrop::draw() {
    const std::vector<PaintVertex> before = painting_.vertices();
    painting_.clear();
    paint(painting_, {float(Window::size().x), float(Window::size().y)});
    const auto isSame = [](const PaintVertex& a, const PaintVertex& b) {
        return a.position == b.position && a.inside == b.inside;
    };
    // Filled again only when a position changed.
    if (!std::ranges::equal(before, painting_.vertices(), isSame)) painter_.fill(painting_.vertices());
    std::vector<Painter::Run> runs;
    for (const Painting::Part& part : painting_.parts()) runs.push_back({.part = part});
    painter_.draw(runs);
}
