/*
 * Shows a button while there are better items for the army to wear, and puts them on when it is
 * pressed. Changes to pawns, validations and new items all lead to Offer, which asks Better again
 * one frame later. Better keeps the equipment in _things until OnItemsUpdated drops it.
 */
#include "game/UI/Armory/BestItems.h"

#include "engine/base/Waits.h"

namespace tindlewick::armory {

COMPONENT(BestItems, Component)

void BestItems::Created() {
    SetActiveSafe(_best, false);
    for (auto* event :
         {&_armorySubsystem->OnPawnRecruited, &_armorySubsystem->OnPawnResigned, &_armorySubsystem->OnPawnChanged})
        event->add(this, [this](auto&) { Offer().forget(); });
    _armorySubsystem->OnValidate.add(this, [this] { Offer().forget(); });
    _itemSubsystem->OnItemsUpdated.add(this, [this] {
        _things.reset();
        Offer().forget();
    });
}

// Several changes come at once.
Task<> BestItems::Offer() {
    co_await scope.join();
    co_await _offer.newest();
    co_await NextFrame();
    // PutOnBest changes pawns itself, so the button is left alone until it is done.
    if (!_puttingOn) SetActiveSafe(_best, !Better().empty());
}

std::vector<Fitting> BestItems::Better() {
    if (!_things) _things = _itemSubsystem->GetEquipment();
    return _armorySubsystem->Improving(*_things);
}

// What somebody lays aside for something better may still be the best for another one.
Task<> BestItems::PutOnBest() {
    co_await scope.join();
    auto puttingOn = _puttingOn.take();
    if (!puttingOn) co_return;
    std::vector<Fitting> dressed;
    // Ends the rounds even if each one still finds something to improve.
    constexpr int hands = 5;
    for (int i = 0; i < hands; ++i) {
        auto better = Better();
        if (better.empty() || !co_await _armorySubsystem->PutOn(better)) break;
        for (auto& fitting : better) {
            // A pawn dressed in several rounds is told of once: the entry of its first round
            // stays, and only pawn and after move on to the latest.
            auto known = std::ranges::find(dressed, fitting.pawn.id, [](auto& one) { return one.pawn.id; });
            if (known == dressed.end()) dressed.push_back(std::move(fitting));
            else known->pawn = fitting.pawn, known->after = fitting.after;
        }
    }
    // Let go before Offer looks, which would otherwise leave the button as it was.
    puttingOn.reset();
    Offer().forget();
    if (!dressed.empty()) co_await _training->Show(std::move(dressed));
}

}
