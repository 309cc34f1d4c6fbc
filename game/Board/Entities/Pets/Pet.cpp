/*
 * Dresses a pet by walking through all skinned renderers below it, for its side or for its coat.
 */
#include "game/Board/Entities/Pets/Pet.h"

namespace tindlewick::pets {

COMPONENT(Pet, Component)

void Pet::SetSide(int side) {
    for (auto* renderer : object().findAllBelow<SkinnedRenderer>()) renderer->setSide(side);
}

void Pet::Wear(const Coat& coat) {
    for (auto* renderer : object().findAllBelow<SkinnedRenderer>()) {
        // The coat goes on first, as the colours belong to the material then worn.
        renderer->setMaterial(_coat.get());
        renderer->material().setColor("_Fur", coat.fur);
        renderer->material().setColor("_Skin", coat.skin);
    }
}

}
