#include "game/UI/Login/LoginController.h"

#include "game/Core/Communication/DeviceIdUtil.h"
#include "game/Core/Player/Analytics.h"
#include "game/UI/Spawner/UIInstancer.h"

namespace tindlewick::login {

COMPONENT(LoginButton, Component)
COMPONENT(LoginController, Component)

using analytics::LogEvent, player::PopupType, ui::UIInstancer;

void LoginController::PrepareElements(const std::vector<wire::AccountType>& accountTypes) {
    SetActiveSafe(_startContainer, false);
    SetActiveSafe(_loginContainer, true);
    for (auto* button : _loginContainer->findAllBelow<LoginButton>())
        SetActiveSafe(&button->object(), button->type == wire::AccountType::Device
                                             || std::ranges::find(accountTypes, button->type) != accountTypes.end());
}

void LoginController::ActivateStart() {
    SetActiveSafe(_startContainer, true);
    SetActiveSafe(_loginContainer, false);
}

Task<> LoginController::LoginDevice() {
    std::exception_ptr failure;
    try {
        co_await _communication->nakama().account().LoginDevice(communication::GetUniqueDeviceId(), {},
                                                                {.createAccount = true});
        co_await HandleLogin("Device");
        LogEvent("new_game");
    } catch (const std::exception&) { failure = std::current_exception(); }
    if (failure) player::playerMessages().ShowErrorMessage(failure);
}

Task<> LoginController::LoginWithEmail() {
    auto popup = co_await Instantiate(_popupEmailLogin, &UIInstancer::Instance()->TopLevelCanvas()->object());
    if (co_await popup->Show() != popups::PopupResult::Yes) co_return;
    std::exception_ptr failure;
    try {
        co_await HandleLogin("Email");
    } catch (const std::exception&) { failure = std::current_exception(); }
    if (failure) player::playerMessages().ShowErrorMessage(failure);
}

Task<> HandleLogin(std::string method) {
    auto& profiles = library().single<profile::ProfileSubsystem>();
    auto& nakama = library().single<communication::CommunicationSubsystem>().nakama();
    library().single<events::EventHub>().FireUserLoggedIn();
    co_await profiles.RefreshProfile();
    auto& profile = profiles.profile();
    if (profile.vpnBanned || profile.maintenance) {
        if (profile.vpnBanned) LogEvent("start_vpn_popup");
        else if (auto popup = co_await UIInstancer::Instance()->SpawnPopup(PopupType::Maintenance)) popup->Show();
        co_await nakama.account().Disconnect();
        co_return;
    }
    if (!method.empty())
        LogEvent(profile.IsMemberSinceLessThan(std::chrono::seconds(10)) ? "sign_up" : "login", {{"method", method}});
    if (profiles.hasPolicyVersionMismatch()) {
        co_await UIInstancer::Instance()->ShowPopup(PopupType::AcceptTermsAndPolicies);
        LogEvent("policies_accepted");
    }
    co_await EnterGame();
}

}
