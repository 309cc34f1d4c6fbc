#pragma once

#include "engine/motion/Timeline.h"
#include "protocol/Protocol.h"

namespace tindlewick::scenes {

/// Plays the film of a side, with whatever of the interface the film asks for.
class CinematicDirector : public Component {
public:
    Promise<> PlayCinematic(wire::Player player);    ///< settles when it stops; at once where there is none
    void StopCinematic();
    void SpawnUI(std::int32_t spawnIndex);
    void EnterMatch() {}    ///< a mark in a film: nothing has to be done there yet

private:
    Ref<TimelineDirector> _director;
    Map<wire::Player, Asset<Timeline>> _playerCinematics;
    Map<std::int32_t, Asset<SceneObject>> _spawnTemplates;
    FIELDS(_director, _playerCinematics, _spawnTemplates)
    OPERATIONS(StopCinematic, SpawnUI, EnterMatch)
};

}
