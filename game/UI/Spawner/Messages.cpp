#include "game/UI/Spawner/Messages.h"

#include "game/Core/Communication/Types/Backend.h"
#include "game/UI/Spawner/UIInstancer.h"

namespace tindlewick::ui {

using player::PopupResult;

void Messages::ShowErrorMessage(int errorCode) {
    UIInstancer::Instance()->SpawnErrorMessage(wire::ErrorCode(errorCode), "").forget();
}

void Messages::ShowErrorMessage(std::exception_ptr error) {
    auto& instancer = *UIInstancer::Instance();
    try {
        std::rethrow_exception(error);
    } catch (const wire::RpcException& refusal) {
        instancer.SpawnErrorMessage(refusal.code, refusal.what()).forget();
    } catch (const std::exception& failure) { instancer.SpawnErrorMessage(failure.what()).forget(); }
}

void Messages::ShowToast(std::string text) {
    [](std::string text) -> Task<> {
        if (auto toast = co_await UIInstancer::Instance()->SpawnToast()) toast->Init(text, true);
    }(std::move(text))
                                .forget();
}

Promise<PopupResult> Messages::ShowPopup(player::PopupType type) {
    return ToPromise(UIInstancer::Instance()->ShowPopup(type));
}

void Messages::ShowMaintenanceNotice(UtcTime) {}

void Messages::SpawnDisconnect() {
    [](int) -> Task<> {
        if (auto overlay = co_await UIInstancer::Instance()->SpawnDisconnect()) overlay->SetIsReconnecting(false);
    }(0)
                   .forget();
}

}
