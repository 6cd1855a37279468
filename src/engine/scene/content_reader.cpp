/*
 * Turns a content file into values. Text that can't be parsed ends in an exception from fail(),
 * while a bad field or address goes to complain() and reading continues. Both word their message
 * through placed(), as in "shop.json:12: there is no Sprite "coin"".
 */
#include "engine/scene/content_reader.h"

#include <fstream>
#include <sstream>

#include "engine/scene/addressables.h"

Json ContentReader::parse() const {
    std::ostringstream text;
    // A file that can't be opened leaves the text empty, and Json::parse() decides what becomes of
    // that.
    text << std::ifstream(file_).rdbuf();
    try {
        return Json::parse(text.str());
    } catch (const JsonError& error) {
        fail(error.line, error.problem);
    }
}

void ContentReader::fail(int line, const std::string& problem) const {
    throw std::runtime_error(placed(line, problem));
}

void ContentReader::complain(int line, const std::string& problem) const {
    logWarning("Content", placed(line, problem));
}

std::string ContentReader::placed(int line, const std::string& problem) const {
    return file_ + ":" + std::to_string(line) + ": " + problem;
}

void ContentReader::read(const FieldType& type, void* value, const Json& from) {
    FieldReader::read(type, value, from);
    // An asset reference is a custom field that only stores its address, so the address is checked
    // here, once it has been read. An empty one is allowed, and an unknown one stays in place
    // after the warning.
    if (type.kind != FieldKind::Custom || type.name != className<AssetReference>()) return;
    const auto& reference = *static_cast<const AssetReference*>(value);
    if (!reference.address().empty() && !reference.hasValidKey()) {
        complain(from.line(), "there is no asset \"" + reference.address() + "\"");
    }
}

std::shared_ptr<Asset> ContentReader::findAsset(const FieldType& type, const Json& address) {
    const std::string_view kind = type.kind == FieldKind::Template ? "Template" : type.assetKind;
    if (AssetLibrary::exists(kind, address.asText())) return AssetLibrary::load(kind, address.asText());
    complain(address.line(), "there is no " + std::string(kind) + " \"" + address.asText() + "\"");
    return nullptr;
}

void ContentReader::onUnknownMember(const Record& record, std::string_view name, const Json& value) {
    complain(value.line(), std::string(record.type().name) + " has no field \"" + std::string(name) + "\"");
}

void ContentReader::onWrongValue(const Record&, std::string_view name, const JsonError& error) {
    complain(error.line, std::string(name) + ": " + error.problem);
}
