#pragma once

#include "engine/motion/Tween.h"
#include "engine/scene/Library.h"
#include "engine/widgets/Rect.h"
#include "game/Core/Quests/QuestSubsystem.h"

namespace tindlewick::mainmenu {
class SeasonPassMini;
}
namespace tindlewick::quests {

/// Lets the points of a quest fly into the small season panel, which comes for them and counts them up. It only shows
/// it: the server gives them when the quest is completed.
class QuestPointController : public Component {
public:
    Task<> Claim(Quest quest);    ///< until the last one is on its way; it never fails

private:
    using Tokens = std::shared_ptr<std::vector<Ref<Rect>>>;
    Task<> Spawn(Tokens tokens);
    Task<> Launch(Tokens tokens, Ref<mainmenu::SeasonPassMini> panel, int pointUnit);

    Asset<SceneObject> _pointPrefab;
    int _pointAmount = 10, _pointSpawnRadius = 75;
    Ref<Rect> _pointSpawnCenter;
    float _spawnAnimationDuration = 0.5f;
    Ease _spawnAnimationEaseCurve = Ease::OutBack;
    int _pointSeparateDelay = 10, _moveAnimationDelay = 500;    // milliseconds
    float _moveDuration = 0.5f, _moveFadeDelay = 0.3f;
    Ease _moveEase = Ease::OutExpo;
    FIELDS(_pointPrefab, _pointAmount, _pointSpawnRadius, _pointSpawnCenter, _spawnAnimationDuration,
           _spawnAnimationEaseCurve, _pointSeparateDelay, _moveAnimationDelay, _moveDuration, _moveFadeDelay, _moveEase)
};

}
