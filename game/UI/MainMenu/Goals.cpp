#include "game/UI/MainMenu/Goals.h"

#include "engine/base/Enums.h"
#include "game/UI/MainMenu/GameModes.h"
#include "game/UI/MainMenu/SubMenu.h"

namespace tindlewick::mainmenu {

COMPONENT(NextStarController, Component)
COMPONENT(TomorrowController, Component)
COMPONENT(HeroReadyBadge, Component)

using wire::Rank;

// ---- the next star
void NextStarController::Created() {
    _eventHub->OnProfileRefreshed.add(this, &NextStarController::Init);
    _armorySubsystem->OnValidate.add(this, &NextStarController::Init);
    Init();
}

const wire::RankingInformation* NextStarController::informationOf(Rank rank) const {
    return _configSubsystem->server().rankInformation.find(rank);
}

NextStep NextStarController::Step() const {
    auto& profile = _profileSubsystem->profile();
    if (!KnowsHowToPlay(profile)) return NextStep::Lessons;
    if (std::ranges::count(_armorySubsystem->GetMessages(wire::ArmoryType::Ranked),
                           wire::ArmoryErrorCodes::NotEnoughAncientPowerForStar, &wire::ArmoryMessage::code))
        return NextStep::Power;
    return profile.currentRank == Rank::Grandmaster ? NextStep::Summit : NextStep::Star;
}

void NextStarController::Init() {
    auto& profile = _profileSubsystem->profile();
    const auto step = Step();
    auto* text = _texts.find(step);
    const auto next = Rank(int(profile.currentRank) + 1);
    int amount = 0;
    if (auto* rank = informationOf(step == NextStep::Star ? next : profile.currentRank))
        amount = step == NextStep::Star ? std::max(rank->minStars - profile.rankingStars, 1) : rank->minAncientPower;
    for (auto& [label, said] : {std::pair(_goal, &text->goal), std::pair(_way, &text->way)}) {
        label->SetSubstitution("{amount}", culture().format(amount, "N0"));
        if (auto appearance = _ranksConfig->GetAppearance(next)) label->SetSubstitution("{rank}", appearance->name);
        label->SetRef(*said);
    }
}

// ---- tomorrow
Task<> TomorrowController::Start() {
    // After the button beside it, which hears of more.
    find<SubMenuController>()->OnShown.add(this, &TomorrowController::Init);
    Init();
    co_return;
}

void TomorrowController::Init() {
    const bool isWaiting = find<SubMenuController>()->IsHighlighted();
    const auto days = _rewardsSubsystem->GetDailyLoginRewards();
    SetActiveSafe(_waiting, isWaiting);
    SetActiveSafe(_tomorrow, !isWaiting && !days.empty());
    if (days.empty()) return;
    _reward->Init(days[std::size_t(std::max(_rewardsSubsystem->GetCurrentStreakDay(), 0))
                       % days.size()]);    // a streak begins anew after its last day
}

// ---- heroes
bool CanLevelUp(const heroes::Hero& hero) {
    if (!hero.definition || hero.isMaxLevel() || !hero.CurrentLevelFull()) return false;
    const auto breakthrough = hero.GetNextBreakthrough();
    return !breakthrough || breakthrough->first != hero.level + 1;
}

Task<> HeroReadyBadge::Start() {
    auto init = [this](const auto&...) { Init(); };
    _heroesSubsystem->OnHeroLevelUp.add(this, init);
    _heroesSubsystem->OnRunestonesApplied.add(this, init);
    _eventHub->OnProfileRefreshed.add(this, init);
    Init();
    co_return;
}

void HeroReadyBadge::Init() {
    SetActiveSafe(_badge, std::ranges::any_of(_heroesSubsystem->GetHeroes(), [](auto& it) { return CanLevelUp(*it); }));
}

}
