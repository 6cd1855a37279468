/*
 * Passes the review prompt and the store's addresses on to Device as questions; the two review
 * calls boil the answer down to a bool, while an opened store page ignores it.
 */
#include "device/app_review.h"

#include "device/device.h"
#include "engine/platform/phone.h"

void AppReview::request(std::function<void(bool)> hear) {
    Device::ask("review.request", "ready",
                [hear = std::move(hear)](const std::string& answer) { hear(answer == "ready"); });
}

void AppReview::launch(std::function<void(bool)> hear) {
    // "not now" counts as shown, too; just "fail" reports false.
    Device::ask({.question = "review.launch",
                 .title = "Do you enjoy the game?",
                 .text = "⭐⭐⭐⭐⭐",
                 .choices = {"five stars", "not now"}},
                [hear = std::move(hear)](const std::string& answer) { hear(answer != "fail"); });
}

void AppReview::servePages() {
    Phone::opener("market://", [](const std::string& address) {
        Device::ask({.question = "store.page", .title = "Store", .text = address, .choices = {"close"}},
                    [](const std::string&) {});
        return true;
    });
}
