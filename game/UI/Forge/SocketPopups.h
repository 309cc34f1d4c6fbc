/*
 * Declares a common base for paid changes to sockets and the popups built on it: putting gems in,
 * unlocking a socket and taking a gem out. The base keeps the settings, the dust display and the
 * confirm button to itself. A derived popup fills its own widgets and then returns the promise it
 * gets from Ask.
 */
#pragma once

#include "game/Core/Profile/ProfileSubsystem.h"
#include "game/Kit/Items/DustController.h"
#include "game/Kit/Items/ItemSocketController.h"
#include "game/Kit/Popups/Popup.h"
#include "game/Kit/Standing/Ranks.h"

namespace tindlewick::forge {

using player::PopupResult;

/// Asks whether a change of sockets is worth its price. Who can't pay it can't say yes.
class SocketPopup : public Component {
protected:
    SocketPopup() = default;
    // dust is an amount of that rarity's dust. canPayTheRest stands for a price besides it; false
    // keeps the confirm button off even if there is dust enough.
    Promise<PopupResult> Ask(items::Rarity rarity, int dust, bool canPayTheRest = true);
    const wire::DustSettings& costs() const { return _configSubsystem->server().dustSettings; }
    // Lets a derived popup colour a price of its own in the same way.
    const Color& insufficientDustColor() const { return _insufficientDustColor; }

private:
    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<items::ItemSubsystem> _itemSubsystem;
    Ref<items::DustController> _dustController;
    Ref<Selectable> _confirmButton;
    Color _insufficientDustColor{1, 0, 0, 1};
    FIELDS(_configSubsystem, _itemSubsystem, _dustController, _confirmButton, _insufficientDustColor)
};

class ForgeSocketGemsPopupController : public SocketPopup {
public:
    // gems must not be empty, and the first one's rarity sets the dust for all.
    Promise<PopupResult> Open(const std::vector<items::Item>& gems);

private:
    std::vector<Ref<items::ItemSocketController>> _socketControllers;
    Ref<Text> _title;
    LocalizedString _singularTitle, _pluralTitle;
    FIELDS(_socketControllers, _title, _singularTitle, _pluralTitle)
};

class ForgeUnlockSocketPopupController : public SocketPopup {
public:
    Promise<PopupResult> Open(items::Rarity rarity, int socket);    ///< the first is 1

private:
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Ref<items::ItemSocketController> _socket;
    Ref<standing::TokenText> _tokenText;
    FIELDS(_profileSubsystem, _socket, _tokenText)
};

class ForgeUnsocketGemPopupController : public SocketPopup {
public:
    Promise<PopupResult> Open(const items::Item& gem);

private:
    Ref<items::ItemSocketController> _socket;
    FIELDS(_socket)
};

}
