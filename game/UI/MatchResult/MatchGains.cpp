#include "game/UI/MatchResult/MatchGains.h"

namespace tindlewick::results {

COMPONENT(MatchGains, Component)

void MatchGains::add(kit::Arrival& gain, bool isThere) {
    if (gain.object().isActiveSelf() == isThere) return;    // it has landed already, or is on its way
    gain.object().setActive(isThere);
    if (isThere) gain.Arrive(_delay + _gap * float(_shown++));
}

void MatchGains::Show(const wire::PlayerMatchResult& own) {
    BigInteger coins;
    BigInteger::parse(own.tokenIncrease, coins);
    int experience = 0;
    for (auto& change : own.heroXPChange) experience += int(change.xp);
    auto plus = [](int amount) { return "+" + culture().format(amount, "N0"); };
    _coinAmount->SetText(coins);
    _coinAmount->TextComponent().setText("+" + _coinAmount->TextComponent().text());
    _seasonAmount->setText(plus(own.seasonPassXP));
    _experienceAmount->setText(plus(experience));
    add(*_coins, coins > BigInteger());
    add(*_season, own.seasonPassXP > 0);
    add(*_experience, experience > 0);
    add(*_find, own.lootDrop.has_value());
}

}
