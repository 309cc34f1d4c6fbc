#pragma once

#include "engine/widgets/InputField.h"

namespace tindlewick::profile {

/// A text that can be changed where it stands: read until somebody wants to edit it, and then typed or taken back.
/// It sends nothing: whoever does calls SaveText when the new one is kept.
class TextInputHandler : public Component {
public:
    void EnterEditMode();
    void SaveText() { Show(false); }
    void CancelEditMode();

private:
    void Show(bool isEditing);
    std::vector<Ref<SceneObject>> _enterActions, _editActions;    // what there is while one types, and while one reads
    Ref<InputField> _text;
    FIELDS(_enterActions, _editActions, _text)
    OPERATIONS(EnterEditMode, SaveText, CancelEditMode)
    std::string _currentText;
};

}
