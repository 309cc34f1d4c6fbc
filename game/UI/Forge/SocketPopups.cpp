/*
 * Fills the popups that ask for payment when sockets change and hands back the player's answer.
 * Each Open sets up its own sockets, works out the price and ends in Ask, which shows the dust,
 * switches the confirm button and opens the popup.
 */
#include "game/UI/Forge/SocketPopups.h"

namespace tindlewick::forge {

COMPONENT(SocketPopup, Component)
COMPONENT(ForgeSocketGemsPopupController, SocketPopup)
COMPONENT(ForgeUnlockSocketPopupController, SocketPopup)
COMPONENT(ForgeUnsocketGemPopupController, SocketPopup)

Promise<PopupResult> SocketPopup::Ask(items::Rarity rarity, int dust, bool canPayTheRest) {
    const bool isEnough = _itemSubsystem->GetAvailableDust(rarity) >= dust;
    _dustController->Init(rarity, dust, isEnough ? std::nullopt : std::optional(_insufficientDustColor));
    // Both must be payable: the dust checked here and whatever the caller checked before.
    _confirmButton->setInteractable(isEnough && canPayTheRest);
    return find<popups::Popup>()->Show();
}

static void showGem(items::ItemSocketController& socket, const items::Item& gem) {
    socket.Lock(true);
    socket.Unlock();
    socket.SetGem(gem);
}

Promise<PopupResult> ForgeSocketGemsPopupController::Open(const std::vector<items::Item>& gems) {
    _title->SetRef(gems.size() == 1 ? _singularTitle : _pluralTitle);
    for (std::size_t i = 0; i < _socketControllers.size(); ++i) {
        SetActiveSafe(&_socketControllers[i]->object(), i < gems.size());
        if (i < gems.size()) showGem(*_socketControllers[i], gems[i]);
    }
    // The first gem's rarity decides the dust for all of them; 3 gems cost three times
    // costPerSocketing. An empty list throws at this point.
    return Ask(gems.at(0).itemType.rarity, int(gems.size()) * costs().costPerSocketing);
}

Promise<PopupResult> ForgeUnlockSocketPopupController::Open(items::Rarity rarity, int socket) {
    _socket->Lock(false);
    // Without an entry for this rarity or socket, price stays null. That counts as not enough, so
    // the popup opens but can't be confirmed.
    auto* prices = costs().costPerSocketZELT.find(rarity);
    auto* price = prices ? prices->find(socket) : nullptr;
    const bool isEnough = price && _profileSubsystem->profile().tokenBalance >= *price;
    if (price) _tokenText->SetText(*price);
    else _tokenText->TextComponent().setText("-");    // it can't be had
    _tokenText->TextComponent().setColor(isEnough ? std::nullopt : std::optional(insufficientDustColor()));
    return Ask(rarity, costs().costPerSocket, isEnough);
}

Promise<PopupResult> ForgeUnsocketGemPopupController::Open(const items::Item& gem) {
    showGem(*_socket, gem);
    return Ask(gem.itemType.rarity, costs().costPerUnsocketing);
}

}
