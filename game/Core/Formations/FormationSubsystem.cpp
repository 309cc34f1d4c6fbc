/*
 * Adds up the ancient power of what a pawn wears and edits the slots of an entry. The table of
 * slots ties each category to its member of FormationEntry, and summing, lookup and removal all go
 * through it. Power comes from the item subsystem, at the level that the armory subsystem counts.
 */
#include "game/Core/Formations/FormationSubsystem.h"

#include "game/Core/Player/PlayerMessages.h"

namespace tindlewick::formations {

DATA_ASSET(FormationSubsystem, ScriptableObjectSubsystem)
DATA_ASSET(ArmoryErrorMessageLocalizationConfig, SingleAsset)

using items::Category;

namespace {

// A category that isn't listed here adds nothing to the sum, reads as "" and is never cleared.
constexpr std::pair<Category, std::string FormationEntry::*> slots[] = {{Category::Weapon, &FormationEntry::weapon},
                                                                        {Category::Head, &FormationEntry::head},
                                                                        {Category::Chest, &FormationEntry::chest},
                                                                        {Category::Legs, &FormationEntry::legs},
                                                                        {Category::Feet, &FormationEntry::feet}};

}

// Without messages, so IsValid holds for it.
Formation Formation::From(const wire::NakamaFormation& formation) {
    return {formation.id, formation.name, formation.commander, formation.formation, {}};
}
Formation Formation::From(const wire::ValidatedNakamaFormation& formation) {
    return {formation.id, formation.name, formation.commander, formation.formation, formation.errorMessages};
}

// Fetches nothing: the list stays as it is and only the event goes out.
Task<> FormationSubsystem::LoadFormations() {
    try {
        OnFormationLoaded();
    } catch (const wire::RpcException&) { player::playerMessages().ShowErrorMessage(std::current_exception()); }
    co_return;
}

// An entry without a pawn weighs 0, whatever its slots hold.
int FormationSubsystem::GetAncientPowerFromFormationEntry(const FormationEntry& entry) const {
    int sum = 0;
    if (entry.type != wire::PawnType::None)
        for (auto& [category, slot] : slots) sum += GetAncientPowerFromCategory(category, entry);
    return sum;
}

int FormationSubsystem::GetAncientPowerFromCategory(Category category, const FormationEntry& entry) const {
    // One such slot is enough to spoil the sum: four at 100 and one unknown make 100399.
    constexpr int unknown = 99999;    // above every limit
    // The slot's text has three meanings: "" is the default broken item for this pawn and
    // category, "+" is the broken item plus, and anything else is the id of an item.
    auto id = GetNFTItemIdFromEntry(category, entry);
    auto item = id.empty()  ? _itemSubsystem->GetDefaultBrokenItem(entry.type, category)
                : id == "+" ? _itemSubsystem->GetBrokenItemPlus(entry.type, category)
                            : _itemSubsystem->GetItemByNFTId(id, true);
    // Both the item and its stack can be missing, and either ends as unknown.
    auto stack =
        item ? _itemSubsystem->GetAttributeStack(*item, _armorySubsystem->countedLevel(item->itemType.identifier))
             : std::nullopt;
    return stack ? stack->numbers().ancientPower : unknown;
}

std::string FormationSubsystem::GetNFTItemIdFromEntry(Category category, const FormationEntry& entry) {
    for (auto& [known, slot] : slots)
        if (known == category) return entry.*slot;
    return "";
}

FormationEntry FormationSubsystem::RemoveNFTItemFromEntry(const std::string& nftId, FormationEntry entry,
                                                          bool& removed) {
    // Has to be asked before the slots are cleared.
    removed = entry.HasItemEquipped(nftId);
    // Goes through all slots, so an id that stands in several is cleared from each. The entry is a
    // copy: the caller's own stays unchanged.
    for (auto& [category, slot] : slots)
        if (entry.*slot == nftId) (entry.*slot).clear();
    return entry;
}

}
