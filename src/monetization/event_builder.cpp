#include "monetization/event_builder.h"

std::string EventParameters::ToString(std::string_view heading) const {
    std::string text = all().empty() ? "" : format("\n{0}:", heading);
    for (const auto& [name, value] : all())
        text += "\n" + name + ": " + (value.isText() ? value.asText() : value.text());
    return text;
}

bool failValidation(std::string_view reason) {
    logError("EventBuilder", format("Event Builder Validation {0}", reason));
    return false;
}

void warnOfValidation(std::string_view reason) {
    logWarning("EventBuilder",
               format("Event Builder Validation Warning. {0}, this may not be intended behaviour.", reason));
}
