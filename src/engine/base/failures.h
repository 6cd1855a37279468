// Exceptions that have ended a callback, for whoever collects them.
//
// Any thread may report one; it is heard on the main thread, in its next frame.
#pragma once

#include <functional>
#include <string>

class Failures {
public:
    static void report(std::string text);
    static void heardBy(std::function<void(const std::string& text)> hear);  // and by nobody else
};
