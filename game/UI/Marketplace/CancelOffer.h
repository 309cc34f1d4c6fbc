#pragma once

#include "game/Core/Communication/CommunicationSubsystem.h"
#include "game/UI/Items/ItemPools.h"
#include "game/UI/Loading/Loadable.h"
#include "game/UI/Popups/Popup.h"
#include "game/UI/Standing/Ranks.h"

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
