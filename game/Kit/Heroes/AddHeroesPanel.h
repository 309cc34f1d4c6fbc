#pragma once

#include "engine/scene/Component.h"

namespace tindlewick::cards {

/// What opens from the free place of an army, beside its SlideIn: the player chooses who joins.
class AddHeroesPanel : public Component {
public:
    virtual void Init(bool isCore, bool cancelable) = 0;
};

}
