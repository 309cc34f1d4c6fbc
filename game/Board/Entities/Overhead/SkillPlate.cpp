/*
 * Shows a skill and its user on a plate that slides in from his side, waits, slides out and
 * destroys its object. Tell fills the plate and picks the side, Sign may move it to a lower corner
 * and have Show present whom the skill means, and Pass runs the movement. The order matters: Sign
 * reads the side that Tell has set, and Pass takes the place it finds as the plate's home.
 */
#include "game/Board/Entities/Overhead/SkillPlate.h"

#include "engine/base/Culture.h"
#include "engine/graphics/Camera.h"
#include "engine/widgets/Interface.h"
#include "game/Board/Entities/Pawn.h"

namespace tindlewick::entities {

COMPONENT(SkillPlate, Component)

std::string SkillPlate::nameOf(const Pawn& pawn) const {
    // A class that isn't listed leaves the name empty.
    auto* name = _classes.find(pawn.type());
    return pawn.name().empty() && name ? name->GetValue() : pawn.name();
}

void SkillPlate::Tell(const Pawn& pawn, const appearances::SkillAppearance& skill, Pawn* meant) {
    const bool isFoe = pawn.isOpponentOwned();
    _name->setText(nameOf(pawn));
    _skill->setText(skill.name.GetValue());
    _icon->setSprite(skill.icon);
    _face->setSprite(pawn.portrait());
    if (isFoe) {
        _face->object().parent()->find<Image>()->setSprite(_foeFrame);
        _plate->setAnchor({{1, 1}, {1, 1}});
    }
    // Whoever uses a skill on himself isn't shown a second time.
    Sign(pawn, meant != &pawn ? meant : nullptr);
    // The sign tells the side: a plate 300 wide starts 300 to the right for a foe, 300 to the left
    // for one's own.
    Pass(isFoe ? _plate->width() : -_plate->width()).forget();
}

/// Where one looks at him from close by, it signs the picture: large, in the lower corner of his side.
void SkillPlate::Sign(const Pawn& pawn, Pawn* meant) {
    constexpr float tall = 1.6f, near = 0.28f, larger = 1.1f;
    auto* camera = Camera::main();
    // A forward y below -0.3 means looking down by more than about 17 degrees.
    if (!camera || camera->transform().forward().y < -0.3f) return;    // from above, others stand there
    const auto foot = pawn.transform().position();
    const vec2 from(camera->worldToScreen(foot)), to(camera->worldToScreen(foot + vec3(0, tall, 0)));
    // On a screen 1000 high, a height of 1.6 over his foot has to take up 280 pixels.
    if (from.y - to.y < near * float(camera->pixels().y)) return;
    // 0 is the left edge and 1 the right, so 1 - side below is the opposite corner.
    const float side = _plate->anchor().least.x;
    _plate->setAnchor({{side, 0}, {side, 0}});
    _plate->setAt({0, 0});
    _plate->transform().setLocalScale(vec3(larger));
    if (!meant) return;
    _meant->setAnchor({{1 - side, 0}, {1 - side, 0}});
    _meant->transform().setLocalScale(vec3(larger));
    Show(*meant);
}

void SkillPlate::Show(Pawn& meant) {
    const bool isFoe = meant.isOpponentOwned();
    _meant->object().setActive(true);
    _meantName->setText(nameOf(meant));
    _meantFace->setSprite(meant.portrait());
    if (isFoe) _meantFace->object().parent()->find<Image>()->setSprite(_foeFrame);
    _life->setColor(isFoe ? _foeColor : _ownColor);
    _life->transform().setLocalScale({isFoe ? 1 : -1, 1, 1});    // from his side of the screen, as in a match
    // At least 1, so that a maximum of 0 can't divide by zero.
    auto share = [all = std::max(1, meant.attributes().maxHitpoints())](int now) { return float(now) / float(all); };
    auto tell = [this](int now) { _left->setText(culture().format(std::max(0, now), "N0")); };
    _life->setValue(share(meant.attributes().hitpoints()));
    tell(meant.attributes().hitpoints());
    // The plate is still there when the blow lands, so bar and number follow it. Both helpers are
    // captured by copy, since Show has returned by then.
    meant.attributes().OnHitpointsUpdated.add(this, [this, share, tell](int, int now) {
        _life->MoveTo(share(now));
        tell(now);
    });
}

Task<> SkillPlate::Pass(float from) {
    co_await scope.join();
    auto* group = _plate->find<OpacityGroup>();
    auto& notch = Application::current().get<Screen>().notch;
    // Pixels turned into units of the interface, away from the notch: 60 at a unit of 2 give 30 to
    // the right on the left side, -30 on the right.
    const float aside = float(from < 0 ? notch.left : -notch.right) / Interface::current().unit();
    const float home = _plate->at().x + aside;
    auto slide = [&](float to, Ease ease) {
        return tweenTo([this] { return _plate->at().x; }, [this](float x) { _plate->setAtX(x); }, to, _slideDuration)
            .ease(ease)
            .target(_plate.get());
    };
    auto* other = _meant->find<OpacityGroup>();
    group->setAlpha(0);
    other->setAlpha(0);
    _plate->setAtX(home + from);
    // Not awaited: the fade runs along with the slide, which alone sets the pace.
    group->tweenAlpha(1, _slideDuration);
    other->tweenAlpha(1, _slideDuration);
    co_await slide(home, Ease::OutCubic);
    co_await Delay(int(_duration * 1000));
    group->tweenAlpha(0, _slideDuration);
    other->tweenAlpha(0, _slideDuration);
    co_await slide(home + from, Ease::InCubic);
    Destroy(&object());
}

}
