#pragma once

#include "engine/widgets/Cutout.h"
#include "engine/widgets/Rect.h"

namespace tindlewick::tutorial {

/// What a hole leaves free: its middle in pixels of the window, its size in units.
struct Frame {
    vec2 middle{0}, size{0};
    std::function<Frame()> again;    ///< where it is by now: the hole follows; else it stays
    Frame() = default;
    Frame(vec2 middle, vec2 size) : middle(middle), size(size) {}
    Frame(const Rect& element);    ///< as it stands on the screen now
    explicit Frame(std::function<Frame()> where) : Frame(where()) { again = std::move(where); }
};

/// Wider than what it frames, by shares of its size; at most once as large on each side.
struct Padding {
    float top = 0, right = 0, bottom = 0, left = 0;
    static Padding all(float share) { return {share, share, share, share}; }
    FIELDS(top, right, bottom, left)
};

struct CutoutStyle {
    float pixelsPerUnit = 1;    ///< 2: corners half as round
    Padding padding;
    std::optional<float> duration;    ///< without one, those of the overlay
    std::optional<Ease> easing;
};

/// Dims the screen behind a step of a lesson, but for a hole around what is explained. A newer call takes the place of
/// one that still runs; whoever waits for that one goes on.
class TutorialOverlay : public Component {
public:
    bool IsVisible() const { return _isVisible; }
    bool IsCutoutVisible() const { return _isCutoutVisible; }
    void SetColor(Color color) { _cutout->setColor(color); }
    Task<> Show(bool instant = false);
    Task<> Hide(bool instant = false, bool resetCutout = true);

    Task<> ShowCutout(Frame frame, CutoutStyle style = {});        ///< grows out of the middle; only when there is none
    Task<> TeleportCutout(Frame frame, CutoutStyle style = {});    ///< shrinks, and grows elsewhere
    Task<> MoveCutout(Frame frame, CutoutStyle style = {});        ///< slides there
    Task<> HideCutout(std::optional<float> duration = {}, std::optional<Ease> easing = {});
    void Follow();    ///< to where what it frames is now

private:
    void LateUpdate() override;
    Tween change(Frame frame, const CutoutStyle& style, bool slides);
    vec2 placeOf(const Frame& frame) const;

    Ref<OpacityGroup> _group;
    Ref<Cutout> _cutout;
    float _defaultCutoutDuration = 0.5f, _fadeDuration = 0.5f;
    Ease _defaultCutoutEasing = Ease::Linear, _fadeEasing = Ease::Linear;
    FIELDS(_group, _cutout, _defaultCutoutDuration, _fadeDuration, _defaultCutoutEasing, _fadeEasing)
    bool _isVisible = false, _isCutoutVisible = false;
    std::function<Frame()> _framed;
    Padding _padding;
};

}
