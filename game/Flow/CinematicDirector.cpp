/*
 * Plays the timeline that belongs to a side on one shared director and reports through a promise
 * when it has stopped.
 */
#include "game/Flow/CinematicDirector.h"

#include "game/Kit/Overlays/UIInstancer.h"

namespace tindlewick::scenes {

COMPONENT(CinematicDirector, Component)

Promise<> CinematicDirector::PlayCinematic(wire::Player player) {
    Promise<> stopped(scope);
    auto* film = _playerCinematics.find(player);
    if (!film) {
        stopped.Resolve();
        return stopped;
    }
    // The listener takes itself off, but its undo exists only after add has returned; the shared
    // holder lets it find it then.
    auto undo = std::make_shared<Event<>::Undo>();
    *undo = _director->OnStopped.add(this, [stopped, undo] {
        (*undo)();
        stopped.Resolve();
    });
    _director->timeline = *film;
    _director->Play();
    return stopped;
}

void CinematicDirector::StopCinematic() {
    _director->Stop();
    _director->Rewind();
}

void CinematicDirector::SpawnUI(std::int32_t spawnIndex) {
    if (auto* source = _spawnTemplates.find(spawnIndex))
        Instantiate(**source, &ui::UIInstancer::Instance()->TopLevelCanvas()->object());
}

}
