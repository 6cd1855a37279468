/*
 * Asks the server for the list of honours and grants one by its id; the callbacks hear the outcome
 * when the reply arrives.
 */
#include "publisher/social/honorwall/honor_wall.h"

#include "publisher/social/core/request.h"

namespace VimbelSocial {

void HonorWall::GetHonors(Callback<const HonorWallResponse&> onSuccess, ErrorCallback onError) {
    post<HonorWallResponse>({HonorWallEp, Unhurried}, [=](const Reply<HonorWallResponse>& reply) {
        if (reply.tellFailure(onError, onError)) return;
        // A success with another status, or without data, counts as an empty list and not as a
        // failure.
        tell(onSuccess, reply.status == 200 && reply.data ? *reply.data : HonorWallResponse());
    });
}

void HonorWall::GrantHonor(int honorId, Callback<> onSuccess, ErrorCallback onError) {
    post<Unread>({HonorWallGrantEp, Unhurried, {{"id", honorId}}}, [=](const Transfer& transfer) {
        if (!transfer.tellFailure(onError, onError)) tell(onSuccess);
    });
}

}  // namespace VimbelSocial
