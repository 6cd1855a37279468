// What goes wrong between entities, their contexts and systems. All of it is a programmer's mistake: checks
// come before changes, so whoever catches one finds everything as it was.
#pragma once

#include <stdexcept>
#include <string>

class VeskException : public std::runtime_error {
public:
    explicit VeskException(const std::string& message, const std::string& hint = {})
        : std::runtime_error(hint.empty() ? message : message + "\n" + hint) {}
};

#define VESK_EXCEPTION(Name)                \
    struct Name : VeskException {           \
        using VeskException::VeskException; \
    }
VESK_EXCEPTION(EntityIsNotEnabledException);
VESK_EXCEPTION(EntityAlreadyHasComponentException);
VESK_EXCEPTION(EntityDoesNotHaveComponentException);
VESK_EXCEPTION(EntityIsAlreadyRetainedByOwnerException);
VESK_EXCEPTION(EntityIsNotRetainedByOwnerException);
VESK_EXCEPTION(EntityIsNotDestroyedException);
VESK_EXCEPTION(ContextInfoException);
VESK_EXCEPTION(ContextDoesNotContainEntityException);
VESK_EXCEPTION(ContextStillHasRetainedEntitiesException);
VESK_EXCEPTION(ContextEntityIndexDoesAlreadyExistException);
VESK_EXCEPTION(ContextEntityIndexDoesNotExistException);
VESK_EXCEPTION(GroupSingleEntityException);
VESK_EXCEPTION(CollectorException);
VESK_EXCEPTION(EntityIndexException);
#undef VESK_EXCEPTION
