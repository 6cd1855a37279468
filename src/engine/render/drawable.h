// Something that cameras see: a mesh, a flat picture, particles.
#pragma once

#include "engine/graphics/material.h"
#include "engine/scene/behaviour.h"

class Drawable : public Behaviour {
public:
    // Shared with all others that wear it, until ownMaterial() takes a copy for this one alone.
    const std::shared_ptr<Material>& material() const { return material_; }
    void material(std::shared_ptr<Material> material);
    Material& ownMaterial();
    // These stand over the material's, for this one alone.
    MaterialValues ownValues;

    // Among what covers only in part (flat pictures, particles, whatever is see-through), higher ones are
    // drawn over lower ones, whatever their distance.
    int order() const { return order_; }
    void order(int order) { order_ = order; }

    bool isOnTop = false;  // no body hides it, however near

    virtual Box bounds() = 0;  // in the world
    virtual void draw() = 0;   // with Drawing::mesh()

    FIELDS(Behaviour, material_, ownValues, order_, isOnTop)

protected:
    void whenEnabled() override;
    void whenDisabled() override;

private:
    friend class Drawing;
    std::shared_ptr<Material> material_;
    int order_ = 0;
    bool hasOwnMaterial_ = false;
    int index_ = -1;  // among all that is drawn
};
