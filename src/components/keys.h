// Enumerations by whose values entities are found. Messages about them show the names.
#pragma once

#include <cstdint>

enum class ModalCategory : std::int32_t { Screen, Popup, ModalPopup, CollectionPage };
inline const char* enumNames(ModalCategory) { return "Screen, Popup, ModalPopup, CollectionPage"; }

// The names are part of saved keys, of the keys of texts, and of reports.
enum class BoosterType : std::int32_t { Disarm, RemoveTraps, Wings, Unlock, Hint, Rocket, TimeFreeze };
inline const char* enumNames(BoosterType) {
    return "Disarm, RemoveTraps, Wings, Unlock, Hint, Rocket, TimeFreeze";
}

namespace TapToBuild {

enum class TapToBuildCurrencyType : std::int32_t { SoftCurrency, HardCurrency, Stamina, Ticket };
inline const char* enumNames(TapToBuildCurrencyType) { return "SoftCurrency, HardCurrency, Stamina, Ticket"; }

enum class UpgradeType : std::int32_t { Automation, Bank, CityHall, Marketing, Warehouse };
inline const char* enumNames(UpgradeType) { return "Automation, Bank, CityHall, Marketing, Warehouse"; }

}  // namespace TapToBuild
