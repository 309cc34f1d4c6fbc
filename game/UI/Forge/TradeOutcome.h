#pragma once

#include "game/Core/Forge/ForgeSubsystem.h"
#include "game/Kit/Items/ItemPools.h"

namespace tindlewick::forge {

/// One thing that may come out, and how likely it is.
class TradeUpResultController : public Component {
public:
    void Init(const items::ItemType& type, float chance);

private:
    Ref<items::UniversalItemElement> _itemController;
    Ref<Text> _percentageText;
    FIELDS(_itemController, _percentageText)
};

/// What a trade can come to: how many things, how good they would be, and each with its chance.
class TradeResultOverviewController : public Component {
public:
    void Init();    ///< nothing lies in the slots
    void Load();
    void Init(const ForgeSubsystem::Outcome& result);
    void EndLoad();

private:
    void show(const SceneObject* container);

    Asset<items::ItemSubsystem> _itemSubsystem;
    Ref<Text> _outcomeItemsAmount, _percentageText;
    Ref<SceneObject> _itemsContainer, _resultContainer, _emptyContainer, _loadingContainer;
    Asset<SceneObject> _outcomeItemTemplate;
    FIELDS(_itemSubsystem, _outcomeItemsAmount, _percentageText, _itemsContainer, _resultContainer, _emptyContainer,
           _loadingContainer, _outcomeItemTemplate)

    struct Outcome {
        items::ItemType type;
        float chance;
    };
    std::vector<Outcome> _outcomeItems;
};

}
