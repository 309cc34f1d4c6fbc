/*
 * Moves attribute numbers between match records and the rules' AttributeNumbers, sums up healing
 * from hits, and packs turn change actions for travel. An action made by From holds both its data
 * and the JSON text; a received one has just the text until ReadPayload parses it by type. The
 * match result's questions are answered from its own fields.
 */
#include "engine/base/Json.h"
#include "protocol/MatchResponses.h"

namespace tindlewick::wire {

// The records' own names for what every holder of attributes has.
template <class Record, class Critical, class Numbers, class Copy>
static void eachNumber(Record& record, Critical& critical, Numbers& numbers, Copy copy) {
    // The record's field comes first and the shared number second, so the copy passed in decides
    // the direction. Critical is passed apart because the records name it differently. Evasion
    // isn't among these, and callers handle it themselves.
    copy(record.ancientPower, numbers.ancientPower);
    copy(record.hitpoints, numbers.hitpoints);
    copy(record.attack, numbers.attack);
    copy(record.defense, numbers.defense);
    copy(record.selfHeal, numbers.selfHeal);
    copy(record.lifesteal, numbers.lifeSteal);
    copy(record.accuracy, numbers.accuracy);
    copy(critical, numbers.critical);
}
static constexpr auto take = [](auto& own, auto& given) { own = given; };

void MatchItem::set(const items::AttributeNumbers& numbers) { eachNumber(*this, crit, numbers, take); }
items::AttributeNumbers MatchItem::numbers() const {
    // Evasion is read here although set leaves it untouched, so it keeps whatever the record held
    // before.
    items::AttributeNumbers numbers{.evasion = evasion};
    eachNumber(*this, crit, numbers, [](auto& own, auto& told) { told = own; });
    return numbers;
}

void GameplayPawn::set(const items::AttributeNumbers& numbers) {
    eachNumber(*this, critical, numbers, take);
    evasion = numbers.evasion;
    // Must follow the copying, as it takes the new hitpoints.
    maxHitpoints = hitpoints;
}

GameplayPawn GameplayPawn::WithCoordinates(BoardCoordinates value) const {
    auto copy = *this;
    copy.coordinates = value;
    return copy;
}

std::optional<Healing> Healing::From(const Hit& hit, HitEffectSourceType sourceType) {
    std::optional<Healing> healing;
    for (auto& effect : hit.effects) {
        if (effect.type != HitEffectType::Heal || effect.value <= 0 || effect.sourceType != sourceType) continue;
        // The first effect that counts creates the result, so a hit without one gives none. Two
        // heals of 5 that leave 20 and 25 hitpoints become one of 10 at 25.
        if (!healing) healing = Healing{hit.target, effect.hitpoints, 0, hit.critical};
        healing->heal += effect.value;
        healing->hitpoints = std::max(healing->hitpoints, effect.hitpoints);
    }
    return healing;
}

std::optional<Healing> Healing::Lifesteal(const Hit& hit) {
    // Takes the first match without summing, even with a value of 0, and the target from the
    // effect instead of the hit.
    for (auto& effect : hit.effects)
        if (effect.type == HitEffectType::Heal && effect.sourceType == HitEffectSourceType::Attribute
            && effect.attribute == items::Attribute::Lifesteal)
            return Healing{effect.target, effect.hitpoints, effect.value, false};
    return {};
}

TurnChangeAction TurnChangeAction::From(bool start, Data data) {
    // Indexed by the variant's alternative, so the order must follow that of Data: index 0, no
    // payload, means StaminaIncrease, and index 3 PassiveHit.
    static constexpr TurnChangeActionType types[] = {
        TurnChangeActionType::StaminaIncrease, TurnChangeActionType::SelfHeal, TurnChangeActionType::PointCapture,
        TurnChangeActionType::PassiveHit, TurnChangeActionType::CommanderHit};
    TurnChangeAction action{start, types[data.index()], {}, std::move(data)};
    std::visit(
        [&](auto& payload) {
            if constexpr (!std::is_same_v<decltype(payload), std::monostate&>) action.payload = toJson(payload);
        },
        action.data);
    return action;
}

void TurnChangeAction::ReadPayload() {
    switch (type) {
    case TurnChangeActionType::SelfHeal: data = fromJson<SelfHealPayload>(payload); break;
    case TurnChangeActionType::PointCapture: data = fromJson<PointCapturePayload>(payload); break;
    case TurnChangeActionType::PassiveHit: data = fromJson<PassiveHitPayload>(payload); break;
    case TurnChangeActionType::CommanderHit: data = fromJson<CommanderHitPayload>(payload); break;
    // Clears what an earlier reading left. The payload text is ignored for these types.
    default: data = {};
    }
}

bool MatchResultResponse::hasPlayerResults() const {
    return std::any_of(playerResults.begin(), playerResults.end(), [](auto& result) {
        BigInteger tokens;
        // One result with a readable amount of 0 or more is enough; "-1", an unreadable text or an
        // empty list doesn't count.
        return BigInteger::parse(result.tokenIncrease, tokens) && tokens >= 0;
    });
}

MatchResultType MatchResultResponse::GetMatchResultType(Player playingPlayer, Player opponent) const {
    if (winningPlayer == playingPlayer) return MatchResultType::Win;
    // A winner that is neither of the two given players makes a draw.
    return winningPlayer == opponent ? MatchResultType::Lose : MatchResultType::Draw;
}

}
