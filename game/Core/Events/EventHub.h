#pragma once

#include "engine/scene/Subsystem.h"
#include "protocol/ItemCalls.h"

namespace tindlewick::events {

/// Tells everybody of a login, a logout and fresh profile data. Whoever learns of it fires; whoever cares listens.
class EventHub : public ScriptableObjectSubsystem {
public:
    void FireUserLoggedIn() { OnUserLoggedIn(); }
    void FireUserLoggedOut() { OnUserLoggedOut(); }
    void FireRefreshProfile() { OnProfileRefreshed(); }
    void FireClaimableItems(const wire::GetClaimableItemsResponse& response) { OnClaimableItems(response); }

    Event<> OnUserLoggedIn, OnUserLoggedOut, OnProfileRefreshed;
    Event<wire::GetClaimableItemsResponse> OnClaimableItems;
};

}
