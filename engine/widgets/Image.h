#pragma once

#include "engine/widgets/Sprite.h"
#include "engine/widgets/Widget.h"

namespace tindlewick {

ENUM(FillMethod, std::int32_t, None = 0, FromLeft, FromRight, FromBottom, FromTop, Radial)
ENUM(Fit, std::int32_t, Stretch = 0, Contain, Cover)

/// A plate, an icon or a picture in its rectangle. Without a sprite it draws nothing, but still takes the pointer.
class Image : public Widget {
public:
    Sprite sprite() const { return _sprite; }
    void setSprite(Sprite sprite);
    void setSprite(std::string_view name) { setSprite(Sprite::named(name)); }
    Color color() const { return _color; }
    void setColor(Color color) { _color = color, _colored = true; }
    float fillAmount() const { return _fillAmount; }
    void setFillAmount(float share) { _fillAmount = std::clamp(share, 0.f, 1.f); }
    void setGrey(bool grey) { _grey = grey; }

    Tween tweenFillAmount(float to, float seconds, Ease ease = Ease::OutQuad);
    Tween tweenColor(Color to, float seconds);
    Tween tweenAlpha(float to, float seconds);

    void draw(Painter& painter, const Area& box) override;
    float neededWidth() override;
    float neededHeight(float width) override;
    bool takesPointer(vec2) const override { return _takesPointer; }

private:
    Sprite _sprite;
    Color _color;
    FillMethod _fill = FillMethod::None;
    float _fillAmount = 1, _radius = 0;    // radius: pictures are cut to a rounded box
    Fit _fit = Fit::Stretch;
    bool _grey = false, _takesPointer = true, _colored = false;
    FIELDS(_sprite, _color, _fill, _fillAmount, _radius, _fit, _grey, _takesPointer)
};

}
