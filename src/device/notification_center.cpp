/*
 * Plays the phone's side of notifications. One record holds what waits, what is shown and the
 * player's permission, and changes to it are written out with keep(), so that it outlives the run.
 * schedule() keeps the waiting ones sorted by time, and showDue() takes the due ones from the
 * front. start() does so silently for the time the game was away, while step() also tells the
 * listeners of received().
 */
#include "device/notification_center.h"

#include <algorithm>
#include <utility>

#include "device/device.h"
#include "engine/base/log.h"

namespace {

struct Memory : Record {
    std::vector<PhoneNotification> waiting, shown;
    std::optional<PhoneNotification> tapped;
    // Empty until the player has answered, which is how wasAsked() knows.
    std::optional<bool> isAllowed;
    int lastId = 0;
    FIELDS(Record, waiting, shown, tapped, isAllowed, lastId)
};

Memory& memory() {
    static Memory& instance = *new Memory;
    return instance;
}
std::vector<NotificationChannel> knownChannels;
std::optional<PhoneNotification> opener;

void keep() { Device::remember("notifications", write(memory())); }

bool erase(std::vector<PhoneNotification>& from, int id) {
    return std::erase_if(from, [id](const PhoneNotification& each) { return each.id == id; }) > 0;
}

// Moves what is due to the screen and gives it back, the earliest first.
std::vector<PhoneNotification> showDue() {
    std::vector<PhoneNotification> due;
    auto& waiting = memory().waiting;  // in the order of their times
    while (!waiting.empty() && waiting.front().time <= Clock::now()) {
        due.push_back(std::move(waiting.front()));
        waiting.erase(waiting.begin());
    }
    if (due.empty()) return due;
    // Without permission, what is due leaves the waiting list all the same and is shown nowhere.
    if (NotificationCenter::isAllowed()) {
        for (const PhoneNotification& each : due) {
            // A newer one replaces the shown one of its id and goes to the end.
            erase(memory().shown, each.id);
            memory().shown.push_back(each);
        }
    }
    keep();
    return due;
}

}  // namespace

void NotificationCenter::start() {
    memory() = {};
    guarded("NotificationCenter", [] { read(memory(), Device::recall("notifications")); });
    // Taken out and saved at once, so that one tap doesn't open the start after this one too.
    opener = std::exchange(memory().tapped, std::nullopt);
    if (opener) keep();
    showDue();  // nobody was there to receive them
}

void NotificationCenter::step() {
    if (memory().waiting.empty() || memory().waiting.front().time > Clock::now()) return;
    // The list is a copy of its own, so a listener may schedule or cancel while it is walked.
    for (const PhoneNotification& each : showDue()) {
        if (isAllowed()) received()(each);
    }
}

void NotificationCenter::addChannel(NotificationChannel channel) {
    std::erase_if(knownChannels, [&](const NotificationChannel& each) { return each.id == channel.id; });
    knownChannels.push_back(std::move(channel));
}
const std::vector<NotificationChannel>& NotificationCenter::channels() { return knownChannels; }

void NotificationCenter::askPermission(std::function<void(bool)> hear) {
    // Even a known answer goes through later(), so hear is not called inside this call.
    if (wasAsked()) return Device::later(0, [hear = std::move(hear)] { hear(isAllowed()); });
    Device::ask({.question = "notifications.permission",
                 .title = "Notifications",
                 .text = "May this game send you reminders?",
                 .choices = {"allow", "deny"}},
                [hear = std::move(hear)](const std::string& answer) {
                    // Any word but "allow" counts as a refusal.
                    memory().isAllowed = answer == "allow";
                    keep();
                    hear(isAllowed());
                });
}
bool NotificationCenter::wasAsked() { return memory().isAllowed.has_value(); }
bool NotificationCenter::isAllowed() { return memory().isAllowed.value_or(false); }

int NotificationCenter::schedule(PhoneNotification notification) {
    // lastId is saved with the rest, so numbering goes on across runs; the first one given is 1.
    if (notification.id == PhoneNotification::NoId) notification.id = ++memory().lastId;
    const int id = notification.id;
    auto& waiting = memory().waiting;
    // The old one goes before the place is sought, since erasing afterwards would spoil the
    // iterator. Of two with the same time, the one scheduled later comes second.
    erase(waiting, id);
    const auto place =
        std::upper_bound(waiting.begin(), waiting.end(), notification.time,
                         [](DateTime time, const PhoneNotification& each) { return time < each.time; });
    waiting.insert(place, std::move(notification));
    keep();
    return id;
}

void NotificationCenter::cancel(int id) {
    if (erase(memory().waiting, id)) keep();
}
void NotificationCenter::cancelAll() {
    if (!std::exchange(memory().waiting, {}).empty()) keep();
}
void NotificationCenter::dismiss(int id) {
    if (erase(memory().shown, id)) keep();
}
void NotificationCenter::dismissAll() {
    if (!std::exchange(memory().shown, {}).empty()) keep();
}

const std::vector<PhoneNotification>& NotificationCenter::waiting() { return memory().waiting; }
const std::vector<PhoneNotification>& NotificationCenter::shown() { return memory().shown; }

Event<const PhoneNotification&>& NotificationCenter::received() {
    static Event<const PhoneNotification&>& event = *new Event<const PhoneNotification&>;
    return event;
}

const PhoneNotification* NotificationCenter::openedWith() { return opener ? &*opener : nullptr; }

void NotificationCenter::tap(int id) {
    const auto& shown = memory().shown;
    const auto tapped = std::find_if(shown.begin(), shown.end(),
                                     [id](const PhoneNotification& each) { return each.id == id; });
    if (tapped == shown.end()) return;
    // Copied before the erase, which removes the element that tapped points to.
    opener = memory().tapped = *tapped;
    if (tapped->goesWhenTapped) erase(memory().shown, id);
    keep();
}
