#pragma once

#include "game/Core/Armory/ArmorySubsystem.h"
#include "game/Kit/Items/ItemView.h"

#include <unordered_set>

namespace tindlewick::inventory {

/// What is worn: by the pawns of every army, and by the commander, whose companion counts too. None of it is merged,
/// dusted or sold until somebody takes it off.
class Wardrobe : public SingleAsset {
public:
    Task<> Load();    ///< the armies that no other screen needs
    std::unordered_set<std::string> Worn() const;
    Task<> TakeOff(std::string nftId);
    Task<> TakeOff(Ref<items::ItemView> view);    ///< its card waits, and the player is told what went wrong

private:
    Asset<armory::ArmorySubsystem> _armorySubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    FIELDS(_armorySubsystem, _profileSubsystem)
};

}
