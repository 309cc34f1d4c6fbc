#pragma once

#include "rules/HitService.h"

namespace tindlewick::rules {

/// The rules of one class skill. It holds nothing of a match, so one of each serves all matches.
class ISkill {
public:
    explicit ISkill(SkillType type) : _type(type) {}
    virtual ~ISkill() = default;
    SkillType type() const { return _type; }

    wire::SkillState CreateInitialState(const Rules& rules) const;
    std::optional<Error> Validate(const Rules& rules, MatchState& state, const wire::ExecSkillRequest& request) const;
    /// After a Validate that had nothing to say.
    wire::ExecSkillResponse Exec(const Rules& rules, MatchState& state, const wire::ExecSkillRequest& request) const;
    /// What it would do, on a state to throw away. No checks; none for a skill that hurts and heals nobody.
    virtual std::optional<wire::Attack> Preview(const Rules&, MatchState&, PawnState& /*attacker*/,
                                                const Target&) const {
        return {};
    }
    /// Counts the cooldown down at the changes of turn that matter for it.
    void Tick(bool start, const MatchState& state, wire::SkillState& skill, const PawnState& owner) const;

protected:
    /// One use of the skill, which it fills in.
    struct Use {
        const Rules& rules;
        MatchState& state;
        PawnState& executor;
        BoardCoordinates square;
        wire::ExecSkillResponse& response;
        std::vector<const PawnState*> shown{};    ///< whose status effects the answer tells
        bool spent = true;                        ///< the executor can do nothing more this turn
    };
    virtual std::optional<Error> refuse(MatchState& state, const PawnState& executor,
                                        BoardCoordinates square) const = 0;
    virtual void use(Use& use) const = 0;

    void applyEffects(const Rules& rules, PawnState& pawn) const;
    float factor(const Rules& rules, const std::string& key) const;
    /// Never critical and without dice.
    wire::Hit damage(const Rules& rules, const PawnState& executor, const PawnState& target, float factor) const;

private:
    SkillType _type;
};

/// One that is aimed at an opponent or an obstacle within its reach.
class AimedSkill : public ISkill {
public:
    AimedSkill(SkillType type, std::string_view verb) : ISkill(type), _verb(verb) {}

protected:
    std::optional<Error> refuse(MatchState& state, const PawnState& executor, BoardCoordinates square) const override;

private:
    std::string_view _verb;
};

/// … and strikes that one alone.
class StrikeSkill : public AimedSkill {
public:
    StrikeSkill(SkillType type, std::string_view verb, bool hasEffects)
        : AimedSkill(type, verb), _hasEffects(hasEffects) {}
    std::optional<wire::Attack> Preview(const Rules& rules, MatchState& state, PawnState& attacker,
                                        const Target& target) const override;

protected:
    void use(Use& use) const override;

private:
    bool _hasEffects;
};

/// How long the skills of a pawn rest, as players are told: the turn in which one was used ends too, but doesn't count.
std::vector<wire::SkillState> toldSkills(const PawnState& pawn, Player onTurn);

struct SkillsService {
    const Rules& rules;

    static const ISkill* find(SkillType type);
    std::vector<wire::SkillState> CreateInitialStates(std::span<const SkillType> skills) const;
};

}
