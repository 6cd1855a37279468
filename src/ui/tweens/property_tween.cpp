/*
 * Lets one kind of tween drive many different properties through a table of named read and write
 * functions. Loading looks a name up in the table and keeps a pointer to its row; SetFactor then
 * computes a value and hands it to the row's write function, which finds the right component on
 * the target and stores it. All values travel as a TweenValue of up to four numbers, whatever the
 * property's own type is. The material rows share one reader and one writer, which also use the
 * tween's PropertyName and usePropertyBlock.
 */
#include "ui/tweens/property_tween.h"

#include "engine/canvas/controls.h"
#include "engine/canvas/text_box.h"
#include "engine/canvas/ui_group.h"
#include "engine/graphics/material.h"
#include "engine/render/camera.h"
#include "engine/render/drawable.h"
#include "engine/render/light.h"
#include "ui/tweens/shear_image.h"

namespace {

using Row = TweenedProperty::Row;

// Finds what a row works on, anew at each read or write. The scene object is the target itself;
// anything else is looked up on it, and a missing component throws instead of being skipped.
template <class T>
T& on(const PropertyTween& tween) {
    if constexpr (std::is_same_v<T, SceneObject>) {
        return *tween.target;
    } else {
        if (T* found = tween.target->get<T>()) return *found;
        throw MissingObject(className<T>());
    }
}

// What a class reads and writes by a pair of operations, or has as a plain field.
template <class T, class V, V (T::*Read)() const, void (T::*Write)(V)>
constexpr Row property(const char* name) {
    // The member functions are template arguments, so the lambdas capture nothing and can become
    // the plain function pointers that a Row holds. The types V and T also choose between the
    // reading and the writing overload of the same name.
    return {
        name, [](const PropertyTween& tween) { return TweenValue((on<T>(tween).*Read)()); },
        [](const PropertyTween& tween, const TweenValue& value) { (on<T>(tween).*Write)(value.as<V>()); }};
}
template <class T, class V, V T::* Field>
constexpr Row field(const char* name) {
    return {name, [](const PropertyTween& tween) { return TweenValue(on<T>(tween).*Field); },
            [](const PropertyTween& tween, const TweenValue& value) { on<T>(tween).*Field = value.as<V>(); }};
}

// With usePropertyBlock, a value set earlier for this object comes first; until there is one, the
// material's value serves as the present one. A drawable without a material yields a default
// colour. Numbers and vectors pass through here as colours too.
TweenValue readMaterial(const PropertyTween& tween) {
    Drawable& drawable = on<Drawable>(tween);
    const MaterialKey key(tween.PropertyName);
    if (tween.usePropertyBlock && drawable.ownValues.has(key)) return drawable.ownValues.color(key);
    return drawable.material() ? drawable.material()->color(key) : Color();
}
void writeMaterial(const PropertyTween& tween, const TweenValue& value) {
    Drawable& drawable = on<Drawable>(tween);
    const MaterialKey key(tween.PropertyName);
    // Writes to the same place that readMaterial asks first, so a later read with the block in use
    // finds this value.
    if (tween.usePropertyBlock)
        drawable.ownValues.set(key, value.as<Color>());
    else
        drawable.ownMaterial().color(key, value.as<Color>());
}

// The names are what saved data refers to, so renaming one makes its tweens fail to load. The
// table lives as long as the program, which keeps the row pointers in TweenedProperty valid.
constexpr Row Rows[] = {
    // Places
    property<SceneObject, Vector3, &SceneObject::localPosition, &SceneObject::localPosition>(
        "TweenLocalPosition"),
    property<SceneObject, Vector3, &SceneObject::position, &SceneObject::position>("TweenWorldPosition"),
    property<SceneObject, Vector3, &SceneObject::localAngles, &SceneObject::localAngles>(
        "TweenLocalRotation"),
    property<SceneObject, Vector3, &SceneObject::angles, &SceneObject::angles>("TweenWorldRotation"),
    property<SceneObject, Vector3, &SceneObject::localScale, &SceneObject::localScale>("TweenLocalScale"),
    property<UiRect, Vector2, &UiRect::anchoredPosition, &UiRect::anchoredPosition>("TweenAnchoredPosition"),
    property<UiRect, Vector2, &UiRect::anchorMin, &UiRect::anchorMin>("TweenAnchorMin"),
    property<UiRect, Vector2, &UiRect::anchorMax, &UiRect::anchorMax>("TweenAnchorMax"),
    property<UiRect, Vector2, &UiRect::pivot, &UiRect::pivot>("TweenPivot"),
    property<UiRect, Vector2, &UiRect::sizeDelta, &UiRect::sizeDelta>("TweenSize"),
    // Pictures and controls
    property<UiGroup, float, &UiGroup::alpha, &UiGroup::alpha>("TweenCanvasGroupFade"),
    property<Graphic, Color, &Graphic::color, &Graphic::color>("TweenColorProperty"),
    property<Picture, float, &Picture::fill, &Picture::fill>("TweenFillAmount"),
    property<ShearImage, Vector2, &ShearImage::shear, &ShearImage::shear>("ShearImageTween"),
    property<SlideBar, float, &SlideBar::value, &SlideBar::value>("SliderTween"),
    // Texts
    {"TextFontSize", [](const PropertyTween& tween) { return TweenValue(on<StyledText>(tween).size()); },
     [](const PropertyTween& tween, const TweenValue& value) {
         // Keeps to whole sizes by cutting the fraction off: 12.9 shows as 12. VellumFontSize lets
         // the fraction through.
         on<StyledText>(tween).size(std::trunc(float(value.x)));
     }},
    property<StyledText, float, &StyledText::size, &StyledText::size>("VellumFontSize"),
    property<StyledText, float, &StyledText::characterSpacing, &StyledText::characterSpacing>(
        "CharacterSpacingTween"),
    property<StyledText, float, &StyledText::wordSpacing, &StyledText::wordSpacing>("WordSpacingTween"),
    property<StyledText, float, &StyledText::paragraphSpacing, &StyledText::paragraphSpacing>(
        "ParagraphSpacingTween"),
    property<StyledText, float, &StyledText::outline, &StyledText::outline>("OutlineWidth"),
    // The scene
    field<ViewCamera, Color, &ViewCamera::backgroundColor>("TweenBackgroundColor"),
    field<ViewCamera, float, &ViewCamera::fieldOfView>("TweenCameraFov"),
    field<ViewCamera, float, &ViewCamera::orthographicSize>("TweenCameraOrtographicSize"),
    {"TweenViewportRect",
     [](const PropertyTween& tween) {
         // The order x, y, width, height decides what the skip flags mean here: skipZ keeps the
         // width, and no flag keeps the height.
         const Rect part = on<ViewCamera>(tween).viewport;
         return TweenValue(part.x, part.y, part.width, part.height);
     },
     [](const PropertyTween& tween, const TweenValue& value) {
         on<ViewCamera>(tween).viewport = value.as<Rect>();
     }},
    field<SceneLight, Color, &SceneLight::color>("TweenLightColor"),
    field<SceneLight, float, &SceneLight::intensity>("TweenLightIntensity"),
    field<LampLight, float, &LampLight::range>("TweenLightRange"),
    field<LampLight, float, &LampLight::spotAngle>("TweenSpotLightAngle"),
    {"TweenMaterialColorProperty", readMaterial, writeMaterial},
    {"TweenMaterialVector4Property", readMaterial, writeMaterial},
    {"TweenMaterialFloatProperty", readMaterial, writeMaterial},
    {"TweenMaterialIntProperty", readMaterial,
     [](const PropertyTween& tween, const TweenValue& value) {
         // Rounds to the nearest whole number instead of cutting off, so 2.7 becomes 3. The number
         // sits in the first component.
         writeMaterial(tween, std::nearbyint(value.x));
     }},
};

}  // namespace

// The name must match exactly. An unknown one is an error that carries its line in the JSON, so a
// tween never loads with a wrong property by this way.
TweenedProperty TweenedProperty::fromJson(const Json& json) {
    for (const Row& row : Rows) {
        if (row.name == json.asText()) return TweenedProperty(row);
    }
    throw JsonError("there is no property " + json.text(), json.line());
}

Json TweenedProperty::toJson() const { return row_ ? Json(row_->name) : Json(); }

void PropertyTween::SetFactor(float factor) {
    TweenValue value;
    if (gradient) {
        value = (*gradient)(factor);
    } else {
        // The factor is not clamped, so a curve that overshoots is followed: from 10 to 20, a
        // factor of 1.25 gives 22.5.
        const auto between = [factor](double from, double to) { return from + (to - from) * factor; };
        value = {between(startValue.x, endValue.x), between(startValue.y, endValue.y),
                 between(startValue.z, endValue.z), between(startValue.w, endValue.w)};
    }
    // Skipped directions are filled with what the object has at this moment, not with the start
    // value, so another tween may drive them meanwhile. This applies to gradients as well, and the
    // read is spared when nothing is skipped.
    if (skipX || skipY || skipZ) {
        const TweenValue present = what->read(*this);
        if (skipX) value.x = present.x;
        if (skipY) value.y = present.y;
        if (skipZ) value.z = present.z;
    }
    what->write(*this, value);
}
