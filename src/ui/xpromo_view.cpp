/*
 * Plays a film about another app, drawn at random each time the view is enabled, and opens that
 * app's store page on a tap. whenCreated prepares the entries and the resting place that Show and
 * Appear rely on. When a film ends, ShowNext is called.
 */
#include "ui/xpromo_view.h"

#include "engine/format.h"
#include "engine/phone.h"
#include "framework/configs.h"
#include "framework/oskeln_service.h"
#include "framework/random_service.h"
#include "framework/web_request.h"
#include "monetization/ad_service.h"
#include "monetization/tracking.h"

void XpromoView::whenCreated() {
    // Taken once, because Appear moves the rect away: a flight cut short by whenDisabled would
    // otherwise pass for the resting place.
    place_ = rect().anchoredPosition();
    scale_ = object().localScale();
    entries_ = Configs::Xpromo->XpromoEntries;
    // The app doesn't advertise itself. This may leave the list empty, and then whenEnabled
    // switches the view off.
    std::erase_if(entries_, [](const XpromoEntry& each) { return each.GooglePlayAppId == Phone::package(); });
    VideoPlayer->ended += {this, &XpromoView::ShowNext};
}

void XpromoView::whenEnabled() {
    const auto ads = OskelnService::Instance().AdService;
    // Has to come before the draw, since an empty list has no index to offer.
    if (entries_.empty() || (ads && ads->AdsDisabled())) return object().active(false);
    Show(std::size_t(RandomService::View.integer(0, int(entries_.size()))));
    Appear();
}

void XpromoView::whenDisabled() {
    appearing_.kill();
    VideoPlayer->stop();
}

void XpromoView::Show(std::size_t index) {
    current_ = index;
    VideoPlayer->film(entries_[index].VideoClip);
    Title->text(entries_[index].Name);
    VideoPlayer->play();
}

// Flies in from the lower right, turning over.
void XpromoView::Appear() {
    rect().anchoredPosition(place_ + Vector2{600, -400});
    object().localAngles({0, 0, -180});
    Group->alpha(0);
    // In the first session no flight starts, so the view stays shifted and fully transparent while
    // its film plays.
    if (OskelnService::Instance().IsFirstSession) return;
    // All three begin together at 0.15 s. The view is opaque at 0.45 s and goes on moving and
    // turning until 0.95 s, with ShowDelay on top.
    appearing_ = TweenSequence(this)
                     .insert(0.15f, Tween::moveAnchored(*this, place_, 0.8f).ease(Ease::OutExpo))
                     .insert(0.15f, Tween::rotate(*this, {}, 0.8f).ease(Ease::OutExpo))
                     .insert(0.15f, Tween::fade(Group, 1, 0.3f))
                     .delay(ShowDelay);
}

static std::string percentEncoded(std::string_view text) {
    std::string result;
    // Unsigned, because std::isalnum must not be given a negative value, and bytes above 127 would
    // be negative where char is signed. A space becomes "%20", and a letter of two UTF-8 bytes
    // becomes two such groups.
    for (const unsigned char c : text) {
        const bool isPlain = std::isalnum(c) || std::string_view("-._~").find(char(c)) != std::string::npos;
        result += isPlain ? std::string(1, char(c)) : "%" + toText(int(c), "X2");
    }
    return result;
}

static std::string trackerLink(const XpromoEntry& entry) {
    const auto& host = Configs::Xpromo->TrackerHost;
    std::string link = "https://" + host + "/" + percentEncoded(entry.AndroidTracker) +
                       "?campaign=xpromo&adgroup=" + percentEncoded(Phone::package()) + "_" +
                       percentEncoded(Phone::version());
    // Without an advertising id the link describes the device by its type and system instead.
    if (const std::string& id = Phone::advertisingId(); !id.empty())
        return link + "&gps_adid=" + percentEncoded(id);
    return link + "&device_type=Handheld&os_name=" + percentEncoded(Phone::system());
}

// The store opens whether or not the attribution service answers.
void XpromoView::OnPointerClick(const PointerEvent&) {
    // The task holds its own entry, since current_ may have moved on to the next film while the
    // request is awaited.
    launch([entry = entries_[current_]]() -> Task<> {
        track("add_to_wishlist", 1, {{"content_type", entry.Name}});
        if (!Configs::Xpromo->TrackerHost.empty())
            co_await sendWebRequest({.url = trackerLink(entry), .timeout = 5});
        Phone::open("market://details?id=" + entry.GooglePlayAppId);
    });
}
