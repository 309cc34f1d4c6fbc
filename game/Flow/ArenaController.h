#pragma once

#include "game/Core/Armory/HeroesSubsystem.h"
#include "game/Core/Assets/AssetsSubsystem.h"
#include "game/Core/Match/MatchSubsystem.h"
#include "game/Core/Scenes/SceneController.h"

namespace tindlewick::scenes {

/// Stands in every scene of a match. It starts the course of the match, or fetches the one that the server still has,
/// and holds the loading screen until the match can be seen. While the connection is gone, the match waits.
class ArenaController : public SceneController {
private:
    void Created() override;
    Task<> Load() override;
    Task<> Unload() override;
    Task<> LoadBelongings();
    Task<> Resume();
    template <class TId> Task<> Begin(Asset<fsm::StateMachine<TId>> flow);    ///< until the match can be seen

    Task<> HandleDisconnect(bool manualDisconnect);

    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Asset<match::MatchSubsystem> _matchSubsystem;
    Asset<items::ItemSubsystem> _itemSubsystem;
    Asset<assets::AssetsSubsystem> _assetsSubsystem;
    Asset<heroes::HeroesSubsystem> _heroesSubsystem;
    Asset<match::GameplayFlow> _gameplayStateMachine;
    Asset<match::TutorialFlow> _tutorialGameplayStateMachine;
    FIELDS(_communicationSubsystem, _matchSubsystem, _itemSubsystem, _assetsSubsystem, _heroesSubsystem,
           _gameplayStateMachine, _tutorialGameplayStateMachine)
};

}
