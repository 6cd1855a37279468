/*
 * Writes the words of a template for a view that has no layout. plainLayout() sorts the
 * references, lets element() find a template for each, and then looks for a frame around them.
 * What comes out depends on which plain templates the asset library has.
 */
#include "engine/scene/plain_layout.h"

#include "engine/core/asset_library.h"
#include "engine/scene/template.h"

// Only the name is lowered, so the word must be given in small letters.
static bool mentions(std::string_view name, std::string_view word) {
    return std::search(name.begin(), name.end(), word.begin(), word.end(), [](char a, char b) {
               return std::tolower(static_cast<unsigned char>(a)) == b;
           }) != name.end();
}

// "_okButton" and "OkButtonLabel" say "Ok": the words that only name the kind of thing are left out.
static std::string spoken(std::string_view name) {
    // "OkButtonLabel" first becomes "Ok button label", then loses " label" and " button". The
    // leading space protects a first word: "_button" stays "Button".
    std::string result;
    for (const char letter : name) {
        if (letter == '_') continue;
        const bool isUpper = std::isupper(static_cast<unsigned char>(letter));
        if (isUpper && !result.empty()) result += ' ';
        result += char(result.empty() ? std::toupper(static_cast<unsigned char>(letter))
                                      : std::tolower(static_cast<unsigned char>(letter)));
    }
    for (const std::string_view kind : {" label", " text", " button"}) {
        if (const std::size_t at = result.find(kind); at != std::string::npos) result.erase(at, kind.size());
    }
    return result;
}

// An element with a special role may have a template of its own: plain/TitleTextBox,
// plain/FurtherPressButton.
static Json element(const Field& reference, const std::string& role) {
    const std::string name(reference.type->name);
    // Without a role both addresses are the same, and the second try changes nothing.
    for (const std::string& address : {"plain/" + role + name, "plain/" + name}) {
        if (!AssetLibrary::exists("Template", address)) continue;
        Json words = Json::object({{"use", address}});
        const auto asset = AssetLibrary::load<Template>(address);
        if (asset && asset->words()["words"].has("text")) words.set("text", spoken(reference.name));
        return words;
    }
    // No template fits: a fixed rectangle, with the class itself only if it can be made.
    Json words = Json::object({{"rect", "center 700x100"}});
    const ClassInfo* info = ClassInfo::find(name);
    if (info && info->make) words.set(name, Json::object());
    return words;
}

Json plainLayout(const Behaviour& view, std::vector<const Field*> references) {
    enum { Title, Content, Button };
    const auto rank = [](const Field* field) {
        // The field's name is tested first, so a button called "titleButton" counts as a title.
        return mentions(field->name, "title")          ? Title
               : mentions(field->type->name, "button") ? Button
                                                       : Content;
    };
    // Stable, so that references of equal rank keep the order they were given in.
    std::stable_sort(references.begin(), references.end(),
                     [&](const Field* a, const Field* b) { return rank(a) < rank(b); });
    Json children = Json::object();
    int last = Title;
    for (const Field* each : references) {
        const int now = rank(each);
        // Three buttons in a row get the roles "", "Further" and "Further".
        const bool isFurther = now == Button && last == Button;  // one strong button a screen
        children.set(each->name, element(*each, now == Title ? "Title" : isFurther ? "Further" : ""));
        last = now;
    }

    Json result = Json::object({{"children", std::move(children)}});
    std::string_view name = view.type().name;
    // Climbs from the view's class to its bases until one has a template. An unknown class ends
    // the search, and the result then has no "base".
    while (!name.empty() && !AssetLibrary::exists("Template", "plain/" + std::string(name))) {
        const ClassInfo* info = ClassInfo::find(name);
        name = info ? info->baseName : "";
    }
    if (!name.empty()) result.set("base", "plain/" + std::string(name));
    return result;
}
