/*
 * Prepares the pictures and purchase options that offers need, asks the live-ops service for an
 * offer at a trigger point, and keeps the histories that go with each question.
 * RetrieveOfferAssetUrls reads the server's list, deletes files that are no longer on it, fetches
 * what is lacking and then raises Ready. ask fills the request from stored counters and records;
 * when the offer is really shown, noteShown writes it back to those records, so the next request
 * carries it. Both need a core and the remote switch, and stop at once without them.
 */
#include "publisher/live_ops.h"

#include <chrono>
#include <filesystem>
#include <future>

#include "device/app_store.h"
#include "engine/base/codec.h"
#include "engine/base/files.h"
#include "engine/graphics/pixels.h"
#include "engine/text/font_asset.h"
#include "framework/config/remote_config.h"
#include "framework/saving/stored_record.h"
#include "publisher/meta_data_utils.h"
#include "publisher/offer_popup.h"
#include "publisher/publisher_ids.h"
#include "publisher/signed_call.h"
#include "publisher/vimbel_core.h"
#include "publisher/vimbel_log.h"

static constexpr std::string_view Folder = "OfferAssets/";
static constexpr std::size_t LongestName = 200, OffersKept = 10;
// In bytes, of the files: a screen full of noise, and all pictures together.
static constexpr std::size_t LargestPicture = 16 << 20, RoomForPictures = 100 << 20;
static constexpr std::size_t MostPictures = 40;
static constexpr float PictureSeconds = 60;  // then the next one has its turn

// These names must keep the order of PurchaseType, because kind() casts the number found for a
// name straight to that enum.
const char* enumNames(PurchaseType) { return "soft_currency, hard_currency, rewarded, iap, unknown"; }

struct OfferUiUrls : Record {
    std::vector<std::string> image_urls, anim_urls;
    std::vector<PurchaseOption> purchase_options;
    FIELDS(Record, image_urls, anim_urls, purchase_options)
};

// --- what offers cost ---

PurchaseType PurchaseOption::kind() const {
    // Lower case lets "IAP" from the server match "iap". A name that is not in the list becomes
    // unknown here; fetchPrices logs it and price() throws.
    return PurchaseType(
        enumValue(enumNames(PurchaseType()), lowerCase(type_)).value_or(int(PurchaseType::unknown)));
}

// A sign of a currency that the font lacks gives way to the currency's code.
static std::string storePrice(const StoreProduct& product, const FontAsset& font) {
    std::vector<ShapedGlyph> glyphs;
    font.shape(product.priceText, glyphs);
    // One glyph from a fallback font, or glyph 0, which stands for a missing character, is enough
    // to give up the store's own text. With price 49.99 and currency TRY the result is then "49.99
    // TRY".
    const bool hasAll = std::ranges::all_of(
        glyphs, [&](const ShapedGlyph& each) { return each.font == &font && each.glyph != 0; });
    return hasAll ? product.priceText : product.price + " " + product.currency;
}

// What value means depends on the kind: a product id for iap, a whole number for the others. A
// hard_currency option with value "250" gives "250", while one with "abc" throws. Callers must be
// ready for std::runtime_error whenever no price can be told.
std::string PurchaseOption::price(const FontAsset& font) const {
    if (kind() == PurchaseType::unknown)
        throw std::runtime_error("Purchase option type is undefined: " + type_);
    if (kind() == PurchaseType::iap) {
        // Before the store has started it is not asked at all, and the option counts as having no
        // local price, just like an unknown product.
        const StoreProduct* product = AppStore::isStarted() ? AppStore::find(value) : nullptr;
        if (!product) throw std::runtime_error(name + " has no local pricing.");
        return storePrice(*product, font);
    }
    if (const auto count = parseInteger(value)) return std::to_string(*count);
    throw std::runtime_error(
        name + (kind() == PurchaseType::rewarded ? " has no RewardedAdCount." : " has no cost."));
}

// The game tells the store of its own products first: it knows which of them last.
Task<> VimbelLiveOpsManager::fetchPrices() {
    // The loop keeps a reference into options_ while it waits, so the list must not be replaced
    // until this task has ended.
    for (const PurchaseOption& each : options_) {
        if (each.kind() == PurchaseType::unknown)
            VimbelLog::LogError("OFFERUI", "Purchase option type not defined.");
        if (each.kind() != PurchaseType::iap) continue;
        if (each.value.empty()) {
            VimbelLog::LogError("OFFERUI", "Missing product id.");
            continue;
        }
        // The wait stands inside the loop, so a list without store products does not wait for the
        // store.
        co_await Wait::until(AppStore::isStarted);
        AppStore::define(each.value, ProductKind::Consumable);
    }
    VimbelLog::Log("OFFEUI", "Offer products ready.");
}

// The first of several options with the same name wins, and an unknown name gives null. The
// pointer leads into options_, so it must not be kept beyond the next RetrieveOfferAssetUrls,
// which replaces the list.
const PurchaseOption* VimbelLiveOpsManager::option(std::string_view name) const {
    for (const PurchaseOption& each : options_) {
        if (each.name == name) return &each;
    }
    return nullptr;
}

// --- pictures ---

std::string VimbelLiveOpsManager::fileOf(std::string_view url) {
    // The same address has to give the same name in each run, or files already fetched would not
    // be found again. Base64 turns 3 bytes into 4 characters, so an address of 150 bytes just fits
    // into 200; a longer one is named by its hash, 64 hex digits.
    std::string name = toBase64Url(url);
    if (name.size() > LongestName) name = toHex(sha256(url));
    return std::string(Folder) + name;
}

// A large picture takes longer than a frame may, so another thread looks at it.
static Task<bool> isPicture(const std::string& file) {
    // The thread reads the caller's bytes by reference, so they must stay in place until it is
    // done. A future from std::async waits for its thread when it is destroyed, so the thread does
    // not outlive this coroutine's frame.
    std::future<bool> answer = std::async(std::launch::async, [&file] {
        return bool(Pixels::read({reinterpret_cast<const std::uint8_t*>(file.data()), file.size()}));
    });
    // Waiting for zero seconds only looks whether the result is there, so the frame is not held
    // up.
    co_await Wait::until(
        [&] { return answer.wait_for(std::chrono::seconds(0)) == std::future_status::ready; });
    co_return answer.get();
}

Task<> VimbelLiveOpsManager::fetch(std::string url, std::size_t room) {
    // The smaller limit counts: with 10 MB of room left, a picture may have 10 MB and not 16.
    const HttpCall call({.url = url, .largestBody = std::min(room, LargestPicture)});
    co_await Wait::until([&] { return call.isDone(); }, PictureSeconds);
    if (!call.isDone()) co_return VimbelLog::Log("OFFERUI", "No texture came in time: " + url);
    const std::string& file = call.answer().body;
    // The tests run from left to right: a failed call is not decoded, and only what decodes as a
    // picture is written. fetchAll relies on this, since it skips a file that exists without
    // looking inside.
    if (call.answer().isSuccess() && co_await isPicture(file) && Files::write(fileOf(url), file))
        co_return VimbelLog::Log("OFFERUI", "Downloaded: " + url);
    VimbelLog::Log("OFFERUI",
                   "Could not download texture: " +
                       (call.answer().isSuccess() ? "Failed to download the texture" : call.answer().error));
}

// The wanted names must be built by fileOf, folder included, to match the listed ones. An empty
// set deletes all files listed.
static void deleteFilesBut(const std::set<std::string>& wanted) {
    for (const std::string& file : Files::list("OfferAssets")) {
        if (!wanted.contains(file)) Files::remove(file);
    }
}

// Only files go. The options and isReady_ stay as they are.
void VimbelLiveOpsManager::DeleteAllAssets() {
    deleteFilesBut({});
    VimbelLog::Log("OFFERUI", "All assets deleted.");
}

// Also guards the uses of VimbelCore::Instance() further down, which do not check for null
// themselves. Without a remote value the tool is off.
static bool isEnabled() {
    return VimbelCore::Instance() && RemoteConfig::GetInstance().GetBool("live_ops_tool_enabled", false);
}

// With an error code, file_size does not throw for a missing file but returns the largest number
// there is. Passed on, that would use up all the room at once, so it becomes 0.
static std::size_t sizeOf(const std::string& file) {
    std::error_code isMissing;
    const std::size_t size = std::filesystem::file_size(Files::path(file), isMissing);
    return isMissing ? 0 : size;
}

// One after the other: nobody waits for them, and together they would fill the memory.
Task<> VimbelLiveOpsManager::fetchAll(std::vector<std::string> urls) {
    std::size_t room = RoomForPictures;
    // The size is unsigned; taking away no more than is left keeps room at 0 instead of letting it
    // wrap round to a huge number.
    const auto takeRoom = [&](const std::string& url) { room -= std::min(room, sizeOf(fileOf(url))); };
    // Pictures from earlier runs are counted before the first download. If they take 90 of the 100
    // MB, the new ones share the other 10.
    std::ranges::for_each(urls, takeRoom);
    for (const std::string& url : urls) {
        if (Files::exists(fileOf(url))) continue;
        co_await fetch(url, room);
        // Measured on disk after the fetch, so a picture that failed takes no room.
        takeRoom(url);
    }
}

// Each early return leaves files, options and isReady_ as they were and does not raise Ready, so
// whoever waits for that event must cope with its not coming.
Task<> VimbelLiveOpsManager::RetrieveOfferAssetUrls() {
    if (!isEnabled()) co_return;
    BaseData request;
    VimbelCore::Instance()->fill(request);
    const ServerReply reply = co_await signedCall(liveOpsUrl("/api/v2/offers/assets"), request);
    OfferUiUrls urls;
    if (!reply.read(urls)) co_return VimbelLog::Log("OFFERUI", "Could not retrieve URL's: " + reply.error);

    // Cut before the wanted names are gathered, so a picture beyond the fortieth is neither
    // fetched nor kept from an earlier run.
    if (urls.image_urls.size() > MostPictures) urls.image_urls.resize(MostPictures);
    std::set<std::string> wanted;
    for (const std::string& url : urls.image_urls) wanted.insert(fileOf(url));
    for (const std::string& url : urls.anim_urls) wanted.insert(fileOf(url));
    deleteFilesBut(wanted);
    options_ = std::move(urls.purchase_options);
    // fetchPrices reads options_, so the new list has to be in place before this call. The task is
    // awaited further down, and Ready does not come before it has ended.
    const Task<> prices = fetchPrices();
    co_await fetchAll(std::move(urls.image_urls));
    VimbelLog::Log("OFFEUI", "Offer assets ready.");
    co_await prices;
    // Set before the event, so a handler that asks isReady() gets true.
    isReady_ = true;
    Ready();
}

// --- asking ---

template <class T>
static std::vector<T> recall(const char* key) {
    // Where nothing can be loaded the history is an empty list, so callers append without a check.
    return loadRecord<std::vector<T>>(key).value_or(std::vector<T>());
}

// Players' histories lie under these keys, and a changed key would start that history anew. The
// session's list has its key in MetaDataUtils, because beginSession removes it.
static constexpr const char *OffersKey = "vimbel_last_X_offers", *CountsKey = "vimbel_offer_counts",
                            *FirstShownKey = "vimbel_first_offer_timestamps",
                            *PurchasedKey = "vimbel_purchased_offers";

static void addWhatIsKnown(OfferRequest& request) {
    VimbelCore& core = *VimbelCore::Instance();
    // Comes first, because the playtimes below are reckoned from session ids in the request.
    core.fill(request);
    request.level.current = MetaDataUtils::CurrentLevel.get();
    request.level.last_played = MetaDataUtils::LastLevel.get();
    request.level.current_id = request.level.last_id = MetaDataUtils::LastLevelId();
    request.level.state = MetaDataUtils::lastLevelState();
    request.level.status = MetaDataUtils::lastLevels();

    // Fields that are not set here, such as iap_count, keep what the game put in.
    TotalStats& total = request.total_stats;
    total.interstitial_count = MetaDataUtils::Interstitials.get();
    total.rewarded_count = MetaDataUtils::RewardedAds.get();
    total.level_start_count = MetaDataUtils::LevelStarts.get();
    total.level_complete_count = MetaDataUtils::LevelCompletes.get();
    total.session_count = MetaDataUtils::Sessions.get();
    total.ad_ltv = MetaDataUtils::adRevenue();

    SessionStats& session = request.session_stats;
    session.interstitial_count = MetaDataUtils::SessionInterstitials.get();
    session.rewarded_count = MetaDataUtils::SessionRewardedAds.get();
    session.level_start_count = MetaDataUtils::SessionLevelStarts.get();
    session.level_complete_count = MetaDataUtils::SessionLevelCompletes.get();
    session.fail_count = MetaDataUtils::SessionLevelFails.get();
    session.recurring_fail_count = MetaDataUtils::SessionRecurringFails.get();
    session.daily_session_count = MetaDataUtils::SessionsToday.get();
    session.ad_ltv = MetaDataUtils::sessionAdRevenue();
    // In milliseconds: a real_session_id one minute old gives 60000.
    session.playtime = timestamp() - request.real_session_id;
    // With timeSpend at 300000 and a session_id one minute old, the total is 360000.
    total.playtime = core.timeSpend + timestamp() - request.session_id;

    request.offers = recall<Offer>(OffersKey);
    session.list_of_offers = recall<Offer>(MetaDataUtils::SessionOffersKey);
    request.offer_counts = recall<OfferCount>(CountsKey);
    request.first_offer_timestamps = recall<FirstOfferTimestamp>(FirstShownKey);
    request.purchased_offers = recall<std::string>(PurchasedKey);
}

// The request is taken by value, since its trigger point is still needed after the reply has come.
// An offer also comes back when its show is false or the popup did not open, so a result alone
// does not mean that the player saw something.
Task<std::optional<Offer>> VimbelLiveOpsManager::ask(OfferRequest request) {
    if (!isEnabled()) {
        VimbelLog::LogError("<OFFER>", "Live-Ops Tool Disabled");
        co_return std::nullopt;
    }
    VimbelLog::Log("OFFER", "Checking offer eligibility: " + request.trigger_point);
    addWhatIsKnown(request);
    const float patience = RemoteConfig::GetInstance().GetFloat("offer_time_out", 3);
    const ServerReply reply = co_await signedCall(liveOpsUrl("/api/v2/offers"), request, patience);
    Offer offer;
    if (!reply.read(offer)) co_return std::nullopt;
    // An offer enters the histories only once the popup reports that it opened.
    if (offer.show && OfferPopup::show(offer, request.trigger_point)) noteShown(offer, request.trigger_point);
    co_return offer;
}

// The template is large and came from the server, so histories do without it.
void VimbelLiveOpsManager::noteShown(const Offer& offer, const std::string& triggerPoint) {
    Offer brief = offer;
    brief.template_ = {};
    brief.template_fields.clear();
    for (const char* key : {OffersKey, MetaDataUtils::SessionOffersKey}) {
        auto offers = recall<Offer>(key);
        offers.push_back(brief);
        // Each call adds one offer, so dropping one is enough: the eleventh pushes out the oldest,
        // at the front.
        if (offers.size() > OffersKept) offers.erase(offers.begin());
        storeRecord(key, offers);
    }
    // Finds the entry with this key or appends a fresh one. The pointer leads into the vector and
    // holds only until something else is appended.
    const auto entry = [](auto& all, const std::string& key) {
        const auto found =
            std::find_if(all.begin(), all.end(), [&](const auto& each) { return each.key == key; });
        if (found != all.end()) return &*found;
        all.emplace_back().key = key;
        return &all.back();
    };
    auto counts = recall<OfferCount>(CountsKey);
    // A fresh entry starts at 0, so the first showing makes it 1.
    ++entry(counts, offer.offer_name)->count;
    storeRecord(CountsKey, counts);
    auto first = recall<FirstOfferTimestamp>(FirstShownKey);
    // Each trigger point has its own first time: "starter" shown at "level_failed" is kept as
    // "starter_level_failed".
    FirstOfferTimestamp& shown = *entry(first, offer.offer_name + "_" + triggerPoint);
    // Zero marks a fresh entry; later showings leave the first time alone.
    if (shown.timestamp == 0) shown.timestamp = timestamp();
    storeRecord(FirstShownKey, first);
}

// Adds a name for each purchase, so an offer bought twice stands in the list twice.
void VimbelLiveOpsManager::notePurchased(const Offer& offer) {
    auto purchased = recall<std::string>(PurchasedKey);
    purchased.push_back(offer.offer_name);
    storeRecord(PurchasedKey, purchased);
}
