// The server's list of honours: who unlocked which, and when.
#pragma once

#include <cstdint>
#include <vector>

#include "publisher/social/core/errors.h"

namespace VimbelSocial {

struct Honor {
    std::int32_t id = 0;
    std::string name, description, social_id, player_name;
    std::int64_t unlocked_at = 0;

    void describe(auto& wire) {
        wire("id", id)("name", name)("description", description)("social_id", social_id);
        wire("player_name", player_name)("unlocked_at", unlocked_at);
    }
};
using HonorWallResponse = std::vector<Honor>;

// `onError` hears the server's message for a refusal, and the transport's for any other failure.
struct HonorWall {
    static void GetHonors(Callback<const HonorWallResponse&> onSuccess, ErrorCallback onError);
    static void GrantHonor(int honorId, Callback<> onSuccess, ErrorCallback onError);
};

}  // namespace VimbelSocial
