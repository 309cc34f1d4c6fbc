#pragma once

#include "game/Core/Heroes/HeroesSubsystem.h"
#include "game/Core/Items/ItemSubsystem.h"
#include "game/Core/Profile/ProfileSubsystem.h"

namespace tindlewick::armory {

using wire::ArmoryMessage, wire::ArmoryPawn, wire::ArmoryType;

/// The player's armies as the server last told them, each with what it finds wrong with it. An army that was never
/// loaded is empty.
class ArmorySubsystem : public ScriptableObjectSubsystem {
public:
    Task<> LoadData();    ///< the armies for ranked matches and for the tower: both or none
    Task<> LoadData(ArmoryType armoryType);
    Task<> SavePawns(std::vector<ArmoryPawn> pawns);    ///< as the whole army of this mode
    /// Makes an army of this mode that may play: whoever is missing comes from those who lead nobody, or is hired.
    Task<> PutInOrder();

    /// The army that the open screen is about: what is asked without a type is asked of it.
    ArmoryType GetMode() const { return _armoryType; }
    void SetMode(ArmoryType mode) { _armoryType = mode; }

    const std::vector<ArmoryPawn>& pawns() const { return armyOf(_armoryType).pawns; }
    const std::vector<ArmoryPawn>& GetPawns(ArmoryType armoryType) const { return armyOf(armoryType).pawns; }
    const std::vector<ArmoryMessage>& messages() const { return GetMessages(_armoryType); }
    const std::vector<ArmoryMessage>& GetMessages(ArmoryType armoryType) const { return armyOf(armoryType).errors; }
    bool HasErrors(ArmoryType armoryType) const;    ///< the server would refuse a match with it

    const ArmoryPawn* GetArmoryPawnByHeroId(const std::string& heroId, ArmoryType armoryType) const;
    std::vector<ArmoryType> GetArmoryTypesByHero(const std::string& heroId) const;
    std::vector<std::string> GetEquippedItems() const;    ///< the player's own, not what everybody starts with
    bool ItemIsEquipped(const std::string& nftId) const;

    int GetAncientPower(const ArmoryPawn& pawn) const;    ///< of what it wears, and of who leads it
    int GetCurrentArmoryAp(ArmoryType armoryType, bool includeSupport) const;

    bool IsCoreFull() const { return count(true) == CORE_SIZE; }
    bool IsSupportFull() const;
    int extraSupportSlots() const { return armyOf(ArmoryType::Ranked).extraSupport; }
    int GetAncientPowerCap() const;    ///< what the player's rank allows an army, and below what it demands
    int GetAncientPowerMinimum() const;

    void Setup() override;

private:
    static constexpr int CORE_SIZE = 8;
    const wire::ReadAllPawnsResponse& armyOf(ArmoryType armoryType) const;
    const wire::RankingInformation& rank() const;
    int count(bool isCore) const;
    int maxSupport() const;
    void Store(ArmoryType armoryType, wire::ReadAllPawnsResponse army);
    communication::RPC& rpc() const { return _communicationSubsystem->nakama().rpc(); }

    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<items::ItemSubsystem> _itemSubsystem;
    Asset<heroes::HeroesSubsystem> _heroesSubsystem;
    std::vector<ArmoryType> _armoryTypes{ArmoryType::Ranked, ArmoryType::BattleTowerAttack};
    FIELDS(_communicationSubsystem, _configSubsystem, _profileSubsystem, _itemSubsystem, _heroesSubsystem, _armoryTypes)

    Map<ArmoryType, wire::ReadAllPawnsResponse> _armies;
    ArmoryType _armoryType = ArmoryType::Ranked;
};

}
