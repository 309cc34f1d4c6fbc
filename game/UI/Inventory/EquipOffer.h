#pragma once

#include "engine/widgets/Image.h"
#include "engine/widgets/Text.h"
#include "game/Core/Appearances/AttributesConfig.h"
#include "game/Core/Armory/ArmorySubsystem.h"

namespace tindlewick::inventory {

/// What one wants to know of a piece first: whom it makes stronger, and by how much. He puts it on with one press.
/// Where nobody gains, it tells who wears it, or who wears something better.
class EquipOffer : public Component {
public:
    /// What it would replace; none for what is worn, or what nobody can wear.
    std::optional<items::AttributeStack> Show(const items::Item& item);
    Task<> PutOn();
    void OpenForge();
    void Sell() { OnSell(); }
    Event<> OnPutOn, OnSell;

private:
    void Offer(const items::AttributeStack& worn, const items::AttributeStack& worth);
    std::string NameOf(const armory::ArmoryPawn& pawn) const;
    Asset<armory::ArmorySubsystem> _armorySubsystem;
    Asset<heroes::HeroesSubsystem> _heroesSubsystem;
    Asset<items::ItemSubsystem> _itemSubsystem;
    Asset<appearances::AttributesConfig> _attributesConfig;
    Ref<SceneObject> _equip, _toForge, _sell;
    Ref<Text> _equipText, _reason;    // both name {hero}
    Ref<Image> _gainIcon;
    Ref<Text> _gain;
    LocalizedString _isBetter, _isWorn, _isWorse, _isTooStrong, _isUseless;
    FIELDS(_armorySubsystem, _heroesSubsystem, _itemSubsystem, _attributesConfig, _equip, _toForge, _sell, _equipText, _reason,
           _gainIcon, _gain, _isBetter, _isWorn, _isWorse, _isTooStrong, _isUseless)
    OPERATIONS(PutOn, OpenForge, Sell)

    std::vector<armory::Fitting> _fittings;
    Busy _puttingOn;
};

}
