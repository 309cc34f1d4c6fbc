#pragma once

#include "engine/widgets/Button.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Text.h"
#include "game/Core/Events/EventHub.h"
#include "game/Core/Match/MatchSubsystem.h"
#include "game/Core/Profile/ProfileSubsystem.h"
#include "game/Kit/Standing/RanksConfig.h"

namespace tindlewick::mainmenu {

/// Above the great button, who has beaten the player and waits for him: a press begins the search that leads to that
/// one. Away without such a rival, and while a search shows itself there.
class RevengeController : public Component {
public:
    void Init();
    void Seek();

private:
    void Created() override;
    Asset<events::EventHub> _eventHub;
    Asset<match::MatchSubsystem> _matchSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<standing::CommanderConfig> _commanderConfig;
    Ref<Image> _face;
    Ref<Text> _outcome, _terms;
    LocalizedString _won, _hardlyWon;    // they name the {rival}
    LocalizedString _asBefore, _forNothing;
    FIELDS(_eventHub, _matchSubsystem, _profileSubsystem, _commanderConfig, _face, _outcome, _terms, _won, _hardlyWon,
           _asBefore, _forNothing)
    OPERATIONS(Seek)
};

}
