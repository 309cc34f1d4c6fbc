#pragma once

#include "game/Core/Match/Match.h"
#include "rules/MatchEnd.h"

namespace tindlewick::match {

/// A new player's first match. During the lessons it answers its own requests, a moment later and as a backend would,
/// with whatever the script puts in the place of a fight. For the free match after them a communicator is attached:
/// from then on the rules engine answers.
class TutorialMatch : public Match {
public:
    TutorialMatch(Profiles profiles, MatchFactory& tools);

    bool Skipped() const { return _skipped; }
    void SetSkipped(bool value) { _skipped |= value; }    ///< once and for all
    void SetAIActive(bool active) { setType(active ? MatchType::AI : MatchType::Tutorial); }

    /// In place of what a turn of the fight has everywhere else; the turns after the last one have that again.
    Map<Player, std::vector<std::int32_t>> StaminaOfTurns;

    // The answers of the script. An attack and a heal have a plain one without it, a skill has none.
    std::function<wire::AttackResponse(Guid attacker, Guid target)> CustomAttackResponseBuilder;
    std::function<wire::AttackResponse(Guid healer, Guid target)> CustomHealResponseBuilder;
    std::function<wire::ExecSkillResponse(Guid executor, BoardCoordinates target, wire::SkillType skill)>
        CustomExecSkillResponseBuilder;

    std::chrono::milliseconds Duration() const;                        ///< since it was made
    std::vector<wire::MatchAction> GetActions(Player player) const;    ///< what counts for its score

    void Start() override;
    void Pause();
    void Resume();
    Task<> End(wire::MatchResultResponse result, bool force) override;
    void Dispose() override;

    Task<> Pick(std::vector<Guid> ids) override;
    Task<> Unpick(Guid id) override;
    Task<> PlaceGhosts(Map<Guid, BoardCoordinates> placements) override;
    Task<> RemoveGhost(Guid id) override;
    Task<> Move(Guid mover, board::Path path) override;
    Task<> Attack(Guid attacker, Guid target, wire::TargetType targetType) override;
    Task<> Heal(Guid healer, Guid target) override;
    Task<> ExecSkill(Guid executor, BoardCoordinates target, wire::SkillType skill) override;
    Task<> EndTurn() override;

private:
    void Foresee(const actions::Action& action);    ///< the board shows it before it is done
    void LocalPick(const std::vector<Guid>& ids);
    void LocalUnpick(Guid id);
    void LocalPlaceGhost(const Map<Guid, BoardCoordinates>& placements);
    void LocalMove(Guid mover, const board::Path& path);
    wire::AttackResponse LocalAttack(Guid attacker, Guid target) const;
    wire::AttackResponse LocalHeal(Guid healer, Guid target) const;
    Task<> LocalEndTurn();
    int staminaFor(Player player) const;    ///< in the next turn of its side
    std::vector<wire::TurnChangeAction> ComputeTurnChangeActions();

    template <class R> Task<> Answer(void (Match::*entry)(const R&), R response);
    const wire::GetGameplayConfigurationResponse& gameplay() const;
    const wire::GameplayPawn* armoryPawn(Player side, const Guid& id);
    std::vector<wire::PickingSlot> slotsOf(Player side) { return state().GetPickingSlots(side); }
    void HandleCommandPlanned(Ref<commands::ICommand> command);

    bool _skipped = false;
    rules::MatchCourse _course;    // of which only what scores is asked
    std::vector<wire::GameplayPawn> _commanders;
    Map<Player, int> _turns;    // of the playing phase
    UtcTime _startTime;
};

}
