/*
 * Equip puts the same skin on every weapon found below the object, however many there are.
 */
#include "game/Gameplay/Entities/DisplayPawn.h"

#include "game/Gameplay/Tools/Weapon.h"

namespace tindlewick::entities {

COMPONENT(DisplayPawn, Component)

void DisplayPawn::Equip(items::NftType weapon) {
    for (auto* carried : object().findAllBelow<tools::Weapon>()) carried->ApplySkin(weapon);
}

}
