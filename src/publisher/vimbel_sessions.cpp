// The sessions of VimbelCore. One lasts while the player is in the game; its report goes out when the player
// leaves.
#include "engine/base/files.h"
#include "publisher/cloud_storage.h"
#include "publisher/dravin_event_utils.h"
#include "publisher/meta_data_utils.h"
#include "publisher/monitoring_utils.h"
#include "publisher/vimbel_core.h"
#include "publisher/vimbel_log.h"

static constexpr std::string_view TimeSpendFile = "Time_Spend";

// A missing or unreadable file counts as no time played.
void VimbelCore::recallTimeSpend() {
    timeSpend = parseInteger(Files::read(TimeSpendFile).value_or("")).value_or(0);
}

void VimbelCore::beginSession() {
    // The start time also serves as the queue's session id, so both are set together.
    session_ = {};
    session_.start_time = timestamp();
    session_.order = eventOrder_++;
    queue_->sessionId = session_.start_time;
    MonitoringUtils::Instance().beginSession();
}

void VimbelCore::endSession() {
    VimbelLog::Log("APP STATE", "Focus Lost - Flow Start");
    leftAt_ = timestamp();
    // The sum is in milliseconds: a session of 90,000 adds a minute and a half, and the events
    // below get whole minutes.
    timeSpend += std::max<std::int64_t>(0, leftAt_ - session_.start_time);  // clocks are set back
    Files::write(TimeSpendFile, std::to_string(timeSpend));
    DravinEventUtils::Instance().SendTimeSpendEvents(timeSpend / 60'000);

    // The session took its place in the order when it began, so describe() is used here and not
    // fill().
    describe(session_);
    session_.create_date = session_.start_time;
    session_.end_time = leftAt_;
    report("/v3/session", write(session_));
    MonitoringData record = MonitoringUtils::Instance().takeRecord();
    fill(record);
    report("/v3/monitoring", write(record));
    queue_->flush();
    if (VimbelStorageManager::Instance().isLoaded()) VimbelStorageManager::Instance().SaveStorage();
    VimbelLog::Log("APP STATE", "Focus Lost Flow End");
}

void VimbelCore::whenFocused(bool focused) {
    // Before the first session there is nothing to end. A focus message that repeats the known
    // state is dropped too, so no session is ended or begun twice.
    if (session_.start_time == 0 || focused == (leftAt_ == 0)) return;
    if (!focused) return endSession();
    const std::int64_t absence = timestamp() - std::exchange(leftAt_, 0);
    beginSession();
    // Each return begins a new session, but only a longer absence changes the real one: with an
    // interval of 30, 30,000 ms are still short and 30,001 are not.
    if (double(absence) > openResponse.internal_config.focus_interval * 1000.0) {
        MetaDataUtils::beginSession();
        eventOrder_ = 0;
        realSessionId_ = session_.start_time;
        VimbelLog::LogCustomKey("current_session_count", MetaDataUtils::Sessions.get());
    }
    VimbelLog::LogCustomKey("total_time_spent", timeSpend);
    VimbelLog::Log("APP STATE", "Focus Gained");
    OnApplicationFocusTrue();
    askForIntent();
}
