/*
 * Registers a reader that makes a data asset from a JSON file, on top of another asset's values if
 * it names a base.
 */
#include "engine/scene/data_asset.h"

#include "engine/core/asset_library.h"
#include "engine/scene/content_reader.h"

static std::shared_ptr<Asset> readDataAsset(const std::string& file, std::string_view) {
    ContentReader reader(file);
    Json values = reader.parse();
    const auto base = values.has("base") ? AssetLibrary::load<DataAsset>(values["base"].asText()) : nullptr;
    // With a base, its class counts and "type" isn't consulted.
    const std::string name = base ? std::string(base->type().name) : values["type"].asText();
    const ClassInfo* info = ClassInfo::find(name);
    const std::shared_ptr<Record> made(info && info->make ? info->make() : nullptr);
    const auto asset = std::dynamic_pointer_cast<DataAsset>(made);
    if (!asset) reader.fail(values.line(), "there is no class \"" + name + "\" of data assets");
    // Copied before the file is read, so the file's own values win.
    if (base) FieldCopier().copy(*base, *asset);
    values.remove("base");
    // Left in, it would be reported as an unknown field.
    if (!findField(*asset, "type")) values.remove("type");
    reader.read(*asset, values);
    return asset;
}

static const bool isKnown = (AssetLibrary::add("DataAsset", {"data", {".json"}, readDataAsset}), true);
