#pragma once

#include "game/Core/Player/PlayerMessages.h"

namespace tindlewick::ui {

/// What stores want to say to the player, said by the spawner.
class Messages : public player::PlayerMessages {
public:
    void ShowErrorMessage(int errorCode) override;
    void ShowErrorMessage(std::exception_ptr error) override;
    void ShowToast(std::string text) override;
    Promise<player::PopupResult> ShowPopup(player::PopupType type) override;
    void ShowMaintenanceNotice(UtcTime start) override;
    void SpawnDisconnect() override;
};

}
