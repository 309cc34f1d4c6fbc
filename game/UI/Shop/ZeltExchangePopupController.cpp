/*
 * Exchanges gems for tokens that go to a wallet the player names. Created shows the balance, the
 * Doz item and, once the server has answered, the rate. Exchange checks the address, then lets
 * Claim send it and wait for the transaction and the profile. Success closes the popup; a refusal
 * or a failure leaves it open for another try.
 */
#include "game/UI/Shop/ZeltExchangePopupController.h"

#include "engine/base/Numbers.h"
#include "game/Core/Player/PlayerMessages.h"
#include "game/Kit/Popups/Popup.h"

namespace tindlewick::shop {

COMPONENT(ZeltExchangePopupController, Component)

bool IsWalletAddress(std::string_view text) {
    constexpr std::string_view start = "erd1", letters = "023456789acdefghjklmnpqrstuvwxyz";
    // 62 characters in all: 4 for the start and 58 from the letters, which lack 1, b, i and o as
    // in Bech32. The search begins at index 4, since the 1 in "erd1" would fail it. A pasted
    // address with a space at its end has 63 and is refused.
    return text.size() == start.size() + 58 && text.starts_with(start)
           && text.find_first_not_of(letters, start.size()) == text.npos;
}

void ZeltExchangePopupController::Created() {
    _walletAddressInput->onValueChanged.add(this, &ZeltExchangePopupController::HandleWalletAddressValueChanged);
    _exchangeButton->find<Button>()->setInteractable(false);
    _gemAmountText->setText(culture().format(_profileSubsystem->profile().pointBalance, "N0"));
    ShowDoz();
    ShowRate().forget();
}

Task<> ZeltExchangePopupController::ShowRate() {
    co_await scope.join();
    wire::GemConversionRateResponse rate;
    try {
        // Without a rate both texts stay as they were; the exchange itself doesn't depend on them.
        rate = co_await _communicationSubsystem->nakama().rpc().GetGemConversionRate();
    } catch (const std::exception&) {
        player::playerMessages().ShowErrorMessage(std::current_exception());
        co_return;
    }
    Decimal perGem;
    Decimal::parse(rate.exchangeRate, perGem);
    auto& server = _configSubsystem->server();
    _exchangeRateText->SetSubstitution("[RATE]", culture().format(perGem, "N2"));
    _zeltAmountText->setText(ToFixed(rate.tokens, server.tokenDecimalPlaces, server.tokenDecimalPlacesDisplay));
}

void ZeltExchangePopupController::ShowDoz() {
    using namespace items;
    const bool isCaught = _profileSubsystem->didCatchDozPet();
    auto view = Create<ItemView>(
        Item{{{NftType::PetDoz, Level::None}, Rarity::Legendary, Category::Miscellaneous, PawnType::Commander}, {}});
    view->golden = isCaught;
    view->buyable = view->showItemDetails = false;
    // Mind the direction: caught gives NotEquipped, not caught gives Equipped.
    view->equipState = isCaught ? EquipState::NotEquipped : EquipState::Equipped;
    _dozItem->Init(view);
}

void ZeltExchangePopupController::HandleWalletAddressValueChanged(const std::string& value) {
    _walletAddressInput->find<Image>()->setSprite(_validWalletAddressSprite);
    // Any text enables the button, as the form is checked only in Exchange. While an exchange
    // runs, typing leaves the button alone.
    if (!_exchangeButton->isLoading()) _exchangeButton->find<Button>()->setInteractable(!value.empty());
}
void ZeltExchangePopupController::PasteWalletAddress() {
    _walletAddressInput->setText(Application::current().platform().clipboard());
}

void ZeltExchangePopupController::Refuse(const LocalizedString& reason) {
    _walletAddressInput->find<Image>()->setSprite(_invalidWalletAddressSprite);
    player::playerMessages().ShowToast(reason.GetValue(), false);
}

Task<> ZeltExchangePopupController::Exchange() {
    co_await scope.join();
    if (_exchangeButton->isLoading()) co_return;
    const auto wallet = _walletAddressInput->text();
    if (!IsWalletAddress(wallet)) co_return Refuse(_invalidWalletToastText);
    if (wallet == _profileSubsystem->profile().wallet) co_return Refuse(_usedGeneratedWalletToastText);

    _exchangeButton->StartLoad(false);
    SetActiveSafe(_exitButton, false);
    bool isDone = false;
    try {
        isDone = co_await Claim(wallet);
    } catch (const std::exception&) { player::playerMessages().ShowErrorMessage(std::current_exception()); }
    // Outside the try, so that button and exit come back after an exception too.
    _exchangeButton->EndLoad(false, true);
    SetActiveSafe(_exitButton, true);
    if (!isDone) co_return;
    player::playerMessages().ShowToast(_successToastText.GetValue(), true);
    find<popups::Popup>()->Yes();
}

Task<bool> ZeltExchangePopupController::Claim(std::string wallet) {
    co_await scope.join();
    const auto claim = co_await _communicationSubsystem->nakama().rpc().ClaimGems(wallet);
    // Only Error ends it here; any other status goes on to wait for the profile.
    if (co_await _notificationSubsystem->WaitForTx(claim.transactionId) == wire::TransactionStatus::Error)
        co_return false;
    // The profile says so a little later; a refresh that fails is tried again.
    while (!_profileSubsystem->profile().claimedGems) {
        try {
            co_await _profileSubsystem->RefreshProfile();
        } catch (const std::exception&) {}
        // Waits after a failed refresh as well, so that tries don't follow each other at once.
        co_await Delay(ToMilliseconds(_afterExchangeCloseDelay));
    }
    co_return true;
}

}
