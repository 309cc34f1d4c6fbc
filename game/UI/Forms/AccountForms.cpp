/*
 * Carries out signing in and renaming, and words what can go wrong. Each Send lets its exceptions
 * out; HandleFailure gets one as a pointer, throws it again to sort it by type and leaves to Form
 * what isn't an answer of the server.
 */
#include "game/UI/Forms/AccountForms.h"

#include "game/UI/Spawner/UIInstancer.h"

namespace tindlewick::forms {

COMPONENT(SigninForm, Form)
COMPONENT(ForgetPasswordForm, Form)
COMPONENT(ChangeUserNameForm, Form)

using ui::UIInstancer;

Task<> SigninForm::Send() {
    co_await _communication->nakama().account().LoginEmail(_email->text(), _password->text(), {});
    // Reached only after a login that succeeded, since a refusal leaves Send as an exception.
    OnLogin();
}

// An address without an account and a wrong password read alike.
void SigninForm::HandleFailure(std::exception_ptr failure) {
    auto& instancer = *UIInstancer::Instance();
    try {
        std::rethrow_exception(failure);
    } catch (const net::ApiFailure& refusal) {
        auto code = wire::NakamaErrors(refusal.statusCode);
        // NotFound is turned into Unauthenticated, so the message doesn't tell whether the address
        // has an account.
        if (code == wire::NakamaErrors::NotFound) code = wire::NakamaErrors::Unauthenticated;
        instancer.SpawnErrorMessage(code).forget();
    } catch (const std::exception&) { Form::HandleFailure(failure); }
}

Task<> SigninForm::StartResetPassword() {
    // Any other way of closing the popup ends here without a toast.
    if (co_await UIInstancer::Instance()->ShowPopup(player::PopupType::ResetPassword) != player::PopupResult::Yes)
        co_return;
    if (auto toast = co_await UIInstancer::Instance()->SpawnToast())
        toast->Init(_resetPasswordSuccessString.GetValue(), true);
}

// ---- the name
Task<> ChangeUserNameForm::Start() {
    // Silently, so that filling in the present name doesn't count as typing.
    _username->setTextSilently(_profileSubsystem->profile().userName);
    co_return;
}

Task<> ChangeUserNameForm::Send() {
    // An unchanged name ends without a request and without a failure.
    if (_username->text() == _profileSubsystem->profile().userName) co_return;
    co_await _communication->nakama().rpc().ChangeUsername(_username->text());
    // Fetches the profile again, so that the game's own copy has the new name too.
    co_await _profileSubsystem->RefreshProfile();
}

void ChangeUserNameForm::HandleFailure(std::exception_ptr failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const net::ApiFailure&) {
        UIInstancer::Instance()->SpawnErrorMessage(_usernameAlreadyTakenMessage.GetValue()).forget();
    } catch (const std::exception&) { Form::HandleFailure(failure); }
}

}
