#include "writer.h"

#include <algorithm>
#include <cctype>
#include <fstream>
#include <sstream>
#include <stdexcept>

namespace {

using std::string;
using Words = std::vector<std::pair<string, string>>;

// The generated text is written as it will look: each word that begins with a dollar sign stands for what
// `words` says. Longer words come first where one begins another.
string fill(string text, const Words& words) {
    for (const auto& [word, meaning] : words) {
        for (std::size_t at = 0; (at = text.find(word, at)) != string::npos; at += meaning.size())
            text.replace(at, word.size(), meaning);
    }
    return text;
}

string lowerFirst(string name) {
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
        if (std::isupper(c) && !name.empty()) name += '_';
        name += char(std::tolower(c));
    }
    return name;
}

// An unchanged file keeps its date, so nothing that includes it is built again.
void save(const std::filesystem::path& file, const string& text) {
    std::ostringstream before;
    before << std::ifstream(file).rdbuf();
    if (before.str() != text) std::ofstream(file) << text;
}

// --- types ---

class Speller {
public:
    Speller(const Types& types, const std::vector<Catalogue>& catalogues) : types_(types.types) {
        for (const Catalogue& catalogue : catalogues) entities_.insert(catalogue.context + "Entity");
    }

    // "map<GemType,int>" becomes "std::shared_ptr<std::map<::GemType, std::int32_t>>".
    string spell(const string& type) const {
        const std::size_t open = type.find('<');
        const string name = type.substr(0, open);
        string arguments;
        if (open != string::npos) {
            for (const string& argument : split(type.substr(open + 1, type.size() - open - 2)))
                arguments += (arguments.empty() ? "" : ", ") + spell(argument);
        }
        if (name == "list") return "std::shared_ptr<std::vector<" + arguments + ">>";
        if (name == "set") return "std::shared_ptr<std::unordered_set<" + arguments + ">>";
        if (name == "map") return "std::shared_ptr<std::map<" + arguments + ">>";
        if (entities_.contains(name)) return "::" + name + "*";

        const HeldType& held = find(name);
        const string spelling = held.spelling + (held.isTemplate ? "<" + arguments + ">" : "");
        if (held.kind == HeldType::Class) return "std::shared_ptr<" + spelling + ">";
        if (held.kind == HeldType::Scene) return "Ref<" + spelling + ">";
        return spelling;
    }

    // As a parameter: small things by value, everything else by reference.
    string pass(const string& type) const {
        const string spelling = spell(type);
        const bool isSmall =
            entities_.contains(type) || (types_.contains(type) && find(type).kind <= HeldType::Enum);
        return isSmall ? spelling : "const " + spelling + "&";
    }

private:
    const HeldType& find(const string& name) const {
        const auto found = types_.find(name);
        if (found == types_.end()) throw std::runtime_error("types.txt doesn't tell of " + name);
        return found->second;
    }
    static std::vector<string> split(const string& arguments) {
        std::vector<string> parts;
        std::istringstream text(arguments);
        for (string part; std::getline(text, part, ',');) parts.push_back(part);
        return parts;
    }

    const std::map<string, HeldType>& types_;
    std::set<string> entities_;
};

// --- the words for one component, and the text for each kind of them ---

Words wordsOf(const Catalogue& catalogue, const Component& component, const Speller& speller) {
    string parameters, arguments, assignments;
    for (const ComponentField& field : component.fields) {
        const string name = "new" + upperFirst(field.name);
        const string comma = parameters.empty() ? "" : ", ";
        parameters += comma + speller.pass(field.type) + " " + name;
        arguments += comma + name;
        assignments += "    record." + field.name + " = " + name + ";\n";
    }
    return {{"$Entity", catalogue.context + "Entity"},
            {"$Context", catalogue.context + "Context"},
            {"$Index", catalogue.context + "ComponentsLookup::" + component.name},
            {"$Event", component.isListener ? component.name.substr(0, component.name.size() - 8) : ""},
            {"$Record", component.isListener ? "ListenerComponent" : component.name + "Component"},
            {"$Name", component.name},
            {"$name", lowerFirst(component.name)},
            {"$flag", component.flag},
            {"$parameters", parameters},
            {"$arguments", arguments},
            {"$assignments", assignments}};
}

const char* const EntityFlag = R"(
    bool $flag() const { return HasComponent($Index); }
    void $flag(bool value) { setFlag($Index, value); }
)";

const char* const EntityData = R"(
    $Record& $name() const { return static_cast<$Record&>(GetComponent($Index)); }
    bool has$Name() const { return HasComponent($Index); }
    void Add$Name($parameters);
    void Replace$Name($parameters);
    void Remove$Name() { RemoveComponent($Index); }
)";

const char* const EntityListener = R"(
    ListenerComponent& $name() const { return static_cast<ListenerComponent&>(GetComponent($Index)); }
    bool has$Name() const { return HasComponent($Index); }
    void Add$Name(I$Name& value);
    void Remove$Name(I$Name& value, bool removeComponentWhenEmpty = true);
    void Add$Name(const std::shared_ptr<ListenersOf<I$Name>>& newValue);
    void Replace$Name(const std::shared_ptr<ListenersOf<I$Name>>& newValue);
    void Remove$Name() { RemoveComponent($Index); }
)";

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

const char* const ContextFlag = R"(
    $Entity* $nameEntity() { return GetSingleEntity($Index); }
    bool $flag() { return GetSingleEntity($Index); }
    void $flag(bool value) { setFlag($Index, value); }
)";

const char* const ContextData = R"(
    $Entity* $nameEntity() { return GetSingleEntity($Index); }
    $Record& $name() { return holder($Index).$name(); }
    bool has$Name() { return GetSingleEntity($Index); }
    $Entity& Set$Name($parameters);
    void Replace$Name($parameters);
    void Remove$Name() { holder($Index).Destroy(); }
)";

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

const char* const SharedFlag = R"(
class I$NameEntity {
public:
    virtual bool $flag() const = 0;
    virtual void $flag(bool value) = 0;

protected:
    ~I$NameEntity() = default;
};
)";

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

const char* const EventsSource = R"(#include "components/$file.h"
#include "components/$file_listeners.h"
#include "ecs/contexts.h"
#include "ecs/event_system.h"

static const EventRow<$ContextEntity> events[] = {
$events};

$ContextEventSystems::$ContextEventSystems(Contexts& contexts) {
    for (const auto& row : events) Add<EventSystem<$ContextEntity>>(contexts.$context, row);
}
)";

const char* const CleanupSource = R"(
#include "ecs/cleanup_system.h"

static constexpr CleanupRow cleanups[] = {
$cleanups};

$ContextCleanupSystems::$ContextCleanupSystems(Contexts& contexts) {
    for (const auto& row : cleanups) Add<CleanupSystem<$ContextEntity>>(contexts.$context, row);
}
)";

// --- the files ---

class Writer {
public:
    Writer(const std::vector<Catalogue>& catalogues, const Types& types, std::filesystem::path folder)
        : catalogues_(catalogues), types_(types), speller_(types, catalogues), folder_(std::move(folder)) {}

    void write() {
        std::filesystem::create_directories(folder_);
        save(folder_ / "types.h", typesHeader());
        save(folder_ / "shared.h", sharedHeader());
        save(folder_ / "features.h", featuresHeader());
        for (const Catalogue& catalogue : catalogues_) {
            const string name = fileName(catalogue.context);
            save(folder_ / (name + ".h"), contextHeader(catalogue));
            save(folder_ / (name + "_listeners.h"), listenersHeader(catalogue));
            save(folder_ / (name + ".cpp"), contextSource(catalogue));
            save(folder_ / (name + "_systems.cpp"), systemsSource(catalogue));
        }
    }

private:
    // Everything that records mention, as little of it as possible.
    string typesHeader() const {
        string text =
            "#pragma once\n\n#include <cstdint>\n#include <map>\n#include <memory>\n#include <string>\n"
            "#include <unordered_set>\n#include <vector>\n\n#include \"engine/object.h\"\n";
        for (const string& header : types_.headers) text += "#include " + header + "\n";
        text += "\n";
        for (const auto& [name, type] : types_.types) {
            if (!type.isDeclaredHere) continue;
            const std::size_t space = name.find('.');
            const string declaration = type.kind == HeldType::Enum ? "enum class $name : std::int32_t;"
                                       : type.isTemplate           ? "template <class> class $name;"
                                                                   : "class $name;";
            text += space == string::npos ? fill(declaration, {{"$name", name}})
                                          : "namespace " + name.substr(0, space) + " { " +
                                                fill(declaration, {{"$name", name.substr(space + 1)}}) + " }";
            text += "\n";
        }
        for (const Catalogue& catalogue : catalogues_)
            text += fill("class $Entity;\nclass $Context;\n", {{"$", catalogue.context}});
        return text;
    }

    // Records that several contexts have, and the way to them for those who don't know the context.
    string sharedHeader() const {
        string text = "#pragma once\n\n#include \"components/types.h\"\n#include \"ecs/component.h\"\n";
        std::map<string, string> written;
        for (const Catalogue& catalogue : catalogues_) {
            for (const Component& component : catalogue.components) {
                if (!component.isShared) continue;
                const string both =
                    record(component) + fill(component.fields.empty() ? SharedFlag : SharedData,
                                             wordsOf(catalogue, component, speller_));
                const auto [place, isNew] = written.try_emplace(component.name, both);
                if (isNew) text += both;
                if (place->second != both)
                    throw std::runtime_error(component.name + " differs between the contexts that share it");
            }
        }
        return text;
    }

    string record(const Component& component) const {
        if (component.fields.empty()) return "";
        string text = "\nstruct " + component.name + "Component : IComponent {\n";
        for (const ComponentField& field : component.fields)
            text += "    " + speller_.spell(field.type) + " " + field.name + "{};\n";
        return text + members(component.name + "Component") + "};\n";
    }

    string members(const string& className) const {
        string text;
        const auto found = types_.members.find(className);
        if (found != types_.members.end())
            for (const string& declaration : found->second) text += "    " + declaration + "\n";
        return text;
    }

    string featuresHeader() const {
        string text = "#pragma once\n\n#include \"ecs/systems.h\"\n\nclass Contexts;\n";
        for (const Catalogue& catalogue : catalogues_) {
            for (const string kind : {"EventSystems", "CleanupSystems"}) {
                if (kind == "EventSystems" ? catalogue.events.empty() : catalogue.cleanup.empty()) continue;
                text += fill(
                    "\nclass $Feature final : public Feature {\npublic:\n"
                    "    explicit $Feature(Contexts& contexts);\n};\n",
                    {{"$Feature", catalogue.context + kind}});
            }
        }
        return text;
    }

    string contextHeader(const Catalogue& catalogue) const {
        string records, indices, listeners, interfaces, entity, matchers, context, lookups;
        for (const Component& component : catalogue.components) {
            const Words words = wordsOf(catalogue, component, speller_);
            indices += "        " + component.name + ",\n";
            matchers += fill("    static const Matcher<$Entity>& $Name() { return at($Index); }\n", words);
            if (component.isListener) {
                listeners += fill("class I$Name;\n", words);
                entity += fill(EntityListener, words);
                continue;
            }
            if (!component.isShared) records += record(component);
            if (component.isShared) interfaces += fill(", public I$NameEntity", words);
            entity += fill(component.fields.empty() ? EntityFlag : EntityData, words);
            if (component.isUnique)
                context += fill(component.fields.empty() ? ContextFlag : ContextData, words);
            if (!component.key.empty()) lookups += lookup(catalogue, component) + ";\n";
        }
        return fill(R"(#pragma once

#include "components/shared.h"
#include "ecs/typed_context.h"
#include "ecs/typed_entity.h"
$records
struct $ContextComponentsLookup {
    enum Index : int {
$indices        TotalComponents
    };
    static const ContextInfo info;
};

$listeners
class $ContextEntity final : public TypedEntity$interfaces {
public:$entity$entityMembers};

struct $ContextMatcher : Matchers<$ContextEntity> {
    static const Matcher<$ContextEntity>& at(int index);
$matchers};

class $ContextContext final : public TypedContext<$ContextEntity> {
public:
    $ContextContext();
    void InitializeEntityIndices();
$context$contextMembers};

$lookups)",
                    {{"$records", records},
                     {"$indices", indices},
                     {"$listeners", listeners},
                     {"$interfaces", interfaces},
                     {"$entityMembers", members(catalogue.context + "Entity")},
                     {"$entity", entity},
                     {"$matchers", matchers},
                     {"$contextMembers", members(catalogue.context + "Context")},
                     {"$context", context},
                     {"$lookups", lookups},
                     {"$Context", catalogue.context}});
    }

    const ComponentField& keyField(const Component& component) const {
        return *std::ranges::find(component.fields, component.key, &ComponentField::name);
    }

    string lookup(const Catalogue& catalogue, const Component& component) const {
        return fill(component.isKeyUnique
                        ? "$Entity* GetEntityWith$Name($Context& context, $Key $Field)"
                        : "EntitySnapshot<$Entity> GetEntitiesWith$Name($Context& context, $Key $Field)",
                    {{"$Entity", catalogue.context + "Entity"},
                     {"$Context", catalogue.context + "Context"},
                     {"$Name", component.name},
                     {"$Key", speller_.pass(keyField(component).type)},
                     {"$Field", component.key}});
    }

    string listenersHeader(const Catalogue& catalogue) const {
        string text = "#pragma once\n\n#include \"components/types.h\"\n#include \"ecs/listener.h\"\n";
        for (const ComponentEvent& event : catalogue.events) {
            string values;
            if (!event.isRemoved)
                for (const ComponentField& field : event.component->fields)
                    values += ", " + speller_.pass(field.type) + " " + lowerFirst(field.name);
            text += fill(
                "\nclass I$EventListener : public Listener {\npublic:\n"
                "    virtual void $callback($Entity& entity$values) = 0;\n};\n",
                {{"$Event", event.name},
                 {"$callback", event.callback},
                 {"$Entity", catalogue.context + "Entity"},
                 {"$values", values}});
        }
        return text;
    }

    string contextSource(const Catalogue& catalogue) const {
        string components, entity, context, indices, lookups;
        for (const Component& component : catalogue.components) {
            const Words words = wordsOf(catalogue, component, speller_);
            const string type = component.isListener       ? "ListenerComponent"
                                : component.fields.empty() ? "FlagComponent"
                                                           : component.name + "Component";
            components += "    {\"" + component.name + "\", \"" + component.className +
                          "\", &makeComponent<" + type + ">},\n";
            if (component.isListener) entity += fill(EntityListenerBodies, words);
            if (component.fields.empty()) continue;
            entity += fill(EntityDataBodies, words);
            if (component.isUnique) context += fill(ContextDataBodies, words);
            if (component.key.empty()) continue;

            Words index = words;
            index.insert(index.begin(),
                         {{"$ContextMatcher", catalogue.context + "Matcher"},
                          {"$Kind", component.isKeyUnique ? "PrimaryEntityIndex" : "EntityIndex"},
                          {"$Get", component.isKeyUnique ? "GetEntity" : "GetEntities"},
                          {"$Key", speller_.spell(keyField(component).type)},
                          {"$Field", component.key}});
            indices += fill(
                "    AddEntityIndex(std::make_unique<$Kind<$Entity, $Key>>(\n"
                "        \"$Name\", GetGroup($ContextMatcher::at($Index)), $Index, "
                "keyOf<&$Record::$Field>));\n",
                index);
            lookups +=
                lookup(catalogue, component) +
                fill(
                    " {\n    return static_cast<$Kind<$Entity, $Key>&>(context.GetEntityIndex(\"$Name\"))"
                    ".$Get($Field);\n}\n",
                    index);
        }
        return fill(R"(#include "components/$file.h"

#include "components/$file_listeners.h"
#include "ecs/entity_index.h"

static constexpr ComponentType components[] = {
$components};
constinit const ContextInfo $ContextComponentsLookup::info = {"$Context", components};

const Matcher<$ContextEntity>& $ContextMatcher::at(int index) {
    static const auto all = matchersOfOne<$ContextEntity>($ContextComponentsLookup::info);
    return all[std::size_t(index)];
}
$entity
$ContextContext::$ContextContext() : TypedContext($ContextComponentsLookup::info) {}

void $ContextContext::InitializeEntityIndices() {
$indices}
$context
$lookups)",
                    {{"$file", fileName(catalogue.context)},
                     {"$components", components},
                     {"$entity", entity},
                     {"$indices", indices},
                     {"$context", context},
                     {"$lookups", lookups},
                     {"$Context", catalogue.context}});
    }

    // Events and cleanups are rows of data; a row's function alone knows the types.
    string systemsSource(const Catalogue& catalogue) const {
        string events, cleanups;
        for (const ComponentEvent& event : catalogue.events) {
            const Component& component = *event.component;
            const bool hasValues = !event.isRemoved && !component.fields.empty();
            string values;
            for (const ComponentField& field : component.fields) values += ", now." + field.name;
            events +=
                fill(R"(    {"$EventEventSystem", $Lookup::$Name, $Lookup::$EventListener, $isAny, $isRemoved,
     []($ContextEntity& entity, ListenerWalk<$ContextEntity>& listeners) {
$copy         while (auto* listener = listeners.next<I$EventListener>()) listener->$callback(entity$values);
     }},
)",
                     {{"$copy", hasValues ? "         if (!entity.has$Name()) return;\n"
                                            "         const $NameComponent now = entity.$name();\n"
                                          : ""},
                      {"$values", hasValues ? values : ""},
                      {"$Event", event.name},
                      {"$callback", event.callback},
                      {"$isAny", event.isAny ? "true" : "false"},
                      {"$isRemoved", event.isRemoved ? "true" : "false"},
                      {"$Name", component.name},
                      {"$name", lowerFirst(component.name)}});
        }
        for (const Component* component : catalogue.cleanup) {
            const bool destroys = component->cleanup == Cleanup::Destroy;
            cleanups += fill("    {\"$mode$Name$ContextSystem\", $Lookup::$Name, $destroys},\n",
                             {{"$mode", destroys ? "Destroy" : "Remove"},
                              {"$destroys", destroys ? "true" : "false"},
                              {"$Name", component->name}});
        }
        string text = "#include \"components/features.h\"\n";
        if (!events.empty()) text += EventsSource;
        if (!cleanups.empty()) text += CleanupSource;
        return fill(text, {{"$events", events},
                           {"$cleanups", cleanups},
                           {"$file", fileName(catalogue.context)},
                           {"$Lookup", catalogue.context + "ComponentsLookup"},
                           {"$context", lowerFirst(catalogue.context)},
                           {"$Context", catalogue.context}});
    }

    const std::vector<Catalogue>& catalogues_;
    const Types& types_;
    const Speller speller_;
    const std::filesystem::path folder_;
};

}  // namespace

void writeTypedLayer(const std::vector<Catalogue>& catalogues, const Types& types,
                     const std::filesystem::path& folder) {
    Writer(catalogues, types, folder).write();
}
