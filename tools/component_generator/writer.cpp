// Each generated file stands here as the text that it will be. A word after a dollar sign is a blank; what
// fills the blanks of a context, a component and an event is told once, before the files.
#include "writer.h"

#include <algorithm>
#include <cctype>
#include <fstream>
#include <sstream>
#include <stdexcept>
#include <string_view>

namespace {

using std::string;
using Words = std::map<string, string, std::greater<>>;  // the longer of two that begin alike comes first

// Copies the text up to each dollar sign, then puts in the value of the known word that follows.
// The value goes straight to the result and isn't searched again, so finished pieces can be blanks
// of a larger text.
string fill(std::string_view text, const Words& words) {
    string filled;
    for (std::size_t dollar; (dollar = text.find('$')) != text.npos;) {
        filled += text.substr(0, dollar);
        text.remove_prefix(dollar + 1);
        // Because of the order of Words the longest match wins: $EntityIndex takes EntityIndex
        // before Entity. The other side of this is that a longer word that is missing goes
        // unnoticed where a shorter one fits: without EntityIndex, the same blank would become the
        // entity's name followed by Index. Only a blank that nothing begins to fit throws.
        const auto word =
            std::ranges::find_if(words, [&](auto& known) { return text.starts_with(known.first); });
        if (word == words.end()) throw std::logic_error("nothing fills $" + string(text.substr(0, 20)));
        filled += word->second;
        text.remove_prefix(word->first.size());
    }
    return filled.append(text);
}

string lowerFirst(string name) {
    // An empty name comes through unchanged: name[0] is then the terminating null, which tolower
    // leaves as it is.
    name[0] = char(std::tolower(name[0]));
    return name;
}

string upperFirst(string name) {
    name[0] = char(std::toupper(name[0]));
    return name;
}

// TapToBuild becomes tap_to_build.
string fileName(const string& context) {
    string name;
    for (const char c : context) {
        // Every capital but the first letter starts a new word, also within a run of them: UIShop
        // would become u_i_shop.
        if (std::isupper(c) && !name.empty()) name += '_';
        name += char(std::tolower(c));
    }
    return name;
}

// Turns the catalogues into source text. The methods for the single files only build strings and
// throw when something doesn't fit; write and save alone touch the disk. Each text comes from the
// same steps: take the words of a context, component or event, fill small pieces with them, then
// fill the frame of the file with the pieces.
class Writer {
public:
    // Catalogues and types are kept by reference, so they must outlive the writer. The folder is
    // its own.
    Writer(const std::vector<Catalogue>& catalogues, const Types& types, std::filesystem::path folder)
        : catalogues_(catalogues), types_(types), folder_(std::move(folder)) {}

    // Files are saved one by one as their text is ready, so an exception leaves those before it on
    // disk. The shared header comes ahead of the contexts because it also checks that their
    // components agree; a clash stops the run before any context's file is written. Files of a
    // context that is gone aren't deleted.
    void write() const {
        std::filesystem::create_directories(folder_);
        save("types.h", typesHeader());
        save("shared.h", sharedHeader());
        save("features.h", featuresHeader());
        for (const Catalogue& catalogue : catalogues_) {
            const string name = fileName(catalogue.context);
            save(name + ".h", contextHeader(catalogue));
            save(name + "_listeners.h", listenersHeader(catalogue));
            save(name + "_entity.cpp", entitySource(catalogue));
            save(name + "_context.cpp", contextSource(catalogue));
            save(name + "_systems.cpp", systemsSource(catalogue));
        }
    }

private:
    // An unchanged file keeps its date, so nothing that includes it is built again.
    void save(const string& name, const string& text) const {
        // A file that doesn't exist yet leaves this stream empty. No generated text is empty, so
        // the two differ and the file is written.
        std::ostringstream before;
        before << std::ifstream(folder_ / name).rdbuf();
        if (before.str() != text) std::ofstream(folder_ / name) << text;
    }

    string typesHeader() const;
    string sharedHeader() const;
    string featuresHeader() const;
    string contextHeader(const Catalogue& catalogue) const;
    string listenersHeader(const Catalogue& catalogue) const;
    string entitySource(const Catalogue& catalogue) const;
    string contextSource(const Catalogue& catalogue) const;
    string systemsSource(const Catalogue& catalogue) const;

    // Both take a type as the catalogue writes it: spell gives the form in which a record holds
    // it, pass the form in which a function takes it.
    string spell(const string& type) const;
    string pass(const string& type) const;
    bool isEntity(const string& type) const;
    // The three build on each other: the words of a component contain those of its context, and
    // the words of an event contain those of its component.
    Words words(const Catalogue& catalogue) const;
    Words words(const Catalogue& catalogue, const Component& component) const;
    Words words(const Catalogue& catalogue, const ComponentEvent& event) const;
    string record(const Component& component) const;
    string members(const string& className) const;

    // Needed as a whole even for a single context's files, since a field may hold an entity of any
    // context.
    const std::vector<Catalogue>& catalogues_;
    const Types& types_;
    const std::filesystem::path folder_;
};

// --- types ---

bool Writer::isEntity(const string& type) const {
    // With a context Game, GameEntity is an entity type. No entry in types.txt is needed for it.
    return std::ranges::any_of(catalogues_,
                               [&](const Catalogue& it) { return it.context + "Entity" == type; });
}

// "map<GemType,int>" becomes "std::shared_ptr<std::map<::GemType, std::int32_t>>".
string Writer::spell(const string& type) const {
    // Without a bracket, open is npos and the name is the whole type. Arguments are spelled by the
    // same function, so list<list<int>> works, but they are split at every comma: an argument
    // can't have a comma of its own.
    const std::size_t open = type.find('<');
    const string name = type.substr(0, open);
    string arguments;
    if (open != string::npos) {
        // Leaves out the opening bracket and the last one. For map<GemType,int>, 16 characters
        // with the bracket at 3, that takes 16 - 3 - 2 = 11 characters: GemType,int.
        std::istringstream parts(type.substr(open + 1, type.size() - open - 2));
        for (string part; std::getline(parts, part, ',');)
            arguments += (arguments.empty() ? "" : ", ") + spell(part);
    }
    // Containers are held by shared_ptr, so a copy of a record shares its container with the
    // original.
    if (name == "list") return "std::shared_ptr<std::vector<" + arguments + ">>";
    if (name == "set") return "std::shared_ptr<std::unordered_set<" + arguments + ">>";
    if (name == "map") return "std::shared_ptr<std::map<" + arguments + ">>";
    // A plain pointer: a record that names an entity doesn't own it.
    if (isEntity(name)) return "::" + name + "*";

    const auto found = types_.types.find(name);
    if (found == types_.types.end()) throw std::runtime_error("types.txt doesn't tell of " + name);
    const HeldType& held = found->second;
    const string spelling = held.spelling + (held.isTemplate ? "<" + arguments + ">" : "");
    // Behind a shared_ptr a class may stay incomplete, so a declaration in types.h is enough for
    // it. Numbers, enumerations and values are held directly and fall through to the bare
    // spelling.
    if (held.kind == HeldType::Class) return "std::shared_ptr<" + spelling + ">";
    if (held.kind == HeldType::Scene) return "Ref<" + spelling + ">";
    return spelling;
}

// As a parameter: numbers, enumerations and entities by value, everything else by reference.
string Writer::pass(const string& type) const {
    // The comparison relies on Number and Enum standing first in HeldType::Kind; a kind put before
    // them would be passed by value too. Containers and types with arguments aren't found under
    // their full text and so go by reference.
    const auto found = types_.types.find(type);
    const bool isSmall = found != types_.types.end() && found->second.kind <= HeldType::Enum;
    return isSmall || isEntity(type) ? spell(type) : "const " + spell(type) + "&";
}

// --- what fills the blanks ---

Words Writer::words(const Catalogue& catalogue) const {
    // These are in every set of words. For a context Game, contexts becomes contexts.game, the
    // member through which the system lists reach it.
    const string& name = catalogue.context;
    return {{"Title", name},
            {"Entity", name + "Entity"},
            {"Context", name + "Context"},
            {"Matcher", name + "Matcher"},
            {"Lookup", name + "ComponentsLookup"},
            {"contexts", "contexts." + lowerFirst(name)},
            {"file", fileName(name)}};
}

// The three lists grow side by side. A field Moves of type int adds a parameter newMoves, an
// argument newMoves and the line record.Moves = newMoves; and a flag leaves all three empty.
Words Writer::words(const Catalogue& catalogue, const Component& component) const {
    string parameters, arguments, assignments;
    for (const ComponentField& field : component.fields) {
        const string name = "new" + upperFirst(field.name);
        const string comma = parameters.empty() ? "" : ", ";
        parameters += comma + pass(field.type) + " " + name;
        arguments += comma + name;
        // Each line brings its indent and line break, which is why the text after $assignments
        // goes on in the same line of the template.
        assignments += "    record." + field.name + " = " + name + ";\n";
    }
    Words words = this->words(catalogue);
    // The record of a listener component is chosen before the fields are looked at, as one without
    // fields would otherwise pass for a flag.
    words.insert({{"Name", component.name},
                  {"name", lowerFirst(component.name)},
                  {"Class", component.className},
                  {"Index", catalogue.context + "ComponentsLookup::" + component.name},
                  {"Record", component.isListener       ? "ListenerComponent"
                             : component.fields.empty() ? "FlagComponent"
                                                        : component.name + "Component"},
                  {"flag", component.flag},
                  {"parameters", parameters},
                  {"arguments", arguments},
                  {"assignments", assignments}});

    // The words of an index exist only for a component with a key, so the pieces that use them may
    // be filled only for such a component. A key of one entity is looked up with GetEntity and
    // gives a pointer; a key of several uses GetEntities and gives a snapshot.
    const auto key = std::ranges::find(component.fields, component.key, &ComponentField::name);
    if (key != component.fields.end()) {
        words.insert({{"Key", spell(key->type)},
                      {"Field", key->name},
                      {"EntityIndex", component.isKeyUnique ? "PrimaryEntityIndex" : "EntityIndex"},
                      {"GetEntity", component.isKeyUnique ? "GetEntity" : "GetEntities"},
                      {"Found", component.isKeyUnique ? words["Entity"] + "*"
                                                      : "EntitySnapshot<" + words["Entity"] + ">"},
                      {"passedKey", pass(key->type) + " " + key->name}});
    }
    return words;
}

// Parameters here follow the entity in the callback, so each begins with a comma, the first one
// too. Moves and Time give ", now.Moves, now.Time" as values. A removed event has neither, as
// there is no record left to read.
Words Writer::words(const Catalogue& catalogue, const ComponentEvent& event) const {
    string parameters, values;
    if (!event.isRemoved) {
        for (const ComponentField& field : event.component->fields) {
            parameters += ", " + pass(field.type) + " " + lowerFirst(field.name);
            values += ", now." + field.name;
        }
    }
    Words words = this->words(catalogue, *event.component);
    words.insert({{"Event", event.name},
                  {"OnEvent", event.callback},
                  {"isAny", event.isAny ? "true" : "false"},
                  {"isRemoved", event.isRemoved ? "true" : "false"},
                  {"values", values}});
    // Assigned, not inserted: the component's words already have parameters, those of its setters,
    // and insert would keep them.
    words["parameters"] = parameters;
    return words;
}

// A flag has no struct of its own; all flags use FlagComponent. A single field named Value makes
// the record a ValueComponent, which has to provide the Value that the generated setters assign.
// Under any other name, or with more fields, the struct is written out, each field initialized
// with {}.
string Writer::record(const Component& component) const {
    if (component.fields.empty()) return "";
    const string name = component.name + "Component";
    const ComponentField& first = component.fields.front();
    if (component.fields.size() == 1 && first.name == "Value")
        return "\nstruct " + name + " : ValueComponent<" + spell(first.type) + "> {" + members(name) + "};\n";
    string text = "\nstruct " + name + " : IComponent {\n";
    for (const ComponentField& field : component.fields)
        text += "    " + spell(field.type) + " " + field.name + "{};\n";
    return text + members(name) + "};\n";
}

// Looks up the handwritten declarations for a record, an entity or a context by its class name; a
// class without any gets an empty string.
string Writer::members(const string& className) const {
    string text;
    const auto found = types_.members.find(className);
    if (found != types_.members.end())
        for (const string& declaration : found->second) text += "\n    " + declaration + "\n";
    return text;
}

// --- types.h: all that records mention, and as little of it as possible ---

string Writer::typesHeader() const {
    string text = R"(#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <unordered_set>
#include <vector>

#include "engine/core/object.h"
)";
    // The header's text brings its own quotes or angle brackets.
    for (const string& header : types_.headers) text += "#include " + header + "\n";
    text +=
        "\n// Whether these are classes or structs is their own business.\n"
        "#pragma clang diagnostic ignored \"-Wmismatched-tags\"\n";
    for (const auto& [name, type] : types_.types) {
        if (!type.isDeclaredHere) continue;
        // Only the part after the first dot is declared: A.B gives B. Without a dot, npos + 1
        // wraps around to 0 and the whole name stays.
        const std::size_t dot = name.find('.');
        // An enumeration needs its underlying type here, so that records can hold it by value
        // before its definition is seen; the definition must name the same type. A template
        // declared this way has exactly one type parameter.
        const string declaration = type.kind == HeldType::Enum ? "enum class $name : std::int32_t;"
                                   : type.isTemplate           ? "template <class> class $name;"
                                                               : "class $name;";
        text += fill(type.space.empty() ? declaration : "namespace $space { " + declaration + " }",
                     {{"space", type.space}, {"name", name.substr(dot + 1)}}) +
                "\n";
    }
    // All entities and contexts are declared, not just those of one file, so that records can
    // point across contexts in either direction.
    for (const Catalogue& catalogue : catalogues_)
        text += fill("class $Entity;\nclass $Context;\n", words(catalogue));
    return text;
}

// --- shared.h: records of several contexts, and the way to them for those who don't know the context ---

const char* const SharedFlag = R"(
class I$NameEntity {
public:
    virtual bool $flag() const = 0;
    virtual void $flag(bool value) = 0;

protected:
    ~I$NameEntity() = default;
};
)";

// The entity class implements these without the word override, so the signatures must match those
// in EntityData exactly; otherwise the entity stays abstract. The text must not use words of the
// context either, since sharedHeader compares it between contexts.
const char* const SharedData = R"(
class I$NameEntity {
public:
    virtual $Record& $name() const = 0;
    virtual bool has$Name() const = 0;
    virtual void Add$Name($parameters) = 0;
    virtual void Replace$Name($parameters) = 0;
    virtual void Remove$Name() = 0;

protected:
    ~I$NameEntity() = default;
};
)";

// Writes each shared component once, at its first context, and compares the later ones with it.
// Records are global structs, so a name that returns must be marked as shared and give the same
// text: same fields, types and flag prefix. Index and uniqueness may differ, as they aren't part
// of that text.
string Writer::sharedHeader() const {
    string text = "#pragma once\n\n#include \"components/types.h\"\n#include \"ecs/component.h\"\n";
    std::map<string, string> written;
    for (const Catalogue& catalogue : catalogues_) {
        for (const Component& component : catalogue.components) {
            const string both = record(component) + fill(component.fields.empty() ? SharedFlag : SharedData,
                                                         words(catalogue, component));
            // try_emplace leaves an existing entry alone, so place always holds the text of the
            // first context with this name.
            const auto [place, isNew] = written.try_emplace(component.name, both);
            if (component.isShared && isNew) text += both;
            if (!isNew && (!component.isShared || place->second != both))
                throw std::runtime_error("two contexts have a " + component.name + " that isn't the same");
        }
    }
    return text;
}

// --- features.h: what the system lists take ---

string Writer::featuresHeader() const {
    string text = "#pragma once\n\n#include \"ecs/systems.h\"\n\nclass Contexts;\n";
    const char* const feature = R"(
class $Feature final : public Feature {
public:
    explicit $Feature(Contexts& contexts);
};
)";
    // A class is declared only where systemsSource also defines its constructor; the conditions
    // there and here must stay alike.
    for (const Catalogue& catalogue : catalogues_) {
        if (!catalogue.events.empty())
            text += fill(feature, {{"Feature", catalogue.context + "EventSystems"}});
        if (!catalogue.cleanup.empty())
            text += fill(feature, {{"Feature", catalogue.context + "CleanupSystems"}});
    }
    return text;
}

// --- NAME.h: records, entity, matchers, context, index lookups ---

const char* const EntityFlag = R"(
    bool $flag() const { return HasComponent($Index); }
    void $flag(bool value) { setFlag($Index, value); }
)";

// The cast isn't checked at run time. It holds because Add and Replace create the same record type
// at the same index. Their bodies go to the entity's source file.
const char* const EntityData = R"(
    $Record& $name() const { return static_cast<$Record&>(GetComponent($Index)); }
    bool has$Name() const { return HasComponent($Index); }
    void Add$Name($parameters);
    void Replace$Name($parameters);
    void Remove$Name() { RemoveComponent($Index); }
)";

// Listeners can be added one at a time, by reference, or as a whole list. I$Name has to be the
// interface that listenersHeader writes as I$EventListener, so a listener component must be named
// after its event with Listener behind it.
const char* const EntityListener = R"(
    ListenerComponent& $name() const { return static_cast<ListenerComponent&>(GetComponent($Index)); }
    bool has$Name() const { return HasComponent($Index); }
    void Add$Name(I$Name& value);
    void Remove$Name(I$Name& value, bool removeComponentWhenEmpty = true);
    void Add$Name(const std::shared_ptr<ListenersOf<I$Name>>& newValue);
    void Replace$Name(const std::shared_ptr<ListenersOf<I$Name>>& newValue);
    void Remove$Name() { RemoveComponent($Index); }
)";

// The flag is set when some entity holds it; the pointer turns into the answer.
const char* const ContextFlag = R"(
    $Entity* $nameEntity() { return GetSingleEntity($Index); }
    bool $flag() { return GetSingleEntity($Index); }
    void $flag(bool value) { setFlag($Index, value); }
)";

// Remove destroys the whole entity that holds the component, with everything else on it.
const char* const ContextData = R"(
    $Entity* $nameEntity() { return GetSingleEntity($Index); }
    $Record& $name() { return holder($Index).$name(); }
    bool has$Name() { return GetSingleEntity($Index); }
    $Entity& Set$Name($parameters);
    void Replace$Name($parameters);
    void Remove$Name() { holder($Index).Destroy(); }
)";

// The order matters: the entity's inline bodies use the records and the index numbers, and the
// matchers and the context use the entity. Blanks at the start of a line are filled with whole
// lines, line break included, so what follows them starts a new line.
const char* const ContextHeader = R"(#pragma once

#include "components/shared.h"
#include "ecs/typed_context.h"
#include "ecs/typed_entity.h"
$records
struct $Lookup {
    enum Index : int {
$indices        TotalComponents
    };
    static const ContextInfo info;
};

$listeners
class $Entity final : public TypedEntity$interfaces {
public:$entityMembers};

struct $Matcher : Matchers<$Entity> {
    static const Matcher<$Entity>& at(int index);
$matchers};

class $Context final : public TypedContext<$Entity> {
public:
    $Context();
    void InitializeEntityIndices();
$contextMembers};

$lookups)";

// One pass over the components collects the pieces for all sections, then the frame is filled with
// them.
string Writer::contextHeader(const Catalogue& catalogue) const {
    string records, indices, listeners, interfaces, entity, matchers, context, lookups;
    for (const Component& component : catalogue.components) {
        const Words words = this->words(catalogue, component);
        const bool isFlag = component.fields.empty();
        // The enumerators get no explicit values: a component's place in the list is its number,
        // and TotalComponents behind the last is their count. So the components must come by index
        // without gaps.
        indices += fill("        $Name,\n", words);
        matchers += fill("    static const Matcher<$Entity>& $Name() { return at($Index); }\n", words);
        if (component.isListener) {
            listeners += fill("class I$Name;\n", words);
            entity += fill(EntityListener, words);
            // Listeners have no generated record, interface, access through the context or index,
            // so the rest is skipped.
            continue;
        }
        // The record of a shared component already stands in shared.h, which this header includes;
        // a second definition wouldn't compile.
        if (!component.isShared) records += record(component);
        if (component.isShared) interfaces += fill(", public I$NameEntity", words);
        entity += fill(isFlag ? EntityFlag : EntityData, words);
        if (component.isUnique) context += fill(isFlag ? ContextFlag : ContextData, words);
        if (!component.key.empty())
            lookups += fill("$Found $GetEntityWith$Name($Context& context, $passedKey);\n", words);
    }
    Words words = this->words(catalogue);
    words.insert({{"records", records},
                  {"indices", indices},
                  {"listeners", listeners},
                  {"interfaces", interfaces},
                  {"entityMembers", entity + members(words["Entity"])},
                  {"matchers", matchers},
                  {"contextMembers", context + members(words["Context"])},
                  {"lookups", lookups}});
    return fill(ContextHeader, words);
}

// --- NAME_listeners.h: what views implement to hear of changes ---

string Writer::listenersHeader(const Catalogue& catalogue) const {
    // An event AnyLevelMovesRemoved gives IAnyLevelMovesRemovedListener with the method
    // OnAnyLevelMovesRemoved, which gets just the entity. Other events on components with fields
    // pass the values as well.
    string text = "#pragma once\n\n#include \"components/types.h\"\n#include \"ecs/listener.h\"\n";
    for (const ComponentEvent& event : catalogue.events) {
        text += fill(R"(
class I$EventListener : public EventListener {
public:
    virtual void $OnEvent($Entity& entity$parameters) = 0;
};
)",
                     words(catalogue, event));
    }
    return text;
}

// --- NAME_entity.cpp ---

const char* const EntityDataBodies = R"(
void $Entity::Add$Name($parameters) {
    auto& record = CreateComponent<$Record>($Index);
$assignments    AddComponent($Index, record);
}
void $Entity::Replace$Name($parameters) {
    auto& record = CreateComponent<$Record>($Index);
$assignments    ReplaceComponent($Index, &record);
}
)";

// These bodies can't stand in the header, where the listener interfaces are only declared; the
// source file includes their definitions.
const char* const EntityListenerBodies = R"(
void $Entity::Add$Name(I$Name& value) { addListener($Index, value); }
void $Entity::Remove$Name(I$Name& value, bool removeComponentWhenEmpty) {
    removeListener($Index, value, removeComponentWhenEmpty);
}
void $Entity::Add$Name(const std::shared_ptr<ListenersOf<I$Name>>& newValue) { addListeners($Index, newValue); }
void $Entity::Replace$Name(const std::shared_ptr<ListenersOf<I$Name>>& newValue) {
    replaceListeners($Index, newValue);
}
)";

// Flags add nothing here, as their methods are complete in the header.
string Writer::entitySource(const Catalogue& catalogue) const {
    string text = fill("#include \"components/$file.h\"\n#include \"components/$file_listeners.h\"\n",
                       words(catalogue));
    for (const Component& component : catalogue.components) {
        if (component.isListener)
            text += fill(EntityListenerBodies, words(catalogue, component));
        else if (!component.fields.empty())
            text += fill(EntityDataBodies, words(catalogue, component));
    }
    return text;
}

// --- NAME_context.cpp ---

const char* const ContextDataBodies = R"(
$Entity& $Context::Set$Name($parameters) {
    $Entity& entity = newHolder($Index);
    entity.Add$Name($arguments);
    return entity;
}
void $Context::Replace$Name($parameters) {
    if ($Entity* entity = $nameEntity())
        entity->Replace$Name($arguments);
    else
        Set$Name($arguments);
}
)";

// The index is registered under the component's name, and Lookup fetches it by that name and casts
// it without a check. Name, index class and key type must therefore be the same in both texts.
const char* const AddIndex = R"(    AddEntityIndex(std::make_unique<$EntityIndex<$Entity, $Key>>(
        "$Name", GetGroup($Matcher::$Name()), $Index, keyOf<&$Record::$Field>));
)";

// Works only after InitializeEntityIndices has run, since the context's constructor doesn't add
// the indices.
const char* const Lookup = R"(
$Found $GetEntityWith$Name($Context& context, $passedKey) {
    return static_cast<$EntityIndex<$Entity, $Key>&>(context.GetEntityIndex("$Name")).$GetEntity($Field);
}
)";

// The rows of components must be in the order of the Index enumerators. constinit makes sure that
// info is ready before any code runs, whatever the order in which source files are initialized.
// The matchers are built together at the first call of at, which uses its index unchecked.
const char* const ContextSource = R"(#include "components/$file.h"
#include "ecs/entity_index.h"

static constexpr ComponentType components[] = {
$components};
constinit const ContextInfo $Lookup::info = {"$Title", components};

const Matcher<$Entity>& $Matcher::at(int index) {
    static const auto all = matchersOfOne<$Entity>($Lookup::info);
    return all[std::size_t(index)];
}

$Context::$Context() : TypedContext($Lookup::info) {}

void $Context::InitializeEntityIndices() {
$newIndices}
$unique$lookups)";

string Writer::contextSource(const Catalogue& catalogue) const {
    string components, newIndices, unique, lookups;
    for (const Component& component : catalogue.components) {
        const Words words = this->words(catalogue, component);
        // Listeners and flags get a row as well; leaving one out would shift the index of all that
        // follow.
        components += fill("    componentType<$Record>(\"$Name\", \"$Class\"),\n", words);
        // A unique flag needs no bodies here, as ContextFlag has them inline.
        if (component.isUnique && !component.fields.empty()) unique += fill(ContextDataBodies, words);
        if (component.key.empty()) continue;
        newIndices += fill(AddIndex, words);
        lookups += fill(Lookup, words);
    }
    Words words = this->words(catalogue);
    words.insert(
        {{"components", components}, {"newIndices", newIndices}, {"unique", unique}, {"lookups", lookups}});
    return fill(ContextSource, words);
}

// --- NAME_systems.cpp: events and cleanups are rows of data; only a row's function knows the types ---

const char* const EventRowOfValues =
    R"(    {"$EventEventSystem", $Index, $Lookup::$EventListener, $isAny, $isRemoved,
     []($Entity& entity, ListenerWalk<$Entity>& listeners) {
         if (!entity.has$Name()) return;
         const $Record now = entity.$name();
         while (auto* listener = listeners.next<I$EventListener>()) listener->$OnEvent(entity$values);
     }},
)";

// For flags and removed events. The row with values first checks that the component is still there
// and then copies the record, so that every listener hears the same values even if one of them
// replaces the component. Here there is nothing to read, so neither is needed.
const char* const EventRow = R"(    {"$EventEventSystem", $Index, $Lookup::$EventListener, $isAny, $isRemoved,
     []($Entity& entity, ListenerWalk<$Entity>& listeners) {
         while (auto* listener = listeners.next<I$EventListener>()) listener->$OnEvent(entity);
     }},
)";

// The rows keep the order of the catalogue's events, and the systems are added in that order.
const char* const EventSystems = R"(
static const EventRow<$Entity> events[] = {
$events};

$TitleEventSystems::$TitleEventSystems(Contexts& contexts) {
    for (const auto& row : events) Add<EventSystem<$Entity>>($contexts, row);
}
)";

const char* const CleanupSystems = R"(
static constexpr CleanupRow cleanups[] = {
$cleanups};

$TitleCleanupSystems::$TitleCleanupSystems(Contexts& contexts) {
    for (const auto& row : cleanups) Add<CleanupSystem<$Entity>>($contexts, row);
}
)";

string Writer::systemsSource(const Catalogue& catalogue) const {
    string events, cleanups;
    for (const ComponentEvent& event : catalogue.events) {
        const Words words = this->words(catalogue, event);
        // Empty values mean a flag or a removed event.
        events += fill(words.at("values").empty() ? EventRow : EventRowOfValues, words);
    }
    for (const Component* component : catalogue.cleanup) {
        // The last value of the row tells whether the entity goes or just the component. The list
        // holds only components with a cleanup, so what isn't Destroy is Remove.
        cleanups += fill(component->cleanup == Cleanup::Destroy
                             ? "    {\"Destroy$Name$TitleSystem\", $Index, true},\n"
                             : "    {\"Remove$Name$TitleSystem\", $Index, false},\n",
                         words(catalogue, *component));
    }
    Words words = this->words(catalogue);
    words.insert({{"events", events}, {"cleanups", cleanups}});
    string text = R"(#include "components/$file.h"
#include "components/$file_listeners.h"
#include "components/features.h"
#include "ecs/cleanup_system.h"
#include "ecs/contexts.h"
#include "ecs/event_system.h"
)";
    // Left out when there are no rows: C++ has no empty arrays, and features.h doesn't declare the
    // class then. The templates are joined first and filled together at the end. A context with
    // neither still gets the file, with just its includes.
    if (!events.empty()) text += EventSystems;
    if (!cleanups.empty()) text += CleanupSystems;
    return fill(text, words);
}

}  // namespace

// The writer lives only for this call, so its references to the arguments stay valid. Exceptions
// pass through to the caller.
void writeTypedLayer(const std::vector<Catalogue>& catalogues, const Types& types,
                     const std::filesystem::path& folder) {
    Writer(catalogues, types, folder).write();
}
