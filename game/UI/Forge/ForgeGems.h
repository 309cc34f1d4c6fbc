#pragma once

#include "engine/widgets/Toggle.h"
#include "game/Kit/Items/DustController.h"
#include "game/Kit/Loading/Loadable.h"
#include "game/UI/Forge/ForgeAnvil.h"
#include "game/UI/Forge/ForgeDetails.h"
#include "game/UI/Inventory/TabContent.h"

namespace tindlewick::forge {

using items::GemAttribute, items::Level, items::Rarity;

/// One level of the chosen kind of gem: how many there are, and the button that makes more.
class ForgeGemLevel : public Component {
public:
    Event<Level> OnForge;
    /// Above the first level it takes gems of the one below as well.
    void Init(const items::ItemType& type, int owned, const std::string& boost, int dust, int gemsBelow);
    std::shared_ptr<void> Hold() { return _loadable->Hold(); }
    void setInteractable(bool value) { _forgeButton->setInteractable(value); }

private:
    void Forge() { OnForge(_level); }
    Ref<items::UniversalItemElement> _item;
    Ref<Text> _sign, _owned, _boost;
    Ref<Selectable> _forgeButton;
    Ref<loading::Loadable> _loadable;
    Ref<items::DustController> _cost;
    Ref<SceneObject> _gems;
    Ref<Image> _gemIcon;
    Ref<Text> _gemAmount;
    Color _missingColor;
    Asset<appearances::ItemsConfig> _itemsConfig;
    FIELDS(_item, _sign, _owned, _boost, _forgeButton, _loadable, _cost, _gems, _gemIcon, _gemAmount, _missingColor,
           _itemsConfig)
    OPERATIONS(Forge)
    Level _level{};
};

/// Makes gems out of dust, and better ones out of three. The player chooses how rare they are and what they raise.
class ForgeGemsController : public inventory::TabContent {
public:
    void Activate() override;
    void PrevType() { step(-1); }
    void NextType() { step(1); }

private:
    void Created() override;
    void SelectRarity(Rarity rarity);
    void SelectBoostAttribute(GemAttribute attribute);
    void ShowType();
    void step(int by);
    std::optional<items::ItemType> typeAt(Level level) const;
    Task<> HandleForgeGemsButtonClicked(Level level);
    Task<std::vector<std::string>> Make(items::ItemType type, int amount);

    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<items::ItemSubsystem> _itemSubsystem;
    Asset<appearances::AttributesConfig> _attributesConfig;
    Map<Rarity, Ref<Toggle>> _rarityToggles;
    Map<GemAttribute, Ref<Toggle>> _gemToggles;
    Map<Level, Ref<ForgeGemLevel>> _levelItems;
    Ref<ForgeAnvil> _anvil;
    Ref<inventory::KindHeader> _header;
    Ref<Text> _selectedTypeDesc;
    Asset<SceneObject> _createGemsPopup;
    FIELDS(_configSubsystem, _itemSubsystem, _attributesConfig, _rarityToggles, _gemToggles, _levelItems, _anvil,
           _header, _selectedTypeDesc, _createGemsPopup)
    OPERATIONS(PrevType, NextType)

    Rarity _selectedRarity = Rarity::Uncommon;
    GemAttribute _selectedAttribute = GemAttribute::Quality;
    bool _isMaking = false;
};

}
