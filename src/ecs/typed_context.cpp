/*
 * Words the two errors that typed contexts raise over unique components: reading one that no
 * entity holds, and making a holder when there is one already. Both look up the names by component
 * index, which must be a valid position in the context's components.
 */
#include "ecs/typed_context.h"

// Only the first letter changes: LevelMoves becomes levelMovesEntity.
static std::string nameOfHolder(const ComponentType& type) {
    std::string name(type.name);
    name[0] = char(std::tolower(name[0]));
    return name + "Entity";
}

void throwNoHolder(const ContextInfo& info, int index) {
    const ComponentType& type = info.components[std::size_t(index)];
    const std::string name(type.name);
    throw VeskException(std::string(info.name) + " has no entity with " + std::string(type.className) + "!",
                        "You should check context.has" + name + "() first.");
}

// newHolder calls this before it creates an entity, so none is left over.
void throwHasHolder(const ContextInfo& info, int index) {
    const ComponentType& type = info.components[std::size_t(index)];
    const std::string name(type.name);
    throw VeskException("Could not set " + name + "!\n" + std::string(info.name) +
                            " already has an entity with " + std::string(type.className) + "!",
                        "You should check if the context already has a " + nameOfHolder(type) +
                            " before setting it or use context.Replace" + name + "().");
}
