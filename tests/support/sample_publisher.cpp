/*
 * Serves canned answers from a JSON file and pictures from the same folder, and hands signed
 * social requests on to SampleSocial. Unless it is a GET or asks for a picture, a request must
 * first pass the signature check. Then note() records what it changes, and answerTo() builds the
 * reply from the canned answer and that record. What was accepted or paid lives only in memory, so
 * a new object starts afresh.
 */
#include "support/sample_publisher.h"

#include <fstream>
#include <iterator>

#include "engine/base/codec.h"

static std::string readFile(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

static Json packed(const Json& value) {
    // Lets the file nest JSON inside a text: {"as text": {"a": 1}} becomes a text that holds {"a":
    // 1}.
    if (const Json* inner = value.find("as text")) return packed(*inner).text();
    Json result = value.isList() ? Json::list() : value;
    for (const Json& item : value.items()) result.append(packed(item));
    for (const auto& [name, member] : value.members()) result.set(name, packed(member));
    return result;
}

// social is declared first, so it copies the secret before secret_ takes it; answers_ comes last
// and needs folder_ already set.
SamplePublisher::SamplePublisher(std::string folder, std::string secret)
    : social(secret),
      folder_(std::move(folder)),
      secret_(std::move(secret)),
      answers_(packed(Json::parse(readFile(folder_ + "/answers.json")))) {}

LocalServer::Answer SamplePublisher::operator()(const LocalServer::Request& request) {
    const std::string path = request.target.substr(0, request.target.find('?'));
    // The only slash must be the one at the start, so a path into a subfolder doesn't count as a
    // picture.
    if (path.ends_with(".png") && path.rfind('/') == 0) return {.body = readFile(folder_ + path)};
    Json record;
    if (request.verb != "GET") {
        const auto signature = request.headers.find("Authorization");
        if (signature == request.headers.end() ||
            signature->second != toHex(hmacSha256(secret_, request.body)))
            return {.status = 401};
        if (SampleSocial::serves(path)) return social.answer(request);
        // The record travels as JSON text inside the JSON body, hence two parses.
        const std::string data = Json::parse(request.body)["data"].asText();
        if (!data.empty()) record = Json::parse(data);
    }
    note(path, record);

    const Json answer = answerTo(path);
    std::string body = answer.isText() ? answer.asText() : answer.text();
    constexpr std::string_view Host = "{{host}}";
    for (std::size_t at; (at = body.find(Host)) != body.npos;)
        body.replace(at, Host.size(), "http://" + request.headers.at("Host"));
    return {.body = body};
}

void SamplePublisher::note(const std::string& path, const Json& record) {
    if (path == "/v3/tos/accept") accepted_.insert("tos");
    if (path == "/v3/vppa/accept") accepted_.insert("vppa");
    if (path == "/v3/ccpa/status") accepted_.insert("ccpa");
    if (path == "/checkout-completed-successfully") unclaimed_.insert(newGuid());
    if (path == "/v3/direct_store/mark_ds_payment_processed")
        unclaimed_.erase(record["transaction_id"].asText());
}

Json SamplePublisher::answerTo(const std::string& path) const {
    if (path == "/v3/direct_store/list_ds_payments") {
        const Json& product = answers_["/v3/direct_store/list_products"].items().front();
        Json payments = Json::list();
        for (const std::string& id : unclaimed_)
            payments.append(Json::object({{"transaction_id", id}, {"purchased_product", product}}));
        return payments;
    }
    Json answer = answers_.has(path) ? answers_[path] : Json::object();
    if (path == "/v3/open") {
        Json compliance = answer["compliance"];
        // Accepted gates drop out, so a later open lists only those still to be accepted.
        for (const std::string& gate : accepted_) compliance.remove(gate);
        answer.set("compliance", std::move(compliance));
    }
    return answer;
}
