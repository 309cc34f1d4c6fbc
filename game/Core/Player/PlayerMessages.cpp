/*
 * Gives the answers that hold while no interface has filled the class in: already resolved, so a
 * store that awaits them goes on at once.
 */
#include "game/Core/Player/PlayerMessages.h"

namespace tindlewick::player {

Promise<PopupResult> PlayerMessages::ShowPopup(PopupType) {
    return Promise<PopupResult>::Resolved(PopupResult::Cancel);
}
Promise<> PlayerMessages::ShowRewards(const rewards::NotificationRewards&) { return Promise<>::Resolved(); }
PlayerMessages& playerMessages() { return Application::current().get<PlayerMessages>(); }

}
