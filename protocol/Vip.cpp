/*
 * Maps a VIP feature to the constant that names the function it unlocks.
 */
#include "protocol/Vip.h"
#include "protocol/Profile.h"

namespace tindlewick::wire {

std::string_view GetFeatureIdentifierFromVipFeatureType(VipFeatureType featureType) {
    switch (featureType) {
    case VipFeatureType::WalletExport: return UNLOCKABLE_FEATURE_WALLETEXPORT;
    case VipFeatureType::Emojis: return UNLOCKABLE_FEATURE_EMOJIS;
    case VipFeatureType::MultiMerge: return UNLOCKABLE_FEATURE_MULTIMERGE;
    case VipFeatureType::RemoveAds: return UNLOCKABLE_FEATURE_REMOVEADS;
    // Bonuses, limits and None unlock no function and so have no identifier.
    default: return "";
    }
}

}
