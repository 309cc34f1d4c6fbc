/*
 * Declares the widget for one socket together with the state behind it. A screen puts the socket
 * into a state through the setters, reads that state back through the getters, and hears from it
 * through the events. The events hand over the controller itself, so one listener can serve
 * several sockets and still know which one was meant.
 */
#pragma once

#include "engine/widgets/Button.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Text.h"
#include "game/Core/Appearances/AttributesConfig.h"
#include "game/Core/Appearances/ItemsConfig.h"
#include "game/Core/Items/ItemSubsystem.h"

namespace tindlewick::items {

/// A socket of an item: locked, free, or with a gem. It only shows and tells of presses; its screen decides what they
/// do (see Kit/ItemSocket).
class ItemSocketController : public Component {
public:
    void Lock(bool unlockable);
    void Unlock();    ///< where it can be
    void SetGem(const std::optional<Item>& item);
    void Clear();
    void Select();
    void Deselect();
    void setPending(bool pending);    ///< the server works on it
    void SetUnlockPrice(std::string text, std::optional<Color> color = {});

    // This is a reference into the socket, so copy the gem before a call that may replace it, such
    // as SetGem.
    const std::optional<Item>& gem() const { return _gem; }
    bool IsSelected() const { return _isSelected; }
    bool IsLocked() const { return _isLocked; }
    bool IsUnlockable() const { return _isUnlockable; }
    bool Pending() const { return _pending; }
    // A plain pointer that the socket goes on owning; it is null where the layout has no such
    // button.
    Selectable* selectButton() const { return _selectButton.get(); }
    Selectable* unlockButton() const { return _unlockButton.get(); }
    Event<Ref<ItemSocketController>> onClick, onClearClick, onSelectClick, onUnlockClick, onGemSet;

private:
    void Created() override;
    void show();
    void showBoost();
    void listen(const Ref<Button>& button, Event<Ref<ItemSocketController>>& event);

    Asset<appearances::ItemsConfig> _itemsConfig;
    Asset<ItemSubsystem> _itemSubsystem;
    Ref<Image> _frame, _gemIcon;
    Maybe<Image> _rarityBackground, _lock;
    Maybe<Image> _gemLight;    // beyond the socket
    Maybe<SceneObject> _pendingContainer;
    Maybe<Button> _clearButton, _selectButton, _unlockButton;
    Maybe<Text> _unlockPrice;
    Maybe<Text> _boost;    // what its gem gives
    Asset<appearances::AttributesConfig> _attributesConfig;
    Sprite _defaultFrame, _selectionFrame, _lockedFrame;
    bool _showClearButton = true, _showActionButtons = true;
    // The gem and the flags below are left out of this list: they come from calls at run time.
    FIELDS(onClick, onClearClick, onSelectClick, onUnlockClick, onGemSet, _itemsConfig, _itemSubsystem, _frame,
           _gemIcon, _rarityBackground, _lock, _gemLight, _pendingContainer, _clearButton, _selectButton, _unlockButton,
           _unlockPrice, _boost, _attributesConfig, _defaultFrame, _selectionFrame, _lockedFrame, _showClearButton,
           _showActionButtons)
    OPERATIONS(Select, Deselect, Clear)

    std::optional<Item> _gem;
    // These are separate flags and not one state, so nothing in their types rules out a socket
    // that is both locked and selected.
    bool _pending = false, _isSelected = false, _isLocked = false, _isUnlockable = false;
};

}
