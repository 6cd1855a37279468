/*
 * Gives each class name one lasting text, whose address stands for the class.
 */
#include "ecs/system.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>
#include <typeindex>
#include <typeinfo>
#include <unordered_map>
#include <unordered_set>

SystemClass SystemClass::named(std::string_view name) {
    static std::unordered_set<std::string> names;
    SystemClass known;
    // Elements of an unordered_set keep their address when it grows, and an equal name yields the
    // text already there.
    known.name_ = &*names.emplace(name).first;
    return known;
}

SystemClass ISystem::systemClass() const {
    static std::unordered_map<std::type_index, SystemClass> known;
    SystemClass& mine = known[typeid(*this)];
    if (!mine) {
        const std::unique_ptr<char, decltype(&std::free)> name(
            abi::__cxa_demangle(typeid(*this).name(), nullptr, nullptr, nullptr), &std::free);
        mine = SystemClass::named(name.get());
    }
    return mine;
}
