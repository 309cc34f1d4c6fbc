#pragma once

#include "engine/widgets/Rect.h"

namespace tindlewick::kit {

/// Keeps its rectangle within shares of the screen: 0.8 is 80 % of it.
class RectScaler : public Component {
public:
    static constexpr std::string_view companion = "Rect";
    void Rescale() { Scale(); }
    void Scale() { transform().setLocalScale(CalculateScale()); }
    vec3 CalculateScale() const;

private:
    void Created() override {
        if (_autoScaleOnStart) Scale();
    }
    bool _autoScaleOnStart = true, _scaleUniform = true;
    bool _scaleX = false;
    float _minScaleX = 0, _maxScaleX = 0;
    bool _scaleY = false;
    float _minScaleY = 0, _maxScaleY = 0;
    FIELDS(_autoScaleOnStart, _scaleUniform, _scaleX, _minScaleX, _maxScaleX, _scaleY, _minScaleY, _maxScaleY)
};

/// Undoes the uneven scale of what lies above, so that nothing in its rectangle is stretched.
class RectReUniformer : public Component {
public:
    static constexpr std::string_view companion = "Rect";
    void Scale();

private:
    void Created() override {
        if (_autoScaleOnStart) Scale();
    }
    bool _autoScaleOnStart = true, _keepHeight = false, _keepWidth = false;
    FIELDS(_autoScaleOnStart, _keepHeight, _keepWidth)
};

}
