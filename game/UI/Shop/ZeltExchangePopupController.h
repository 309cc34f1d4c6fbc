/*
 * Declares the component that trades gems for ZELT: it shows the rate, takes a wallet address from
 * an input field and makes the claim for it. ShowRate, Exchange and Claim are coroutines, so other
 * calls can reach the object while one of them is suspended; the handlers of the input field are
 * plain functions and are done when they return.
 */
#pragma once

#include "engine/widgets/InputField.h"
#include "game/Core/Notifications/NotificationSubsystem.h"
#include "game/Core/Profile/ProfileSubsystem.h"
#include "game/Kit/Items/ItemPools.h"
#include "game/Kit/Loading/Loadable.h"

namespace tindlewick::shop {

/// "erd1" and 58 letters or digits, none of which can be mistaken for another.
bool IsWalletAddress(std::string_view text);

/// Turns the player's gems into ZELT in a wallet of his own, once: stands beside its Popup.
class ZeltExchangePopupController : public Component {
public:
    Task<> Exchange();
    void PasteWalletAddress();
    // The reference is good for the length of the call; text that is needed later has to be
    // copied.
    void HandleWalletAddressValueChanged(const std::string& value);

private:
    void Created() override;
    Task<> ShowRate();
    void ShowDoz();
    // The wallet comes by value because a coroutine keeps its parameters in its own frame: a
    // reference could outlast the caller's string once the task is suspended.
    Task<bool> Claim(std::string wallet);
    void Refuse(const LocalizedString& reason);

    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<notifications::NotificationSubsystem> _notificationSubsystem;
    Ref<SceneObject> _exitButton;
    Ref<Text> _gemAmountText, _zeltAmountText, _exchangeRateText;
    Ref<items::UniversalItemElement> _dozItem;
    Ref<InputField> _walletAddressInput;
    Ref<loading::Loadable> _exchangeButton;
    Sprite _validWalletAddressSprite, _invalidWalletAddressSprite;
    LocalizedString _invalidWalletToastText, _usedGeneratedWalletToastText, _successToastText;
    float _afterExchangeCloseDelay = 0.5f;
    FIELDS(_communicationSubsystem, _configSubsystem, _profileSubsystem, _notificationSubsystem, _exitButton,
           _gemAmountText, _zeltAmountText, _exchangeRateText, _dozItem, _walletAddressInput, _exchangeButton,
           _validWalletAddressSprite, _invalidWalletAddressSprite, _invalidWalletToastText,
           _usedGeneratedWalletToastText, _successToastText, _afterExchangeCloseDelay)
    OPERATIONS(Exchange, PasteWalletAddress)
};

}
