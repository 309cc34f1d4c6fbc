#include "game/Core/Items/ItemSubsystem.h"

#include "game/Core/Communication/Types/ItemTables.h"
#include "game/Core/Config/AuthoredRecord.h"

namespace tindlewick::items {

DATA_ASSET(ItemSubsystem, ScriptableObjectSubsystem)

namespace {
template <class T> const T* in(const std::unordered_map<ItemTypeIdentifier, T>& map, ItemTypeIdentifier identifier) {
    auto found = map.find(identifier);
    return found == map.end() ? nullptr : &found->second;
}
template <class T> std::optional<T> copied(const T* found) { return found ? std::optional(*found) : std::nullopt; }
}

void ItemSubsystem::Setup() {
    ScriptableObjectSubsystem::Setup();
    _itemTypes.clear(), _itemTypesByIdentifier.clear(), _itemAttributes.clear(), _gemAttributes.clear();
    for (auto& record : config::authored<ItemTables>("Configuration/Items").types()) {
        auto type = ItemType::From(record);
        _itemTypes.push_back(type);
        _itemTypesByIdentifier.emplace(type.identifier, type);
        if (record.equipmentData)
            _itemAttributes.emplace(type.identifier, ItemAttributes::From(type.identifier, *record.equipmentData));
        if (auto gem = GemAttributes::From(record)) _gemAttributes.emplace(type.identifier, *gem);
    }
}

std::optional<ItemType> ItemSubsystem::GetItemTypeByIdentifier(ItemTypeIdentifier identifier) const {
    return copied(in(_itemTypesByIdentifier, identifier));
}
const ItemAttributes* ItemSubsystem::GetDefaultAttributes(ItemTypeIdentifier identifier) const {
    return in(_itemAttributes, identifier);
}
std::optional<GemAttributes> ItemSubsystem::GetGemData(ItemTypeIdentifier identifier) const {
    return copied(in(_gemAttributes, identifier));
}

}
