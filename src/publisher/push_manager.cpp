/*
 * Registers the phone for push messages and reports the player's permission and each opened
 * message. AskPushPermission() starts two independent paths: one waits for the answer about
 * permission, the other asks the device for a token and hands it to registerPhone(). That one
 * sends the token to the notification host once the SDK is ready.
 */
#include "publisher/push_manager.h"

#include "device/device.h"
#include "device/notification_center.h"
#include "framework/config/remote_config.h"
#include "framework/helpers/text_list.h"
#include "publisher/publisher_ids.h"
#include "publisher/signed_call.h"
#include "publisher/vimbel.h"
#include "publisher/vimbel_core.h"
#include "publisher/vimbel_log.h"

struct DeviceTokenRequest : BaseData {
    std::string device_token;
    FIELDS(BaseData, device_token)
};

static Task<> registerPhone(std::string token) {
    if (token.empty() || token == "ERROR")
        co_return VimbelLog::Log("SetDeviceToken", "Device token registration failed");
    // The token can arrive before the SDK is ready, and fill() below needs the core instance. The
    // wait has no time limit.
    co_await Wait::until([] { return VimbelCore::Instance() && VimbelCore::Instance()->sdkIsReady(); });
    DeviceTokenRequest request;
    VimbelCore::Instance()->fill(request);
    request.device_token = token;
    const ServerReply reply =
        co_await signedCall(urlAt(publisherIds().NotificationHost, "/api/v1/register"), request);
    VimbelLog::Log("SendDeviceToken", reply.isSuccess() ? std::to_string(reply.status) : reply.error);
    // The event follows only when the server has accepted the token; a failure is just logged.
    if (reply.isSuccess())
        Vimbel::Event("vimbel_send_device_token", -1, Params::New().Set("device_token", token));
}

// The phone asks a player once, and the game knows the right moment for that.
static Task<> hearPermission() {
    co_await Wait::until(NotificationCenter::wasAsked);
    Vimbel::Event("push_notification_permission", -1,
                  Params::New().Set("status", NotificationCenter::isAllowed() ? "granted" : "denied"));
}

void VimbelPushManager::AskPushPermission() {
    const VimbelCore* core = VimbelCore::Instance();
    if (publisherIds().NotificationHost.empty() || !core ||
        !core->isOlderThan(RemoteConfig::GetInstance().GetInt("push_delay_hour", 24)))
        return;
    // Not awaited, so the token is requested without waiting for the player's answer.
    hearPermission();
    Device::ask("push.token", identityAt("push"), registerPhone);
}

void VimbelPushManager::SendPushNotificationOpenEvent(std::string_view combinedIds) {
    const std::vector<std::string> ids = splitAt(';', combinedIds);
    // Four parts are needed because they are read by position; any beyond the fourth are ignored.
    if (ids.size() < 4) return VimbelLog::Log("SendPushNotificationOpenEvent", "Invalid combinedIds format");
    Vimbel::Event("vimbel_push_notification_open", -1,
                  Params::New()
                      .Set("notification_id", ids[0])
                      .Set("message_id", ids[1])
                      .Set("job_id", ids[2])
                      .Set("scheduled_at", ids[3]));
}
