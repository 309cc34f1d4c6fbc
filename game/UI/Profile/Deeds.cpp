#include "game/UI/Profile/Deeds.h"

#include "engine/base/Culture.h"
#include "engine/base/Enums.h"
#include "game/Board/Entities/DisplayPawn.h"
#include "protocol/Faces.h"

namespace tindlewick::profile {

COMPONENT(Deeds, Component)

void Deeds::Show() {
    auto& profile = _profileSubsystem->profile();
    auto number = [](int value) { return culture().format(value, "N0"); };
    const auto best = std::max(profile.maxRank, profile.currentRank);
    if (auto appearance = _ranksConfig->GetAppearance(best)) {
        _bestRank->SetRef(appearance->name);
        _bestRankImage->setSprite(appearance->image);
    }
    _place->setText(profile.currentPlace > 0 ? "#" + number(profile.currentPlace) : _noPlaceText.GetValue());
    const int won = victories();
    _victories->setText(number(won > 0 ? won : profile.matchesPlayed));
    _matches->SetRef(won > 0 ? _winsText : _matchesText);
    _matches->SetSubstitution("{amount}", number(profile.matchesPlayed));

    auto& tower = _battleTowerSubsystem->Profile();
    auto* rank = _towerConfig->GetAppearance(tower ? tower->rank : wire::BattleTowerRank::Unranked);
    if (rank) _tower->SetRef(rank->name);
    ShowHero();
}

// Every step of their achievement counts them up to its own number; none once that isn't enough.
int Deeds::victories() const {
    int most = 0, counted = 0;
    for (auto category : ToList<achievements::AchievementCategory>())
        for (auto& step : _achievementsSubsystem->GetAchievements(category, achievements::AchievementGroup::MatchesWon))
            most = std::max(most, step.progress), counted = std::max(counted, step.maxRequired);
    return most < counted ? most : 0;
}

void Deeds::ShowHero() {
    auto& heroes = _heroesSubsystem->GetHeroes();
    auto powerOf = [this](const heroes::Hero& hero) {    // with what he wears, as everywhere else
        auto* pawn = _armorySubsystem->GetArmoryPawnByHeroId(hero.id, wire::ArmoryType::Ranked);
        return pawn ? _armorySubsystem->GetAncientPower(*pawn) : int(hero.GetAttributes().numbers().ancientPower);
    };
    auto best = std::ranges::max_element(heroes, {}, [&](auto& hero) {
        return std::tuple(hero->definition ? powerOf(*hero) : 0, hero->level, hero->exp);
    });
    const bool isThere = best != heroes.end() && (*best)->definition;
    SetActiveSafe(_hero, isThere);
    if (!isThere) return;
    auto& hero = **best;
    _portrait->setSprite(entities::portraitOf(hero.type, heroes::faceOf(hero.id), true));
    _heroName->setText(_heroesSubsystem->GetHeroName(hero));
    _heroLevel->SetSubstitution("{level}", std::to_string(hero.level));
    _heroPower->setText(culture().format(powerOf(hero), "N0"));
}

}
