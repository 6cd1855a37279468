// What the player must accept or may choose before the game begins, as the publisher's server prescribes.
//
// In this order: an update, the end of a deletion that the player asked for, the terms, the consent to share
// what the player watches; then, while the game loads, whether advertisements may be tailored to the player.
// Choices are reported through the queue, so none is lost; what has to be asked the server says anew at each
// start.
#pragma once

#include <optional>

#include "engine/core/event.h"
#include "engine/core/task.h"
#include "framework/helpers/singleton.h"
#include "publisher/records.h"
#include "publisher/vimbel_popup.h"

class VimbelComplianceManager : public Singleton<VimbelComplianceManager> {
public:
    static bool IsForceUpdateNeeded();
    static void showForceUpdate();  // and it stays
    Task<> unblock();               // until the player has an account again
    // True when there was something to accept.
    Task<bool> askForTerms();
    Task<> askAboutAds();  // as far as the server wants to know

    // The settings ask these questions too, and lend them their look.
    Task<> ShowCcpa(ComplianceCcpaResponse words, PopupType look = PopupType::Ccpa);
    Task<> ShowGdprAdConsent(ComplianceCcpaResponse words, PopupType look = PopupType::Gdpr);
    void SendCcpaStatus(bool accepted);
    void SendGdprAdConsentStatus(bool accepted);
    static bool maySellData();  // unless the player has forbidden it, in this run or an earlier one

    Event<bool> OnCCPAStateChangeEvent, OnGDPRStateChangeEvent;  // true: accepted
};

// The service that asks Europeans which of the game's partners may know them.
class VimbelUsercentricsManager : public Singleton<VimbelUsercentricsManager> {
public:
    // Asks a player who lives there and hasn't answered yet. One who has told the phone "don't follow me" is
    // left in peace for a day, and then taken at that word.
    Task<> ask(std::optional<std::string> idfaResult = {});
    Task<> ShowSecondLayer();  // each partner by itself, from the settings
    void tellAnalytics() const;
    void tellAttribution() const;

    // None until the player was asked in this run or an earlier one.
    std::optional<bool> CrashlyticsConsent, AnalyticsConsent, AdjustConsent;

private:
    friend class Singleton<VimbelUsercentricsManager>;
    VimbelUsercentricsManager() { recall(); }
    void recall();
    void apply();

    bool isAskingInDetail_ = false;
};
