#pragma once

#include "game/Kit/Items/ItemSelectionController.h"

// What there is to choose from in the forge.
namespace tindlewick::forge {

using items::Filter, items::Item, items::ItemSubsystem, items::ItemViews;

/// The player's equipment, the best first; without what isn't his to change.
class ForgeEquipmentViewBuilder : public items::ItemSelectionController::ViewBuilder {
public:
    ForgeEquipmentViewBuilder(std::shared_ptr<Filter> filter, const std::optional<Item>& preSelectedItem);
    ItemViews Build(const ItemSubsystem& itemSubsystem, bool initial) override;

private:
    std::shared_ptr<Filter> _filter;
    std::string _preSelected;
    Scope _listening;
};

/// Kinds of gems of one rarity, each with how many there are beside those that are chosen already.
class ForgeGemViewBuilder : public items::ItemSelectionController::ViewBuilder {
public:
    ForgeGemViewBuilder(items::Rarity rarity, std::vector<std::string> excluded,
                        std::optional<items::ItemTypeIdentifier> preSelectedGemGroup)
        : _rarity(rarity), _excluded(std::move(excluded)), _preSelectedGemGroup(preSelectedGemGroup) {}
    ItemViews Build(const ItemSubsystem& itemSubsystem, bool initial) override;

private:
    items::Rarity _rarity;
    std::vector<std::string> _excluded;
    std::optional<items::ItemTypeIdentifier> _preSelectedGemGroup;
};

/// Loose ones of this kind and level that aren't among the excluded.
std::vector<items::NFTItem> FreeGems(const ItemSubsystem& itemSubsystem, items::ItemTypeIdentifier identifier,
                                     const std::vector<std::string>& excluded);

}
