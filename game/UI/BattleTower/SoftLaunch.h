/*
 * Declares the screen that stands in for the tower's tabs before it opens. The outer component
 * owns a list of step components, and each step turns a time and its own start and end into a
 * state for which it holds a matching container. Sharing is passed straight on to the profile
 * subsystem, so no share state is kept here.
 */
#pragma once

#include "game/Core/BattleTower/BattleTowerSubsystem.h"
#include "game/Kit/Standing/Countdown.h"

namespace tindlewick::battletower {

ENUM(BattleTowerSoftLaunchPhase, std::int32_t, Register = 0, Preparation, Live)
ENUM(BattleTowerSoftLaunchPhaseState, std::int32_t, None = 0, Completed, Running, Upcoming)

/// One step on the way to the tower's opening.
class BattleTowerSoftLaunchPhaseController : public Component {
public:
    void Init(UtcTime now);
    // Static and handed all three times, so a state can be worked out without a component at hand.
    static BattleTowerSoftLaunchPhaseState GetState(UtcTime now, UtcTime start, UtcTime end);
    BattleTowerSoftLaunchPhaseState State() const { return _state; }

private:
    Asset<config::ConfigSubsystem> _configSubsystem;
    // Keyed by state and not by phase: each step brings its own set of containers.
    Map<BattleTowerSoftLaunchPhaseState, Ref<SceneObject>> _phaseContainers;
    BattleTowerSoftLaunchPhase _phase{};
    // The state is not listed, as it is no setting: it starts as None, which is 0.
    FIELDS(_configSubsystem, _phaseContainers, _phase)
    BattleTowerSoftLaunchPhaseState _state{};
};

/// Stands in the place of the tabs until the tower opens.
class BattleTowerSoftLaunchController : public Component {
public:
    void Init();
    void CopyReflink();
    void ShareRefOnTelegram() { _profileSubsystem->ShareRefOnTelegram(); }
    void ShareRefOnTwitter() { _profileSubsystem->ShareRefOnTwitter(); }

private:
    void Created() override;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<BattleTowerSubsystem> _battleTowerSubsystem;
    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Asset<config::ConfigSubsystem> _configSubsystem;
    Ref<standing::Countdown> _countdown;
    Ref<SceneObject> _tabs, _registeredContainer, _unregisteredContainer;
    Ref<Text> _refLink, _armoryButtonText;
    std::vector<Ref<BattleTowerSoftLaunchPhaseController>> _phases;
    LocalizedString _copyReflinkAddressToastText, _armoryButtonOpenText, _armoryButtonLaunchText;
    FIELDS(_profileSubsystem, _battleTowerSubsystem, _communicationSubsystem, _configSubsystem, _countdown, _tabs,
           _registeredContainer, _unregisteredContainer, _refLink, _phases, _copyReflinkAddressToastText,
           _armoryButtonText, _armoryButtonOpenText, _armoryButtonLaunchText)
    OPERATIONS(CopyReflink, ShareRefOnTelegram, ShareRefOnTwitter)
};

}
