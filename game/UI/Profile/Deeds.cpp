/*
 * Fills a profile page with the player's record. Show reads the subsystems and hides entries that
 * have nothing to tell by switching off the object two levels above their text; then it hands over
 * to ShowHeroes, which ranks the heroes and fills the places there are. The page doesn't follow
 * changes by itself, so Show has to be called again when the figures change.
 */
#include "game/UI/Profile/Deeds.h"

#include "engine/base/Culture.h"
#include "engine/base/Enums.h"

namespace tindlewick::profile {

COMPONENT(Deeds, Component)

void Deeds::Show() {
    auto& profile = _profileSubsystem->profile();
    auto number = [](int value) { return culture().format(value, "N0"); };
    const bool wasHigher = profile.maxRank > profile.currentRank;    // else his page says it at its head
    SetActiveSafe(_bestRank->object().parent()->parent(), wasHigher);
    // Without an appearance for the rank, name and picture stay as they were.
    if (auto appearance = _ranksConfig->GetAppearance(profile.maxRank)) {
        _bestRank->SetRef(appearance->name);
        _bestRankImage->setSprite(appearance->image);
    }
    _place->setText("#" + number(profile.currentPlace));
    SetActiveSafe(_place->object().parent()->parent(), profile.currentPlace > 0);
    const int won = counted(achievements::AchievementGroup::MatchesWon);
    // counted gives 0 both for no wins and for more than it can tell; either way the number of
    // matches played stands in.
    _victories->setText(number(won > 0 ? won : profile.matchesPlayed));
    _matches->SetRef(won > 0 ? _winsText : _matchesText);
    _matches->SetSubstitution("{amount}", number(profile.matchesPlayed));

    auto tell = [&](Text& text, int amount) {
        text.setText(number(amount));
        SetActiveSafe(text.object().parent()->parent(), amount > 0);
    };
    tell(*_felled, counted(achievements::AchievementGroup::PawnsKilled));
    tell(*_achieved, achieved());

    auto& tower = _battleTowerSubsystem->Profile();
    // A missing tower profile is treated like Unranked, which hides the entry.
    const auto floor = tower ? tower->rank : wire::BattleTowerRank::Unranked;
    const bool isInTower = floor != wire::BattleTowerRank::Unranked;
    SetActiveSafe(_tower->object().parent()->parent(), isInTower);
    // Has to come after tell, which may have switched this entry on.
    if (wasHigher && isInTower) SetActiveSafe(_achieved->object().parent()->parent(), false);    // three have room
    if (auto* rank = _towerConfig->GetAppearance(floor)) {
        _tower->SetRef(rank->name);
        _towerPlace->SetSubstitution("{place}", number(tower ? tower->position : 0));
        _towerPlace->Translate();
        _towerImage->setSprite(rank->image);
    }
    ShowHeroes();
}

// Every step of an achievement counts up to its own number; none tells the sum once that isn't enough.
int Deeds::counted(achievements::AchievementGroup deed) const {
    // With steps of 10, 50 and 100 that stop at their own number, 70 wins make most 70 and needed
    // 100, so the answer is 70; at 100 both are equal and the answer is 0.
    int most = 0, needed = 0;
    for (auto category : ToList<achievements::AchievementCategory>())
        for (auto& step : _achievementsSubsystem->GetAchievements(category, deed))
            most = std::max(most, step.progress), needed = std::max(needed, step.maxRequired);
    return most < needed ? most : 0;
}

int Deeds::achieved() const {
    int amount = 0;
    // Steps whose reward can be claimed count like those already claimed.
    for (auto category : ToList<achievements::AchievementCategory>())
        amount += int(std::ranges::count_if(_achievementsSubsystem->GetAchievementsByCategory(category),
                                            [](auto& one) { return one.isClaimed() || one.isClaimable(); }));
    return amount;
}

void Deeds::ShowHeroes() {
    struct Champion {
        std::shared_ptr<heroes::Hero> hero;
        // Null for a hero without a Ranked pawn; his power then comes from his own attributes.
        const wire::ArmoryPawn* pawn;    // with what he wears, as everywhere else
        int power;
    };
    std::vector<Champion> champions;
    for (auto& hero : _heroesSubsystem->GetHeroes()) {
        if (!hero->definition) continue;
        auto* pawn = _armorySubsystem->GetArmoryPawnByHeroId(hero->id, wire::ArmoryType::Ranked);
        champions.push_back(
            {hero, pawn,
             pawn ? _armorySubsystem->GetAncientPower(*pawn) : int(hero->GetAttributes().numbers().ancientPower)});
    }
    // Strongest first; level and then exp settle equal power, so 500 at level 9 stands before 500
    // at level 7. Full ties keep the order in which the heroes came.
    std::ranges::stable_sort(champions, std::greater(),
                             [](auto& one) { return std::tuple(one.power, one.hero->level, one.hero->exp); });
    SetActiveSafe(_hall, !champions.empty());
    for (std::size_t i = 0; i < _heroes.size(); ++i) {
        // Places beyond the number of heroes are hidden, and heroes beyond the number of places
        // are left out.
        SetActiveSafe(&_heroes[i]->object(), i < champions.size());
        if (i >= champions.size()) continue;
        auto& [hero, pawn, power] = champions[i];
        _heroes[i]->Init({.hero = *hero,
                          .armoryPawn = pawn ? std::optional(*pawn) : std::nullopt,
                          .settings = cards::HeroDisplaySettings{.showLevelUp = false}});
    }
}

}
