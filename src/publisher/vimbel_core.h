// The heart of the publisher's library: it opens the conversation with the server, keeps the session, and
// sends what the game reports.
//
// It stands in the first scene and stays. The server is asked once at each start; until it answers, or if it
// doesn't, the answer of the last run counts.
#pragma once

#include "engine/core/task.h"
#include "engine/scene/behaviour.h"
#include "engine/scene/routine.h"
#include "publisher/records.h"
#include "publisher/request_queue.h"

std::int64_t timestamp();  // milliseconds since 1970

class VimbelCore final : public Behaviour {
public:
    static VimbelCore* Instance();  // none before the first scene and in most tests

    // Opens the conversation; ends when the server's values hold, or when its patience does.
    Task<bool> Init();  // false when the server kept it waiting in vain
    // Where the server demands a network, the player can't go on without.
    Task<> waitForNetwork();
    // From now on reports go out.
    void becomeReady();
    bool sdkIsReady() const { return isReady_; }

    // The common part of a record, as it is now.
    void fill(BaseData& record);
    // Through the queue.
    void report(std::string_view path, const Json& record, ReportKind kind = ReportKind::Measurement);
    RequestQueue& queue() { return *queue_; }
    // The player's account, found or made. Fails without an answer, and then the known one stays.
    Task<bool> fetchUser();
    Task<bool> EnsureUser() { return userId.empty() ? fetchUser() : Task<bool>(true); }
    // A question of the server has been answered, and a run that can't reach it needn't ask it again.
    void settle(bool& isOpen);

    const SessionData& GetCurrentSession() const { return session_; }
    bool isOlderThan(int hours) const;  // counted from the very first start
    int DaysSinceFirstInstall() const;
    bool CheckAdFreePeriod() const;
    static std::string GetTCString();  // all consents in one word
    static void SetTCString(std::string_view consents);

    // What the phone tells of the player's leave to be followed from one program to another.
    void setConsentStatus(const std::string& status);
    void sendUiConsentStatus(const std::string& status);

    OpenResponse openResponse;
    std::string userId;
    std::string consentStatus = "NotDetermined";
    std::optional<std::string> IdfaConsentResult;  // none while the phone has not told
    std::int64_t timeSpend = 0;                    // of all play up to the last pause, in milliseconds
    std::int64_t firstOpenTimeStamp = 0;           // of the very first start, in milliseconds since 1970
    bool isSoundFixEnabled = false;

    // What the attribution service knows of the player's way here.
    std::string adjustId, networkName, campaignName, adGroupName, creativeName;
    double uaCost = 0;

    Event<bool> OnInternetConnectionChanged;
    Event<> OnApplicationFocusTrue, onNotificationOpened;
    Event<const std::string&> OnDeepLink;

    FIELDS(Behaviour)

protected:
    void whenCreated() override;
    void eachStep() override;
    void eachLateStep() override;
    void whenFocused(bool focused) override;
    void whenQuitting() override;
    void whenDestroyed() override;

private:
    void describe(BaseData& record) const;  // all but its place in the order of records
    void recallLastRun();
    void noteFirstOpen();
    Task<bool> openHandshake();
    void applyOpenResponse(bool isFresh);
    void introduceToPartner(bool isEarlyInit);
    void setCrashKeys();
    void rememberUser(const std::string& id);
    void triggerConsentResult(const std::string& status);
    void askForIntent();
    Task<> showOffline();
    Routine watchHealth();

    // In vimbel_sessions.cpp.
    void recallTimeSpend();
    void beginSession();
    void endSession();

    std::unique_ptr<RequestQueue> queue_;
    SessionData session_;
    Task<> offlineNotice_;
    std::int64_t realSessionId_ = 0;  // stays through short absences
    std::int64_t leftAt_ = 0;         // 0 while the player is here
    double startedAt_ = 0;            // in monotonic seconds, which the machine counts from its own start
    std::int32_t eventOrder_ = 0;
    bool isReady_ = false, wasConnected_ = true;
};
