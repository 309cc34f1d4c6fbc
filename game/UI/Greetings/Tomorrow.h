#pragma once

#include "game/Core/Profile/ProfileSubsystem.h"
#include "game/Core/Rewards/RewardsSubsystem.h"
#include "game/Kit/Items/RewardController.h"
#include "game/Kit/Standing/Countdown.h"

namespace tindlewick::greetings {

/// What tomorrow's visit brings, and when tomorrow is; or the same of the day that ends a week of visits, as long as
/// that isn't tomorrow.
class TomorrowController : public Component {
public:
    void Init();

private:
    void Created() override;
    Asset<rewards::RewardsSubsystem> _rewardsSubsystem;
    Asset<profile::ProfileSubsystem> _profileSubsystem;
    Asset<events::EventHub> _eventHub;
    Ref<items::RewardController> _reward;
    Ref<Text> _name;    // of the present
    Ref<standing::Countdown> _countdown;
    int _matches = 0;    // that a player has fought before he hears of it
    bool _isWeeksEnd = false;
    Maybe<Text> _day;    // names it as {day}
    FIELDS(_rewardsSubsystem, _profileSubsystem, _eventHub, _reward, _name, _countdown, _matches, _isWeeksEnd, _day)
};

}    // namespace tindlewick::greetings
