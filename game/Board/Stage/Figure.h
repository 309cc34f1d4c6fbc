#pragma once

#include "engine/graphics/Renderer.h"
#include "engine/graphics/Trail.h"
#include "engine/motion/Animator.h"

namespace tindlewick::stage {

/// A figure without a match: with its tools in its hands, it plays one clip after the other. Portraits, sheets and the
/// stage show it; a pawn of the board has components of its own.
class Figure : public Component {
public:
    void Play(const std::string& clip, float over = 0.15f, bool backwards = false);
    bool HasEnded() const;    ///< a clip that doesn't repeat
    void PlayNext();          ///< the clip after this one, in the order of its file
    const std::string& clip() const { return _clip; }
    const Model& model() const;

private:
    void Created() override;
    void Enabled() override;
    void LateUpdate() override;
    void equip(const char* socket, const char* tool);

    std::string _kind, _clip = "Idle";
    int _side = 0, _look = 0;
    float _seconds = 0;    // into the clip, at the beginning
    FIELDS(_kind, _clip, _side, _look, _seconds)

    Ref<AnimationGraph> _graph;
    Ref<MixerPlayable> _mixer;
    Ref<ClipPlayable> _playing;
    Ref<SceneObject> _rightHand, _leftHand, _arrow;
    Ref<Line> _bowstring;
    float _blended = 1, _over = 0;
};

}
