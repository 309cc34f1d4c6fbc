/*
 * Puts a pet's coat and side on the skinned renderers below it; without a coat, their materials
 * stay.
 */
#include "game/Gameplay/Entities/Pets/Pet.h"

namespace tindlewick::pets {

COMPONENT(Pet, Component)

void Pet::Created() {
    if (!_coat) return;
    for (auto* renderer : object().findAllBelow<SkinnedRenderer>()) renderer->setMaterial(_coat.get());
}

void Pet::SetSide(int side) {
    for (auto* renderer : object().findAllBelow<SkinnedRenderer>()) renderer->setSide(side);
}

}
