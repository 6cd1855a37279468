// Runs the sample publisher on this machine, and meanwhile points the game beside it there.
#include <csignal>
#include <filesystem>
#include <fstream>
#include <iostream>

#include "engine/base/codec.h"
#include "support/sample_publisher.h"

int main() {
    sigset_t endings;  // blocked before the server's threads begin, so that they come here
    sigemptyset(&endings);
    for (const int signal : {SIGINT, SIGTERM, SIGHUP}) sigaddset(&endings, signal);
    // Threads inherit this mask. Without it one of these signals would end the process at once,
    // and the settings file would stay behind.
    pthread_sigmask(SIG_BLOCK, &endings, nullptr);

    // New at each start and handed to both sides: to the publisher here and to the game through
    // the settings file.
    const std::string secret = toHex(sha256(newGuid()));
    SamplePublisher publisher(SAMPLE_FOLDER, secret);
    const auto respond = [&](const LocalServer::Request& request) {
        const LocalServer::Answer answer = publisher(request);
        std::cout << answer.status << ' ' << request.verb << ' ' << request.target << std::endl;
        return answer;
    };
    // Declared after the publisher that its callbacks refer to, so it is also destroyed before it.
    const LocalServer server(
        respond,
        [&](LocalServer::Peer& peer, const std::string& frame) { publisher.social.hear(peer, frame); },
        [&](const LocalServer::Request& opening) { return publisher.social.admits(opening); });

    Json settings =
        Json::object({{"type", "VimbelThirdPartyIds"}, {"GameId", "sample"}, {"GameSecret", secret}});
    for (const char* host : {"ProductionHost", "LiveOpsHost", "NotificationHost", "CheckoutHost",
                             "SocialHost", "DevelopmentSocialHost"})
        settings.set(host, server.url(""));
    for (const char* host : {"ChatHost", "DevelopmentChatHost"}) settings.set(host, server.socketUrl(""));
    // Found from the program's own path, so the folder it is started from doesn't matter.
    const std::filesystem::path file = std::filesystem::read_symlink("/proc/self/exe").parent_path() /
                                       "content/data/VimbelThirdPartyIds.json";
    std::filesystem::create_directories(file.parent_path());
    // The stream closes at the end of this statement, so the settings are complete before the
    // message appears.
    std::ofstream(file) << settings.text(true);
    std::cout << "The game talks to " << server.url("") << " until Ctrl+C." << std::endl;

    int ending = 0;
    // Holds the main thread, and with it the server, until one of the blocked signals comes; then
    // the settings are taken away.
    sigwait(&endings, &ending);
    std::filesystem::remove(file);
}
