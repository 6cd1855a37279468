// Shows a mesh where its object stands.
#pragma once

#include "engine/graphics/mesh.h"
#include "engine/render/drawable.h"

class MeshView : public Drawable {
public:
    const std::shared_ptr<Mesh>& mesh() const { return mesh_; }
    void mesh(std::shared_ptr<Mesh> mesh) { mesh_ = std::move(mesh); }
    std::shared_ptr<Sprite> picture;  // instead of the material's

    std::optional<float> hitBy(const Ray& ray);  // where it is drawn

    Box bounds() override;
    void draw() override;

    FIELDS(Drawable, mesh_, picture)

private:
    std::shared_ptr<Mesh> mesh_;
};
