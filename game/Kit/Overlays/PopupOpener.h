#pragma once

#include "game/Kit/Popups/Popup.h"

namespace tindlewick::ui {

/// Beside a button: opens a popup that needs nothing more.
class PopupOpener : public Component {
public:
    void Open();

private:
    player::PopupType _popupType{};
    FIELDS(_popupType)
    OPERATIONS(Open)
};

}
