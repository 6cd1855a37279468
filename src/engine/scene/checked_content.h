// For content whose values must agree with each other. The content check names what it finds.
#pragma once

#include <string>
#include <vector>

struct CheckedContent {
    virtual std::vector<std::string> faults() const = 0;

protected:
    ~CheckedContent() = default;
};
