/*
 * Draws a mesh at its object's place and tests rays against it there; without a mesh nothing is
 * drawn or hit.
 */
#include "engine/render/mesh_view.h"

#include "engine/render/drawing.h"

Box MeshView::bounds() { return object().matrix() * (mesh_ ? mesh_->bounds() : Box{}); }

std::optional<float> MeshView::hitBy(const Ray& ray) {
    if (!mesh_ || !isRunning()) return {};
    // Taking one ray into the mesh's space spares moving the mesh into the world.
    const Matrix4 toOwn = inverse(object().matrix());
    return mesh_->hitBy({toOwn.point(ray.origin), toOwn.direction(ray.direction)});
}

void MeshView::draw() {
    if (mesh_) Drawing::mesh(*this, *mesh_, object().matrix(), picture ? &picture->texture() : nullptr);
}
