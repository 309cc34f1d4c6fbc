#pragma once

#include "engine/widgets/Toggle.h"
#include "game/Core/Profile/ProfileSubsystem.h"
#include "game/Kit/Forms/Form.h"

namespace tindlewick::forms {

/// Signs in with an e-mail address and a password.
class SigninForm : public Form {
public:
    Event<> OnLogin;
    Task<> StartResetPassword();

private:
    Task<> Send() override;
    void HandleFailure(std::exception_ptr failure) override;

    Asset<communication::CommunicationSubsystem> _communication;
    Ref<InputField> _email, _password;
    Maybe<Toggle> _saveSession;    // on: the next start signs in by itself
    LocalizedString _resetPasswordSuccessString;
    FIELDS(OnLogin, _communication, _email, _password, _saveSession, _resetPasswordSuccessString)
    OPERATIONS(StartResetPassword)
};

/// Makes an account with an e-mail address and a password.
class SignupForm : public Form {
public:
    Event<> OnLogin;

private:
    Task<> Send() override;
    void HandleFailure(std::exception_ptr failure) override;

    Asset<communication::CommunicationSubsystem> _communication;
    Ref<InputField> _email, _password;
    FIELDS(OnLogin, _communication, _email, _password)
};

/// Asks for the address and the password with which the player wants to sign in too. Whoever opened it reads them.
class LinkEmailController : public Form {
public:
    std::string Email, Password;

private:
    Task<> Send() override;
    Ref<InputField> _email, _password;
    FIELDS(_email, _password)
};

/// Has a mail sent with which the player chooses a new password.
class ForgetPasswordForm : public Form {
    Task<> Send() override { return _communication->nakama().rpc().ForgotPassword(_email->text()); }
    bool tellsInBanner() const override { return false; }
    void HandleFailure(std::exception_ptr failure) override { blame(*_email, failure); }

    Asset<communication::CommunicationSubsystem> _communication;
    Ref<InputField> _email;
    FIELDS(_communication, _email)
};

/// Opens a closed test for whoever has a code.
class ClosedAlphaCodeForm : public Form {
    Task<> Send() override { return _communication->nakama().rpc().SubmitCouponCode(_accessCode->text()); }
    bool tellsInBanner() const override { return false; }
    void HandleFailure(std::exception_ptr failure) override { blame(*_accessCode, failure); }

    Asset<communication::CommunicationSubsystem> _communication;
    Ref<InputField> _accessCode;
    FIELDS(_communication, _accessCode)
};

/// Gives the player another name.
class ChangeUserNameForm : public Form {
    Task<> Start() override;
    Task<> Send() override;
    void HandleFailure(std::exception_ptr failure) override;

    Asset<communication::CommunicationSubsystem> _communication;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Ref<InputField> _username;
    LocalizedString _usernameAlreadyTakenMessage;
    FIELDS(_communication, _profileSubsystem, _username, _usernameAlreadyTakenMessage)
};

}
