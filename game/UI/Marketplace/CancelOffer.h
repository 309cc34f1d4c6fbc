#pragma once

#include "game/Core/Communication/CommunicationSubsystem.h"
#include "game/Kit/Items/ItemPools.h"
#include "game/Kit/Loading/Loadable.h"
#include "game/Kit/Popups/Popup.h"
#include "game/Kit/Standing/Ranks.h"

namespace tindlewick::marketplace {

using items::ItemView, items::Offer;

/// Takes back what the player has put up for sale.
class CancelOfferController : public Component {
public:
    static void Ask(const SceneObject& source, const ItemView& offerToCancel);    ///< in a popup
    Promise<player::PopupResult> Open(const ItemView& offerToCancel);
    Task<> ConfirmCancel();

private:
    Asset<items::ItemSubsystem> _itemSubsystem;
    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Ref<items::UniversalItemElement> _item;
    Ref<standing::TokenText> _priceText;
    Ref<loading::Loadable> _cancelLoadable;
    FIELDS(_itemSubsystem, _communicationSubsystem, _item, _priceText, _cancelLoadable)
    OPERATIONS(ConfirmCancel)
    Offer _offer;
};

/// Without an answer nobody knows whether the server did it: then the things and the market are read anew.
void ShowFailure(items::ItemSubsystem& store, std::exception_ptr failure);

}
