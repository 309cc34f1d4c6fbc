/*
 * Fills in the gains of a match and lets them arrive one after another. Show sets the amounts and
 * Honour the hero with the deed worth naming; both hand over to add, which spaces the arrivals by
 * the shared counter _shown. When Show runs again the amounts are refreshed, but what is already
 * there doesn't arrive twice.
 */
#include "game/UI/MatchResult/MatchGains.h"

#include "game/Board/Entities/Pawn.h"

namespace tindlewick::results {

COMPONENT(MatchGains, Component)

void MatchGains::add(kit::Arrival& gain, bool isThere) {
    if (gain.object().isActiveSelf() == isThere) return;    // it has landed already, or is on its way
    gain.object().setActive(isThere);
    if (isThere) gain.object().parent()->setActive(true);    // no empty plate
    // By default the first waits 1.1 seconds and the third 1.1 + 2 * 0.28 = 1.66. A gain that is
    // left out takes no turn.
    if (isThere) gain.Arrive(_delay + _gap * float(_shown++));
}

void MatchGains::Show(const wire::PlayerMatchResult& own) {
    BigInteger coins;
    BigInteger::parse(own.tokenIncrease, coins);
    int experience = 0;
    for (auto& change : own.heroXPChange) experience += int(change.xp);
    auto plus = [](int amount) { return "+" + culture().format(amount, "N0"); };
    _coinAmount->SetText(coins);
    // Puts the plus before the text that SetText has just written, so it has to come after it.
    _coinAmount->TextComponent().setText("+" + _coinAmount->TextComponent().text());
    _seasonAmount->setText(plus(own.seasonPassXP));
    _experienceAmount->setText(plus(experience));
    add(*_coins, coins > BigInteger());
    add(*_season, own.seasonPassXP > 0);
    add(*_experience, experience > 0);
}

void MatchGains::Honour(const wire::GameplayPawn& hero, const match::PawnDeeds::Deed& deed) {
    _heroPicture->setSprite(entities::portraitOf(hero, true));
    _heroName->setText(hero.name);
    const bool hasFelled = deed.felled > 0 && deed.fought() >= deed.helped(), hasHealed = deed.healed > deed.damage;
    // The same order of choice as for the text below, so number and words match: 300 healed
    // against 200 damage, with none felled, shows 300 as healing.
    const int amount = hasFelled ? deed.felled : hasHealed ? deed.healed : deed.damage;
    _heroDeed->SetSubstitution("{amount}", culture().format(amount, "N0"));
    _heroDeed->SetRef(hasFelled ? _felled : hasHealed ? _healed : _struck);
    add(*_hero, true);
}

}
