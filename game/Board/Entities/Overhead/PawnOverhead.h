#pragma once

#include "engine/widgets/Bar.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Text.h"
#include "game/Board/Entities/Overhead/Overhead.h"
#include "game/Board/Entities/Pawn.h"
#include "game/Core/Appearances/Appearances.h"

namespace tindlewick::entities {

/// Hitpoints that a plan would give somebody, or take from him below 0: with the least luck and with the most.
struct Change {
    int least = 0, most = 0;
};
Change estimatedChange(const Pawn& pawn);

/// What a pawn has left, and what a planned blow would take or a healing give.
class PawnHealthbarController : public Fading {
public:
    void Init(Pawn& pawn);
    float shown() const { return _bar->value(); }    ///< of all its points
    void setWidth(float width);                      ///< in the middle; of its own, at its own place, without one

private:
    Task<> Start() override;
    void HandleAttackPreview(const wire::Attack& attack);
    void HandleActionCanceled(actions::ActionPtr action);
    void MoveTo(int hitpoints, int planned);
    float shareOf(int hitpoints) const;

    Asset<match::MatchSubsystem> _matchSubsystem;
    Ref<Bar> _bar;
    Color _playerColor, _opponentColor;
    FIELDS(_matchSubsystem, _bar, _playerColor, _opponentColor)

    Ref<Pawn> _pawn;
    float _ownWidth = 0, _ownPlace = 0;
    Scope _following{scope};
};

/// What the planned action would do to a pawn, as a number on a plate that holds his bar too. Everybody whom it meets
/// has one, friends too.
class PawnForecast : public Fading {
public:
    void Tell(const Pawn& pawn);    ///< hides when it would do nothing
    const std::string& text() const { return _value->text(); }

private:
    void LateUpdate() override { placeInSight(*find<Rect>(), _place); }
    void FindPlace(const Pawn& pawn);

    Ref<Text> _value;
    Ref<SceneObject> _death;      // it wouldn't live through it
    Ref<SceneObject> _warning;    // it is one's own
    Sprite _lossPlate, _healPlate;
    Color _healColor;
    float _leastWidth = 98;
    FIELDS(_value, _death, _warning, _lossPlate, _healPlate, _healColor, _leastWidth)
    static constexpr float _over = 56, _higher = 78, _aboveBar = -104, _belowBar = -176, _aside = 50;

    vec2 _place{0};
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
    float coveredBy(const Area& area) const;      ///< how much of his face and his bar, in pixels
    bool isSignAt(vec2 place) const;              ///< of the screen: the sign at its bar is shown there
    void Refresh(bool instant = false);           ///< shows what the moment asks for
    void setAway(bool away);                      ///< the pawn is nowhere for a while
    void setFlame(std::optional<Color> color);    ///< of the side for which he holds one
    void setInReach(bool inReach);                ///< whoever is chosen could strike it now
    void setAside(bool aside);                    ///< others matter now
    void Hide();                                  ///< for good: it has fallen

protected:
    void LateUpdate() override;

private:
    Task<> Start() override;
    void Foretell();
    float placeOfSigns() const;
    float withinScreen(float y) const;    ///< of what is at his feet

    Ref<Fading> _name;
    Ref<Text> _nameText;
    float _nameMargin = 24;    // of its plate, which may be wider than he
    Ref<PawnHealthbarController> _healthbar;
    Ref<StatusEffectController> _statusEffects;
    Ref<PawnForecast> _forecast;
    // Before the bar, the first that applies: whoever is chosen could strike it, it holds a flame, or its class. The
    // first is over its head, where that covers nobody.
    Ref<Fading> _target, _flame, _badge;
    Color _playerBadge, _opponentBadge;
    Sprite _opponentMark;    // of another form, for whoever sees no colours
    Ref<Rect> _bars;         // what is at his feet
    float _belowFeet = 26;
    static constexpr float _edge = 8;
    Ref<Rect> _signs;                              // the bar with them
    float _overPlate = 180, _signsSpeed = 1200;    // from his feet
    float _targetHeight = 166;    // over his head, and low: the square behind is for whoever taps there
    float _highTarget = 1.35f, _targetSwing = 0.12f, _targetSeconds = 1;
    float _foretoldWidth = 84;    // of the bar of whom a plan concerns: as wide as his square
    FIELDS(_name, _nameText, _nameMargin, _healthbar, _statusEffects, _forecast, _target, _flame, _badge, _playerBadge,
           _opponentBadge, _opponentMark, _bars, _belowFeet, _signs, _overPlate, _signsSpeed, _highTarget,
           _targetHeight, _targetSwing, _targetSeconds, _foretoldWidth)

    Ref<Pawn> _pawn;
    std::optional<vec2> _targetPlace;    // at the bar
    bool _isHidden = false, _isAway = false, _isInReach = false, _isTargetHigh = false, _isAside = false,
         _holdsFlame = false;
};

}
