// The game's own record, mirrored by the publisher's server, and the publisher's presents in it.
//
// The record lies in the preferences with a version that grows with each change. At the start the server's
// copy replaces it when its version is higher. A present ("collectible") names fields by their path,
// "coins/amount", and what becomes of them. It is given once, also when the server never heard of its claim.
#pragma once

#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/event.h"
#include "engine/core/task.h"
#include "framework/helpers/singleton.h"
#include "publisher/records.h"

struct CollectibleChange : Record {
    std::string key;
    Json value;
    std::string operation;  // "add", "set", or none: numbers are added and all else is set
    FIELDS(Record, key, value, operation)
};

struct Collectible : Record {
    std::int32_t id = 0;
    std::string message, button_name;
    std::vector<CollectibleChange> payload;
    FIELDS(Record, id, message, button_name, payload)
};

class VimbelStorageManager : public Singleton<VimbelStorageManager> {
public:
    // Asks the server for its copy and for presents; both have only so long to answer.
    Task<> RequestStorage();

    // Fills the record from what is stored, once the server has had its say, and keeps it from then on.
    // Presents are shown one after the other, or wait to be claimed.
    Task<> LoadStorage(std::shared_ptr<Record> model, bool autoClaim = true);
    void SaveStorage();
    bool isLoaded() const { return model_ != nullptr; }

    const std::deque<Collectible>& GetPendingCollectibles() const { return collectibles_; }
    void ClaimNextCollectible();
    Event<> OnCollectibleClaimed;

private:
    // Tells what doesn't fit, the path, the value or the operation; the record is then as it was.
    static std::string apply(Record& model, const CollectibleChange& change);
    Task<> download();
    Task<> fetchCollectibles();
    Task<> showCollectibles();
    Task<> saveRegularly();
    void store(int version, const std::string& text);

    std::shared_ptr<Record> model_;
    std::deque<Collectible> collectibles_;
    Task<> request_;
    bool isLoading_ = false;
};
