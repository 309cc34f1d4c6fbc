#pragma once

#include "engine/scene/Subsystem.h"
#include "game/Core/Communication/Config/ConfigSubsystem.h"
#include "game/Core/Communication/Types/AttributeStack.h"

#include <unordered_map>

namespace tindlewick::items {

/// The catalogue of all kinds of items, as it is authored.
class ItemSubsystem : public ScriptableObjectSubsystem {
public:
    void Setup() override;

    const std::vector<ItemType>& GetItemTypes() const { return _itemTypes; }
    std::optional<ItemType> GetItemTypeByIdentifier(ItemTypeIdentifier identifier) const;
    /// None for what has no numbers: chests, pets and gems.
    const ItemAttributes* GetDefaultAttributes(ItemTypeIdentifier identifier) const;
    std::optional<GemAttributes> GetGemData(ItemTypeIdentifier identifier) const;
    const items::QualityRanges& QualityRanges() const { return _configSubsystem->gameplay().qualityRanges; }

private:
    Asset<config::ConfigSubsystem> _configSubsystem;
    FIELDS(_configSubsystem)

    std::vector<ItemType> _itemTypes;
    std::unordered_map<ItemTypeIdentifier, ItemType> _itemTypesByIdentifier;
    std::unordered_map<ItemTypeIdentifier, ItemAttributes> _itemAttributes;
    std::unordered_map<ItemTypeIdentifier, GemAttributes> _gemAttributes;
};

}
