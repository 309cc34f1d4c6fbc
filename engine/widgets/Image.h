#pragma once

#include "engine/graphics/Material.h"
#include "engine/widgets/Sprite.h"
#include "engine/widgets/Widget.h"

namespace tindlewick {

class Selectable;

ENUM(FillMethod, std::int32_t, None = 0, FromLeft, FromRight, FromBottom, FromTop, Radial)
/// How a picture lies in its rectangle. Cover: fills it, what is too much is cut. Across: as wide as it.
ENUM(Fit, std::int32_t, Contain = 0, Cover, Stretch, Across)

/// A plate, an icon or a picture in its rectangle. Without a sprite it draws nothing, but still takes the pointer.
/// In a button, toggle or slider its plate shows the state: pressed, chosen, disabled.
class Image : public Widget {
public:
    Sprite sprite() const { return _sprite; }
    void setSprite(Sprite sprite);
    void setSprite(std::string_view name) { setSprite(Sprite::named(name)); }
    Color color() const;
    void setColor(std::optional<Color> color) { _color = color; }    ///< none: its own again
    void setAlpha(float alpha) { setColor(color().withAlpha(alpha)); }
    float fillAmount() const { return _fillAmount; }
    void setFillAmount(float share) { _fillAmount = std::clamp(share, 0.f, 1.f); }
    bool isGrey() const { return _grey; }
    void setGrey(bool grey) { _grey = grey; }
    Material* material() const { return _material.get(); }
    void setMaterial(Material* material) { _material = material; }    ///< none: as it is

    Tween tweenFillAmount(float to, float seconds, Ease ease = Ease::OutQuad);
    Tween tweenColor(Color to, float seconds);
    Tween tweenAlpha(float to, float seconds);

    void draw(Painter& painter, const Area& box) override;
    float neededWidth() override;
    float neededHeight(float width) override;
    bool takesPointer() const override { return _takesPointer; }

private:
    void Enabled() override;
    void Moved() override;
    const struct Plate* plateOfState();
    void drawPicture(Painter& painter, const Area& shown, const Area& box);

    Sprite _sprite;
    std::optional<Color> _color;    // of an icon, or what a picture or a tinted plate is multiplied with
    FillMethod _fill = FillMethod::None;
    float _fillAmount = 1, _radius = 0, _zoom = 1;    // radius: pictures are cut to a rounded box
    Fit _fit = Fit::Contain;
    vec2 _focus{0.5f, 1};    // what of a picture stays when it is cut
    bool _grey = false, _takesPointer = true;
    Asset<Material> _material;    // its shader has the last word on each pixel (see Painter::setMaterial)
    FIELDS(_sprite, _color, _fill, _fillAmount, _radius, _zoom, _fit, _focus, _grey, _takesPointer, _material)

    Ref<Selectable> _selectable;    // the nearest above: its plates show the state
    float _drop = 0;
};

}
