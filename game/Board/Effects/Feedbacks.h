#pragma once

#include "engine/graphics/VirtualCamera.h"
#include "engine/motion/Tween.h"
#include "protocol/Attack.h"

namespace tindlewick::match {
class MatchSubsystem;
}

namespace tindlewick::scenes {

/// How a blow is felt beside being seen: the picture trembles.
struct FeedbackPlayer {
    vec3 strength{0};
    int vibrato = 18;
    float seconds = 0.2f;
    FIELDS(strength, vibrato, seconds)
};

/// The match scene's answers to hits: the heavier the blow, the more one feels it.
class Feedbacks : public Component {
public:
    void Hit(const wire::Hit& hit);
    void Play(const FeedbackPlayer& player);
    void MissileLaunch() {}

private:
    Task<> Start() override;

    Asset<match::MatchSubsystem> _matchSubsystem;
    FeedbackPlayer _defaultHit, _criticalHit, _commanderHit;
    FIELDS(_matchSubsystem, _defaultHit, _criticalHit, _commanderHit)
};

}
