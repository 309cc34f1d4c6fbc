#include "engine/widgets/Bar.h"

#include "engine/widgets/Theme.h"

namespace tindlewick {

COMPONENT(Bar, Component)

void Bar::setValue(float share) {
    killTweens(_filling.get());
    killTweens(_planned.get());
    _value = share;
    _filling->setFillAmount(share);
    _planned->setFillAmount(_plannedValue);
}

void Bar::MoveTo(float share) {
    auto& theme = Theme::current();
    float seconds = theme.motion("bar"), before = std::exchange(_value, share);
    killTweens(_filling.get());
    killTweens(_planned.get());
    if (share < before) _planned->setFillAmount(std::max(before, _planned->fillAmount()));
    else if (share > before) _planned->setFillAmount(share);
    _filling->tweenFillAmount(share, seconds, Ease::OutQuint);
    _planned->tweenFillAmount(_plannedValue, seconds, Ease::OutQuint).delay(theme.motion("lossWait"));
}

void Bar::setPlanned(float share) {
    _plannedValue = share;
    _planned->setFillAmount(share);
}

}
