/*
 * Offers what is worth wearing among new finds and puts it on at one press: Offer keeps the
 * fittings, PutOn uses them up, and Clear takes back button and news.
 */
#include "game/UI/Chests/Finds.h"

namespace tindlewick::chests {

COMPONENT(FindsController, Component)

void FindsController::Offer(std::vector<items::Item> found) {
    Clear();
    _fittings = _armorySubsystem->FittingsOf(std::move(found));
    // Fittings that improve nothing are dropped, so the button may stay hidden despite finds.
    std::erase_if(_fittings, [](auto& fitting) { return fitting.Gains().empty(); });
    SetActiveSafe(_button, IsOffering());
}

void FindsController::Clear() {
    _fittings.clear();
    SetActiveSafe(_button, false);
    SetActiveSafe(_news, false);
}

Task<> FindsController::PutOn() {
    co_await scope.join();
    // Emptied before the wait, so a second press finds nothing and IsOffering is false when
    // OnChanged is raised.
    const auto fittings = std::exchange(_fittings, {});
    if (fittings.empty()) co_return;
    SetActiveSafe(_button, false);
    OnChanged();
    if (!co_await _armorySubsystem->PutOn(fittings)) co_return;
    if (_sound) _sound->Play();
    SetActiveSafe(_news, true);
    _rows->Show(fittings);
}

}
