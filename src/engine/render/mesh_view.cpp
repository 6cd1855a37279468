#include "engine/render/mesh_view.h"

#include "engine/render/drawing.h"

Box MeshView::bounds() { return object().matrix() * (mesh_ ? mesh_->bounds() : Box{}); }

void MeshView::draw() {
    if (mesh_) Drawing::mesh(*this, *mesh_, object().matrix(), picture ? &picture->texture() : nullptr);
}
