#include "game/Kit/Stars.h"

#include "engine/base/Culture.h"

namespace tindlewick::kit {

COMPONENT(Stars, Component)

void Stars::setValue(float stars) {
    _value = stars;
    if (_number) _number->setText(culture().format(stars, "0.#"));
    float place = 0;
    for (auto& star : object().children())
        if (auto* lit = star->child("Lit")) lit->find<Image>()->setFillAmount(std::clamp(stars - place++, 0.f, 1.f));
}

}
