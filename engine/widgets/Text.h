#pragma once

#include "engine/localization/LocalizationEvent.h"
#include "engine/widgets/Sprite.h"
#include "engine/widgets/Widget.h"

namespace tindlewick {

class TextFlow;

/// What happens to a text that has too little room. Shrink: to 80 %, then it ends in "…".
ENUM(Overflow, std::int32_t, Shrink = 0, Ellipsis, Wrap, Show)

/// A label. `string: HUD/EndTurn` follows the language; `text: …` and setText show what they are given, letter for
/// letter, so that names which players typed can't do anything. Only rich labels read marks (see TextFlow.h).
/// Without a colour of its own it takes that of its style, else that of the plate on which it lies.
class Text : public StringLocalizationEvent, public Drawn {
public:
    static constexpr std::string_view companion = "Rect";
    Text();
    ~Text() override;
    Rect& rect() const { return *find<Rect>(); }

    const std::string& text() const { return _text; }
    void setText(std::string text);    ///< no longer follows the language
    Color color() const;
    void setColor(std::optional<Color> color) { _color = color; }    ///< none: its own again
    void setAlpha(float alpha) { setColor(color().withAlpha(alpha)); }
    TextStyle style() const { return _style; }
    void setStyle(std::string_view name);
    float fontSize() const;
    void setFontSize(float size);
    void setRich(bool rich);
    Tween tweenColor(Color to, float seconds);
    Tween tweenAlpha(float to, float seconds);
    /// Counts from one number to another, and writes each as `format` says.
    Tween tweenNumber(double from, double to, float seconds, std::function<std::string(double)> format);

    std::string linkAt(vec2 pixel) const;    ///< "" where there is none
    const TextFlow& flow() const;            ///< shaped and broken for its present width

    void draw(Painter& painter, const Area& box) override;
    float neededWidth() override;
    float neededHeight(float width) override;
    bool takesPointer() const override { return _takesPointer; }

protected:
    void ShowTranslation(const std::string& text) override;

private:
    void show(std::string text);
    void shape() const;
    float lineHeight() const;
    float fit(const Area& box) const;    // breaks it into lines, tells the size that fits

    std::string _text;
    TextStyle _style;
    float _fontSize = 0;    // 0: that of its style
    std::optional<Color> _color;
    Align _align = Align::Left;
    Overflow _overflow = Overflow::Shrink;
    bool _rich = false, _takesPointer = false;
    Map<std::string, Sprite> _sprites;    // for <sprite=name>, or by number in this order
    FIELDS(_text, _style, _fontSize, _color, _align, _overflow, _rich, _takesPointer, _sprites)

    mutable std::unique_ptr<TextFlow> _flow;
    mutable bool _isShaped = false;
    mutable vec2 _fittedTo{-1};
    mutable float _fitted = 0;
};

}
