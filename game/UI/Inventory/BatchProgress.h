#pragma once

#include "engine/widgets/Text.h"
#include "game/Kit/PreviewProgressBar.h"

namespace tindlewick::inventory {

/// How far an errand of many requests has come. Between two of them the server gets a second.
class BatchProgress : public Component {
public:
    void Begin(int total);
    Task<> Reach(int done);
    void End() { _text->SetRef(_doneText); }    ///< where it stays to be seen

private:
    Ref<kit::PreviewProgressBar> _bar;
    Ref<Text> _amount, _text;
    LocalizedString _doneText;
    FIELDS(_bar, _amount, _text, _doneText)
    int _total = 0;
};

}
