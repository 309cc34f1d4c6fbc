#pragma once

#include "engine/motion/Tween.h"
#include "engine/widgets/Widget.h"
#include "game/Core/Match/MatchSubsystem.h"

namespace tindlewick::entities {

/// How far something has to move, in pixels, to lie where it can be read: below the flames' line and on the screen.
vec2 wayIntoSight(const Area& seen);
void placeInSight(Rect& part, vec2 place);    ///< there, or as near as it can be read

/// What floats over somebody on the board. It faces the camera, and grows less than the board does when that comes
/// near.
class OverheadController : public Component {
public:
    static constexpr std::string_view companion = "Canvas";

protected:
    // One that comes late in a frame is drawn before its first update: it would fill the picture.
    void Enabled() override { LateUpdate(); }
    void LateUpdate() override;
    bool hasMoved() const { return _hasMoved; }    ///< on the screen, in this frame

    Asset<match::MatchSubsystem> _matchSubsystem;
    float _unit = 0.01f;          // of a unit, in squares, as seen from afar
    float _nearness = 0.5f;       // how much of the camera's coming nearer it makes good: 0 nothing, 1 all
    float _usualDistance = 56;    // of the camera that shows all of the board
    FIELDS(_matchSubsystem, _unit, _nearness, _usualDistance)

private:
    bool _hasMoved = false;
    // Where the camera stood, the version of whom it belongs to, and its place over him.
    std::tuple<vec3, quat, std::uint32_t, vec3> _seen;
};

/// A part of it that comes and goes.
class Fading : public Component {
public:
    static constexpr std::string_view companion = "OpacityGroup";
    void Show(bool instant = false) { fade(true, instant); }
    void Hide(bool instant = false) { fade(false, instant); }
    bool isShown() const { return _isShown; }

protected:
    void Created() override;

private:
    void fade(bool shown, bool instant);

    float _fadeDuration = 0.2f;
    FIELDS(_fadeDuration)

    bool _isShown = false;
    Tween _fade;
};

}
