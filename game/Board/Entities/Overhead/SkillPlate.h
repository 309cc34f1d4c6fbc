#pragma once

#include "engine/localization/LocalizedReference.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Text.h"
#include "engine/widgets/Widget.h"
#include "game/Core/Appearances/Appearances.h"

namespace tindlewick::entities {

class Pawn;

/// Which skill is seen, and who uses it: at his side's edge of the screen, for as long as it takes to read. The board
/// stays free.
class SkillPlate : public Component {
public:
    void Tell(const Pawn& pawn, const appearances::SkillAppearance& skill);

private:
    void Sign(const Pawn& pawn);
    Task<> Pass(float from);

    Ref<Rect> _plate;
    Ref<Image> _face, _icon;
    Ref<Text> _skill, _name;
    Map<wire::PawnType, LocalizedString> _classes;    // for those without a name
    Sprite _foeFrame;
    float _slideDuration = 0.2f, _duration = 2.4f;
    FIELDS(_plate, _face, _icon, _skill, _name, _classes, _foeFrame, _slideDuration, _duration)
};

}
