#pragma once

#include "engine/scene/Library.h"
#include "game/Core/Match/LocalMatchArmory.h"
#include "game/Core/Match/Match.h"

// An ability is tried without a server: a case tells who stands where and what the match would answer.
namespace tindlewick::bench {

using board::BoardCoordinates;

/// "6 8": row and column.
struct Square {
    BoardCoordinates at = BoardCoordinates::Invalid;
    static bool parse(std::string_view text, Square& square);
    void print(std::string& out) const;
    bool IsValid() const { return at != BoardCoordinates::Invalid; }
};

/// Somebody who takes part, with what holds him and for how many turns. He has 600 hitpoints and wears nothing, unless
/// an entry of an armory says what he is like.
struct PawnDefinition {
    wire::PawnType type{};
    wire::Player player = wire::Player::A;
    Square at;
    std::optional<int> startHitpoints;    ///< fewer than he has
    Map<wire::StatusEffectType, int> statusEffects;
    std::optional<match::LocalMatchArmory::Pawn> definition;
    FIELDS(type, player, at, startHitpoints, statusEffects, definition)

    wire::GameplayPawn ToGameplayPawn() const;
};

/// One hit of the answer. What it leaves its target is worked out.
struct HitDefinition {
    struct Effect {
        wire::HitEffectType type{};
        wire::HitEffectSourceType sourceType{};
        Square target;    ///< of another than the hit's own
        int value = 0;
        std::optional<wire::StatusEffectType> statusEffect;
        std::optional<items::Attribute> attribute;
        FIELDS(type, sourceType, target, value, statusEffect, attribute)
    };
    Square target;
    wire::HitType type = wire::HitType::Hit;
    bool critical = false;
    std::vector<Effect> effects;
    FIELDS(target, type, critical, effects)
};

ENUM(CaseAction, std::int32_t, Skill = 0, Attack, Move, SelfHeal, PassiveHit, CommanderHit)

class AbilityCase : public DataAsset {
public:
    /// What doesn't fit together, a sentence each.
    std::vector<std::string> Validate() const;
    /// The match that it begins in. Mirrored: the opponent acts, from the other end of the board.
    match::MatchContext ToContext(bool isMirrored) const;
    void Play(match::Match& match) const;    ///< the answer comes
    bool isMirrored() const { return _isMirrored; }
    std::pair<BoardCoordinates, BoardCoordinates> reach() const;    ///< from who acts to whom it means, as it was made

private:
    struct Found {
        Guid id;
        wire::TargetType type{};
        int hitpoints = 0;
    };
    wire::PawnType executorType() const;
    BoardCoordinates placeOf(Square square) const;
    Found find(match::Match& match, Square square) const;
    std::vector<wire::Hit> BuildHits(match::Match& match) const;
    wire::StatusEffects BuildStatusEffects(match::Match& match) const;

    CaseAction _action{};
    wire::SkillType _skill = wire::SkillType::None;
    std::string _layout = "Meadow";
    PawnDefinition _executor;
    std::vector<PawnDefinition> _targets;
    bool _hasPawnTargets = true;    // or it hits obstacles
    Square _target;                 // that is aimed at; none: where the first target stands
    std::vector<HitDefinition> _hits;
    struct Held {
        Square at;
        Map<wire::StatusEffectType, int> effects;
        FIELDS(at, effects)
    };
    std::vector<Held> _statusEffects;    // that the answer leaves them
    std::vector<Square> _path;           // that it walks, or where a skill takes it
    int _heal = 0;
    FIELDS(_action, _skill, _layout, _executor, _targets, _hasPawnTargets, _target, _hits, _statusEffects, _path, _heal)

    mutable bool _isMirrored = false;
};

}
