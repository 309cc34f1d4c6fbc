/*
 * Declares the popup that confirms a purchase. Ask is the way in: it spawns the popup and hands
 * everything to Open, which keeps it until ConfirmBuy runs.
 */
#pragma once

#include "game/Core/Services/AnalyticsSubsystem.h"
#include "game/UI/Marketplace/CancelOffer.h"

namespace tindlewick::marketplace {

/// Buys offers of one kind, one after the other.
class MarketplaceConfirmBuyController : public Component {
public:
    // The offers come by value and are moved on to Open, so the caller's own list may change while
    // the popup stands.
    static void Ask(const SceneObject& source, const items::ItemType& itemType, std::vector<Offer> offersToBuy);
    Promise<player::PopupResult> Open(const items::ItemType& itemType, std::vector<Offer> offersToBuy);
    Task<> ConfirmBuy();

private:
    Asset<analytics::AnalyticsSubsystem> _analyticsSubsystem;
    Asset<items::ItemSubsystem> _itemSubsystem;
    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<appearances::ItemsConfig> _itemsConfig;
    Ref<items::UniversalItemElement> _item;
    Ref<Text> _name, _itemAmountText;
    Ref<standing::TokenText> _priceText;
    Ref<loading::Loadable> _buyLoadable;
    FIELDS(_analyticsSubsystem, _itemSubsystem, _communicationSubsystem, _profileSubsystem, _itemsConfig, _item, _name,
           _itemAmountText, _priceText, _buyLoadable)
    OPERATIONS(ConfirmBuy)
    items::ItemType _itemType;
    // Filled by Open and bought in this order.
    std::vector<Offer> _offerList;
};

}
