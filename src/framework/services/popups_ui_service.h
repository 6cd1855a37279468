// What the framework's services ask the interface to show. The interface puts the one that does it into
// OskelnService once it is there.
#pragma once

#include "engine/core/task.h"

class IPopupsUIService {
public:
    virtual ~IPopupsUIService() = default;

    // Something that the game can't start without didn't arrive. Ends when the player wants to try again.
    virtual Task<> ShowNoInternetPopup() = 0;
    virtual void ShowReachabilityPopup() = 0;
    virtual void HideReachabilityPopup() = 0;
    // Covers the screen until it is hidden again; a cancelable one offers the player a way out.
    virtual void ShowAsyncLoading(bool cancelable) = 0;
    virtual void HideAsyncLoading() = 0;
};
