// Loads everything under content/ and names what is wrong with it, with file and line: content_check FOLDER
//
// Whoever reads content logs what it can't use, so the check only has to read all of it and to listen.

#include <cstdio>
#include <filesystem>
#include <set>

#include "engine/core/asset_library.h"
#include "engine/scene/behaviour.h"
#include "engine/scene/checked_content.h"
#include "engine/scene/template.h"

// Templates are put together when they are first needed, so only here it shows whether those that a field
// names carry what it is for.
static void checkTemplates(const Record& record, const std::string& where);

static void checkTemplates(const FieldType& type, const void* value, const std::string& where) {
    if (type.kind == FieldKind::Template) {
        const SceneObject* root = static_cast<const TemplateOf<SceneObject>*>(value)->get();
        if (!root || type.fits(root)) return;
        const auto& behaviours = root->behaviours();
        if (std::any_of(behaviours.begin(), behaviours.end(), type.fits)) return;
        logWarning("Content", where + ": \"" + root->name() + "\" is no " + std::string(type.name));
    } else if (type.container) {
        type.container->each(
            value, [&](const void*, const void* item) { checkTemplates(*type.element, item, where); });
    } else if (type.kind == FieldKind::Record || type.kind == FieldKind::Shared) {
        if (const Record* record = type.record(const_cast<void*>(value))) checkTemplates(*record, where);
    }
}

static void checkTemplates(const Record& record, const std::string& where) {
    if (const auto* checked = dynamic_cast<const CheckedContent*>(&record)) {
        for (const std::string& fault : checked->faults()) logWarning("Content", where + ": " + fault);
    }
    for (const Field& field : fieldsOf(record)) {
        checkTemplates(*field.type, field.in(record), where + "." + std::string(field.name));
    }
}

static void checkTree(const SceneObject& object, const std::string& file) {
    for (const Behaviour* behaviour : object.behaviours()) {
        checkTemplates(*behaviour, file + ": " + std::string(behaviour->type().name));
    }
    for (const SceneObject* child : object.children()) checkTree(*child, file);
}

int main(int count, char** arguments) {
    if (count != 2 || !std::filesystem::is_directory(arguments[1])) {
        std::fputs("content_check FOLDER\n", stderr);
        return 2;
    }
    AssetLibrary::contentFolder(arguments[1]);
    std::set<std::string> faults;  // a template's own fault shows wherever it is used
    addLogSink([&](LogLevel level, std::string_view, std::string_view text) {
        if (level >= LogLevel::Warning) faults.emplace(text);
    });

    std::size_t assets = 0;
    for (const std::string& kind : AssetLibrary::kinds()) {
        std::map<std::string, std::string> names;
        for (const std::string& address : AssetLibrary::addresses(kind)) {
            ++assets;
            const auto asset = AssetLibrary::load(kind, address);
            if (!asset) continue;
            const auto [other, isNew] = names.emplace(asset->name(), address);
            // Drawings of different sets share names, and are told apart by their folders.
            if (!isNew && kind != "Sprite")
                logWarning("Content",
                           kind + "s \"" + other->second + "\" and \"" + address + "\" bear one name");
            if (const auto* tree = dynamic_cast<const Template*>(asset.get()))
                checkTree(tree->root(), tree->file());
            else
                checkTemplates(*asset, kind + " \"" + address + "\"");
        }
    }
    std::printf("%zu assets, %zu faults\n", assets, faults.size());
    return faults.empty() ? 0 : 1;
}
