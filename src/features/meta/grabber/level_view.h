// A level is a template whose elements are views already; linking it gives each of them its entity.
#pragma once

#include "engine/physics/physics_2d.h"
#include "engine/scene/checked_content.h"
#include "ui/views/zunder_view.h"

namespace Grabber {

class GameElementView : public ZunderView, public ContactHandler2D {
public:
    virtual void SetupEntity(GameEntity& entity);  // the marks of its kind
    FIELDS(ZunderView)

protected:
    // The hand has come into the element's trigger, or has run into it if it is solid.
    virtual void whenTouched(GameEntity&) {}

private:
    void OnTriggerEnter(const Contact2D& contact) final { OnCollisionEnter(contact); }
    void OnCollisionEnter(const Contact2D& contact) final;
};

class LevelView final : public ZunderView, public CheckedContent {
public:
    void Link(Contexts& contexts, GameEntity& entity) override;
    std::vector<std::string> faults() const override;
    FIELDS(ZunderView)
};

}  // namespace Grabber
