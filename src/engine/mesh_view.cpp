/*
 * Draws the mesh, if there is one, through its object's matrix.
 */
#include "engine/mesh_view.h"

#include "engine/drawing.h"

Box MeshView::bounds() { return object().matrix() * (mesh_ ? mesh_->bounds() : Box{}); }

void MeshView::draw() {
    if (mesh_) Drawing::mesh(*this, mesh_->onGpu(), object().matrix());
}
