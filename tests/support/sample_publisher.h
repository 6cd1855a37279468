// A publisher to try the game against. Its answers and pictures lie in tests/sample_publisher.
//
// It refuses what isn't signed, asks for nothing that was accepted, and knows what was paid in its web shop.
#pragma once

#include <set>

#include "engine/base/json.h"
#include "support/local_server.h"
#include "support/sample_social.h"

class SamplePublisher {
public:
    SamplePublisher(std::string folder, std::string secret);
    LocalServer::Answer operator()(const LocalServer::Request& request);

    SampleSocial social;

private:
    void note(const std::string& path, const Json& record);
    Json answerTo(const std::string& path) const;

    std::string folder_, secret_;
    Json answers_;
    std::set<std::string> accepted_, unclaimed_;
};
