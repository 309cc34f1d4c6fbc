#pragma once

#include "game/Kit/Assets/AssetController.h"
#include "game/Kit/Items/FilterController.h"
#include "game/Kit/Items/ItemSelectionController.h"
#include "game/Kit/Items/ItemSocketController.h"
#include "game/Kit/Items/MergeItemController.h"
#include "game/Kit/Items/RewardController.h"
#include "game/Kit/SortButtons.h"
#include "game/Kit/TabController.h"

// What fills the page that shows the parts of the interface: ./play --kit
namespace tindlewick::kit {

ENUM(ShowcaseTab, std::int32_t, Featured = 0, Chests, Crystals, SeasonPass, NobleHouses)
class ShowcaseTabs : public kit::TabController<ShowcaseTab> {};

/// Lays an item on the card beside it. A click chooses it.
class ItemSample : public Component {
    void Created() override;
    items::ItemDefinition _item;
    int _count = 0;    // more than one: a group of this kind
    float _price = 0;
    bool _selected = false, _checked = false, _isMissing = false, _isBound = false, _pending = false, _closable = false,
         _inPercent = false, _isPromised = false;
    items::EquipState _equipState = items::EquipState::NotEquipped;
    LocalizedString _action;
    std::vector<items::NftType> _gems;
    FIELDS(_item, _count, _price, _selected, _checked, _isMissing, _isBound, _pending, _closable, _inPercent,
           _isPromised, _equipState, _action, _gems)
};

/// A socket in one of its states.
class SocketSample : public Component {
    void Created() override;
    items::NftType _gem{};
    bool _locked = false, _unlockable = false, _selected = false, _pending = false;
    FIELDS(_gem, _locked, _unlockable, _selected, _pending)
};

/// A reward as the server would promise it.
class RewardSample : public Component {
    void Created() override;
    wire::RewardDefinition _reward;
    wire::RewardClaimState _state{};
    FIELDS(_reward, _state)
};

/// A list of items as screens have it: sorted by buttons, narrowed by a filter, with the chosen one beside it.
class ItemListSample : public Component {
public:
    static items::ItemViews views(int count);
    void OpenFilter();

private:
    void Created() override;
    void Show();
    void ShowDetails(Ref<items::ItemView> view);

    Asset<items::ItemSubsystem> _itemSubsystem;
    Ref<items::ItemGridController> _items;
    Ref<kit::SortButtonGroup> _sortButtons;
    Ref<Text> _name;
    Ref<items::ItemAttributesController> _attributes;
    int _count = 200;
    FIELDS(_itemSubsystem, _items, _sortButtons, _name, _attributes, _count)
    OPERATIONS(OpenFilter)
    items::ItemViews _all;
    Ref<items::FilterController> _filterPanel;    // once it was wanted
    items::Filter _filter{true};
};

/// Three merges that could be.
class MergeListSample : public Component {
    void Created() override;
};

/// What players have and are, in numbers.
class ValueSamples : public Component {
    void Created() override;
    Ref<SceneObject> _ribbons, _dust;
    Ref<assets::AssetGridController> _assets;
    FIELDS(_ribbons, _dust, _assets)
};

/// Opens what comes over a screen.
class PanelSamples : public Component {
public:
    void OpenSelection();
    void ShowRewards();

private:
    OPERATIONS(OpenSelection, ShowRewards)
};

}
