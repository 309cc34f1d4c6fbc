#pragma once

#include "engine/widgets/Text.h"
#include "game/UI/Shared/PreviewProgressBar.h"

namespace tindlewick::inventory {

/// How far an errand of many requests has come. Between two of them the server gets a second.
class BatchProgress : public Component {
public:
    void Begin(int total);
    Task<> Reach(int done);

private:
    Ref<shared::PreviewProgressBar> _bar;
    Ref<Text> _amount;
    FIELDS(_bar, _amount)
    int _total = 0;
};

}
