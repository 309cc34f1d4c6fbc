#include "game/Core/Player/PlayerMessages.h"

namespace tindlewick::player {

Promise<PopupResult> PlayerMessages::ShowPopup(PopupType) {
    return Promise<PopupResult>::Resolved(PopupResult::Cancel);
}
PlayerMessages& playerMessages() { return Application::current().get<PlayerMessages>(); }

}
