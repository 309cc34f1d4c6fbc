#pragma once

#include "engine/widgets/Text.h"

namespace tindlewick::cards {

ENUM(CardFlag, std::int32_t, Overpowered = 0, Underpowered, SquadSizeReached)

/// Says across a card why it can't be chosen. Of several reasons the first that has a text is read.
class CardFlags : public Component {
public:
    bool has(CardFlag flag) const { return _flags & 1 << int(flag); }
    bool any() const { return _flags; }
    bool Set(CardFlag flag, bool value, bool instant);    ///< whether that changed anything

private:
    const LocalizedString* reason() const;
    void appear(bool value, bool instant);

    Ref<SceneObject> _flag;
    Ref<Text> _flagText;
    Map<CardFlag, LocalizedString> _flagTexts;    // one without a text shows no flag
    float _flagDuration = 0.15f, _flagRotation = 7.5f;
    FIELDS(_flag, _flagText, _flagTexts, _flagDuration, _flagRotation)

    int _flags = 0;
};

}
