/*
 * Turns pointer input into lifting and turning cards. A single click or tap acts on the card under
 * the pointer, while Escape, a double click and a slower second tap all end in RevealAll, which
 * sends the remaining cards through the same steps as a finger's tap. Away from mobile, Update
 * also keeps the card under the mouse lifted from frame to frame.
 */
#include "game/UI/Chests/ClaimChestInput.h"

#include "engine/widgets/Interface.h"
#include "game/Kit/Popovers/RewardPopovers.h"

namespace tindlewick::chests {

COMPONENT(ClaimChestInputController, Component)

Task<> ClaimChestInputController::Start() {
    auto& input = _inputSubsystem->UI();
    input.OnClickOrTap.add(this, [this] { HandleClickOrTap().forget(); });
    input.OnDoubleClickOrTap.add(this, [this] { RevealAll().forget(); });
    input.OnEscape.add(this, [this] { RevealAll().forget(); });
    co_return;
}

ClaimableItem* ClaimChestInputController::GetTapItem() const {
    if (_sequenceController->Items().empty()) return nullptr;
    auto* touched = Interface::current().hit(_inputSubsystem->UI().GetTouchOrMousePosition());
    // The hit may be some part of a card, so the search climbs from there to the card itself.
    return touched ? touched->object().findAbove<ClaimableItem>() : nullptr;
}

void ClaimChestInputController::Update() {
    if (IsMobile()) return;
    auto* pointed = GetTapItem();
    if (_hoveredItem && _hoveredItem != pointed) _hoveredItem->StopHover().forget();
    _hoveredItem = pointed;
    if (pointed && !pointed->IsHovering()) pointed->StartHover().forget();
}

// Whoever is told to tap twice takes his time, more than a double click has.
bool ClaimChestInputController::isSecondTap() {
    const double now = Application::current().time();
    const auto place = _inputSubsystem->UI().GetTouchOrMousePosition();
    // Every tap is stored, also one that counts as second, so a third is measured from the second.
    // With 0.9 s allowed, taps at 10.0 and 10.5 less than 40 apart make a pair. The initial time
    // of -1 stands for no tap yet.
    const auto before = std::exchange(_tapped, {place, now});
    return _sequenceController->phase() == Phase::Turning && before.time >= 0 && now - before.time < _betweenTaps
           && glm::distance(place, before.place) < 40;
}

Task<> ClaimChestInputController::HandleClickOrTap() {
    if (isSecondTap()) co_return co_await RevealAll();
    Ref<ClaimableItem> card = GetTapItem();
    if (!card) co_return;
    if (card->IsFaceUp()) {
        const auto place = Interface::current().hit(_inputSubsystem->UI().GetTouchOrMousePosition())->onScreen();
        co_return popovers::Explain(card->item(), {place.middle().x, place.y});
    }
    if (IsMobile()) co_await Tap(card);
    else co_await card->Reveal();
}

Task<> ClaimChestInputController::Tap(Ref<ClaimableItem> card) {
    co_await card->scope.join();
    co_await card->StartHover();
    co_await WaitFor::Seconds(_afterStartHoverDelay);
    co_await card->Reveal();
    co_await WaitFor::Seconds(_afterRevealDelay);
    co_await card->StopHover();
    co_await WaitFor::Seconds(_afterStopHoverDelay);
}

Task<> ClaimChestInputController::RevealAll() {
    co_await scope.join();
    auto revealing = _revealing.take();
    if (!revealing) co_return;
    // Walks over a copy, because the sequence can empty its own list during the waits below.
    for (auto& card : std::vector(_sequenceController->Items())) {
        if (!card) co_return;    // they were cleared away meanwhile
        if (card->IsRevealed()) continue;
        // Not awaited, so the turns overlap: at 0.1 s between them, the fifth card starts 0.4 s
        // after the first.
        Tap(card).forget();
        co_await WaitFor::Seconds(_betweenRevealDelay);
    }
}

}
