// What goes wrong between entities, their contexts and systems. All of it is a programmer's mistake: checks
// come before changes, so whoever catches one finds everything as it was.
#pragma once

#include <stdexcept>
#include <string>

// Joins a message and an optional hint into the text that what() returns. The types derived from
// it inherit the constructor and add no data, so the class alone tells the mistakes apart. A
// handler can name one kind, or take them all as VeskException or std::runtime_error; the handler
// for the narrower type has to come first, or it is never reached.
class VeskException : public std::runtime_error {
public:
    // Message "No entity" with hint "Check first" gives two lines; an empty hint adds no line
    // break.
    explicit VeskException(const std::string& message, const std::string& hint = {})
        : std::runtime_error(hint.empty() ? message : message + "\n" + hint) {}
};

// Being a struct, it derives publicly without saying so, which is what lets a handler for
// VeskException catch it.
struct EntityIsNotEnabledException : VeskException {
    using VeskException::VeskException;
};
struct EntityAlreadyHasComponentException : VeskException {
    using VeskException::VeskException;
};
struct EntityDoesNotHaveComponentException : VeskException {
    using VeskException::VeskException;
};
struct EntityIsAlreadyRetainedByOwnerException : VeskException {
    using VeskException::VeskException;
};
struct EntityIsNotRetainedByOwnerException : VeskException {
    using VeskException::VeskException;
};
struct EntityIsNotDestroyedException : VeskException {
    using VeskException::VeskException;
};
struct ContextInfoException : VeskException {
    using VeskException::VeskException;
};
struct ContextDoesNotContainEntityException : VeskException {
    using VeskException::VeskException;
};
struct ContextStillHasRetainedEntitiesException : VeskException {
    using VeskException::VeskException;
};
struct ContextEntityIndexDoesAlreadyExistException : VeskException {
    using VeskException::VeskException;
};
struct ContextEntityIndexDoesNotExistException : VeskException {
    using VeskException::VeskException;
};
struct GroupSingleEntityException : VeskException {
    using VeskException::VeskException;
};
// A sibling of GroupSingleEntityException, not its base: a handler for one doesn't catch the
// other.
struct SingleEntityException : VeskException {
    using VeskException::VeskException;
};
struct EntityIndexException : VeskException {
    using VeskException::VeskException;
};
