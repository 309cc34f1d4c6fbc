#pragma once

#include "game/Core/Armory/ArmorySubsystem.h"
#include "game/Kit/Items/ItemView.h"
#include "game/Kit/Standing/RanksConfig.h"

#include <unordered_set>

namespace tindlewick::inventory {

/// What is worn: by the pawns of every army, and by the commander, whose companion counts too. None of it is merged,
/// dusted or sold until somebody takes it off.
class Wardrobe : public SingleAsset {
public:
    Task<> Load();    ///< the armies that no other screen needs
    std::unordered_set<std::string> Worn() const;
    /// Those of these things by which one of his heroes would become stronger.
    std::unordered_set<std::string> Improving(std::vector<items::Item> things) const;
    Sprite FaceOf(const std::string& nftId) const;    ///< of who wears it, if anybody does
    Task<> TakeOff(std::string nftId);
    Task<> TakeOff(Ref<items::ItemView> view);    ///< its card waits, and the player is told what went wrong

private:
    Asset<armory::ArmorySubsystem> _armorySubsystem;
    Asset<heroes::HeroesSubsystem> _heroesSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<standing::CommanderConfig> _commanderConfig;
    FIELDS(_armorySubsystem, _heroesSubsystem, _profileSubsystem, _commanderConfig)
};

}
