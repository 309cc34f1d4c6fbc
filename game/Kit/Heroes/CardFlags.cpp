/*
 * Keeps a card's flags as bits and shows one text for them. Set flips a bit, compares the reason
 * before and after, and moves the sign only when it must come or go.
 */
#include "game/Kit/Heroes/CardFlags.h"

#include "engine/motion/TransformTweens.h"

namespace tindlewick::cards {

COMPONENT(CardFlags, Component)

const LocalizedString* CardFlags::reason() const {
    for (auto& [flag, text] : _flagTexts)
        if (has(flag)) return &text;
    return nullptr;
}

bool CardFlags::Set(CardFlag flag, bool value, bool instant) {
    if (has(flag) == value) return false;
    const bool wasShown = reason();
    // The guard above proved that the bit differs, so xor sets or clears it rightly:
    // SquadSizeReached is 2, its bit 4.
    _flags ^= 1 << int(flag);
    auto* text = reason();
    if (text) _flagText->SetRef(*text);
    if (wasShown != bool(text)) appear(text, instant);
    return true;
}

void CardFlags::appear(bool value, bool instant) {
    auto& place = _flag->transform();
    // Comes before the new tweens, since a finished hide switches the sign off.
    killTweens(_flag.get());
    if (value) {
        _flag->setActive(true);
        place.setLocalScale(vec3(0));
        place.setLocalRotation(quat(1, 0, 0, 0));
    }
    float seconds = instant ? 0 : _flagDuration;
    auto easing = value ? Ease::OutBack : Ease::InBack;
    auto rotation = glm::angleAxis(glm::radians(value ? _flagRotation : 0.f), vec3(0, 0, 1));
    tweenLocalRotation(place, rotation, seconds).ease(easing);
    tweenLocalScale(place, vec3(value), seconds).ease(easing).onComplete([this, value] { _flag->setActive(value); });
}

}
