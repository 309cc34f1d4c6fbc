#pragma once

#include "game/Core/Armory/ArmorySubsystem.h"
#include "protocol/Armories.h"
#include "protocol/Formations.h"

namespace tindlewick::formations {

using wire::FormationEntry;

/// Where the pawns of an army begin a match, and what each wears there.
struct Formation {
    std::string id, name;
    wire::ProfileCommander commander;
    std::vector<FormationEntry> entries;
    std::vector<wire::ArmoryMessage> messages;    ///< what the server finds wrong with it

    static Formation From(const wire::NakamaFormation& formation);
    static Formation From(const wire::ValidatedNakamaFormation& formation);
    bool IsValid() const { return messages.empty(); }
};

/// Weighs formations for the one who edits them. None are kept: armies have taken their place.
class FormationSubsystem : public ScriptableObjectSubsystem {
public:
    const std::vector<Formation>& Formations() const { return _formations; }
    Task<> SaveFormation(Formation /*formationToSave*/, bool /*ignoreErrors*/) { co_return; }
    Task<> LoadFormations();
    void Refresh() { LoadFormations().forget(); }
    bool HasValidFormation() const { return std::ranges::any_of(_formations, &Formation::IsValid); }

    int GetAncientPowerCap() const { return _armorySubsystem->GetAncientPowerCap(); }
    int GetAncientPowerFloor() const { return GetAncientPowerMinimum(); }
    int GetAncientPowerMinimum() const { return _armorySubsystem->GetAncientPowerMinimum(); }
    int GetAncientPowerFromFormationEntry(const FormationEntry& entry) const;
    int GetAncientPowerFromCategory(items::Category category, const FormationEntry& entry) const;

    /// What the slot holds; "" for what is no slot.
    static std::string GetNFTItemIdFromEntry(items::Category category, const FormationEntry& entry);
    static FormationEntry RemoveNFTItemFromEntry(const std::string& nftId, FormationEntry entry, bool& removed);

    Event<> OnFormationLoaded;

private:
    Asset<items::ItemSubsystem> _itemSubsystem;
    Asset<armory::ArmorySubsystem> _armorySubsystem;
    FIELDS(_itemSubsystem, _armorySubsystem)
    std::vector<Formation> _formations;
};

/// What the server's judgement of an army means for the player, and how to mend it.
class ArmoryErrorMessageLocalizationConfig : public SingleAsset {
public:
    /// None for a code without words.
    const LocalizedString* GetError(wire::ArmoryErrorCodes errorCode, wire::ArmoryMessageType messageType) const {
        return (messageType == wire::ArmoryMessageType::Error ? _armoryErrors : _armoryWarnings).find(errorCode);
    }

private:
    Map<wire::ArmoryErrorCodes, LocalizedString> _armoryErrors, _armoryWarnings;
    FIELDS(_armoryErrors, _armoryWarnings)
};

}
