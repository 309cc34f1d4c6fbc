#pragma once

#include "game/Board/Entities/Pawn.h"
#include "game/Board/Entities/Pets/Pet.h"

namespace tindlewick::entities {

/// How the companions look.
class PetsConfig : public SingleAsset {
public:
    const SceneObject* GetPet(items::NftType type) const;                  ///< none where there is no such pet
    SceneObject* Spawn(items::NftType type, SceneObject* parent) const;    ///< likewise; in its own coat

private:
    Map<items::NftType, Asset<SceneObject>> _pets;
    Map<items::NftType, pets::Coat> _coats;
    FIELDS(_pets, _coats)
};

/// The one whom each side has to protect. It stands before its side's tent and never leaves; its pet stands beside it.
class Commander : public Component {
public:
    Pawn* pawn() const { return find<Pawn>(); }    ///< none on a stage without a match
    wire::CommanderType type() const { return _type; }
    items::NftType pet() const { return _pet; }
    void Setup(items::NftType pet);
    void PlacePet() const;    ///< where whoever looks on now expects it

private:
    void Destroyed() override { DestroyPet(); }
    void DestroyPet();
    SceneObject* PetLocation() const;

    Asset<PetsConfig> _petConfig;
    wire::CommanderType _type{};
    Maybe<SceneObject> _rightPetLocation, _leftPetLocation;
    FIELDS(_petConfig, _type, _rightPetLocation, _leftPetLocation)

    items::NftType _pet{};
    Ref<SceneObject> _petInstance;
};

}
