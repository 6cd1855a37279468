// The phone that the game runs on: what it is, what it shows, what it can open.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/math.h"

// Distances from the screen's edges, in pixels, that a notch or a rounded corner takes away.
struct ScreenInsets {
    int left = 0, bottom = 0, right = 0, top = 0;
};

enum class PhoneNetwork { None, Carrier, Local };

class Phone {
public:
    // Pixels; the window tells its size here, and its insets when a phone is simulated.
    static int screenWidth();
    static int screenHeight();
    static float dotsPerInch();
    static Rect safeArea();
    static void screen(int width, int height, float dotsPerInch);
    static void insets(ScreenInsets insets);
    static ScreenInsets insets();

    static std::string language();  // in English: "German"; "Unknown" when it is none of the 44 known ones
    static std::string languageCode();  // "de"
    static std::string country();       // "DE"; "US" when the system doesn't say
    static std::string locale();        // "de_DE"

    static std::string deviceId();  // stays the same for this installation
    static std::string advertisingId();
    static std::string model();
    static std::string system();
    static std::string processor();
    static int memoryMegabytes();       // built in
    static int usedMemoryMegabytes();   // by the game
    static float batteryLevel();        // 0 to 1; -1 when there is no battery
    static std::int64_t installTime();  // milliseconds since 1970 at the first start

    static std::string package();
    static std::string productName();
    static std::string version();
    static int buildNumber();
    static constexpr bool isAndroid() { return true; }
    static constexpr bool isEditor() { return false; }
    static bool isDebugBuild();

    static PhoneNetwork network();
    static void network(PhoneNetwork network);  // simulates another state from now on

    // Hands an address to the program that the player uses for it. Only addresses of the web, of mail and of
    // the store are opened; false when this isn't one or nothing can open it.
    static bool open(const std::string& address);
    // Who opens addresses instead of the system: tests, and the phone's own store page.
    using Opener = std::function<bool(const std::string& address)>;
    static void opener(Opener opener);

    static std::string clipboard();
    static void clipboard(const std::string& text);
};
