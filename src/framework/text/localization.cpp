/*
 * Finds texts by key and switches the language they come from. LocalizationService::Language loads
 * the base table and the language's own, joins them in a new Localization, and hands that to the
 * App context after the month and unit names are renewed. LocalizedTexts::text asks the service's
 * current Localization each time, so a text fetched after a switch is in the new language. Init
 * has to come before any switch, as it supplies the contexts.
 */
#include "framework/text/localization.h"

#include "components/app.h"
#include "device/debug_console.h"
#include "engine/base/format.h"
#include "engine/core/asset_library.h"
#include "engine/platform/phone.h"
#include "framework/helpers/time_helpers.h"
#include "framework/saving/player_prefs.h"

Localization::Localization(std::shared_ptr<TextTable> base, std::shared_ptr<TextTable> language)
    : base_(std::move(base)), language_(std::move(language)) {}

std::string Localization::operator[](std::string_view key) const {
    if (language_ && language_->has(key)) return (*language_)[key];
    if (base_ && base_->has(key)) return (*base_)[key];
    return std::string(key);
}

// Lists the base table's keys alone; one that only the language's table has doesn't appear.
std::vector<std::string> Localization::Keys() const {
    std::vector<std::string> keys;
    if (!base_) return keys;
    for (const auto& [key, text] : base_->entries()) keys.push_back(key);
    return keys;
}

std::string LocalizedTexts::text(std::string_view key, Arguments arguments) {
    const Localization* current = LocalizationService::Instance().current();
    // Until the first table is in place the key itself stands in for the text, and its
    // placeholders are filled all the same.
    std::string text = current ? (*current)[key] : std::string(key);
    for (const auto& [name, value] : arguments) fillPlaceholder(text, name, value);
    return text;
}

// Two languages for those who look after the game: what key a text has, and whether there is room for a
// longer one.
static std::shared_ptr<TextTable> tableOf(const std::string& language, const TextTable* base) {
    if (language == "English") return nullptr;  // the base table speaks it
    if (language != "keys" && language != "double-length") return AssetLibrary::load<TextTable>(language);
    // A copy, so the base table keeps its own texts while these are rewritten.
    auto entries = base ? base->entries() : std::map<std::string, std::string, std::less<>>();
    // A text "Play" under the key "play_button" becomes "play_button" in the one and "Play Play"
    // in the other.
    for (auto& [key, text] : entries) text = language == "keys" ? key : text + " " + text;
    return std::make_shared<TextTable>(std::move(entries));
}

template <std::size_t Count>
static std::array<std::string, Count> namesIn(std::string_view text) {
    std::array<std::string, Count> names;
    for (std::string& name : names) {
        // When no separator is left, the end of the text stands in for it. "Jan, Feb" gives "Jan",
        // then 5 characters are dropped, and "Feb" takes the rest. Names that are lacking stay
        // empty, and surplus ones are ignored.
        const std::size_t end = std::min(text.find(", "), text.size());
        name = text.substr(0, end);
        text.remove_prefix(std::min(end + 2, text.size()));
    }
    return names;
}

// A table that can't be read is logged. The language stays as it is then; at the start, when there is none
// yet, the game goes on with what is left.
void LocalizationService::Language(const std::string& name) {
    const auto base = AssetLibrary::load<TextTable>("base"), table = tableOf(name, base.get());
    // A language without a table isn't damage: it is accepted under its name and told by the base
    // table. Damage is a table that exists but didn't load, or a base that couldn't be had.
    const bool isDamaged = !base || (!table && AssetLibrary::exists("TextTable", name));
    if (isDamaged && localization_) return;
    // Has to be in place before the names below are fetched, since they are looked up through the
    // service's current Localization.
    localization_ = std::make_shared<Localization>(base, table);
    language_ = name;
    PlayerPrefs::SetString("Oskeln.Localization.Language", name);
    monthNames(namesIn<12>(Localization::DateMonths()), namesIn<12>(Localization::DateShortMonths()));
    timeUnits(namesIn<4>(Localization::DateTimeUnits()));
    // Comes last, so whoever reacts to the new Localization finds the month and unit names already
    // changed.
    contexts_->app.ReplaceLocalization(localization_);
}

std::vector<std::string> LanguageUtil::GetAvailableLanguages() {
    const auto names = Phone::languages();
    return {names.begin(), names.end()};
}

std::vector<std::string> LanguageUtil::GetImplementedLanguages() {
    std::vector<std::string> languages = GetAvailableLanguages();
    std::erase_if(languages, [](const auto& name) { return !AssetLibrary::exists("TextTable", name); });
    languages.push_back("English");
    return languages;
}

static void stepLanguage(int step) {
    const std::vector<std::string> all = LanguageUtil::GetImplementedLanguages();
    if (all.size() < 2) return;
    LocalizationService& service = LocalizationService::Instance();
    const auto present = std::find(all.begin(), all.end(), service.Language());
    if (present == all.end()) return service.Language("base");
    const auto count = std::ptrdiff_t(all.size());
    // Adding the count keeps the remainder from going negative: with 4 languages, one step back
    // from the first is (0 - 1 + 4) % 4 = 3, the last, and one step on from the last is (3 + 1 +
    // 4) % 4 = 0.
    service.Language(all[std::size_t((present - all.begin() + step + count) % count)]);
}

LocalizationService::LocalizationService() : language_(Phone::language()) {}

void LocalizationService::Init(Contexts& contexts) {
    // Must be set before the language, which passes its result on through this pointer.
    contexts_ = &contexts;
    Language(std::string(Phone::language()));
    DebugConsole::option({"Language", "Next", [] { stepLanguage(1); }});
    DebugConsole::option({"Language", "Previous", [] { stepLanguage(-1); }});
    for (const char* name : {"base", "keys", "double-length"}) {
        // The name is captured by value; it points to a literal, which outlives the option.
        DebugConsole::option({"Language", name, [name] { LocalizationService::Instance().Language(name); }});
    }
}
