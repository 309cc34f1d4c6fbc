/*
 * Shows after a match how points and reward came about, with widgets fed from one
 * wire::MatchResultResponse. The page widget takes the response in Init and refers to the points
 * widget, which takes the same response in ProcessScores and holds one integer for each side. The
 * rows are smaller components: one compares a single action type between the two sides and hands
 * back its Points, the other takes a single score modifier.
 */
#pragma once

#include "game/Core/Communication/MessageTexts.h"
#include "game/Kit/StarToggle.h"
#include "game/UI/MatchResult/MatchResultBattleLoot.h"

// Why a match brought what it brought.
namespace tindlewick::results {

/// One kind of deed: how often each side did it, and what that counted.
class AddedValueCombatPointsController : public Component {
public:
    using Actions = std::vector<wire::MatchAction>;
    struct Points {
        int player = 0, opponent = 0;
    };
    // Both action lists come in one call, and the returned pair has the shape of the two integers
    // that CombatPointController::AddToTotalValue takes.
    Points HandlePlayerScores(wire::MatchActionType type, const Actions& playerActions, const Actions& opponentActions);

private:
    // The texts are parameters, so the same routine can fill the pair of the player or that of the
    // opponent.
    int show(wire::MatchActionType type, const Actions& actions, Text& count, Text& sum) const;
    Asset<config::MatchResultModifierLocalizationConfig> _modifierConfig;
    Asset<config::ConfigSubsystem> _configSubsystem;
    Ref<Text> _playerActionCountText, _playerActionSumText, _opponentActionCountText, _opponentActionSumText,
        _actionTypeText;
    FIELDS(_modifierConfig, _configSubsystem, _playerActionCountText, _playerActionSumText, _opponentActionCountText,
           _opponentActionSumText, _actionTypeText)
};

/// The points of both sides, and which has more.
class CombatPointController : public hud::MatchWidget {
public:
    void ProcessScores(const wire::MatchResultResponse& result);
    void AddToTotalValue(int playerValue, int opponentValue);
    // Static, so the result follows from the score and the points passed in, not from what a
    // widget has gathered.
    static int GetModifier(const wire::MatchScore& score, int combatPoints);    ///< what a victory adds

private:
    Task<> Start() override { return {}; }
    Asset<SceneObject> _row;
    Ref<SceneObject> _rows, _winnerBonus;
    Ref<Text> _playerCombatPoints, _opponentCombatPoints, _playerBonus, _opponentBonus;
    Ref<Bar> _combatSlider;
    FIELDS(_row, _rows, _winnerBonus, _playerCombatPoints, _opponentCombatPoints, _playerBonus, _opponentBonus,
           _combatSlider)
    int _playerCombatPointsValue = 0, _opponentCombatPointsValue = 0;
};

/// One reason, and how much of the reward it left: a star for each fifth.
class AddedValueRewardsController : public Component {
public:
    void HandleModifier(const wire::MatchScoreModifier& modifier);

private:
    Asset<config::MatchResultModifierLocalizationConfig> _modifierConfig;
    std::vector<Ref<kit::StarToggle>> _stars;
    Ref<Text> _modifierText;
    FIELDS(_modifierConfig, _stars, _modifierText)
};

class MatchRewardsDetailsController : public hud::MatchWidget {
public:
    // Start does nothing in this widget, so the match data reaches it through this call.
    void Init(const wire::MatchResultResponse& result);

private:
    Task<> Start() override { return {}; }
    Ref<CombatPointController> _combatPointController;
    Asset<SceneObject> _row;
    Ref<SceneObject> _rows;
    Ref<Bar> _gameQualitySlider;
    Gradient _qualityValueGradient;
    FIELDS(_combatPointController, _row, _rows, _gameQualitySlider, _qualityValueGradient)
};

}
