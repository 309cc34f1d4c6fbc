/*
 * Draws a sprite as a plate, an icon or a picture, and tells the layout how much room it needs.
 * The selectable above, looked up whenever the image is enabled or moved, decides which plate is
 * drawn. Drawing cuts the box to the filled share, enters grey and material, draws, and leaves
 * them in reverse order.
 */
#include "engine/widgets/Image.h"

#include "engine/widgets/Button.h"
#include "engine/widgets/Theme.h"

namespace tindlewick {

COMPONENT(Image, Widget)

void Image::setSprite(Sprite sprite) {
    if (_sprite == sprite) return;
    _sprite = sprite;
    // Another sprite may need another size, so the layout has to ask again.
    if (auto* rect = find<Rect>()) rect->contentChanged();
}

// setAlpha and the tweens read this and write the result back, which makes it the image's own
// colour: an icon then no longer follows the theme until setColor is given none.
Color Image::color() const {
    if (_color) return *_color;
    return _sprite.data && _sprite.data->icon ? Theme::current().color("text") : Color{1, 1, 1, 1};
}

float Image::neededWidth() {
    constexpr float icon = 36;    // as beside a label
    return !_sprite.data || _sprite.data->plate ? 0 : _sprite.data->icon ? icon : _sprite.data->size.x;
}

float Image::neededHeight(float width) {
    if (!_sprite.data || _sprite.data->plate) return 0;
    if (_sprite.data->icon) return std::min(width, neededWidth());
    // Keeps the proportions: 400 by 200 in a width of 100 needs 50. The 1 guards against a
    // division by zero.
    return width * _sprite.data->size.y / std::max(1.f, _sprite.data->size.x);
}

void Image::Enabled() { _selectable = findAbove<Selectable>(); }
void Image::Moved() { _selectable = findAbove<Selectable>(); }

// The first state that has a plate wins: disabled, chosen, pressed, then the plain one. Needs a
// sprite with a plate.
const Plate* Image::plateOfState() {
    auto* data = _sprite.data;
    if (!_selectable) return data->plate;
    if (!_selectable->isInteractable() && !_selectable->isBusy() && data->disabled) return data->disabled;
    if (_selectable->isChosen() && data->chosen) return data->chosen;
    return _selectable->isPressed() && data->pressed ? data->pressed : data->plate;
}

void Image::draw(Painter& painter, const Area& whole) {
    if (!_sprite.data || _fillAmount <= 0) return;
    auto& data = *_sprite.data;
    Area box = whole, shown = whole;
    if (_fill != FillMethod::None && _fill != FillMethod::Radial) {
        bool isAcross = _fill == FillMethod::FromLeft || _fill == FillMethod::FromRight;
        if (isAcross) shown.width *= _fillAmount;
        else shown.height *= _fillAmount;
        // The far edge stays put: a quarter of a box 200 wide is 50 wide and starts at 150.
        if (_fill == FillMethod::FromRight) shown.x += box.width - shown.width;
        if (_fill == FillMethod::FromBottom) shown.y += box.height - shown.height;
    }
    if (_grey) painter.enter(Painter::Group{.grey = true});
    if (_material) painter.setMaterial(_material.get(), whole);

    if (data.plate) {
        auto* plate = plateOfState();
        // A press is quick, the way back a little slower.
        auto& theme = Theme::current();
        // In the theme's time the plate travels 4 units: with 0.1 s and a frame of 0.016 s the
        // step is 0.64. The next line stops it at its goal.
        float step = 4 * Application::current().deltaTime() / theme.motion(plate->drop > _drop ? "press" : "release");
        _drop = plate->drop > _drop ? std::min(plate->drop, _drop + step) : std::max(plate->drop, _drop - step);
        if (_drop != 0) painter.shift({0, _drop});
        if (plate->ink) painter.setInk(*plate->ink);
        if (_fill == FillMethod::Radial)
            painter.sweep(box, plate->radius, _color.value_or(plate->layers.empty() ? Color{} : plate->layers[0].color),
                          _fillAmount);
        else drawPlate(painter, *plate, shown, _color.value_or(painter.ink()));
    } else if (data.icon) {
        // Here size.x is the width for a height of 1: with 2, a box of 60 by 40 gives a height of
        // 30.
        float size = std::min(box.height, box.width / data.size.x);
        vec2 corner = box.middle() - vec2(data.size.x, 1) * size / 2.f;
        painter.icon(*data.icon, corner, size, _color.value_or(painter.ink()),
                     _fill == FillMethod::None ? nullptr : &shown);
    } else drawPicture(painter, shown, box);

    if (_material) painter.setMaterial(nullptr);
    if (_grey) painter.leave();
}

void Image::drawPicture(Painter& painter, const Area& shown, const Area& box) {
    auto& data = *_sprite.data;
    auto place = box;
    if (_fit != Fit::Stretch) {
        float across = box.width / data.size.x, down = box.height / data.size.y;
        float scale = _fit == Fit::Across  ? across
                      : _fit == Fit::Cover ? std::max(across, down)
                                           : std::min(across, down);
        vec2 size = data.size * scale * _zoom;
        // A square of 200 that covers a box of 200 by 100 is 100 too high. With _focus.y at 1 it
        // starts at the box's top and loses its lower half.
        place = {box.x + (box.width - size.x) * _focus.x, box.y + (box.height - size.y) * (1 - _focus.y), size.x,
                 size.y};
    }
    auto tint = _color.value_or(Color{1, 1, 1, 1});
    if (data.texture) painter.texture(shown, _radius, data.texture(), place, tint);
    else painter.picture(shown, _radius, data.picture, place, tint);
}

// An ease that overshoots does no harm, since setFillAmount clamps each value.
Tween Image::tweenFillAmount(float to, float seconds, Ease ease) {
    return tweenTo([this] { return fillAmount(); }, [this](float share) { setFillAmount(share); }, to, seconds)
        .target(this)
        .ease(ease);
}
Tween Image::tweenColor(Color to, float seconds) {
    return tweenTo([this] { return color(); }, [this](Color color) { setColor(color); }, to, seconds).target(this);
}
Tween Image::tweenAlpha(float to, float seconds) {
    return tweenTo([this] { return color().a; }, [this](float alpha) { setAlpha(alpha); }, to, seconds).target(this);
}
Tween OpacityGroup::tweenAlpha(float to, float seconds) {
    return tweenTo([this] { return alpha(); }, [this](float alpha) { setAlpha(alpha); }, to, seconds).target(this);
}

}
