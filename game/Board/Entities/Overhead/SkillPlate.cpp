#include "game/Board/Entities/Overhead/SkillPlate.h"

#include "engine/widgets/Interface.h"
#include "game/Board/Entities/Pawn.h"

namespace tindlewick::entities {

COMPONENT(SkillPlate, Component)

void SkillPlate::Tell(const Pawn& pawn, const appearances::SkillAppearance& skill) {
    const bool isFoe = pawn.isOpponentOwned();
    auto* name = _classes.find(pawn.type());
    _name->setText(pawn.name().empty() && name ? name->GetValue() : pawn.name());
    _skill->setText(skill.name.GetValue());
    _icon->setSprite(skill.icon);
    _face->setSprite(pawn.portrait());
    if (isFoe) {
        _face->object().parent()->find<Image>()->setSprite(_foeFrame);
        _plate->setAnchor({{1, 1}, {1, 1}});
    }
    Pass(isFoe ? _plate->width() : -_plate->width()).forget();
}

Task<> SkillPlate::Pass(float from) {
    co_await scope.join();
    auto* group = _plate->find<OpacityGroup>();
    auto& notch = Application::current().get<Screen>().notch;
    const float aside = float(from < 0 ? notch.left : -notch.right) / Interface::current().unit();
    const float home = _plate->at().x + aside;
    auto slide = [&](float to, Ease ease) {
        return tweenTo([this] { return _plate->at().x; }, [this](float x) { _plate->setAtX(x); }, to, _slideDuration)
            .ease(ease)
            .target(_plate.get());
    };
    group->setAlpha(0);
    _plate->setAtX(home + from);
    group->tweenAlpha(1, _slideDuration);
    co_await slide(home, Ease::OutCubic);
    co_await Delay(int(_duration * 1000));
    group->tweenAlpha(0, _slideDuration);
    co_await slide(home + from, Ease::InCubic);
    Destroy(&object());
}

}
