#pragma once

#include "game/Board/Entities/Attributes.h"
#include "game/Board/Entities/Conditions.h"
#include "game/Board/Entities/Navigator.h"
#include "game/Board/Entities/Parts.h"
#include "game/Core/Communication/ConfigSubsystem.h"

namespace tindlewick {
class SkinnedRenderer;
}
namespace tindlewick::animations {
class Movable;
}
namespace tindlewick::board {
class Board;
}

namespace tindlewick::entities {

class ActionFeedback;
class Commander;
class Equipment;
class Ghost;
class Locations;
class PawnOverheadController;
class PlayerIndicator;

/// Which of the people of its class a pawn is: the figure's look, and the number of its portrait.
int lookOf(const wire::GameplayPawn& pawn);
std::string portraitOf(const wire::GameplayPawn& pawn, bool isOwn);

/// One pawn of the running match on the board. What it may do is asked here, with the thresholds of the match; what
/// happens to it comes from the commands and abilities that play the match's answers.
class Pawn : public Component {
public:
    Pawn& Setup(board::Tile* tile, std::optional<wire::GameplayPawn> pawn, bool isGhost);

    // ---- who it is
    const std::optional<wire::GameplayPawn>& ref() const { return _ref; }    ///< as the match told it
    const Guid& id() const { return _id; }
    const std::string& name() const { return _name; }
    wire::Player player() const { return _player; }
    wire::PawnType type() const { return _type; }
    bool isGhost() const { return _isGhost; }
    bool isPlayerOwned() const;
    bool isOpponentOwned() const;
    board::Tile* tile() const { return navigator().tile(); }
    BoardCoordinates coordinates() const;               ///< Invalid off the board
    bool hasSomebodyAt(int right, int behind) const;    ///< so many squares off, as the camera sees it
    /// A text over its head would lie on him.
    bool hasSomebodyBehind() const { return hasSomebodyAt(0, 1) || hasSomebodyAt(0, 2); }
    bool isBesideSomebody() const { return hasSomebodyAt(-1, 0) || hasSomebodyAt(1, 0); }
    /// Numbers are wider than a square: of two neighbours, one has his higher.
    bool isHigherThanNeighbours() const;
    std::shared_ptr<const match::ServerPawn> server() const;    ///< its twin in the mirror, if it still lives there
    std::string portrait() const;

    // ---- what it can do now
    bool inactive() const { return _inactive || statusEffects().inactive(); }
    bool hasActed() const { return _inactive; }    ///< and rests until its side has the next turn
    void setInactive(bool inactive);
    Event<> OnInactiveShown;    ///< once the blow has been seen
    bool canPerformAction() const;
    bool canMove() const;
    bool canAttack() const;
    bool canHeal() const;
    bool canAttackAndHasTargets() const { return canAttack() && !GetTargetablesFor(ActionType::Attack).empty(); }
    bool canHealAndHasTargets() const { return canHeal() && !GetTargetablesFor(ActionType::Heal).empty(); }
    /// Skills aside: some can always be used.
    bool canStillAct() const {
        return !commander() && !inactive() && (canMove() || canAttackAndHasTargets() || canHealAndHasTargets());
    }
    bool CanExecSKill(wire::SkillType type) const;
    bool canDoMoreThanWalk() const;    ///< whether or not somebody is in reach
    bool isMoving() const;
    bool isExecutingAction() const;
    Coordinates GetTargetablesFor(ActionType type) const;    ///< the squares of those within reach

    // ---- choosing and aiming: one pawn of the board each
    void Select();
    void Deselect();
    Task<> Target();
    void Untarget();
    bool selected() const { return selectable().selected(); }
    bool targeted() const { return targetable().targeted(); }
    wire::SkillType selectedSkill() const { return _selectedSkill; }
    const actions::ActionPtr& plannedAction() const { return _plannedAction; }
    const actions::ActionPtr& executingAction() const { return _executingAction; }

    // ---- its place
    void Reposition(board::Tile* tile);    ///< at once
    void SetNavigation(bool value);
    Ghost* CreateGhost();                                                     ///< as it is, off the board
    Ghost* CreateGhost(const wire::GameplayPawn& pawn, board::Tile* tile);    ///< placed there
    Ghost* CreateGhost(board::Tile* tile);                                    ///< where a plan would leave it

    // ---- what a planned action would do to it
    int estimatedIncomingDamage() const;
    int estimatedIncomingHeal() const;
    /// In place of what the match foretells, while they are set: a lesson knows what its script will do.
    std::function<int(const Attributes&)> EstimatedIncomingDamageCalculator, EstimatedIncomingHealCalculator;

    // ---- its parts, which stand beside it
    Attributes& attributes() const { return *_attributes; }
    Navigator& navigator() const { return *_navigator; }
    StatusEffects& statusEffects() const { return *_statusEffects; }
    Skills& skills() const { return *_skills; }
    Selectable& selectable() const { return *_selectable; }
    Targetable& targetable() const { return *_targetable; }
    Damageable& damageable() const { return *_damageable; }
    Healable& healable() const { return *_healable; }
    Killable& killable() const { return *_killable; }
    Locations& locations() const { return *_locations; }
    // Absent on some: on ghosts, commanders, display pawns.
    Equipment* equipment() const { return _equipment.get(); }
    Commander* commander() const { return _commander.get(); }
    ActionFeedback* feedback() const { return _feedback.get(); }
    PlayerIndicator* indicator() const { return _indicator.get(); }
    PawnOverheadController* ui() const { return _overhead.get(); }

private:
    void Created() override;
    Task<> Start() override;
    void Destroyed() override;

    match::Match* match() const { return _matchSubsystem->match(); }
    board::Board* board() const;
    bool hasExecuting(bool moving) const;
    Ghost* CopyAsGhost();

    void showSide();
    void HandleDevicePassed();
    Task<> DisplayInactive();
    Task<> HandleKilled();
    void HandleActionPlanned(actions::ActionPtr action);
    void HandleActionCanceled(actions::ActionPtr action);
    void HandleActionConfirmed(actions::ActionPtr action);
    void HandleDeselected();
    Task<> HandleSkillDeselected(Ref<Pawn> pawn, wire::SkillType type);
    Task<> HandleTurnChanged();

    Asset<match::MatchSubsystem> _matchSubsystem;
    Asset<config::ConfigSubsystem> _configSubsystem;
    Asset<commands::CommandsSubsystem> _commandsSubsystem;
    wire::PawnType _type = wire::PawnType::None;
    Color _inactiveColor{0.5f, 0.5f, 0.5f, 1};
    float _inactiveColoringDuration = 0.25f, _killPositionOffset = 2, _killDuration = 3;
    Maybe<PawnOverheadController> _overhead;
    Maybe<PlayerIndicator> _indicator;
    FIELDS(_matchSubsystem, _configSubsystem, _commandsSubsystem, _type, _inactiveColor, _inactiveColoringDuration,
           _killPositionOffset, _killDuration, _overhead, _indicator)

    std::optional<wire::GameplayPawn> _ref;
    Guid _id;
    std::string _name;
    wire::Player _player{};
    bool _isGhost = false, _inactive = false;
    wire::Player _seenBy{};    ///< who held the device when it last turned to him
    wire::SkillType _selectedSkill = wire::SkillType::None;
    actions::ActionPtr _plannedAction, _executingAction;
    Latest _displayingInactive;
    Ref<Attributes> _attributes;
    Ref<Navigator> _navigator;
    Ref<StatusEffects> _statusEffects;
    Ref<Skills> _skills;
    Ref<Selectable> _selectable;
    Ref<Targetable> _targetable;
    Ref<Damageable> _damageable;
    Ref<Healable> _healable;
    Ref<Killable> _killable;
    Ref<Locations> _locations;
    Ref<Equipment> _equipment;
    Ref<Commander> _commander;
    Ref<ActionFeedback> _feedback;
    Ref<animations::Movable> _movable;
    Ref<SkinnedRenderer> _renderer;
};

}
