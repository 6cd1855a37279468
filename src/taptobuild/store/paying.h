// The ways in which the player pays: with a currency, with real money, with a video, or with a ticket in its
// place.
#pragma once

#include "monetization/iap_service.h"
#include "taptobuild/currency/currencies.h"

namespace TapToBuild {

enum class StoreUiTab : std::int32_t { Boosts, Upgrades, Experts, Offers };
inline const char* enumNames(StoreUiTab) { return "Boosts, Upgrades, Experts, Offers"; }

// A store that is open already turns to the tab.
void openStore(std::optional<StoreUiTab> tab = {});

// What the player sees who is short of the price.
enum class Refusal { Silence, NotEnoughCashPopup, Store };
struct Payment {
    TapToBuildCurrencyType currency;
    BigInteger amount;
    std::string source, details = {};  // for analytics
    Refusal refusal = Refusal::Silence;
};
// Spends it, with the currency's sound, or else refuses.
bool tryPay(const Payment& payment);

// The goods come from the product's own grant.
Task<TransactionResult> buyProduct(const std::shared_ptr<ScriptableIapItem>& product, std::string entryPoint);

struct VideoOffer {
    // When the funnel of the feature hears "accepted".
    enum Report { Never, WhenEarned, WhenShown };

    std::string feature, location = "ttb_popup", details = {};
    Report report = WhenEarned;
    std::string funnel = {};  // unless it is the feature's
};
using VideoOutcome = std::function<void()>;
// One of the two is called, unless the mode has closed meanwhile.
void watchVideo(const VideoOffer& offer, VideoOutcome reward, VideoOutcome otherwise = {});

bool hasTickets();  // and they are in use
std::string ticketsLeftText();
// Says "Ticket Used"; false when there is none.
bool trySpendTicket(const std::string& source, const std::string& details);
// Asks a player who holds tickets which it shall be.
void offerVideoOrTicket(const VideoOffer& offer, VideoOutcome reward, VideoOutcome otherwise = {});

enum class TicketConfirmationPopupResult : std::int32_t { Dismissed, TicketSelected, RvSelected };

}  // namespace TapToBuild
