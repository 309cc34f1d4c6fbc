#pragma once

#include "engine/widgets/Layout.h"

namespace tindlewick {

/// A column whose members stand higher than they need to where there is room, up to so many times.
class LooseColumn : public Column {
public:
    void place() override;

private:
    float _most = 1.5f;
    FIELDS(_most)
};

}
