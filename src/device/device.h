// The phone and its vendors, played locally.
//
// Every service in this folder answers as its vendor's would: at the beginning of a later frame, never inside
// the call, and exactly once. What it answers is the usual thing, unless a script wants it otherwise:
//
//     Device::script("rewarded.load", "no fill");      // the next load finds no advertisement
//     Device::script("store.buy", "cancel", 2);        // the next buyer thinks for two seconds, then cancels
//     Device::script("rewarded.load", "silence");      // no answer, ever
//
// Answers that are scripted for one question come one after the other. The questions and their answers are
// named where they are asked.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/json.h"

// What the phone itself shows over the game: the store's question, a permission, a form of consent.
struct DeviceDialog {
    std::string question;  // as a script calls it
    std::string title, text;
    std::vector<std::string> choices;  // the first is the usual one
};

class Surroundings;

class Device {
public:
    // All of it, as the engine is started with.
    static Surroundings& phone();

    using Answer = std::function<void(const std::string& answer)>;

    static void script(std::string_view question, std::string_view answer, double delay = 0);
    // The same from a text: {"store.buy": ["cancel", {"answer": "buy", "delay": 2}]}
    static void script(const Json& script);
    static void forgetScript();

    // Finds the answer and hands it over in a later frame.
    static void ask(std::string_view question, std::string_view usual, Answer hear);
    // Shows the dialog until the player has chosen, or a script did. Where nobody plays, the first choice is
    // taken. Dialogs wait for each other.
    static void ask(DeviceDialog dialog, Answer hear);
    static const DeviceDialog* dialog();  // the one on the screen
    static void choose(std::string_view choice);

    // Later answers of a service rest while the game does; what stands on the phone's own screen goes on.
    enum class Rest { WithTheGame, Never };
    static void later(double delay, std::function<void()> answer, Rest rest = Rest::WithTheGame);

    // What a service knows of earlier runs, kept apart from the game's own values as a vendor would.
    static Json recall(std::string_view service);
    static void remember(std::string_view service, Json memory);  // on the disk when it returns

    // A file of the content, such as a price list. Null, with a line in the log, when it can't be read.
    static Json content(std::string_view path);
    // In the phone's language, where the content has it. What vendors say is known by its English words.
    static std::string translated(const std::string& english);

    // A new run of the game: what earlier ones asked and listened to is forgotten, what was stored is not.
    static void start(bool hasPlayer);
    static bool hasPlayer();  // somebody sees the screen and can answer
    static void hasPlayer(bool plays);
    static void step(double seconds);
};
