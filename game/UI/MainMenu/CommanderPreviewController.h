#pragma once

#include "engine/graphics/Camera.h"
#include "game/Board/Entities/Commander.h"
#include "game/Board/Entities/DisplayPawn.h"
#include "game/Core/Match/MatchSubsystem.h"
#include "game/Core/Profile/ProfileSubsystem.h"
#include "game/Kit/Overlays/MainMenuFunctions.h"
#include "game/Kit/Standing/RanksConfig.h"

namespace tindlewick::mainmenu {

/// Whose commander stands on the stage: the player's own, behind the hub, or the one who is looked at.
ENUM(PreviewMode, std::int32_t, Background = 0, Selection)

/// The stage behind the hub. Its commander readies himself while an opponent is looked for. While a full screen covers
/// it, nothing of it is drawn.
class CommanderPreviewController : public BackgroundPreview {
public:
    static CommanderPreviewController* Instance();    ///< the one of the newest scene
    void Setup(PreviewMode mode) { _mode = mode; }
    void Activate() override;
    void Deactivate() override;
    void Amuse();    ///< he passes the time, unless he waits for an opponent
    entities::DisplayPawn* SetCommander(wire::CommanderType type);    ///< none outside of a selection

private:
    Task<> Start() override;
    void SpawnCommander(wire::CommanderType type);
    void HandleProfileRefreshed();
    void TakeStance(animations::Stance stance);

    Asset<standing::CommanderConfig> _commanderConfig;
    Asset<events::EventHub> _eventHub;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<match::MatchSubsystem> _matchSubsystem;
    Asset<items::ItemSubsystem> _itemSubsystem;
    OPERATIONS(Amuse)
    std::optional<scenes::Level> _level;    // active while the stage is
    Ref<SceneObject> _activator;
    Ref<SceneObject> _commanderLocation;
    Maybe<Camera> _camera;
    wire::CommanderType _defaultCommanderType = wire::CommanderType::Rorevo;
    FIELDS(_commanderConfig, _eventHub, _profileSubsystem, _matchSubsystem, _itemSubsystem, _level, _activator,
           _commanderLocation, _camera, _defaultCommanderType)

    PreviewMode _mode{};
    Ref<entities::DisplayPawn> _displayPawn;
    wire::CommanderType _type{};
};

}
