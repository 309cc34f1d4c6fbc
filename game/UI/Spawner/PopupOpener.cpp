/*
 * Opens the popup set in _popupType, without waiting for its result.
 */
#include "game/UI/Spawner/PopupOpener.h"

#include "game/UI/Spawner/UIInstancer.h"

namespace tindlewick::ui {

COMPONENT(PopupOpener, Component)

void PopupOpener::Open() { UIInstancer::Instance()->ShowPopup(_popupType).forget(); }

}
