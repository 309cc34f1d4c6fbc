/*
 * Gives a commander its pet and keeps the two together. Setup swaps the pet, PlacePet puts it at
 * the side that suits the viewer and can be repeated, and DestroyPet undoes what Setup tied.
 */
#include "game/Board/Entities/Commander.h"

#include "engine/base/Enums.h"
#include "game/Board/Entities/Dissolve.h"

namespace tindlewick::entities {

DATA_ASSET(PetsConfig, SingleAsset)
COMPONENT(Commander, Component)

const SceneObject* PetsConfig::GetPet(items::NftType type) const {
    auto* found = _pets.find(type);
    return found ? found->get() : nullptr;
}

SceneObject* PetsConfig::Spawn(items::NftType type, SceneObject* parent) const {
    auto* source = GetPet(type);
    if (!source) return nullptr;
    auto* made = Instantiate(*source, parent);
    // A pet without an entry here keeps the coat of its template.
    if (auto* coat = _coats.find(type)) made->find<pets::Pet>()->Wear(*coat);
    return made;
}

void Commander::Setup(items::NftType pet) {
    // The same pet isn't spawned again, and the default type, with which _pet begins, does
    // nothing.
    if (pet == _pet) return;
    _pet = pet;
    DestroyPet();
    _petInstance = _petConfig->Spawn(pet, &object());
    // The old pet is gone by now even if the new type has none.
    if (!_petInstance) return;
    const auto player = pawn() ? pawn()->player() : wire::Player::None;
    _petInstance->setName(fmt::format("Pet ({}, {})", nameOf(player), nameOf(_type)));
    PlacePet();
    _petInstance->setParent(object().parent(), true);    // it doesn't bow with its master
    // From here on the pet appears and vanishes whenever its commander does.
    if (auto *own = find<Dissolve>(), *other = _petInstance->find<Dissolve>(); own && other) own->AddChild(other);
}

void Commander::PlacePet() const {
    if (!_petInstance) return;
    if (auto* location = PetLocation()) {
        _petInstance->transform().setPosition(location->transform().position());
        _petInstance->transform().setRotation(location->transform().rotation());
    }
    if (auto* companion = _petInstance->find<pets::Pet>())
        if (auto* own = find<SkinnedRenderer>()) companion->SetSide(own->side());
}

void Commander::DestroyPet() {
    if (!_petInstance) return;
    if (auto *own = find<Dissolve>(), *other = _petInstance->find<Dissolve>(); own && other) own->RemoveChild(other);
    // Being no child of the commander's object, the pet has to be destroyed by itself.
    Destroy(_petInstance.get());
    _petInstance = nullptr;
}

// To the right of the own one, to the left of the other, and of whoever stands on a stage.
SceneObject* Commander::PetLocation() const {
    return (pawn() && pawn()->isPlayerOwned() ? _rightPetLocation : _leftPetLocation).get();
}

}
