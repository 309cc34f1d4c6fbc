#pragma once

#include "game/Core/Armory/ArmorySubsystem.h"
#include "game/Core/Assets/AssetsSubsystem.h"
#include "game/Kit/Animations.h"
#include "game/UI/MainMenu/PlayButton.h"

namespace tindlewick::mainmenu {

/// Looks for a ranked opponent, gives the search up again, and tells how long it has taken.
class SearchMatchController : public Component {
public:
    Task<> StartSearch();
    Task<> CancelSearch();

private:
    void Created() override;
    Task<> Start() override;
    void HandleSearchTick(float seconds);
    void ShowButtons();
    bool isFree() const;               ///< the next match is a revenge that costs no energy
    void ShowCost();                   ///< or when there is enough for it again
    void TellOfEnergy(bool isPaid);    ///< once: before the first match that shows what it costs
    void ShowCooldown();               ///< instead of the buttons, while it runs
    void HandleSurrenderCoolDownDone();

    Asset<armory::ArmorySubsystem> _armorySubsystem;
    Asset<match::MatchSubsystem> _matchSubsystem;
    Asset<assets::AssetsSubsystem> _assetsSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Asset<events::EventHub> _eventHub;
    Ref<Text> _timer, _costText;
    Ref<SceneObject> _rested, _tired;    // on the button, while there is enough energy, and while there isn't
    Ref<standing::Countdown> _energyCountdown;
    int _costFrom = 1;        // matches: before them there is more than enough of it
    int _toldUntil = 8;       // matches: then he has seen it often enough
    Ref<Text> _energyText;    // names the {cost} of a match and the {amount} that he has
    Ref<OpacityGroup> _timerCanvas;
    Ref<Button> _cancelSearchButton;
    Ref<PlayButton> _playButton;
    Ref<DisabledPlayButton> _disabledPlayButton;
    kit::AnimationSettings _timerFadeAnimation;
    LocalizedString _unableToCancelSearchErrorMessage;
    FIELDS(_armorySubsystem, _matchSubsystem, _assetsSubsystem, _profileSubsystem, _communicationSubsystem, _eventHub,
           _timer, _costText, _rested, _tired, _energyCountdown, _costFrom, _toldUntil, _energyText, _timerCanvas,
           _cancelSearchButton, _playButton, _disabledPlayButton, _timerFadeAnimation,
           _unableToCancelSearchErrorMessage)
    OPERATIONS(StartSearch, CancelSearch, HandleSurrenderCoolDownDone)
    Busy _starting, _asking;
};

/// How long the search has taken, where its button can't be seen.
class SearchClock : public Component {
    void Created() override;
    Asset<match::MatchSubsystem> _matchSubsystem;
    FIELDS(_matchSubsystem)
};

}
