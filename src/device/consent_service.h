// The service that asks the player what may be done with his data, and keeps the answers.
//
// Scripts: "consent.start": start, fail. "consent.ask": accept all, deny all, later.
#pragma once

#include <functional>
#include <string>
#include <vector>

struct ConsentVendor {
    std::string id;    // the service's own
    std::string name;  // for the player
};

struct DataConsent {
    ConsentVendor vendor;
    bool isGranted = false;
};

enum class ConsentAnswer { AcceptAll, DenyAll, Granular, None };

class ConsentService {
public:
    struct Result {
        ConsentAnswer answer = ConsentAnswer::None;
        std::vector<DataConsent> consents;
    };
    using WhenAnswered = std::function<void(const Result&)>;

    // Tells whether the service stands, and whether the player still has to be asked.
    static void start(std::vector<ConsentVendor> vendors,
                      std::function<void(bool isUp, bool mustAsk)> whenStarted);
    static bool isStarted();
    // The form itself; the second one lists each vendor, with today's choices.
    static void ask(WhenAnswered whenAnswered);
    static void askInDetail(WhenAnswered whenAnswered);
    static void acceptAll();
    static void denyAll();

    static std::vector<DataConsent> consents();
    static std::string text();  // all choices in one word, as partners read them
};
