/*
 * Declares three forms for the player's account, each of which fills in the steps that Form leaves
 * open: Send for the request and HandleFailure for its refusal. They differ mainly in how a
 * failure is told.
 */
#pragma once

#include "game/Core/Profile/ProfileSubsystem.h"
#include "game/UI/Forms/Form.h"

namespace tindlewick::forms {

/// Signs in with an e-mail address and a password.
class SigninForm : public Form {
public:
    // Raised by Send once the server has accepted the login.
    Event<> OnLogin;
    Task<> StartResetPassword();

private:
    Task<> Send() override;
    void HandleFailure(std::exception_ptr failure) override;

    Asset<communication::CommunicationSubsystem> _communication;
    Ref<InputField> _email, _password;
    LocalizedString _resetPasswordSuccessString;
    FIELDS(OnLogin, _communication, _email, _password, _resetPasswordSuccessString)
    OPERATIONS(StartResetPassword)
};

/// Has a mail sent with which the player chooses a new password.
class ForgetPasswordForm : public Form {
    // Hands on the request's own task, so its failure reaches whoever awaits Send.
    Task<> Send() override { return _communication->nakama().rpc().ForgotPassword(_email->text()); }
    bool tellsInBanner() const override { return false; }
    // Together with tellsInBanner this keeps the failure out of the banner; the text comes from
    // describe.
    void HandleFailure(std::exception_ptr failure) override { say(describe(failure)); }

    Asset<communication::CommunicationSubsystem> _communication;
    Ref<InputField> _email;
    FIELDS(_communication, _email)
};

/// Gives the player another name.
class ChangeUserNameForm : public Form {
    Task<> Start() override;
    Task<> Send() override;
    void HandleFailure(std::exception_ptr failure) override;

    Asset<communication::CommunicationSubsystem> _communication;
    // Gives the name to start with, is compared with before sending, and is refreshed after a
    // change.
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Ref<InputField> _username;
    LocalizedString _usernameAlreadyTakenMessage;
    FIELDS(_communication, _profileSubsystem, _username, _usernameAlreadyTakenMessage)
};

}
