// Conditions that the publisher's server writes: level >= 20 && (ltv > 0.5 || !isBuyer)
//
// From weak to strong: ||, &&, == and !=, < > <= >=, !. Texts stand in double quotes. Whatever makes no sense
// is false.
#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/base/json.h"

class ExpressionParser {
public:
    using Context = std::map<std::string, Json, std::less<>>;  // numbers, texts and truth values by name
    static bool EvaluateExpression(const Context& context, std::string_view expression);
};
