#include "game/Kit/Forms/AccountForms.h"

#include "game/Kit/Overlays/UIInstancer.h"

namespace tindlewick::forms {

COMPONENT(SigninForm, Form)
COMPONENT(SignupForm, Form)
COMPONENT(LinkEmailController, Form)
COMPONENT(ForgetPasswordForm, Form)
COMPONENT(ClosedAlphaCodeForm, Form)
COMPONENT(ChangeUserNameForm, Form)

using ui::UIInstancer;

// What the server answers with a code of its client has a text of its own.
static bool tell(std::exception_ptr failure, std::optional<wire::NakamaErrors> readsAs = {}) {
    try {
        std::rethrow_exception(failure);
    } catch (const net::ApiFailure& refusal) {
        auto code = wire::NakamaErrors(refusal.statusCode);
        if (readsAs && code == wire::NakamaErrors::NotFound) code = *readsAs;
        UIInstancer::Instance()->SpawnErrorMessage(code).forget();
        return true;
    } catch (const std::exception&) { return false; }
}

// ---- the player's own account
Task<> SigninForm::Send() {
    co_await _communication->nakama().account().LoginEmail(_email->text(), _password->text(),
                                                           {.saveSession = !_saveSession || _saveSession->isOn()});
    OnLogin();
}

// An address without an account and a wrong password read alike.
void SigninForm::HandleFailure(std::exception_ptr failure) {
    if (!tell(failure, wire::NakamaErrors::Unauthenticated)) Form::HandleFailure(failure);
}

Task<> SignupForm::Send() {
    co_await _communication->nakama().account().RegisterEmail(_email->text(), _password->text(), {});
    OnLogin();
}
void SignupForm::HandleFailure(std::exception_ptr failure) {
    if (!tell(failure)) Form::HandleFailure(failure);
}

Task<> LinkEmailController::Send() {
    Email = _email->text(), Password = _password->text();
    co_return;
}

Task<> SigninForm::StartResetPassword() {
    if (co_await UIInstancer::Instance()->ShowPopup(player::PopupType::ResetPassword) != player::PopupResult::Yes)
        co_return;
    if (auto toast = co_await UIInstancer::Instance()->SpawnToast())
        toast->Init(_resetPasswordSuccessString.GetValue(), true);
}

// ---- the name
Task<> ChangeUserNameForm::Start() {
    _username->Propose(_profileSubsystem->profile().userName);
    co_return;
}

Task<> ChangeUserNameForm::Send() {
    if (_username->text() == _profileSubsystem->profile().userName) co_return;
    co_await _communication->nakama().rpc().ChangeUsername(_username->text());
    co_await _profileSubsystem->RefreshProfile();
}

// The server has no code of its own for a name that is taken; all else that it demands of one, the form has checked.
static bool isTaken(std::exception_ptr failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const net::ApiFailure&) { return true; } catch (const wire::RpcException& refusal) {
        return refusal.code == wire::ErrorCode::Generic;
    } catch (...) { return false; }
}
void ChangeUserNameForm::HandleFailure(std::exception_ptr failure) {
    if (isTaken(failure)) UIInstancer::Instance()->SpawnErrorMessage(_usernameAlreadyTakenMessage.GetValue()).forget();
    else Form::HandleFailure(failure);
}

}
