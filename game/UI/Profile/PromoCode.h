/*
 * Declares the popup for promo codes and the refusals it can explain. Their numbers are the
 * server's error codes, since Refuse casts an RPC code straight to the enum, so they must not be
 * renumbered.
 */
#pragma once

#include "engine/widgets/InputField.h"
#include "game/Core/Profile/ProfileSubsystem.h"
#include "game/Kit/Loading/Loadable.h"
#include "game/Kit/Popups/Popup.h"

namespace tindlewick::profile {

/// Why the server refuses a code.
ENUM(PromoCodeErrors, std::int32_t, None = 0, CodeInvalid = -23, CodeAlreadyUsed = -24, CodeExpired = -25,
     MaxUsesReached = -26, AccountTooOld = -27)

/// Takes a code for which there is something to have.
class EnterPromoCodePopupController : public Component {
public:
    Task<> EnterCode();
    void HandleValueChanged();

private:
    // Runs the check once at creation, so an empty input starts with the button disabled.
    void Created() override { HandleValueChanged(); }
    void Refuse(std::exception_ptr failure, const std::string& typed);

    Asset<ProfileSubsystem> _profileSubsystem;
    Ref<InputField> _promoInput;
    Ref<loading::Loadable> _confirmButton;
    LocalizedString _errorMessage;
    // May lack an entry for a refusal, and _errorMessage is then shown.
    Map<PromoCodeErrors, LocalizedString> _promoCodeErrors;
    FIELDS(_profileSubsystem, _promoInput, _confirmButton, _errorMessage, _promoCodeErrors)
    OPERATIONS(EnterCode, HandleValueChanged)
    Busy _sending;
};

}
