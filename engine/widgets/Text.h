#pragma once

#include "engine/localization/LocalizationEvent.h"
#include "engine/widgets/Widget.h"

namespace tindlewick {

ENUM(TextStyle, std::int32_t, Plain = 0, Strong, Emphasis, Title, Figure)
ENUM(Overflow, std::int32_t, Shrink = 0, Ellipsis, Wrap, Show)

/// A label. `string: HUD/EndTurn` follows the language, `text: …` and setText show what they are given, letter for
/// letter: names that players typed can't do anything. Only rich labels read marks:
/// <b>, <color=bad>, <size=80%>, <up=4>, <link=terms>, <sprite=hearts>, each up to </…>.
class Text : public StringLocalizationEvent, public Drawn {
public:
    static constexpr std::string_view companion = "Rect";
    Rect& rect() const;

    const std::string& text() const { return _text; }
    void setText(std::string text);    ///< no longer follows the language
    Color color() const;
    void setColor(Color color);
    float fontSize() const { return _fontSize; }
    void setFontSize(float size);
    /// Counts from the number shown to another one.
    Tween tweenNumber(double from, double to, float seconds, std::function<std::string(double)> format);
    Tween tweenColor(Color to, float seconds);
    Tween tweenAlpha(float to, float seconds);

    std::string linkAt(vec2 pixel) const;    ///< "" where there is none
    float lineWidth() const;                 ///< of the widest line, in units

    void draw(Painter& painter, const Area& box) override;
    float neededWidth() override;
    float neededHeight(float width) override;
    bool takesPointer(vec2) const override { return _takesPointer; }

protected:
    void ShowTranslation(const std::string& text) override;

private:
    std::string _text;
    TextStyle _style = TextStyle::Plain;
    float _fontSize = 32;
    Color _color;
    Align _align = Align::Left;
    Overflow _overflow = Overflow::Shrink;
    bool _rich = false, _takesPointer = false, _colored = false;
    FIELDS(_text, _style, _fontSize, _color, _align, _overflow, _rich, _takesPointer)
};

}
