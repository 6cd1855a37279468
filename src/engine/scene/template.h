// Templates: trees of scene objects that are written as content and copied into the scene.
//
// A template is one file, content/templates/**/NAME.json, addressed by its name in whatever folder it lies.
// It describes its root object; an object is written so:
//
//     {
//         "NoAdsPopupView": {"Price": 299},                  // a behaviour with its values
//         "rect": "center 860x1100",                         // or "at": [0, 1, 0], "turn": [0, 90, 0]
//         "children": {                                      // by name, in draw order
//             "Title":    {"TextBox": {"text": "No ads!"}, "rect": "top 100%x120 0,-60"},
//             "OkButton": {"use": "GoButton", "text": "Buy", "rect": "bottom 420x140 0,60"},
//             "Glow":     {"Picture": {"sprite": "rays"}, "active": false}
//         }
//     }
//
// A capital begins a behaviour's class ("enabled": false switches it off); these words are the notation's
// own, and any other is a field of one of the object's behaviours:
//
//   rect      "WHERE WIDTHxHEIGHT X,Y". WHERE is center (unless told otherwise), top, bottom, left, right,
//             top-left …: that edge or corner stands at the same one of the parent, moved by X,Y; y points
//             up. A size is in units, in percent of the parent, or both: "100%-80x120". "fill" is the whole
//             parent, "fill 40" leaves a margin. What isn't said stays as "use" or "base" brought it. The
//             object turns and grows about its middle, or about an edge with "pivot-top".
//             Where one object has a rectangle, all have one; those that name none fill their parent.
//   at, turn, scale    the place in the parent's space, Euler degrees, one factor or three
//   active, layer, tag, children
//   use       places another template here. What stands beside it changes the copy: a class must be there
//             already, children join those that came along.
//   base      the same for a template's root: this template extends that one.
//   set       changes what came with use or base, by path: "Panel/Title": {an object's words} or
//             "Panel/Title.text": the value of one word. A path may skip levels.
//   add       new behaviours on an object that came with use or base: "Glow", ["Glow", "CanvasGroup"] or
//             {"Glow": {"Strength": 2}}
//   words     gives a template words of its own, each a path as in "set": "words": {"text": "Label.text"}.
//             Whoever uses it says "text": "Buy" beside "use".
//
// References. A written one is a path from the root of the file in which it stands ("" is the root); the
// field's type picks the behaviour; null is none. An unwritten one finds the descendant that bears the
// field's name ("OkButton", "ok_button" and "Ok Button" are the same), not looking into what "use" placed;
// failing that, a fitting behaviour on its own object. A field of type RefOrNone stays empty then. An
// unwritten list takes the fitting children of the descendant that bears its name, or else all fitting
// descendants in order.
//
// A template that places nothing itself gets a plain, tidy layout made from the references of its behaviours:
// {"NoAdsPopupView": {}} is a whole screen. What stands for each class lies in templates/plain/.
#pragma once

#include <memory>
#include <string>

#include "engine/base/json.h"
#include "engine/core/asset.h"
#include "engine/scene/scene_object.h"

// What templates call the layers, written as enumNames() tells them. The game has one of these.
struct LayerNames {
    explicit LayerNames(const char* names);
};

class Template final : public Asset {
public:
    Template(std::string file, Json words) : file_(std::move(file)), words_(std::move(words)) {}
    ~Template() override;

    // A copy under the parent, placed there as the template says, or at a place in the world. It bears the
    // template's name. Its created and enabled hooks have run when this returns.
    SceneObject& instantiate(SceneObject* parent = nullptr) const;
    SceneObject& instantiate(Vector3 position, Quaternion rotation, SceneObject* parent = nullptr) const;

    // The tree that is copied, for reading values off it. It is never in the scene and runs no hook. It is
    // put together when it is first asked for; what is wrong with the file is logged then and left out.
    SceneObject& root() const;
    template <class T>
    T* get() const {
        return root().get<T>();
    }

    // As it is written.
    const std::string& file() const { return file_; }
    const Json& words() const { return words_; }

private:
    const std::string file_;
    const Json words_;
    mutable SceneObject* root_ = nullptr;
};

// Copies a living object with all below it, as far as field lists tell, and puts the copy under the parent.
SceneObject& copyOf(const SceneObject& original, SceneObject* parent);
template <class T>
T& copyOf(const T& original, SceneObject* parent) {
    return *copyOf(original.object(), parent).template get<T>();
}

// Scenes are written the same way, in content/scenes/; the children of the root are the scene's own objects.
// Loading adds one to those that are there, at the beginning of the next frame.
void loadScene(std::string_view name);

// A template that gives a T: a field of a view or a configuration, written as the template's name. T is a
// behaviour or an interface on the template's root, or SceneObject.
template <class T>
class TemplateOf {
public:
    TemplateOf() = default;
    TemplateOf(std::shared_ptr<Template> asset) : asset_(std::move(asset)) {}

    explicit operator bool() const { return asset_ != nullptr; }
    bool operator==(const TemplateOf&) const = default;
    const std::shared_ptr<Template>& asset() const { return asset_; }

    T& instantiate(SceneObject* parent = nullptr) const { return in(present().instantiate(parent)); }
    T& instantiate(Vector3 position, Quaternion rotation, SceneObject* parent = nullptr) const {
        return in(present().instantiate(position, rotation, parent));
    }
    // The written one, for reading: no hook has run on it.
    T* get() const { return asset_ ? &in(asset_->root()) : nullptr; }
    T* operator->() const { return &in(present().root()); }

    bool assign(const std::shared_ptr<Record>& asset) {
        asset_ = std::dynamic_pointer_cast<Template>(asset);
        return !asset || asset_;
    }

private:
    const Template& present() const {
        if (!asset_) throw MissingObject(className<TemplateOf>());
        return *asset_;
    }
    static T& in(SceneObject& root) {
        if constexpr (std::is_same_v<T, SceneObject>) {
            return root;
        } else {
            if (T* found = root.get<T>()) return *found;
            throw MissingObject(className<T>());
        }
    }

    std::shared_ptr<Template> asset_;
};
