/*
 * Resolves a name like "Coin_SkipPrice" to a field of a settings record, loading that record if
 * need be, and copies its value through JSON. The two types may thus differ as long as the reader
 * accepts the value.
 */
#include "framework/config/rc_value_reference.h"

#include "engine/base/json.h"
#include "engine/base/log.h"
#include "framework/config/config_catalog.h"

void readSetting(const std::string& name, const FieldType& type, void* value) {
    const std::size_t gap = name.find('_');
    const Config* config = gap == std::string::npos ? nullptr : ConfigCatalog::find(name.substr(0, gap));
    // The field's name ends at a second underscore, if there is one: "Coin_SkipPrice_2" still
    // reads SkipPrice.
    const Field* field =
        config ? findField(*config, name.substr(gap + 1, name.find('_', gap + 1) - gap - 1)) : nullptr;
    try {
        if (!field) throw JsonError("there is no such setting");
        FieldReader().read(type, value, write(*field->type, field->in(*config)));
    } catch (const JsonError& error) {
        logError("RcValueReference", "Error fetching Rc Value: '" + name + "'. " + error.what());
    }
}
