// The server's list of honours: who unlocked which, and when.
#pragma once

#include "engine/core/fields.h"
#include "publisher/social/core/errors.h"

namespace VimbelSocial {

struct Honor : Record {
    std::int32_t id = 0;
    std::string name, description, social_id, player_name;
    std::int64_t unlocked_at = 0;
    FIELDS(Record, id, name, description, social_id, player_name, unlocked_at)
};
using HonorWallResponse = std::vector<Honor>;

// `onError` hears the server's message for a refusal, and the transport's for any other failure.
struct HonorWall {
    static void GetHonors(Callback<const HonorWallResponse&> onSuccess, ErrorCallback onError);
    static void GrantHonor(int honorId, Callback<> onSuccess, ErrorCallback onError);
};

}  // namespace VimbelSocial
