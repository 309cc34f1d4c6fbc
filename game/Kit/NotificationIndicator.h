#pragma once

#include "engine/widgets/Text.h"

namespace tindlewick::kit {

/// How many there are of something, at the corner of what has them (see Kit/Badge).
class NotificationIndicator : public Component {
public:
    void Init(int amount);    ///< "99+" above that

private:
    Ref<Text> _amountText;
    FIELDS(_amountText)
};

}
