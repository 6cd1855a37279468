/*
 * Answers what the game asks about its device from what a Linux desktop offers: environment
 * variables, files of the kernel, SDL and the list of network interfaces. Insets, language and
 * network can be simulated, and a simulated value goes before the real one. The ids of the
 * installation come from a file that is made when they are missing. Addresses pass a check of
 * their beginning and their characters before a registered opener or the system's own gets them.
 */
#include "engine/platform/phone.h"

#include <SDL2/SDL.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <spawn.h>
#include <sys/utsname.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>
#include <thread>

#include "engine/base/clock.h"
#include "engine/base/codec.h"
#include "engine/base/files.h"
#include "engine/platform/window.h"

extern char** environ;

namespace {

constexpr std::string_view OpenedSchemes[] = {"https://", "http://", "mailto:", "market://"};

// The index ties a name to its codes below: counted from 0, "German" is 15, and so is "de".
// language() returns views into this table, which stay valid as long as the program runs.
constexpr std::string_view Languages[] = {"Afrikaans",
                                          "Arabic",
                                          "Basque",
                                          "Belarusian",
                                          "Bulgarian",
                                          "Catalan",
                                          "Chinese",
                                          "Czech",
                                          "Danish",
                                          "Dutch",
                                          "English",
                                          "Estonian",
                                          "Faroese",
                                          "Finnish",
                                          "French",
                                          "German",
                                          "Greek",
                                          "Hebrew",
                                          "Hungarian",
                                          "Icelandic",
                                          "Indonesian",
                                          "Italian",
                                          "Japanese",
                                          "Korean",
                                          "Latvian",
                                          "Lithuanian",
                                          "Norwegian",
                                          "Polish",
                                          "Portuguese",
                                          "Romanian",
                                          "Russian",
                                          "SerboCroatian",
                                          "Slovak",
                                          "Slovenian",
                                          "Spanish",
                                          "Swedish",
                                          "Thai",
                                          "Turkish",
                                          "Ukrainian",
                                          "Vietnamese",
                                          "ChineseSimplified",
                                          "ChineseTraditional",
                                          "Hindi",
                                          "Unknown"};
// The same order; several codes mean one language.
constexpr std::string_view Codes[] = {"af", "ar", "eu",    "be", "bg",          "ca", "",   "cs", "da",
                                      "nl", "en", "et",    "fo", "fi",          "fr", "de", "el", "he iw",
                                      "hu", "is", "id in", "it", "ja",          "ko", "lv", "lt", "no nb nn",
                                      "pl", "pt", "ro",    "ru", "sh sr hr bs", "sk", "sl", "es", "sv",
                                      "th", "tr", "uk",    "vi", "zh",          "",   "hi", ""};
// Catches a name added without its code, but not two entries in a different order.
static_assert(std::size(Languages) == 44 && std::size(Codes) == 44);

ScreenInsets simulatedInsets;
// Empty means that the real value is asked for. The setters below always store a value, so a
// simulation can be changed but not ended.
std::optional<std::string_view> simulatedLanguage;
std::optional<PhoneNetwork> simulatedNetwork;
std::map<std::string, Phone::Opener, std::less<>> otherOpeners;  // by the beginning of the address

// What stays the same from the first start on, kept in a file of its own: it must outlast cleared
// preferences.
struct Installation {
    std::string folder;
    std::string deviceId, advertisingId;
    std::int64_t time = 0;
};

// Reads the file once for each data folder and keeps the result. When the folder changes, the same
// object is filled anew, so references that deviceId() and advertisingId() gave out earlier then
// show the new ids.
const Installation& installation() {
    static Installation known;
    if (known.folder == Files::folder()) return known;
    static constexpr std::string_view file = "installation.json";
    Json json;
    try {
        // A missing file reads as an empty object and so takes the same way as a first start.
        json = Json::parse(Files::read(file).value_or("{}"));
    } catch (const JsonError&) {
        // Damaged: to the game this is a new installation.
    }
    // If one id is missing, both are made anew along with the time, so the three always belong to
    // the same start.
    if (json["device"].asText().empty() || json["advertising"].asText().empty()) {
        using namespace std::chrono;
        const auto now = duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
        json = Json::object({{"device", newGuid()}, {"advertising", newGuid()}, {"time", std::int64_t(now)}});
        Files::write(file, json.text(), Files::Care::Durable);
    }
    known = {Files::folder(), json["device"].asText(), json["advertising"].asText(),
             json["time"].asInteger()};
    return known;
}

// A file that can't be read gives an empty line, which model() replaces by a general name.
std::string firstLineOf(const char* file) {
    std::ifstream stream(file);
    std::string line;
    std::getline(stream, line);
    return line;
}

// "VmRSS:     5400 kB" in a file of the kernel.
int megabytesIn(const char* file, std::string_view name) {
    std::ifstream stream(file);
    for (std::string line; std::getline(stream, line);) {
        // atoi skips the blanks after the name and stops at "kB"; the division rounds down, so
        // 5400 kB are 5 megabytes.
        if (line.starts_with(name)) return std::atoi(line.c_str() + name.size()) / 1024;
    }
    // Also the answer when the file can't be opened.
    return 0;
}

// The system's opener gets the address as one argument; no shell ever reads it.
bool openWithSystem(const std::string& address) {
    char program[] = "xdg-open";
    // The argument list wants characters that may be written to, so the address is copied.
    std::string argument = address;
    char* arguments[] = {program, argument.data(), nullptr};
    pid_t child = 0;
    // Success means that the opener has started, not that it could show the address.
    if (::posix_spawnp(&child, program, nullptr, nullptr, arguments, environ) != 0) return false;
    // Someone must wait for the child, or it stays in the process table after its end. A thread of
    // its own does it, so the game doesn't stand still.
    std::thread([child] { ::waitpid(child, nullptr, 0); }).detach();
    return true;
}

}  // namespace

// The insets shrink the window from all sides: 1080 x 1920 with 100 at the top and 50 at the
// bottom leaves 1080 x 1770, starting at y = 50.
Rect Phone::safeArea() {
    const Vector2Int size = Window::size();
    const auto& [left, bottom, right, top] = simulatedInsets;
    return {float(left), float(bottom), float(size.x - left - right), float(size.y - bottom - top)};
}
ScreenInsets Phone::insets() { return simulatedInsets; }
void Phone::insets(ScreenInsets insets) { simulatedInsets = insets; }

std::span<const std::string_view> Phone::languages() { return Languages; }

std::string Phone::locale() {
    // The first variable that is set and not empty decides, in the order in which POSIX ranks
    // them.
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* value = std::getenv(name);
        if (!value || !*value) continue;
        const std::string_view locale(value);
        // These name no country or language. The search ends here, without a look at the variables
        // that rank lower.
        if (locale == "C" || locale.starts_with("C.") || locale == "POSIX") break;
        // Cuts off encoding and variant: "de_DE.UTF-8" becomes "de_DE". Without either, the whole
        // value stays.
        return std::string(locale.substr(0, locale.find_first_of(".@")));
    }
    return "en_US";
}

std::string_view Phone::language() {
    if (simulatedLanguage) return *simulatedLanguage;
    const std::string locale = Phone::locale();
    // The code "zh" alone can't tell the two scripts apart. These two regions are picked out
    // first; any other "zh" finds "ChineseSimplified" in the table.
    if (locale == "zh_TW" || locale == "zh_HK") return "ChineseTraditional";
    const std::string code = locale.substr(0, locale.find('_'));
    for (std::size_t i = 0; i < std::size(Codes); ++i) {
        const std::size_t at = Codes[i].find(code);
        // Codes in one entry are two letters and a blank, so they start at multiples of 3: "hr" is
        // found at 6 in "sh sr hr bs". The length must be 2, because an empty code would be found
        // in the first entry.
        if (at != std::string_view::npos && at % 3 == 0 && code.size() == 2) return Languages[i];
    }
    return "Unknown";
}
void Phone::language(std::string_view name) {
    const auto* known = std::find(std::begin(Languages), std::end(Languages), name);
    // Keeps the view into the table, not the caller's, whose text may be gone by the next
    // question.
    simulatedLanguage = known == std::end(Languages) ? "Unknown" : *known;
}

// Follows the system's locale even while another language is simulated. "de_DE" gives "DE"; a bare
// "de" gives "US".
std::string Phone::country() {
    const std::string locale = Phone::locale();
    const std::size_t line = locale.find('_');
    return line == locale.npos ? "US" : locale.substr(line + 1);
}

const std::string& Phone::deviceId() { return installation().deviceId; }
const std::string& Phone::advertisingId() { return installation().advertisingId; }
std::int64_t Phone::installTime() { return installation().time; }

std::string Phone::model() {
    const std::string name = firstLineOf("/sys/class/dmi/id/product_name");
    return name.empty() ? "Linux computer" : name;
}

std::string Phone::system() {
    // Zeroed first, so that the names are empty strings if the call fails.
    utsname names{};
    ::uname(&names);
    return std::string(names.sysname) + " " + names.release;
}

std::string Phone::processor() {
    utsname names{};
    ::uname(&names);
    return names.machine;
}

// The kernel counts in kB: 16384000 kB are 16000 megabytes.
int Phone::memoryMegabytes() { return megabytesIn("/proc/meminfo", "MemTotal:"); }
int Phone::usedMemoryMegabytes() { return megabytesIn("/proc/self/status", "VmRSS:"); }

float Phone::batteryLevel() {
    int percent = -1;
    SDL_GetPowerInfo(nullptr, &percent);
    // SDL reports -1 when it can't tell, and that counts as full; 57 percent become 0.57.
    return percent < 0 ? 1 : float(percent) / 100;
}

static bool isDebug = false;
bool Phone::isDebugBuild() { return isDebug; }
void Phone::isDebugBuild(bool value) { isDebug = value; }

// A desktop never pays by the byte: any connection but the one to itself counts as a local network.
static PhoneNetwork findNetwork() {
    ifaddrs* all = nullptr;
    if (::getifaddrs(&all) != 0) return PhoneNetwork::None;
    bool isConnected = false;
    for (const ifaddrs* each = all; each; each = each->ifa_next) {
        // Of the three flags, the first two must be set and the loopback one clear.
        const bool isOutside =
            (each->ifa_flags & (IFF_UP | IFF_RUNNING | IFF_LOOPBACK)) == (IFF_UP | IFF_RUNNING);
        // The list has an entry for each address, and some have none, hence the check for null.
        // Only IPv4 and IPv6 count: an interface can be up without an address to talk from.
        isConnected |= isOutside && each->ifa_addr &&
                       (each->ifa_addr->sa_family == AF_INET || each->ifa_addr->sa_family == AF_INET6);
    }
    ::freeifaddrs(all);
    return isConnected ? PhoneNetwork::Local : PhoneNetwork::None;
}

// Asked in every frame, and looked up once a second.
PhoneNetwork Phone::network() {
    if (simulatedNetwork) return *simulatedNetwork;
    static PhoneNetwork known = PhoneNetwork::None;
    static double nextLook = 0;
    const double now = Clock::monotonicSeconds();
    // nextLook - 1 is the time of the last look. A clock that stands before it has started over,
    // and without the second test the old answer would stay until it caught up.
    if (now >= nextLook || now < nextLook - 1) {
        known = findNetwork();
        nextLook = now + 1;
    }
    return known;
}
void Phone::network(PhoneNetwork network) { simulatedNetwork = network; }

static bool openKnown(const std::string& address) {
    // The map is sorted, so of two beginnings that fit, the shorter one is asked first. Its answer
    // is final: after a false the system isn't tried.
    for (const auto& [beginning, open] : otherOpeners) {
        if (address.starts_with(beginning)) return open(address);
    }
    return openWithSystem(address);
}

bool Phone::open(const std::string& address) {
    const bool isKnown = std::any_of(std::begin(OpenedSchemes), std::end(OpenedSchemes),
                                     [&](std::string_view scheme) { return address.starts_with(scheme); });
    const bool isClean =
        std::none_of(address.begin(), address.end(), [](unsigned char c) { return c <= ' ' || c == 127; });
    // The order matters: no opener is called before both checks have passed.
    const bool isOpened = isKnown && isClean && openKnown(address);
    // What follows the question mark may be a secret.
    if (!isOpened)
        logWarning("Phone", "This address can't be opened: " + address.substr(0, address.find('?')));
    return isOpened;
}

void Phone::opener(std::string_view beginning, Opener opener) {
    // Erased first, because emplace would leave an existing opener in place.
    otherOpeners.erase(std::string(beginning));
    if (opener) otherOpeners.emplace(beginning, std::move(opener));
}

std::string Phone::clipboard() {
    char* text = SDL_GetClipboardText();
    std::string result = text ? text : "";
    // The text belongs to the caller and must go back through SDL's own free, which also accepts
    // null.
    SDL_free(text);
    return result;
}
void Phone::clipboard(const std::string& text) { SDL_SetClipboardText(text.c_str()); }
