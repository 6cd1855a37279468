// Systems are the game's rules. A system takes part in the phases whose interfaces it has.
//
// Lists order their systems by class, and the classes named in an order may be no more than declared. So a
// class is known by its full name, which the compiler spells the same for a declared class and for an object.
// Systems in unnamed namespaces have no such name.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/core/fields.h"

class SystemClass {
public:
    SystemClass() = default;
    template <class T>
    static SystemClass of() {
        static const SystemClass known = named(className<T>());
        return known;
    }
    static SystemClass named(std::string_view name);

    const std::string& name() const { return *name_; }
    explicit operator bool() const { return name_; }
    bool operator==(const SystemClass&) const = default;

private:
    friend struct std::hash<SystemClass>;
    const std::string* name_ = nullptr;  // one text for each class
};

template <>
struct std::hash<SystemClass> {
    std::size_t operator()(SystemClass known) const { return std::hash<const std::string*>()(known.name_); }
};

class ISystem {
public:
    virtual ~ISystem() = default;
    // Systems that are rows of a table tell the class that their row stands for.
    virtual SystemClass systemClass() const;
};

class IInitializeSystem : public virtual ISystem {
public:
    virtual void Initialize() = 0;  // once, when its feature comes in
};
class IExecuteSystem : public virtual ISystem {
public:
    virtual void Execute() = 0;  // every frame
};
class ICleanupSystem : public virtual ISystem {
public:
    virtual void Cleanup() = 0;  // every frame, after all have executed
};
class ITearDownSystem : public virtual ISystem {
public:
    virtual void TearDown() = 0;  // once, when its feature goes
};
class IReactiveSystem : public IExecuteSystem {
public:
    virtual void Activate() = 0;
    virtual void Deactivate() = 0;
    virtual void Clear() = 0;
};
