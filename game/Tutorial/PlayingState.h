#pragma once

#include "game/Core/Appearances/Appearances.h"
#include "game/Core/Communication/ConfigSubsystem.h"
#include "game/Tutorial/Lesson.h"

namespace tindlewick::tutorial {

using actions::ActionPtr;

/// Two turns of the player with one of the opponent between them, by script; where several heroes, squares or orders
/// do, the player chooses. Around the centre point C, seen from him, each side's figures end up here:
///
///     first turn      knight left of C, mage before it, archer to the mage's right, whoever goes first; somebody else
///                     comes nearer, or the turn ends early
///     opponent        knight on C, cleric behind him, archer where he reaches whom the knight didn't strike
///     second turn     knight, archer and mage fell the one on C, in any order; whoever can takes it; a cleric heals
///     the
///                     mage or the knight. The rest of the turn is the player's own, and the free match begins in it.
class PlayingState : public Lesson {
public:
    TutorialStateId GetId() const override { return TutorialStateId::Playing; }
    void Leave(State* next) override;

private:
    Task<> Teach() override;
    TutorialStateId Next() const override { return TutorialStateId::Match; }

    Task<> FirstPlayerTurn();
    Task<> FirstOpponentTurn();
    Task<> SecondPlayerTurn();
    Task<> SpendRest(std::vector<Ref<Pawn>> arrived);    ///< on somebody who hasn't come yet
    Task<> StrikeWith(Ref<Pawn> knight, Ref<Pawn> target);
    Task<> ShootWith(Ref<Pawn> archer, Ref<Pawn> target);
    Task<> BeamWith(Ref<Pawn> mage);
    Task<> HealWith(Ref<Pawn> cleric, std::vector<Ref<Pawn>> wounded);

    // ---- what the player does. A pawn that is gone, or not chosen, is skipped.
    /// He chooses one of them, the hand proposes the first, and does with him what `act` asks for. Until he has
    /// confirmed that, he may take another. None when he ends his turn instead, where he may.
    Task<Ref<Pawn>> LetOneOf(std::vector<Ref<Pawn>> pawns, Speech speech, std::function<Task<>(Ref<Pawn>)> act,
                             bool orEndTurn = false);
    /// One of these actions, which differ in their squares; the hand proposes the first. Until he has confirmed it, he
    /// may take another.
    Task<> Act(Ref<Pawn> pawn, std::vector<ActionPtr> actions, bool deselectAfter, Speech plan, Speech exec);
    Task<> MoveTo(Ref<Pawn> pawn, std::vector<board::Path> ways, bool deselectAfter, Speech plan);
    Task<BoardCoordinates> Choose(std::vector<BoardCoordinates> squares, Speech speech);
    /// Until the planned action is confirmed, or another of these squares was chosen.
    Task<BoardCoordinates> Confirm(ActionPtr action, std::vector<BoardCoordinates> squares, Speech speech);
    Task<> SelectSkill(Ref<Pawn> pawn, wire::SkillType skill);
    void select(Pawn& pawn);
    void deselect();
    void plan(Pawn& pawn, ActionPtr action);
    void clearPlan();

    // ---- what is explained
    Task<> ShowStamina(Speech speech, bool keepsDark);
    Task<> ShowCommanderHit(wire::Player player, Task<> turnEnds, Speech speech);

    // ---- what the opponent does
    Task<> OpponentMoves(Ref<Pawn> pawn, board::Path path);
    Task<> OpponentAttacks(Ref<Pawn> pawn, Ref<Pawn> target);
    Task<> WaitForCommand(Task<> request, std::function<bool(const commands::ICommand&)> isMeant);

    // ---- whom and where
    Ref<Pawn> nearest(wire::Player player, PawnType type, std::size_t index = 0) const;
    BoardCoordinates centre() const {
        return _boardQueryService->FindCapturePointCoordinates(CapturePointLocation::Center);
    }
    board::Path wayTo(const Pawn& pawn, BoardCoordinates end) const;
    /// To those that he reaches in this turn.
    std::vector<board::Path> waysTo(const Pawn& pawn, const std::vector<BoardCoordinates>& squares) const;
    std::vector<board::Path> waysToPost(const Pawn& pawn) const;       ///< beside C, each class to its own squares
    std::vector<board::Path> waysForward(const Pawn& pawn) const;      ///< whoever it is
    std::vector<board::Path> waysToShoot(const Pawn& archer) const;    ///< at whoever stands on C
    std::vector<board::Path> waysToHeal(const Pawn& cleric, const std::vector<Ref<Pawn>>& wounded) const;
    std::size_t stepsToFlame(const Pawn& pawn) const;    ///< also while somebody stands there
    std::vector<Ref<Pawn>> shooters() const;             ///< each of them leaves somebody who can take C
    std::vector<Ref<Pawn>> captors() const;              ///< who can still take C, archers first
    /// A blow that takes the same from everybody: half of all points but twenty.
    wire::Attack scriptedBlow(Guid attacker, const match::ServerPawn& target) const;
    static void foretell(Ref<Pawn> target, Scope& aiming);    ///< what that takes
    static int scriptedDamage(int maxHitpoints) { return int(float(maxHitpoints) * 0.5f) - 20; }
    wire::ExecSkillResponse stunShot(Guid executor, BoardCoordinates target, wire::SkillType skill);

    Asset<appearances::SkillsConfig> _skillsConfig;
    Asset<config::ConfigSubsystem> _configSubsystem;
    FIELDS(_skillsConfig, _configSubsystem)

    /// The player has chosen somebody else, or ended his turn.
    struct Instead {
        std::optional<BoardCoordinates> pawn;
    };
    std::vector<BoardCoordinates> _others;    // whom he may choose instead
    std::function<bool()> _hasEndedTurn;      // where he may

    Ref<entities::Ghost> _ghost;    // at the end of a planned move
};

}
