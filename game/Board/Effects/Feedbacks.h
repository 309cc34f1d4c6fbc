#pragma once

#include "engine/graphics/VirtualCamera.h"
#include "engine/motion/Tween.h"
#include "protocol/Attack.h"

namespace tindlewick::entities {
class Pawn;
}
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

/// How the picture goes to where somebody falls, and back: in seconds, and how much of the way there.
struct GlancePlayer {
    float reach = 0.25f, hold = 0.6f, back = 0.4f;
    float centred = 0.6f, nearer = 0.3f;
    float onOwnTurn = 0.25f;    // of all that: a finger on its way to the next square still finds it
    FIELDS(reach, hold, back, centred, nearer, onOwnTurn)
};

/// The match scene's answers to hits: the heavier the blow, the more one feels it. All of it lies over the camera that
/// the player moves, whose hand has it at any time.
class Feedbacks : public Component {
public:
    void Hit(const wire::Hit& hit);
    void Play(const FeedbackPlayer& player);
    void MissileLaunch() {}
    vec3 Settle();    ///< ends a glance where it is; the way that the camera has to go to stand there itself

private:
    Task<> Start() override;
    void Update() override;
    CameraBrain* brain() const;
    void LookAt(const entities::Pawn& pawn);
    bool isPlayerElsewhere() const;
    void move();

    Asset<match::MatchSubsystem> _matchSubsystem;
    FeedbackPlayer _defaultHit, _criticalHit, _commanderHit;
    GlancePlayer _glance;
    float _standstill = 0.06f;    // of both when a blow lands
    FIELDS(_matchSubsystem, _defaultHit, _criticalHit, _commanderHit, _glance, _standstill)

    struct Glance {
        vec3 way{0};    // to the right, up, forward
        float seconds = 0, from = 1;
    };
    float shareOf(const Glance& glance) const;
    std::optional<Glance> _looking;
    vec3 _trembling{0};
};

}
