#pragma once

#include "engine/widgets/Image.h"

namespace tindlewick::kit {

/// A rating in stars, half ones too: as many as the template has.
class Stars : public Component {
public:
    float value() const { return _value; }
    void setValue(float stars);

private:
    void Created() override { setValue(_value); }
    float _value = 0;
    FIELDS(_value)
};

}
