/*
 * Takes a promo code from the input, sends a tidied form of it and reports how that went. The
 * confirm button follows the input through HandleValueChanged, and EnterCode checks again before
 * sending. Success closes the matter through the popup, while a failure goes to Refuse, which
 * picks the message.
 */
#include "game/UI/Profile/PromoCode.h"

#include "engine/base/Enums.h"
#include "game/Core/Player/Analytics.h"
#include "game/Kit/Overlays/UIInstancer.h"

namespace tindlewick::profile {

COMPONENT(EnterPromoCodePopupController, Component)

static std::string plain(const std::string& typed) {
    // Cuts spaces and tabs from both ends and raises ASCII letters, so " ab-1 " becomes "AB-1";
    // blank input gives an empty string.
    const auto from = typed.find_first_not_of(" \t");
    if (from == typed.npos) return {};
    auto code = typed.substr(from, typed.find_last_not_of(" \t") - from + 1);
    std::ranges::transform(code, code.begin(), [](char c) { return c >= 'a' && c <= 'z' ? char(c - 'a' + 'A') : c; });
    return code;
}

void EnterPromoCodePopupController::HandleValueChanged() {
    // While a code is being sent the button belongs to the loading state and is left alone.
    if (!_confirmButton->isLoading())
        _confirmButton->find<Selectable>()->setInteractable(!plain(_promoInput->text()).empty());
}

Task<> EnterPromoCodePopupController::EnterCode() {
    co_await scope.join();
    auto sending = _sending.take();
    // Read once before the wait, so that the code sent and the text logged agree even if the input
    // changes meanwhile.
    const auto typed = _promoInput->text();
    if (!sending || plain(typed).empty()) co_return;
    std::exception_ptr failure;
    {
        // Held for this block alone: the button is released before the outcome is shown.
        auto waiting = _confirmButton->Hold();
        try {
            co_await _profileSubsystem->EnterPromoCode(plain(typed));
        } catch (const std::exception&) { failure = std::current_exception(); }
    }
    if (failure) co_return Refuse(failure, typed);
    analytics::LogEvent("promo_code_entered", {{"code", typed}});
    find<popups::Popup>()->Success();
}

void EnterPromoCodePopupController::Refuse(std::exception_ptr failure, const std::string& typed) {
    auto& instancer = *ui::UIInstancer::Instance();
    try {
        std::rethrow_exception(failure);
    } catch (const wire::RpcException& refusal) {
        const auto why = PromoCodeErrors(refusal.code);
        // A refusal without a text of its own gets the general message and is not logged as an
        // event.
        auto* text = _promoCodeErrors.find(why);
        instancer.SpawnErrorMessage((text ? *text : _errorMessage).GetValue()).forget();
        if (text) analytics::LogEvent("promo_code_failed", {{"code", typed}, {"error", std::string(nameOf(why))}});
    } catch (const std::exception&) { player::playerMessages().ShowErrorMessage(failure); }
}

}
