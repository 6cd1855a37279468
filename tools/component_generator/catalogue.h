// The component catalogues in src/components/, read and checked.
//
// One file a context lists its components: index, name, fields (or `flag`), options.
//
//     context Game 483
//       1 ActiveItem        Value:int                     self+ self-
//     151 BossMovesAndTime  Moves:int Time:float          unique any+
//     424 SaveCity          flag:should                   unique
//     cleanup PurchaseFailed SnakeMoved ...
//
// flag:PREFIX     a flag read as `shouldSaveCity`; `flag` alone reads as `isSaveCity`
// unique          at most one entity of the context holds it; the context reaches it by name
// self+ any-@999  an event: for listeners of the changed entity or of any, when it was added (or replaced) or
//                 removed, after the events of lower priority
// remove destroy  gone at the end of the frame: the component, or the entity with it
// one(F) set(F)   an index that finds the one entity, or all, by the value of field F
// shared          the same record in several contexts
// class=NAME      the class name where it isn't the component's name followed by Component
//
// Every event has a component for its listeners. Those aren't written down: sorted by name, they take the
// indices that the file leaves free below the number beside the context's name. A new component takes the
// next index after the last one, and the listeners of its events follow behind all others, so nothing else
// moves.
#pragma once

#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <vector>

struct Component;

struct ComponentField {
    std::string name;
    std::string type;  // as written
};

struct ComponentEvent {
    const Component* component;
    bool isAny, isRemoved;
    int priority;
    std::string name;      // AnyLevelMovesRemoved
    std::string callback;  // OnAnyLevelMovesRemoved
};

enum class Cleanup { None, Remove, Destroy };

struct Component {
    int index = -1;
    std::string name;
    std::string className;               // with its namespace, as messages show it
    std::vector<ComponentField> fields;  // none: a flag
    std::string flag;                    // how a flag is read
    std::vector<ComponentEvent> events;
    Cleanup cleanup = Cleanup::None;
    std::string key;  // the field of the entity index
    bool isKeyUnique = false;
    bool isUnique = false, isShared = false;
    bool isListener = false;  // holds the listeners of the event whose name it bears
};

struct Catalogue {
    std::string context;
    std::vector<Component> components;      // by index; the others point at them
    std::vector<ComponentEvent> events;     // in the order in which they are told
    std::vector<const Component*> cleanup;  // in the order in which they go
};

// How records hold a program type, as types.txt says.
struct HeldType {
    enum Kind { Number, Enum, Value, Class, Scene } kind;
    std::string spelling;  // in C++
    std::string space;     // its namespace, if it has one
    bool isTemplate;
    bool isDeclaredHere;  // no header tells of it
};

struct Types {
    std::map<std::string, HeldType> types;
    std::set<std::string> headers;
    // Members that are written by hand, by the class that gets them.
    std::map<std::string, std::vector<std::string>> members;
};

// Both throw std::runtime_error with file and line when something is wrong.
Types readTypes(const std::filesystem::path& file);
Catalogue readCatalogue(const std::filesystem::path& file);
