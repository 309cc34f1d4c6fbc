/*
 * Fills a card with the reward of a coming visit, or hides it, and does so again whenever the
 * profile or the rewards change.
 */
#include "game/UI/Greetings/Tomorrow.h"

namespace tindlewick::greetings {

COMPONENT(TomorrowController, Component)

void TomorrowController::Created() {
    _eventHub->OnProfileRefreshed.add(this, &TomorrowController::Init);
    _rewardsSubsystem->OnLoaded.add(this, &TomorrowController::Init);
    _rewardsSubsystem->OnDailyLoginRewardsClaimed.add(this, &TomorrowController::Init);
    Init();
}
void TomorrowController::Init() {
    constexpr int week = 7;
    const auto days = _rewardsSubsystem->GetDailyLoginRewards();
    // A negative day would become a huge index in the cast to std::size_t below.
    const int visits = std::max(_rewardsSubsystem->GetCurrentStreakDay(), 0);
    // After 3 visits the wait is 6 - 3 = 3, which gives index 6 and "7" for {day} in a list of
    // seven; after 6 visits it is 0 and the card hides.
    const int wait = _isWeeksEnd ? week - 1 - visits % week : 0;    // days from tomorrow on
    const bool isShown =
        !days.empty() && _profileSubsystem->profile().matchesPlayed >= _matches && (!_isWeeksEnd || wait > 0);
    SetActiveSafe(&object(), isShown);
    if (!isShown) return;
    // An empty list has returned above, so this never divides by zero.
    const auto at = std::size_t(visits + wait) % days.size();    // a streak begins anew after its last day
    _reward->Init(days[at]);
    _name->setText(_reward->GetName());
    if (_day) _day->SetSubstitution("{day}", std::to_string(at + 1));
    _countdown->Init(_rewardsSubsystem->NextReset() + std::chrono::days(wait));
}

}    // namespace tindlewick::greetings
