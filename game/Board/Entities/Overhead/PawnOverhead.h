#pragma once

#include "engine/widgets/Bar.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Text.h"
#include "game/Board/Entities/Overhead/Overhead.h"
#include "game/Board/Entities/Pawn.h"
#include "game/Core/Appearances/Appearances.h"

namespace tindlewick::entities {

/// What a pawn has left, and what a planned blow would take or a healing give.
class PawnHealthbarController : public Fading {
public:
    void Init(Pawn& pawn);
    float shown() const { return _bar->value(); }    ///< of all its points
    void setQuiet(bool quiet, bool instant);         ///< only who it is: nobody has to look at the rest

private:
    Task<> Start() override;
    void HandleAttackPreview(const wire::Attack& attack);
    void HandleActionCanceled(actions::ActionPtr action);
    void MoveTo(int hitpoints, int planned);
    float shareOf(int hitpoints) const;

    Asset<match::MatchSubsystem> _matchSubsystem;
    Ref<Bar> _bar;
    Color _playerColor, _opponentColor;
    float _quietDuration = 0.2f;
    FIELDS(_matchSubsystem, _bar, _playerColor, _opponentColor, _quietDuration)

    Ref<Pawn> _pawn;
    bool _isQuiet = false;
    Tween _fade;
    Scope _following{scope};
};

/// What the planned action would do to a pawn, as a number. Everybody whom it meets has one, friends too.
class PawnForecast : public Fading {
public:
    void Tell(const Pawn& pawn);     ///< hides when it would do nothing
    void Place(const Pawn& pawn);    ///< where it lies on nobody's head
    const std::string& text() const { return _value->text(); }

private:
    Ref<Text> _value;
    Ref<SceneObject> _death;      // it wouldn't live through it
    Ref<SceneObject> _warning;    // it is one's own
    Sprite _plate, _ownLossPlate;
    Color _lossColor, _healColor;
    vec2 _above{0, 18}, _beside{52, -40}, _below{0, -236};    // his bar
    FIELDS(_value, _death, _warning, _plate, _ownLossPlate, _lossColor, _healColor, _above, _beside, _below)
};

/// A chip for each effect that holds a pawn, with the turns that it has left, and one for a pawn that has struck and
/// rests until its next turn.
class StatusEffectController : public Fading {
public:
    void Init(Pawn& pawn);
    void Clear();                                     ///< nobody's
    Event<wire::StatusEffectType, vec2> OnClicked;    ///< None: that it has struck; and where, in pixels

private:
    void Fill(const StatusEffects::List& ticked);
    SceneObject& Add(wire::StatusEffectType type, Sprite icon, Color color);

    Asset<appearances::StatusEffectsConfig> _statusEffectsConfig;
    Asset<SceneObject> _chip;
    Sprite _struckIcon;
    Color _struckColor;
    FIELDS(_statusEffectsConfig, _chip, _struckIcon, _struckColor)

    Ref<Pawn> _pawn;
    Scope _following{scope};
};

/// All that floats over a pawn: the names of one's own while they are placed, and the bars of all in the fight.
class PawnOverheadController : public OverheadController {
public:
    void Init(Pawn& pawn);
    std::string foretold() const {
        return _forecast->isShown() ? _forecast->text() : "";
    }    ///< what is planned for it
    Fading& name() const { return *_name; }
    PawnHealthbarController& healthbar() const { return *_healthbar; }
    void Refresh(bool instant = false);    ///< shows what the moment asks for
    void setAway(bool away);               ///< the pawn is nowhere for a while
    void setInReach(bool inReach);         ///< whoever is chosen could strike it now
    void setAside(bool aside);             ///< others matter now
    void Hide();                           ///< for good: it has fallen

protected:
    void LateUpdate() override;

private:
    Task<> Start() override;
    void Foretell();
    void look();
    void showWhoCounts(int hitpoints, bool instant);

    Ref<Fading> _name;
    Ref<Text> _nameText;
    float _nameMargin = 24;    // of its plate, which may be wider than he
    Ref<PawnHealthbarController> _healthbar;
    Ref<StatusEffectController> _statusEffects;
    Ref<PawnForecast> _forecast;
    Ref<Fading> _target;
    Ref<Fading> _badge;    // its class, at its feet
    float _targetSwing = 0.12f, _targetSeconds = 1;
    FIELDS(_name, _nameText, _nameMargin, _healthbar, _statusEffects, _forecast, _target, _badge, _targetSwing,
           _targetSeconds)

    Ref<Pawn> _pawn;
    bool _isHidden = false, _isAway = false, _isInReach = false, _isAside = false;
    bool _isAnybodyChosen = false;
    Scope _following{scope};
};

}
