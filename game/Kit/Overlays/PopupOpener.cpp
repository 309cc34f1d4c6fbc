/*
 * Opens the popup of its set type and drops the answer.
 */
#include "game/Kit/Overlays/PopupOpener.h"

#include "game/Kit/Overlays/UIInstancer.h"

namespace tindlewick::ui {

COMPONENT(PopupOpener, Component)

void PopupOpener::Open() { UIInstancer::Instance()->ShowPopup(_popupType).forget(); }

}
