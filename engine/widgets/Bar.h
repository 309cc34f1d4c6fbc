#pragma once

#include "engine/widgets/Image.h"

namespace tindlewick {

/// Something that burns down: hit points, stamina, time. Behind its filling lies a paler one: what a plan would take or
/// give, or what was just lost and goes out a moment later.
class Bar : public Component {
public:
    float value() const { return _value; }
    float shown() const { return _filling->fillAmount(); }    ///< while it moves
    void setValue(float share);                               ///< at once
    void MoveTo(float share);                                 ///< a loss trails behind, a gain is there first
    void setPlanned(float share);                             ///< 0: nothing is planned
    void setColor(Color color) { _filling->setColor(color); }

private:
    void Created() override { setValue(_value); }
    Ref<Image> _filling, _planned;
    float _value = 0, _plannedValue = 0;
    FIELDS(_filling, _planned, _value, _plannedValue)
};

}
