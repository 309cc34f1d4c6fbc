#pragma once

#include "game/Core/Appearances/Appearances.h"
#include "game/Core/Communication/ConfigSubsystem.h"
#include "game/Tutorial/Lesson.h"

namespace tindlewick::tutorial {

using actions::ActionPtr;

/// Two turns of the player with one of the opponent between them, by script; where several heroes or squares do, the
/// player chooses. Around the centre point C, seen from him, each side's figures end up here:
///
///     first turn      knight left of C, mage before it, archer to the mage's right; somebody else comes nearer
///     opponent        knight on C, cleric behind him, archer where he reaches the player's knight
///     second turn     knight and second archer, in any order, and the mage fell the one on C; whoever can takes
///                     it; the cleric heals the mage or the knight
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

    // ---- what the player does. A pawn that is gone, or not chosen, is skipped.
    Task<> SelectPawn(Ref<Pawn> pawn, std::optional<Speech> speech = {});    ///< else what is said of its class
    Task<> PlanAction(Ref<Pawn> pawn, ActionPtr action, std::optional<Speech> speech = {});
    Task<> ExecAction(Ref<Pawn> pawn, ActionPtr action, bool deselectAfter, std::optional<Speech> speech = {});
    /// One of them, whom the player likes; the hand proposes the first.
    Task<Ref<Pawn>> SelectOneOf(std::vector<Ref<Pawn>> pawns, Speech speech);
    /// By one of these ways: to where the player likes. The hand proposes the end of the first.
    Task<std::shared_ptr<actions::MoveAction>> PlanMove(Ref<Pawn> pawn, std::vector<board::Path> ways, Speech speech);
    Task<> MoveTo(Ref<Pawn> pawn, std::vector<board::Path> ways, bool deselectAfter, std::optional<Speech> speech = {});
    Task<> MoveTo(Ref<Pawn> pawn, board::Path way, bool deselectAfter, std::optional<Speech> speech = {}) {
        return MoveTo(pawn, std::vector{std::move(way)}, deselectAfter, std::move(speech));
    }
    Task<> SelectSkill(Ref<Pawn> pawn, wire::SkillType skill);
    Task<> HealEither(Ref<Pawn> one, Ref<Pawn> other);
    void select(Pawn& pawn);
    void deselect();
    void plan(Pawn& pawn, ActionPtr action);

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
    std::vector<board::Path> waysBeside(const Pawn& knight) const;     ///< C
    std::vector<board::Path> waysBehind(const Pawn& archer) const;     ///< the first line, from where he can take C
    std::vector<board::Path> waysForward(const Pawn& pawn) const;      ///< whoever it is
    std::vector<board::Path> waysToShoot(const Pawn& archer) const;    ///< at whoever stands on C
    std::vector<Ref<Pawn>> captors() const;                            ///< who can still take C, archers first
    /// A blow that takes the same from everybody: half of all points but twenty.
    wire::Attack scriptedBlow(Guid attacker, const match::ServerPawn& target) const;
    static void foretell(Ref<Pawn> target);    ///< what that takes
    static int scriptedDamage(int maxHitpoints) { return int(float(maxHitpoints) * 0.5f) - 20; }
    wire::ExecSkillResponse stunShot(Guid executor, BoardCoordinates target, wire::SkillType skill);

    Asset<appearances::SkillsConfig> _skillsConfig;
    Asset<config::ConfigSubsystem> _configSubsystem;
    FIELDS(_skillsConfig, _configSubsystem)

    Ref<entities::Ghost> _ghost;    // at the end of a planned move
};

}
