#pragma once

#include "game/Core/Armory/ArmorySubsystem.h"
#include "game/Kit/Items/FilterController.h"
#include "game/Kit/TabController.h"
#include "game/UI/Inventory/DetailsScreen.h"
#include "game/UI/Marketplace/CancelOffer.h"

/// What players offer each other.
namespace tindlewick::marketplace {

using items::Item, items::ItemSubsystem, items::ItemType, items::ItemView, items::ItemViews, items::Offer;

ENUM(MarketplaceTab, std::int32_t, Buy = 0, Offer)

class MarketplaceTabController : public kit::TabController<MarketplaceTab> {
public:
    void ChangeTo(MarketplaceTab tab) override {
        MoveToKeyTransform(tab);
        FireChangeKey(tab);
    }
};

/// Every kind of which there is an offer, with the lowest price; or all that the player offers himself.
class MarketplaceController : public inventory::DetailsScreen {
public:
    void OpenFilter() { _filterbarController->Open(); }
    void ResetFilter() { _filterbarController->Reset(); }
    ItemViews BuildItemViewsForTypes(const std::vector<ItemType>& itemTypes) const;
    ItemViews BuildItemViewsForOffers(const std::vector<Offer>& offers) const;

private:
    Task<> Start() override;
    void InitializeOffers();
    void FilterItems();
    void OnMarketplaceTabChanged(MarketplaceTab tab);
    std::optional<Offer> CheapestOf(const ItemType& type) const;    // that others sell
    bool IsBetter(const ItemType& type) const;
    void OnItemClicked(Ref<ItemView> itemView);
    void OnOfferCloseClicked(Ref<ItemView> itemView);

    Asset<ItemSubsystem> _itemSubsystem;
    Asset<armory::ArmorySubsystem> _armorySubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Ref<MarketplaceTabController> _marketplaceTabController;
    Ref<items::FilterbarController> _filterbarController;
    Ref<items::ItemGridController> _itemGridController;
    Asset<SceneObject> _marketplaceDetailSlider, _cancelOfferTemplate;
    Ref<Text> _noItemsLabel;
    Ref<SceneObject> _resetFilter;
    Map<MarketplaceTab, LocalizedString> _noItemsTexts;
    FIELDS(_itemSubsystem, _armorySubsystem, _profileSubsystem, _marketplaceTabController, _filterbarController,
           _itemGridController, _marketplaceDetailSlider, _cancelOfferTemplate, _noItemsLabel, _resetFilter,
           _noItemsTexts)
    OPERATIONS(OpenFilter, ResetFilter)

    MarketplaceTab _currentTab = MarketplaceTab::Buy;
    bool _filtersOwnOffers = false;       // only once the filter has changed there: one wants to see all that one sells
    items::ItemTypeIdentifier _open{};    // the kind in the panel beside
};

}
