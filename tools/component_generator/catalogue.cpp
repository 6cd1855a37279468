/*
 * Reads two plain word lists, one of a context's components and one of the types they hold, into
 * the structures of the header. Both go through eachLine, which names the file and line of a
 * mistake. readCatalogue first parses and names the components line by line. When all are known,
 * it adds the listener components, then orders the events and the cleanup. Those last steps must
 * stay in that order, since events and cleanup keep pointers to components and addListeners
 * replaces the whole vector.
 */
#include "catalogue.h"

#include <algorithm>
#include <fstream>
#include <functional>
#include <sstream>
#include <stdexcept>

namespace {

using std::string;

// Calls `read` with each line that says something; what it throws gets the file and line in front.
void eachLine(const std::filesystem::path& file,
              const std::function<void(const string& first, std::istream& rest)>& read) {
    std::ifstream text(file);
    if (!text) throw std::runtime_error(file.string() + ": can't be read");
    string line;
    for (int number = 1; std::getline(text, line); ++number) {
        std::istringstream words(line);
        string first;
        if (!(words >> first) || first[0] == '#') continue;
        try {
            read(first, words);
        } catch (const std::exception& error) {
            throw std::runtime_error(file.string() + ":" + std::to_string(number) + ": " + error.what());
        }
    }
}

string lower(string text) {
    // Taking the character as unsigned matters: std::tolower is undefined for negative values
    // other than EOF.
    std::ranges::transform(text, text.begin(), [](unsigned char c) { return char(std::tolower(c)); });
    return text;
}

// "one(Value)" with "one" gives "Value".
string argument(const string& option, const string& name) {
    return option.substr(name.size() + 1, option.size() - name.size() - 2);
}

// The first sign decides, so a negative priority does no harm: "any-@-5" is a removal with
// priority -5. Without an @ the priority is 0. The caller has made sure of the sign; component,
// name and callback are filled in later.
ComponentEvent readEvent(const string& option) {
    const std::size_t sign = option.find_first_of("+-");
    const std::size_t at = option.find('@');
    return {.component = nullptr,
            .isAny = option.starts_with("any"),
            .isRemoved = option[sign] == '-',
            .priority = at == string::npos ? 0 : std::stoi(option.substr(at + 1)),
            .name = {},
            .callback = {}};
}

void readOption(Component& component, const string& option) {
    if (option == "unique")
        component.isUnique = true;
    else if (option == "shared")
        component.isShared = true;
    else if (option == "remove")
        component.cleanup = Cleanup::Remove;
    else if (option == "destroy")
        component.cleanup = Cleanup::Destroy;
    else if (option.starts_with("self+") || option.starts_with("self-") || option.starts_with("any+") ||
             option.starts_with("any-"))
        component.events.push_back(readEvent(option));
    else if (option.starts_with("one(") || option.starts_with("set(")) {
        // "one" serves for "set" too, as only the length of the name counts. The key must be among
        // the fields read so far, so the option has to stand after its field.
        component.key = argument(option, "one");
        component.isKeyUnique = option.starts_with("one");
        if (std::ranges::find(component.fields, component.key, &ComponentField::name) ==
            component.fields.end())
            throw std::runtime_error("no field " + component.key);
    } else if (option.starts_with("class="))
        component.className = option.substr(6);
    else
        throw std::runtime_error("unknown option " + option);
}

Component readComponent(int index, std::istream& words) {
    Component component;
    component.index = index;
    words >> component.name;
    component.className = component.name + "Component";
    for (string word; words >> word;) {
        // The first colon splits a field, so "Value:a::b" is the field Value of type a::b. The
        // flag forms are tested before that, as "flag:has" contains a colon too; for a component
        // Key it gives hasKey.
        const std::size_t colon = word.find(':');
        if (word == "flag")
            component.flag = "is" + component.name;
        else if (word.starts_with("flag:"))
            component.flag = word.substr(5) + component.name;
        else if (colon != string::npos)
            component.fields.push_back({word.substr(0, colon), word.substr(colon + 1)});
        else
            readOption(component, word);
    }
    // True when both are empty or both are filled: a component has either fields or a flag.
    if (component.flag.empty() == component.fields.empty())
        throw std::runtime_error(component.name + " needs fields or the word flag");
    return component;
}

// The words Any and the context's name stand between the namespace of the component's class and its own name.
void nameEvents(Component& component, const string& context) {
    // Without a dot rfind gives npos, and adding 1 makes it 0, so the space is empty. With class
    // Audio.MutedComponent and name AudioMuted, an any-removed event becomes AudioAnyMutedRemoved;
    // if the component is shared, the context's name goes in front, but not in the callback.
    string space = component.className.substr(0, component.className.rfind('.') + 1);
    std::erase(space, '.');
    const string name = component.name.substr(space.size());
    for (ComponentEvent& event : component.events) {
        const string base = space + (event.isAny ? "Any" : "") + name + (event.isRemoved ? "Removed" : "");
        event.name = (component.isShared ? context : "") + base;
        event.callback = "On" + base;
    }
}

// The components that hold listeners fill the indices that are left: first those below `settled`, sorted by
// name.
void addListeners(Catalogue& catalogue, std::size_t settled) {
    std::vector<string> names, newNames;
    std::size_t found = 0;  // of the settled ones
    // The settled indices must be filled exactly by settled components and one listener for each
    // of their events: three components with two events need `settled` to be 5.
    for (const Component& component : catalogue.components) {
        const bool isSettled = std::size_t(component.index) < settled;
        found += isSettled ? 1 + component.events.size() : 0;
        for (const ComponentEvent& event : component.events)
            (isSettled ? names : newNames).push_back(event.name);
    }
    if (found != settled)
        throw std::runtime_error(catalogue.context + " has " + std::to_string(found) + " components, not " +
                                 std::to_string(settled));
    // The suffix is part of the sort key because it changes the order: with it ScoreBoard comes
    // before Score, since b sorts before l. Listeners of newer components follow unsorted, so the
    // settled indices don't move.
    std::ranges::sort(names, {}, [](const string& name) { return lower(name + "ListenerComponent"); });
    names.insert(names.end(), newNames.begin(), newNames.end());

    const std::size_t total = catalogue.components.size() + names.size();
    std::vector<Component> all(total);
    for (Component& component : catalogue.components) {
        if (std::size_t(component.index) >= total)
            throw std::runtime_error(component.name + " leaves indices free before it");
        Component& place = all[std::size_t(component.index)];
        if (!place.name.empty()) throw std::runtime_error(component.name + " has the index of " + place.name);
        place = std::move(component);
    }
    auto name = names.begin();
    // An empty name marks a free place. The components have distinct indices below `total`, so as
    // many places are free as there are names, and `name` can't run past the end.
    for (std::size_t i = 0; i < total; ++i) {
        if (!all[i].name.empty()) continue;
        all[i].index = int(i);
        all[i].name = *name++ + "Listener";
        all[i].className = all[i].name + "Component";
        all[i].isListener = true;
    }
    catalogue.components = std::move(all);
}

void orderEvents(Catalogue& catalogue) {
    for (Component& component : catalogue.components) {
        for (ComponentEvent& event : component.events) {
            // Set before the event is copied into the catalogue, so that the copy carries the
            // pointer which the sort below uses.
            event.component = &component;
            catalogue.events.push_back(event);
        }
    }
    // Priority comes first, then the component's name without regard to case. Events of one
    // component with equal priority keep the order of their line.
    std::ranges::stable_sort(catalogue.events, {}, [](const ComponentEvent& event) {
        return std::pair(event.priority, lower(event.component->name));
    });
}

void orderCleanup(Catalogue& catalogue, const std::vector<string>& order) {
    for (const string& name : order) {
        const auto found = std::ranges::find(catalogue.components, name, &Component::name);
        if (found == catalogue.components.end() || found->cleanup == Cleanup::None)
            throw std::runtime_error("cleanup names " + name + ", which stays");
        catalogue.cleanup.push_back(&*found);
    }
    // The loop above refuses names that are unknown or have no cleanup; this one finds those that
    // were left out or named twice.
    for (const Component& component : catalogue.components)
        if (component.cleanup != Cleanup::None && std::ranges::count(catalogue.cleanup, &component) != 1)
            throw std::runtime_error("cleanup must name " + component.name + " once");
}

}  // namespace

Catalogue readCatalogue(const std::filesystem::path& file) {
    Catalogue catalogue;
    std::size_t settled = 0;
    std::vector<string> cleanup;
    eachLine(file, [&](const string& first, std::istream& words) {
        if (first == "context") {
            // This line has to come before shared components with events, as nameEvents uses the
            // context's name while their lines are read.
            words >> catalogue.context >> settled;
        } else if (first == "cleanup") {
            for (string name; words >> name;) cleanup.push_back(name);
        } else {
            // std::stoi alone would take "12x" as 12 and accept a sign.
            if (first.find_first_not_of("0123456789") != string::npos)
                throw std::runtime_error(first + " is no index");
            Component component = readComponent(std::stoi(first), words);
            nameEvents(component, catalogue.context);
            catalogue.components.push_back(std::move(component));
        }
    });
    // These checks concern the catalogue as a whole, so their errors get the file's name but no
    // line.
    try {
        addListeners(catalogue, settled);
        orderEvents(catalogue);
        orderCleanup(catalogue, cleanup);
    } catch (const std::exception& error) {
        throw std::runtime_error(file.string() + ": " + error.what());
    }
    // Returned without copying the components, so the pointers in events and cleanup stay good; in
    // a copy they would still point into the old vector.
    return catalogue;
}

Types readTypes(const std::filesystem::path& file) {
    static const std::map<string, HeldType::Kind> kinds = {{"number", HeldType::Number},
                                                           {"enum", HeldType::Enum},
                                                           {"value", HeldType::Value},
                                                           {"class", HeldType::Class},
                                                           {"scene", HeldType::Scene}};
    Types types;
    string space;
    eachLine(file, [&](const string& first, std::istream& words) {
        string word;
        if (first == "in") {
            words >> space;
            return;
        }
        if (first == "member") {
            words >> word;
            string declaration;
            std::getline(words >> std::ws, declaration);
            types.members[word].push_back(declaration);
            return;
        }
        const auto kind = kinds.find(first);
        if (kind == kinds.end()) throw std::runtime_error("unknown kind " + first);
        std::vector<HeldType*> line;
        while (words >> word) {
            // A header applies to the types that stand before it on the same line, not to those
            // after it.
            if (word[0] == '"') {
                types.headers.insert(word);
                for (HeldType* type : line) type->isDeclaredHere = false;
                continue;
            }
            // After "in game", the word Ui.Score is kept under that whole name and spelled
            // ::game::Score. Score=std::int32_t is kept as Score and spelled as given, without the
            // namespace.
            const std::size_t equals = word.find('=');
            const string name = word.substr(0, word.find_first_of("=<"));
            const string own = name.substr(name.find('.') + 1);
            const string full = space.empty() ? "::" + own : "::" + space + "::" + own;
            const string spelling = equals == string::npos ? full : word.substr(equals + 1);
            const HeldType type = {kind->second, spelling, space, word.ends_with("<>"),
                                   equals == string::npos};
            // try_emplace leaves an existing entry as it is, so a second telling is refused, not
            // merged.
            const auto [place, isNew] = types.types.try_emplace(name, type);
            if (!isNew) throw std::runtime_error(name + " is told twice");
            line.push_back(&place->second);
        }
    });
    return types;
}
