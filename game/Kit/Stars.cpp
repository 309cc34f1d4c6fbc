/*
 * Fills a row of star images to show a rating: 2.5 over three stars gives 1, 1 and 0.5.
 */
#include "game/Kit/Stars.h"

namespace tindlewick::kit {

COMPONENT(Stars, Component)

void Stars::setValue(float stars) {
    _value = stars;
    float place = 0;
    for (auto& star : object().children())
        if (auto* lit = star->child("Lit")) lit->find<Image>()->setFillAmount(std::clamp(stars - place++, 0.f, 1.f));
}

}
