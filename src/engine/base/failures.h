// Exceptions that have ended a callback, for whoever collects them.
//
// Any thread may report one. Those from before anybody collects them are kept for him, and one that returns
// with each frame is told only a few times.
#pragma once

#include <functional>
#include <string>

class Failures {
public:
    static void report(const std::string& text);
    // On the main thread, and by nobody else.
    static void heardBy(std::function<void(const std::string& text)> hear);
};
