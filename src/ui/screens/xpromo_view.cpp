/*
 * Plays the films of other games in a tile that flies in, and on a tap reports the tap and opens
 * the store. The resting pose and the list of games are taken once at creation; each enabling then
 * picks a film to begin with and starts the flight from a displaced pose. Disabling stops both the
 * flight and the film.
 */
#include "ui/screens/xpromo_view.h"

#include "engine/base/format.h"
#include "engine/platform/phone.h"
#include "framework/helpers/random_service.h"
#include "framework/helpers/web_request.h"
#include "framework/reports/tracking.h"
#include "framework/services/oskeln_service.h"
#include "monetization/ad_service.h"
#include "monetization/ltv_service.h"

void XpromoView::whenCreated() {
    // Remembered now, because Appear moves and turns the tile away and needs a pose to return to.
    place_ = rect().anchoredPosition();
    angles_ = object().localAngles();
    scale_ = object().localScale();
    entries_ = Configs::Xpromo->XpromoEntries;
    // The game that is running doesn't advertise itself.
    std::erase_if(entries_, [](const XpromoEntry& each) { return each.GooglePlayAppId == Phone::package(); });
    VideoPlayer->ended += {this, &XpromoView::showNext};
}

void XpromoView::whenEnabled() {
    const auto ads = OskelnService::Instance().AdService;
    // Beyond this line the list has at least one entry, which the remainder in showNext relies on.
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

void XpromoView::Appear() {
    rect().anchoredPosition(place_ + ShowAnimationPositionOffset);
    object().localAngles(ShowAnimationRotationOffset);
    Group->alpha(0);
    // In the first session the tile stays transparent and lets touches through; its film has
    // already been started by Show.
    const bool isShown = !OskelnService::Instance().IsFirstSession;
    Group->catchesTouches(isShown);
    if (!isShown) return;
    // With a ShowDelay of 2 the parts begin at 2.15 seconds; the tile is opaque at 2.45 and at
    // rest at 2.95.
    appearing_ = TweenSequence(this)
                     .insert(0.15f, Tween::moveAnchored(*this, place_, 0.8f).ease(Ease::OutExpo))
                     .insert(0.15f, Tween::rotate(*this, angles_, 0.8f).ease(Ease::OutExpo))
                     .insert(0.15f, Tween::fade(Group, 1, 0.3f))
                     .delay(ShowDelay);
}

std::string BuildAttributedXpromoUrl(std::string_view tracker) {
    const std::string link =
        format("https://{0}/{1}?campaign=xpromo&adgroup={2}_{3}&creative={4}", Configs::Xpromo->TrackerHost,
               percentEncoded(tracker), percentEncoded(Phone::package()), percentEncoded(Phone::version()),
               LtvService::Instance().RetrieveValue(LtvParam::MaxLevel, -1));
    // With an advertising id the link carries that; without one it describes the device by type
    // and system.
    if (const std::string& id = Phone::advertisingId(); !id.empty())
        return link + "&gps_adid=" + percentEncoded(id);
    return link + "&device_type=Handheld&os_name=" + percentEncoded(Phone::system());
}

// The store opens whether or not the attribution service answers.
void XpromoView::OnPointerClick(const PointerEvent&) {
    // The entry is copied, because the next film may change current_ while the request is still
    // awaited.
    launch([entry = entries_[current_]]() -> Task<> {
        logDebug("Tracking", "TrackXpromo " + entry.Name);
        track("add_to_wishlist", 1, {{"content_type", entry.Name}});
        // Awaited before the store opens, with a timeout so that a silent server can't hold the
        // player for long.
        if (!Configs::Xpromo->TrackerHost.empty())
            co_await sendWebRequest({.url = BuildAttributedXpromoUrl(entry.AndroidTracker), .timeout = 5});
        Phone::open("market://details?id=" + entry.GooglePlayAppId);
    });
}
