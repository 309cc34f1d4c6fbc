#pragma once

#include "engine/localization/LocalizedReference.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Text.h"
#include "engine/widgets/Widget.h"
#include "game/Core/Appearances/Appearances.h"

namespace tindlewick::entities {

class Pawn;

/// Which skill is seen, and who uses it: at his side's edge of the screen, for as long as it takes to read. The board
/// stays free. From close by, whom it means stands at the other edge, with what it leaves him.
class SkillPlate : public Component {
public:
    void Tell(const Pawn& pawn, const appearances::SkillAppearance& skill, Pawn* meant = nullptr);

private:
    void Sign(const Pawn& pawn, Pawn* meant);
    void Show(Pawn& meant);
    std::string nameOf(const Pawn& pawn) const;
    Task<> Pass(float from);

    Ref<Rect> _plate, _meant;
    Ref<Image> _face, _icon, _meantFace;
    Ref<Text> _skill, _name, _meantName, _left;
    Ref<Bar> _life;
    Map<wire::PawnType, LocalizedString> _classes;    // for those without a name
    Sprite _foeFrame;
    Color _ownColor, _foeColor;
    float _slideDuration = 0.2f, _duration = 2.4f;
    FIELDS(_plate, _face, _icon, _skill, _name, _meant, _meantFace, _meantName, _left, _life, _classes, _foeFrame,
           _ownColor, _foeColor, _slideDuration, _duration)
};

}
