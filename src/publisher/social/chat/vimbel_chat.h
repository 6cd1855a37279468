// The process's one connection to the chat server.
//
// When it is lost, five attempts follow after pauses of 2, 4, 8, 16 and 30 seconds; after those it stays
// closed until somebody connects again. An attempt that is refused or gets no answer takes 15 seconds to
// fail.
#pragma once

#include "publisher/social/chat/chat_client.h"

namespace VimbelSocial {

struct VimbelChat {
    static Task<bool> ConnectAsync();  // true when the connection is open at the end

    static std::shared_ptr<ChatClient> Client();  // none before the first ConnectAsync
    static WebSocketState ConnectionState();
    static bool IsInitialized() { return Client() != nullptr; }
    static bool IsAttemptingReconnection();
    static bool isClosedAndIdle();  // and so it will stay, unless somebody connects
    static Event<bool>& OnConnectionStatusChanged();

    // Ends the connection and every attempt at one. The end of the application does this by itself.
    static void shutDown();
};

}  // namespace VimbelSocial
