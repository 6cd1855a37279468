// A value in a setting or a template that is either fixed or follows another setting, named like its remote
// key: "Challenge_RechargeSeconds".
//
//     IntRcValueReference Price{"Coin_SkipPrice"};
//     if (coins >= Price) ...
#pragma once

#include "engine/base/format.h"
#include "engine/core/fields.h"

// Reads the setting into the value; a name that means nothing is logged and leaves it as it is.
void readSetting(const std::string& name, const FieldType& type, void* value);

template <class T>
struct RcValueReference : Record {
    bool UseRcValue = true;
    std::string RcValueName;
    T ConstantValue{};
    TEMPLATE_FIELDS(Record, UseRcValue, RcValueName, ConstantValue)

    RcValueReference() = default;
    explicit RcValueReference(std::string name) : RcValueName(std::move(name)) {}
    RcValueReference(bool useConstantValue, T constantValue)
        : UseRcValue(!useConstantValue), ConstantValue(std::move(constantValue)) {}

    T Value() const {
        if (!UseRcValue) return ConstantValue;
        T value{};
        if (!RcValueName.empty()) readSetting(RcValueName, fieldType<T>(), &value);
        return value;
    }
    operator T() const { return Value(); }
    std::string GetValueStr() const { return toText(Value()); }
};
using BoolRcValueReference = RcValueReference<bool>;
using IntRcValueReference = RcValueReference<std::int32_t>;
using StringRcValueReference = RcValueReference<std::string>;
