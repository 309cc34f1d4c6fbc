#pragma once

#include "game/Core/Services/AdsSubsystem.h"
#include "protocol/AssetTypes.h"

namespace tindlewick::assets {

/// The popup in which an advertisement earns something.
class WatchAdOffer : public Component {
public:
    /// Opens it and waits until it is closed: whether one was watched to its end. Who has paid for a game without
    /// advertisements isn't asked, and has earned it.
    static Task<bool> Earn(AssetType assetType, int amount, ads::AdLocation location);

protected:
    virtual Promise<bool> Init(AssetType assetType, int amount, ads::AdLocation location) = 0;
};

}
