// Copies are made in two passes: first all objects and behaviours, then their fields, so that references
// inside the original can point into the copy. Hooks run when the whole copy enters the scene.

#include "engine/scene/template.h"

#include <unordered_map>

#include "engine/base/inbox.h"
#include "engine/core/asset_library.h"
#include "engine/scene/content_reader.h"
#include "engine/scene/template_builder.h"

namespace {

class TreeCopier : FieldCopier {
public:
    // The copy stands nowhere yet.
    SceneObject& copy(const SceneObject& original) {
        SceneObject& result = makeObjects(original, nullptr);
        for (const auto& [from, to] : behaviours_) FieldCopier::copy(*from, *to);
        return result;
    }

private:
    SceneObject& makeObjects(const SceneObject& original, SceneObject* parent) {
        SceneObject& copy = SceneObject::offstage(original.name());
        copies_.emplace(&original, &copy);
        copy.tag(original.tag());
        copy.layer(original.layer());
        copy.active(original.active());
        for (const Behaviour* behaviour : original.behaviours()) {
            if (behaviour->isDestroyed()) continue;
            Behaviour& copied = copy.add(behaviour->type());
            copied.enabled(behaviour->enabled());
            copies_.emplace(behaviour, &copied);
            behaviours_.emplace_back(behaviour, &copied);
        }
        if (!copy.rect()) copy.localPosition(original.localPosition());
        copy.localRotation(original.localRotation());
        copy.localScale(original.localScale());
        if (parent) copy.enter(parent);
        for (const SceneObject* child : original.children()) makeObjects(*child, &copy);
        return copy;
    }

    // References into the original lead into the copy; all others stay.
    void redirect(LifeLink& link) override {
        const auto found = copies_.find(link.object());
        if (found != copies_.end()) link = LifeLink(found->second);
    }

    std::unordered_map<const Object*, Object*> copies_;
    std::vector<std::pair<const Behaviour*, Behaviour*>> behaviours_;
};

std::shared_ptr<Asset> readTemplate(const std::string& file, std::string_view) {
    return std::make_shared<Template>(file, ContentReader(file).parse());
}
const bool areKnown = (AssetLibrary::add("Template", {"templates", {".json"}, readTemplate}),
                       AssetLibrary::add("SceneTemplate", {"scenes", {".json"}, readTemplate}), true);

// Puts a tree that stands nowhere yet at a place in the world before any hook runs.
SceneObject& enterAt(SceneObject& object, Vector3 position, Quaternion rotation, SceneObject* parent) {
    const bool isActive = object.active();
    object.active(false);
    object.enter(parent);
    object.rotation(rotation);
    object.position(position);
    object.active(isActive);
    return object;
}

}  // namespace

Template::~Template() {
    if (root_) root_->destroy();
}

SceneObject& Template::root() const {
    if (!root_) root_ = &buildTemplate(*this);
    return *root_;
}

SceneObject& Template::instantiate(SceneObject* parent) const {
    SceneObject& copy = TreeCopier().copy(root());
    copy.enter(parent);
    return copy;
}

SceneObject& Template::instantiate(Vector3 position, Quaternion rotation, SceneObject* parent) const {
    return enterAt(TreeCopier().copy(root()), position, rotation, parent);
}

SceneObject& copyOf(const SceneObject& original, SceneObject* parent) {
    SceneObject& copy = TreeCopier().copy(original);
    copy.enter(parent);
    return copy;
}

// All objects of a scene stand there before the first hook runs.
void loadScene(std::string_view name) {
    Inbox::post([name = std::string(name)] {
        const auto asset = std::dynamic_pointer_cast<Template>(AssetLibrary::load("SceneTemplate", name));
        if (!asset) return;
        SceneObject& root = TreeCopier().copy(asset->root());
        Scene& scene = World::addScene(name);
        std::vector<SceneObject*> waiting;
        for (SceneObject* object : std::vector<SceneObject*>(root.children())) {
            if (object->active()) waiting.push_back(object);
            object->active(false);
            object->parent(nullptr, false);
            World::moveToScene(*object, scene);
        }
        root.destroy();
        for (SceneObject* object : waiting) object->active(true);
    });
}
