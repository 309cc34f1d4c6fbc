/*
 * Lists the offers of one item kind in a grid and lets the player look at one or mark several to
 * buy, with a running total. Two selections stand side by side, the offer whose numbers are shown
 * and the basket, and toBuy() joins them by falling back to the first when the second is empty.
 * The state at the end of the class changes as the player works with the grid and stays out of
 * FIELDS.
 */
#pragma once

#include "game/Core/Armory/ArmorySubsystem.h"
#include "game/Core/Profile/ProfileSubsystem.h"
#include "game/Kit/Items/ItemGridController.h"
#include "game/Kit/Items/ItemSocketController.h"
#include "game/Kit/SlideIns/SlideIn.h"
#include "game/Kit/Standing/Ranks.h"
#include "game/UI/Inventory/KindHeader.h"
#include "game/UI/Inventory/Verdict.h"

namespace tindlewick::marketplace {

using items::ItemView, items::Offer;

/// All offers of one kind, the cheapest first, and those that the player has marked to buy.
class MarketplaceDetailController : public Component {
public:
    void Open(items::ItemType type);
    void OpenConfirmBuy();

private:
    void InitItems();
    void ShowMarks();
    Pin<ItemView> BuildView(const Offer& offer) const;
    void HandleItemClicked(Ref<ItemView> view);
    void Look(Ref<ItemView> view);    ///< shows what it is worth; none: nothing
    void HandleItemChecked(Ref<ItemView> view, bool isChecked);
    void HandleCancelOffer(Ref<ItemView> view);
    // Unlike the other handlers this one returns a Task, so it can suspend and its caller may go
    // on before it is done.
    Task<> HandleAttributeClicked(Ref<items::AttributeController> row);
    void ShowAttributes();
    void Compare(const items::AttributeStack& stack);    ///< with what it could replace
    void UpdateTotal();
    void CountTo(BigInteger total);
    // Asks by offer and not by view, so it can be answered before a view for the offer exists.
    bool isMarked(const Offer& offer) const;
    // With A and B marked while C is looked at, this gives A and B; with no mark, C alone. It
    // returns a list of its own, so later changes to the marks don't alter it.
    std::vector<Offer> toBuy() const;    // what is marked; nothing is: the one that is looked at

    Asset<items::ItemSubsystem> _itemSubsystem;
    Asset<armory::ArmorySubsystem> _armorySubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<events::EventHub> _eventHub;
    Asset<appearances::AttributesConfig> _attributesConfig;
    Asset<SceneObject> _confirmBuyTemplate, _cancelOfferTemplate;
    Ref<inventory::KindHeader> _header;
    Ref<items::ItemGridController> _itemGridController;
    Ref<SceneObject> _equipmentAttributesContainer, _gemAttributesContainer;
    Ref<items::ItemAttributesController> _blessedAttributesController;
    Ref<items::QualityAttributeController> _qualityController;
    std::vector<Ref<items::ItemSocketController>> _socketControllers;
    Ref<Text> _gemAttributes, _amountText;
    Ref<inventory::Verdict> _verdict;
    LocalizedString _markedText, _nothingMarkedText;
    LocalizedString _isStronger, _isWeaker, _isEven, _isTooStrong;    // than what {hero} wears
    Ref<SceneObject> _sum;
    Ref<standing::TokenText> _totalPriceText, _balanceText;
    Color _priceErrorColor;
    Ref<Selectable> _buyButton;
    FIELDS(_itemSubsystem, _armorySubsystem, _profileSubsystem, _eventHub, _attributesConfig, _confirmBuyTemplate,
           _cancelOfferTemplate, _header, _itemGridController, _equipmentAttributesContainer, _gemAttributesContainer,
           _blessedAttributesController, _qualityController, _socketControllers, _gemAttributes, _amountText, _verdict,
           _markedText, _nothingMarkedText, _isStronger, _isWeaker, _isEven, _isTooStrong, _sum, _totalPriceText,
           _balanceText, _priceErrorColor, _buyButton)
    OPERATIONS(OpenConfirmBuy)

    items::ItemType _itemType;
    // Holds the offer itself and not its view, so it doesn't depend on how long a view lives.
    std::optional<Offer> _selectedOffer;    // whose numbers are shown
    bool _hasShownOne = false;
    // Kept apart from _selectedOffer, as an offer can be looked at without being marked, and
    // marked without being looked at.
    std::vector<Offer> _selectedItems;    // the basket
    // Stored and not worked out on reading, so it has to be brought up to date after each change
    // of _selectedItems.
    BigInteger _total;                    // of it
};

}
