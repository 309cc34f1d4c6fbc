#pragma once

#include "engine/widgets/ScrollView.h"

namespace tindlewick::kit {

/// A shade over the end of the list beside it, as long as something lies below.
class ListFoot : public Component {
private:
    void LateUpdate() override;
    float _room = 0;    // below its last row there is as much of nothing
    FIELDS(_room)
    Ref<ScrollView> _list;
};

}
