#include "engine/base/failures.h"

#include "engine/base/inbox.h"

static std::function<void(const std::string&)> collector;  // of the main thread

void Failures::heardBy(std::function<void(const std::string&)> hear) { collector = std::move(hear); }

void Failures::report(std::string text) {
    Inbox::post([text = std::move(text)] {
        if (collector) collector(text);
    });
}
