#include "game/UI/Inventory/EquipOffer.h"

#include "game/Core/Player/PlayerMessages.h"
#include "game/Kit/Overlays/UIInstancer.h"

namespace tindlewick::inventory {

COMPONENT(EquipOffer, Component)

void EquipOffer::Show(const items::Item& item) {
    _fittings = _armorySubsystem->FittingsOf({item});
    std::erase_if(_fittings, [](auto& fitting) { return fitting.Gains().empty(); });
    const auto nameOf = [&](const wire::ArmoryPawn& pawn) {
        auto hero = _heroesSubsystem->GetHeroById(pawn.heroId);
        return hero ? _heroesSubsystem->GetHeroName(*hero) : std::string();
    };
    std::string wearer;
    for (auto& pawn : _armorySubsystem->GetPawns(wire::ArmoryType::Ranked))
        for (auto& [slot, id] : pawn.equipment)
            if (id == item.nftItem.id && !id.empty()) wearer = nameOf(pawn);
    const bool isOffered = !_fittings.empty();
    if (isOffered) {
        _equipText->SetSubstitution("{hero}", nameOf(_fittings[0].pawn));
        _gains->Init(_fittings[0]);
    }
    _reason->SetSubstitution("{hero}", isOffered ? nameOf(_fittings[0].pawn) : wearer);
    _reason->SetRef(isOffered ? _isBetter : wearer.empty() ? _isUseless : _isWorn);
    SetActiveSafe(_equip, isOffered);
    SetActiveSafe(_toArmy, !isOffered);
    SetActiveSafe(&_gains->object(), isOffered);
}

Task<> EquipOffer::PutOn() {
    co_await scope.join();
    auto puttingOn = _puttingOn.take();
    if (!puttingOn || _fittings.empty()) co_return;
    std::exception_ptr failure;
    try {
        co_await _armorySubsystem->PutOn(_fittings);
    } catch (const Cancelled&) { throw; } catch (const std::exception&) {
        failure = std::current_exception();
    }
    if (failure) player::playerMessages().ShowErrorMessage(failure);
    OnPutOn();
}

void EquipOffer::OpenArmy() {
    ui::UIInstancer::Instance()->SpawnMainMenuFunction(ui::MainMenuFunction::Armory).forget();
}

}
