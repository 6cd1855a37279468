// Things by the name of what they are made of.
//
//     UiHeart& heart = Assets::Instantiate<UiHeart>("HeartView", &row);
//     const auto icon = Assets::Load<Sprite>("coin");
//
// What isn't there yet is loaded on the spot; to load ahead, see engine/scene/addressables.h.
#pragma once

#include "engine/core/asset_library.h"
#include "engine/scene/template.h"

class Assets {
public:
    // None when there is no such asset, with a line in the log.
    template <class T>
    static std::shared_ptr<T> Load(std::string_view name) {
        return AssetLibrary::load<T>(name);
    }
    // A copy of that template below the parent; T is on its root. Throws when there is no such template.
    template <class T = SceneObject>
    static T& Instantiate(std::string_view name, SceneObject* parent = nullptr) {
        const auto made = std::dynamic_pointer_cast<Template>(AssetLibrary::mustLoad("Template", name));
        return TemplateOf<T>(made).instantiate(parent);
    }
    // Forgets what nobody uses.
    static void ClearCaches() { AssetLibrary::forgetUnused(); }
};
