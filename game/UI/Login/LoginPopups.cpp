#include "game/UI/Login/LoginPopups.h"

#include "game/Core/Config/Constants.h"
#include "game/Core/Config/GameServerAddress.h"
#include "game/Core/Player/MatchEntry.h"
#include "game/Core/Scenes/LevelController.h"

namespace tindlewick::login {

COMPONENT(AcceptTermsAndPoliciesPopupController, Component)

Task<> AcceptTermsAndPoliciesPopupController::Start() {
    bool isUpdate = _profileSubsystem->profile().acceptedPolicyVersion != 0;
    _textControl->SetRef(isUpdate ? _updatedAcceptText : _signupAcceptText);
    co_return;
}

Task<> AcceptTermsAndPoliciesPopupController::Accept() {
    if (SetPoliciesInPrefs) {
        auto& prefs = Application::current().prefs();
        prefs.setText(Constants::POLICY_ACCEPTED_KEY, "true");
        prefs.save();
    } else co_await _communication->nakama().rpc().AcceptPolicies();
    _popup->Yes();
}

void AcceptTermsAndPoliciesPopupController::Decline() { Application::current().quit(); }

config::Environment environmentNamed(const std::string& name) {
    using enum config::Environment;
    return name == "staging" ? Staging : name == "local" ? Local : Production;
}

Task<> EnterGame() {
    bool isPlaying = false;
    std::exception_ptr failure;
    try {
        isPlaying = co_await player::matchEntry().ResumeRunningMatch();
    } catch (const std::exception&) { failure = std::current_exception(); }
    if (failure) {
        logError("Error during match fetch in auto login");
        logFailure(failure);
    }
    if (!isPlaying) scenes::LevelController::Instance()->Load(scenes::Level::MainMenu, true);
}

}
