/*
 * Keeps a drawable known to Drawing while it is enabled, and copies its material when it first
 * wants one of its own.
 */
#include "engine/render/drawable.h"

#include "engine/render/drawing.h"

Material& Drawable::ownMaterial() {
    if (!hasOwnMaterial_)
        material_ = material_ ? std::make_shared<Material>(*material_) : std::make_shared<Material>();
    hasOwnMaterial_ = true;
    return *material_;
}

void Drawable::material(std::shared_ptr<Material> material) {
    material_ = std::move(material);
    // The new one may be shared, so the next ownMaterial() copies again.
    hasOwnMaterial_ = false;
}

void Drawable::whenEnabled() { Drawing::add(*this); }
void Drawable::whenDisabled() { Drawing::remove(*this); }
