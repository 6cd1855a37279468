/*
 * Words the error that the sort throws when an item turns up again while it is still being placed.
 */
#include "ecs/topology_sort.h"

// With A needing B and B needing A, path is {B, A} and closing is 1, so the mark lands on A.
static std::string describe(const std::string& item, const std::vector<std::string>& path,
                            std::size_t closing) {
    std::string text = "Dependency Recursion found: " + item + " \n\nStack:\n" + item + " <<< ";
    for (std::size_t i = 0; i < path.size(); ++i)
        text += "\n" + std::string(i, ' ') + " ↳ " + path[i] + (i == closing ? " <<<" : "");
    return text;
}

RecursiveDependencyException::RecursiveDependencyException(const std::string& item,
                                                           const std::vector<std::string>& path,
                                                           std::size_t closing)
    : std::runtime_error(describe(item, path, closing)) {}
