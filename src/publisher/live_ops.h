// Offers that the publisher's live-ops service makes at certain points of the game.
//
//     OfferRequest request;
//     request.trigger_point = "level_failed";
//     request.total_stats.iap_count = purchases;
//     const std::optional<Offer> offer = co_await VimbelLiveOpsManager::Instance().ask(std::move(request));
//
// The game tells what only it knows, the counters tell the rest. An offer that is to be shown draws itself,
// from a template that came with it and pictures that were fetched at the start. What it leads to is told by
// events.
#pragma once

#include <optional>

#include "engine/core/event.h"
#include "engine/core/task.h"
#include "framework/helpers/singleton.h"
#include "publisher/records.h"

// One piece of an offer's picture. Its place counts from the upper left corner of the container, downwards.
struct OfferComponent : Record {
    std::string type_, name, url, characters, action, text_align_horizontal, text_align_vertical;
    float x = 0, y = 0, width = 0, height = 0;
    float real_w = 0, real_h = 0, rotation = 0;  // a text's own box, and its turn in radians, clockwise
    std::int32_t font_size = 0;
    std::string font_post_script_name;
    std::string fill, stroke;  // "17465C"; black when it is no colour
    float stroke_weight = 0;
    FIELDS(Record, type_, name, url, characters, action, text_align_horizontal, text_align_vertical, x, y,
           width, height, real_w, real_h, rotation, font_size, font_post_script_name, fill, stroke,
           stroke_weight)
};
struct OfferContainer : Record {
    float width = 1080, height = 1920;
    FIELDS(Record, width, height)
};
struct OfferUIData : Record {
    OfferContainer container;
    std::vector<OfferComponent> components;
    FIELDS(Record, container, components)
};

struct Offer : Record {
    bool show = false;
    std::int32_t pop_up_type = 0;
    std::string offer_name, segment, status;
    std::int64_t timestamp = 0;
    OfferUIData template_;
    std::vector<MirrorData> template_fields;  // what the template's texts say in this offer
    FIELDS(Record, show, pop_up_type, offer_name, segment, status, timestamp, template_, template_fields)
};

enum class PurchaseType { soft_currency, hard_currency, rewarded, iap, unknown };
const char* enumNames(PurchaseType);

struct OfferProduct : Record {
    std::string name;
    std::int32_t amount = 0;
    FIELDS(Record, name, amount)
};
// What an offer costs and gives: so many coins, so many videos, or a product of the store.
struct PurchaseOption : Record {
    std::string name;
    std::vector<OfferProduct> offer_products;
    std::string type_, value;
    FIELDS(Record, name, offer_products, type_, value)

    PurchaseType kind() const;
    std::string price(
        const class FontAsset& font) const;  // as the player reads it; throws when there is none
};

// The player's state, as the service judges it.
struct OfferLevel : Record {
    std::int32_t current = 0, last_played = 0;
    std::string state, status, current_id, last_id;
    FIELDS(Record, current, last_played, state, status, current_id, last_id)
};
struct OfferStats : Record {
    std::int32_t interstitial_count = 0, rewarded_count = 0, iap_count = 0;
    std::int64_t playtime = 0;  // milliseconds
    std::int32_t level_start_count = 0, level_complete_count = 0;
    float iap_ltv = 0, ad_ltv = 0, currency_transaction_amount = 0;
    std::int32_t boss_level_started_count = 0, boss_level_completed_count = 0,
                 challenge_level_started_count = 0, challenge_level_completed_count = 0;
    FIELDS(Record, interstitial_count, rewarded_count, iap_count, playtime, level_start_count,
           level_complete_count, iap_ltv, ad_ltv, currency_transaction_amount, boss_level_started_count,
           boss_level_completed_count, challenge_level_started_count, challenge_level_completed_count)
};
struct TotalStats : OfferStats {
    std::int32_t session_count = 0;
    FIELDS(OfferStats, session_count)
};
struct SessionStats : OfferStats {
    std::int32_t daily_session_count = 0, fail_count = 0, recurring_fail_count = 0;
    std::vector<Offer> list_of_offers;
    FIELDS(OfferStats, daily_session_count, fail_count, recurring_fail_count, list_of_offers)
};
struct InventoryItem : Record {
    std::string name;
    std::int32_t amount = 0, max_amount = 0;
    FIELDS(Record, name, amount, max_amount)
};
struct CurrencyAmount : Record {
    std::int32_t health = 0, coin = 0, booster = 0;
    FIELDS(Record, health, coin, booster)
};
struct OfferCount : Record {
    std::string key;
    std::int32_t count = 0;
    FIELDS(Record, key, count)
};
struct FirstOfferTimestamp : Record {
    std::string key;
    std::int64_t timestamp = 0;
    FIELDS(Record, key, timestamp)
};

struct OfferRequest : BaseData {
    OfferLevel level;
    TotalStats total_stats;
    SessionStats session_stats;
    std::vector<Offer> offers;  // the latest ones shown
    std::vector<InventoryItem> inventory_items;
    CurrencyAmount currency_amount;
    std::string trigger_point, subscription_type;
    std::vector<FirstOfferTimestamp> first_offer_timestamps;
    std::vector<std::string> purchased_offers, purchased_products;
    std::vector<OfferCount> offer_counts;
    FIELDS(BaseData, level, total_stats, session_stats, offers, inventory_items, currency_amount,
           trigger_point, subscription_type, first_offer_timestamps, purchased_offers, purchased_products,
           offer_counts)
};

class VimbelLiveOpsManager : public Singleton<VimbelLiveOpsManager> {
public:
    // Fetches pictures and prices; raises Ready when both are there.
    Task<> RetrieveOfferAssetUrls();
    // None when there is no offer, or no answer in time.
    Task<std::optional<Offer>> ask(OfferRequest request);

    const PurchaseOption* option(std::string_view name) const;

    bool isReady() const { return isReady_; }
    void DeleteAllAssets();

    Event<> Ready;
    Event<const std::vector<PurchaseOption>&> Shown, Dismissed;  // with the options whose prices it shows
    // The game sells the option and tells OfferPopup::current() how that ended.
    Event<const PurchaseOption&> PurchaseRequested;

    static std::string fileOf(std::string_view url);  // of a fetched picture

private:
    friend class OfferPopup;
    static Task<> fetch(std::string url, std::size_t room);
    static Task<> fetchAll(std::vector<std::string> urls);
    Task<> fetchPrices();
    void noteShown(const Offer& offer, const std::string& triggerPoint);
    void notePurchased(const Offer& offer);

    std::vector<PurchaseOption> options_;
    bool isReady_ = false;
};
