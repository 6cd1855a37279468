// What a content check finds wrong, a sentence for each fault.
#pragma once

#include <initializer_list>
#include <string>
#include <utility>
#include <vector>

namespace TapToBuild {

struct FaultList : std::vector<std::string> {
    // Notes the fault unless that holds, and tells whether it does.
    bool expect(bool holds, std::string fault);
    void expectAmount(const std::string& text, const std::string& what);
    void expectTemplate(const std::string& name);
    void expectPositive(std::initializer_list<std::pair<const char*, double>> values);
};

}  // namespace TapToBuild
