/*
 * Judges anew whether the widget shows whenever the profile has been refreshed.
 */
#include "game/UI/MainMenu/WatchAdContainer.h"

namespace tindlewick::mainmenu {

COMPONENT(WatchAdContainer, Component)

void WatchAdContainer::Created() {
    _eventHub->OnProfileRefreshed.add(this, &WatchAdContainer::Init);
    Init();
}

}
