// The phone that the game runs on: what it is, what it can reach and open.
#pragma once

#include <functional>
#include <span>
#include <string>
#include <string_view>

#include "engine/base/math.h"

// Distances from the window's edges, in pixels, that a notch or a rounded corner takes away.
struct ScreenInsets {
    int left = 0, bottom = 0, right = 0, top = 0;
};

enum class PhoneNetwork { None, Carrier, Local };

class Phone {
public:
    // What of the window is free to use. No desktop has a notch, so insets are simulated.
    static Rect safeArea();
    static ScreenInsets insets();
    static void insets(ScreenInsets insets);

    // All languages that a phone can tell, by their English names, in an order that stays as it is: "German"
    // is the 15th. The last is "Unknown".
    static std::span<const std::string_view> languages();
    static std::string_view language();
    static void language(std::string_view name);  // simulates another one
    static std::string locale();                  // "de_DE"
    static std::string country();                 // "DE"; "US" when the system doesn't say

    static const std::string& deviceId();       // of this installation
    static const std::string& advertisingId();  // of this installation
    static std::int64_t installTime();          // milliseconds since 1970, at the first start
    static std::string model();
    static std::string system();
    static std::string processor();
    static int memoryMegabytes();      // built in
    static int usedMemoryMegabytes();  // by the game
    static float batteryLevel();       // 0 to 1; 1 when there is no battery to run down

    static constexpr std::string_view package() { return "com.coilvane.game"; }
    static constexpr std::string_view productName() { return "Coilvane"; }
    static constexpr std::string_view version() { return "1.0.0"; }
    static constexpr int buildNumber() { return 1; }
    static constexpr bool isAndroid() { return true; }
    // A developer's game has cheats and a console. It is the same program, told so before it starts.
    static bool isDebugBuild();
    static void isDebugBuild(bool value);

    static PhoneNetwork network();
    static void network(PhoneNetwork network);  // simulates another state from now on

    // Hands an address to the program that the player uses for it; false when nothing can open it. Only
    // addresses of the web, of mail and of the app store are opened, whoever names them.
    static bool open(const std::string& address);
    // Who opens addresses that begin like this instead of the system; none: the system again.
    using Opener = std::function<bool(const std::string& address)>;
    static void opener(std::string_view beginning, Opener opener);

    static std::string clipboard();
    static void clipboard(const std::string& text);
};
