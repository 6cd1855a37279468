/*
 * Turns event parameters into log text and words the builders' warnings. The reminder timer and
 * its message share one limit, 5000 ms, which is 5 seconds for callLater.
 */
#include "monetization/event_builder.h"

#include "engine/scene/delayed_call.h"

static constexpr int ForgottenAfterMilliseconds = 5000;

std::string EventParameters::ToString(std::string_view heading) const {
    std::string text = all().empty() ? "" : format("\n{0}:", heading);
    for (const auto& [name, value] : all())
        text += "\n" + name + ": " + (value.isText() ? value.asText() : value.text());
    return text;
}

// Returns false in every case, so a validator can write "condition || failValidation(reason)", as
// hasName does.
bool failValidation(std::string_view reason) {
    logError("EventBuilder", format("Event Builder Validation {0}", reason));
    return false;
}

// Returns nothing: the event still goes out.
void warnOfValidation(std::string_view reason) {
    logWarning("EventBuilder",
               format("Event Builder Validation Warning. {0}, this may not be intended behaviour.", reason));
}

// The caller must keep the Tween, as Send and the provider's destructor kill the reminder through
// it.
Tween whenForgotten(std::function<void()> remind) {
    return callLater(nullptr, ForgottenAfterMilliseconds / 1000.f, std::move(remind));
}

void warnOfForgetting(std::string_view event) {
    logError("EventBuilder", format("Event {0} was created but was not sent within {1} Milliseconds. You may "
                                    "have forgotten to call builder.Send().\nIf this is intended behaviour "
                                    "then try setting builder.SuppressSendWarning(true)",
                                    event, ForgottenAfterMilliseconds));
}
