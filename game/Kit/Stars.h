#pragma once

#include "engine/widgets/Image.h"
#include "engine/widgets/Text.h"

namespace tindlewick::kit {

/// A rating in stars, half ones too: as many as the template has. Where they would be too small, it is a number.
class Stars : public Component {
public:
    float value() const { return _value; }
    void setValue(float stars);

private:
    void Created() override { setValue(_value); }
    Maybe<Text> _number;
    float _value = 0;
    FIELDS(_number, _value)
};

}
