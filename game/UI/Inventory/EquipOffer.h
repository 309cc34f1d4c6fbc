#pragma once

#include "engine/widgets/Image.h"
#include "engine/widgets/Text.h"
#include "game/Core/Appearances/AttributesConfig.h"
#include "game/Core/Armory/ArmorySubsystem.h"
#include "game/UI/Inventory/Verdict.h"

namespace tindlewick::inventory {

/// What is best done with a piece. Whoever gains by it puts it on with one press; otherwise the army is where to choose
/// who wears it. What is worn gets better in the forge, and three that nobody needs become one that somebody may. Only
/// the rest is for others.
class EquipOffer : public Component {
public:
    /// What it would replace; none for what is worn, or what nobody can wear.
    std::optional<items::AttributeStack> Show(const items::Item& item, bool canBeMerged);
    Task<> PutOn();
    Task<> OpenArmy();    ///< at whoever wears it, or may
    void OpenForge();
    void Merge() { OnMerge(); }
    void Sell() { OnSell(); }
    Event<> OnPutOn, OnMerge, OnSell;

private:
    void Offer();
    Asset<armory::ArmorySubsystem> _armorySubsystem;
    Asset<heroes::HeroesSubsystem> _heroesSubsystem;
    Asset<items::ItemSubsystem> _itemSubsystem;
    Asset<appearances::AttributesConfig> _attributesConfig;
    Ref<SceneObject> _equip, _toArmy, _toForge, _merge, _sell;
    Ref<Verdict> _verdict;
    Ref<Text> _equipText;    // names {hero}
    Ref<Image> _gainIcon;
    Ref<Text> _gain;
    LocalizedString _isBetter, _isWorn, _isWorse, _isEven, _isTooStrong, _isUseless;
    FIELDS(_armorySubsystem, _heroesSubsystem, _itemSubsystem, _attributesConfig, _equip, _toArmy, _toForge, _merge,
           _sell, _verdict, _equipText, _gainIcon, _gain, _isBetter, _isWorn, _isWorse, _isEven, _isTooStrong,
           _isUseless)
    OPERATIONS(PutOn, OpenArmy, OpenForge, Merge, Sell)

    std::vector<armory::Fitting> _fittings;
    std::string _heroId;    // whom the army is opened at
    Busy _puttingOn;
};

}
