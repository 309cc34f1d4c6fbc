/*
 * Ties a card's flags, its grey look and its toggle together: a flag that changes goes through
 * SetEnabled, which locks and redraws the card.
 */
#include "game/Kit/Heroes/Choices.h"

namespace tindlewick::cards {

COMPONENT(ChoosableCard, Component)

void ChoosableCard::SelectSilently(bool value) {
    _toggle->SetIsOnWithoutNotify(value);
    if (_emptyToggle) _emptyToggle->SetIsOnWithoutNotify(false);
}

void ChoosableCard::AddTo(ToggleGroup& group) {
    _toggle->setToggleGroup(&group);
    if (_emptyToggle) _emptyToggle->setToggleGroup(&group);
}

void ChoosableCard::SetEnabled(bool value) {
    // With two flags set, clearing the first leaves the card off, and clearing the second turns it
    // on.
    if (value && _flags->any()) return;
    if (value) _grayScaleApplier->Deactivate();
    else _grayScaleApplier->Activate();
    _toggle->setIsDisabled(isReadOnly() || (!value && (_flags->any() || !_allowSelectionWhenDisabled)));
    showState();
}

void ChoosableCard::set(CardFlag flag, bool value, bool instant) {
    if (_flags->Set(flag, value, instant)) SetEnabled(!value);
}

}
