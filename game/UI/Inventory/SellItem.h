#pragma once

#include "engine/widgets/InputField.h"
#include "game/Core/Services/AnalyticsSubsystem.h"
#include "game/Kit/Items/ItemPools.h"
#include "game/Kit/Loading/Loadable.h"
#include "game/Kit/Popups/Popup.h"
#include "game/Kit/Standing/Ranks.h"

namespace tindlewick::inventory {

/// Offers one thing at the market, for the price that its player types. Beside it stands what others ask.
class InventorySellItemController : public Component {
public:
    Promise<player::PopupResult> Open(const items::ItemView& itemToSell);
    Task<> SellItem();

private:
    void Created() override;
    void OnPriceChanged(std::string value);
    std::optional<BigInteger> price() const;    // as typed, in the token's smallest unit
    void ShowOffers();

    Asset<analytics::AnalyticsSubsystem> _analyticsSubsystem;
    Asset<items::ItemSubsystem> _itemSubsystem;
    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<appearances::ItemsConfig> _itemsConfig;
    Ref<items::UniversalItemElement> _item;
    Ref<loading::Loadable> _sellButtonLoadable;
    Ref<InputField> _priceText;
    Ref<standing::TokenText> _cheapestPrice, _leastPrice;
    Ref<Text> _cheaperThan;
    Ref<Selectable> _sellButton;
    FIELDS(_analyticsSubsystem, _itemSubsystem, _configSubsystem, _itemsConfig, _item, _sellButtonLoadable, _priceText,
           _cheapestPrice, _leastPrice, _cheaperThan, _sellButton)
    OPERATIONS(SellItem)
    Pin<items::ItemView> _itemView;
};

}
