#pragma once

#include "engine/base/Application.h"

namespace tindlewick::player {

/// The platform's own sign-in services, as far as stores must know them. The social sign-in fills it in.
class SignInServices {
public:
    virtual ~SignInServices() = default;
    virtual void Logout() {}
};
inline SignInServices& signInServices() { return Application::current().get<SignInServices>(); }

}
