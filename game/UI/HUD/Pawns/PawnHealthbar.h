/*
 * Declares a widget that can be filled from a pawn on the board or from bare numbers, with
 * handlers for changed hit points, a previewed attack and a canceled action.
 */
#pragma once

#include "engine/widgets/Bar.h"
#include "engine/widgets/Text.h"
#include "game/Core/Match/Action.h"
#include "game/Kit/Sides/MatchWidget.h"
#include "protocol/Attack.h"

namespace tindlewick::entities {
class Pawn;
}

namespace tindlewick::hud {

/// The hit points of the pawn shown, and what the planned attack or heal would leave of them.
class PawnHealthbar : public MatchWidget {
public:
    void Init(entities::Pawn& pawn);
    // Takes the numbers alone, for a bar that has no pawn entity to read them from.
    void Init(wire::Player player, int hitpoints, int maxHitpoints);

private:
    void Follow(match::EventBus& events) override;
    void HandleHitpointsUpdated(int previous, int updated);
    void HandleAttackPreview(const wire::Attack& attack);
    void HandleActionCanceled(actions::ActionPtr action);
    void showPlan();
    void showNow();
    void showChance(int least);    ///< that it becomes more than was foretold

    Ref<Bar> _bar;
    Ref<Image> _planned, _heart;
    Ref<Text> _value, _chance;
    LocalizedString _critical;
    Color _damagePreviewColor, _healPreviewColor, _damageFillColor, _healFillColor;
    Color _playerDefaultColor, _opponentDefaultColor;
    float _textAnimationDuration = 0.15f;
    FIELDS(_bar, _planned, _heart, _value, _chance, _critical, _damagePreviewColor, _healPreviewColor, _damageFillColor,
           _healFillColor, _playerDefaultColor, _opponentDefaultColor, _textAnimationDuration)

    Ref<entities::Pawn> _pawn;
    // A scope inside the widget's own, so that subscriptions to one pawn can end while the widget
    // lives on.
    Scope _following{scope};
};

}
