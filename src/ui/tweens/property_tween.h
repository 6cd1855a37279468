// Drives one property of one object from a value to another; property_tween.cpp lists the properties.
#pragma once

#include "engine/core/gradient.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/tween.h"
#include "ui/tweens/timeline_tween.h"

class PropertyTween;

// A row of that list, written by its name.
class TweenedProperty {
public:
    struct Row {
        const char* name;
        TweenValue (*read)(const PropertyTween& tween);
        void (*write)(const PropertyTween& tween, const TweenValue& value);
    };

    TweenedProperty() = default;
    const Row* operator->() const { return row_; }

    static TweenedProperty fromJson(const Json& json);
    Json toJson() const;

private:
    explicit TweenedProperty(const Row& row) : row_(&row) {}
    const Row* row_ = nullptr;
};

class PropertyTween final : public TweenBase {
public:
    TweenedProperty what;
    Ref<SceneObject> target;
    TweenValue startValue, endValue;
    bool skipX = false, skipY = false, skipZ = false;  // leaves that direction as it is
    std::optional<::Gradient> gradient;                // instead of the two values, for colours
    std::string PropertyName;                          // of a material's value
    bool usePropertyBlock = false;                     // changes it for this object alone

    void SetFactor(float factor) override;

    FIELDS(TweenBase, what, target, startValue, endValue, skipX, skipY, skipZ, gradient, PropertyName,
           usePropertyBlock)
};
