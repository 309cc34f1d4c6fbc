/*
 * Fills the details of a result: a table of combat points by kind of action, then the reasons for
 * the reward and the quality of the game. MatchRewardsDetailsController::Init starts both parts.
 * For the points, ProcessScores makes one row for each kind, and each row returns the points it
 * shows, which are added to running totals that drive the numbers and the slider. The winner's
 * bonus comes last, since it is worked out from those totals. They are not reset, so one instance
 * handles one result.
 */
#include "game/UI/MatchResult/RewardDetails.h"

namespace tindlewick::results {

COMPONENT(AddedValueCombatPointsController, Component)
COMPONENT(CombatPointController, hud::MatchWidget)
COMPONENT(AddedValueRewardsController, Component)
COMPONENT(MatchRewardsDetailsController, hud::MatchWidget)

using wire::MatchActionType, wire::MatchScoreModifierType;
using Actions = AddedValueCombatPointsController::Actions;

static std::string number(int value) { return culture().format(value, "N0"); }

// Returns a reference into the result, which must outlive it.
static const wire::MatchScore& scoreOf(wire::Player player, const wire::MatchResultResponse& result) {
    return player == wire::Player::A ? result.matchScorePlayerA : result.matchScorePlayerB;
}

// ---- the points ---------------------------------------------------------------------------------------------------
int AddedValueCombatPointsController::show(MatchActionType type, const Actions& actions, Text& count, Text& sum) const {
    auto& limits = _configSubsystem->gameplay().scoringConstants.attacks;
    int points = 0;
    for (auto& action : actions) points += action.score;
    // The limits hold for attacks alone. With a maximum of 10 actions, nine read "x9" and ten read
    // "MAX"; with a maximum score of 1000, a sum of 1300 counts as 1000. The capped number is also
    // what is returned, so the totals agree with the rows.
    bool isFull = type == MatchActionType::Attack && int(actions.size()) >= limits.maxActions();
    if (type == MatchActionType::Attack) points = std::min(points, limits.maxScoreForActions);
    count.setText(isFull ? "MAX" : "x" + std::to_string(actions.size()));
    sum.setText(number(points));
    return points;
}

AddedValueCombatPointsController::Points
AddedValueCombatPointsController::HandlePlayerScores(MatchActionType type, const Actions& playerActions,
                                                     const Actions& opponentActions) {
    _actionTypeText->setText(_modifierConfig->GetMatchAction(type));
    return {show(type, playerActions, *_playerActionCountText, *_playerActionSumText),
            show(type, opponentActions, *_opponentActionCountText, *_opponentActionSumText)};
}

void CombatPointController::AddToTotalValue(int playerValue, int opponentValue) {
    _playerCombatPointsValue += playerValue;
    _opponentCombatPointsValue += opponentValue;
    const int sum = _playerCombatPointsValue + _opponentCombatPointsValue;
    // The slider shows the player's share: 300 against 100 gives 0.75. With a sum of zero it
    // stands in the middle, which also avoids a division by zero.
    _combatSlider->setValue(sum ? float(_playerCombatPointsValue) / float(sum) : 0.5f);
    _playerCombatPoints->setText(number(_playerCombatPointsValue));
    _opponentCombatPoints->setText(number(_opponentCombatPointsValue));
}

int CombatPointController::GetModifier(const wire::MatchScore& score, int combatPoints) {
    auto won = std::ranges::find(score.modifiers, MatchScoreModifierType::Win, &wire::MatchScoreModifier::type);
    // Returns just what the modifier adds: 1.5 on 200 points is 300, less the 200 already counted,
    // so 100. The product is cut to a whole number, and a side without a Win modifier gets 0.
    return won == score.modifiers.end() ? 0 : int(won->modifier * float(combatPoints)) - combatPoints;
}

// Heals stand with the attacks: they count as little.
void CombatPointController::ProcessScores(const wire::MatchResultResponse& result) {
    auto &own = scoreOf(match().player(), result), &other = scoreOf(match().opponent(), result);
    // Kinds are listed once each, in the order in which they first appear, the player's before the
    // opponent's. Heals get no entry, as the lambda below puts them into the attack row.
    std::vector<MatchActionType> types;
    for (auto* score : {&own, &other})
        for (auto& action : score->actions)
            if (action.type != MatchActionType::Heal && std::ranges::find(types, action.type) == types.end())
                types.push_back(action.type);
    auto of = [](const wire::MatchScore& score, MatchActionType type) {
        Actions actions;
        for (auto& action : score.actions)
            if (action.type == type || (type == MatchActionType::Attack && action.type == MatchActionType::Heal))
                actions.push_back(action);
        return actions;
    };
    // Adds nothing, but writes numbers and slider, so they are right even if no row follows.
    AddToTotalValue(0, 0);
    for (auto type : types) {
        auto* row = Instantiate<AddedValueCombatPointsController>(*_row, _rows.get());
        auto points = row->HandlePlayerScores(type, of(own, type), of(other, type));
        AddToTotalValue(points.player, points.opponent);
    }
    const bool isDraw = result.GetMatchResultType(match().player(), match().opponent()) == wire::MatchResultType::Draw;
    _winnerBonus->setActive(!isDraw);
    if (isDraw) return;
    // Both bonuses are worked out before either is added, as the call below changes the totals
    // they are taken from.
    const int ownBonus = GetModifier(own, _playerCombatPointsValue);
    const int otherBonus = GetModifier(other, _opponentCombatPointsValue);
    _playerBonus->setText(number(ownBonus));
    _opponentBonus->setText(number(otherBonus));
    AddToTotalValue(ownBonus, otherBonus);
}

// ---- the reasons --------------------------------------------------------------------------------------------------
void AddedValueRewardsController::HandleModifier(const wire::MatchScoreModifier& modifier) {
    _modifierText->setText(_modifierConfig->GetMatchScoreModifier(modifier.type));
    // One star for each 0.2 of the modifier, so 0.6 lights three. Rounding is needed because the
    // float division may fall just short of a whole number, and the lower bound keeps a negative
    // modifier from turning into a huge unsigned count.
    auto lit = std::size_t(std::max(0.f, std::nearbyint(modifier.modifier / 0.2f)));
    if (modifier.type == MatchScoreModifierType::SurrenderSelf) lit = std::min<std::size_t>(lit, 1);
    // Counts beyond the stars there are simply light the whole row; the others are cleared
    // explicitly.
    for (std::size_t i = 0; i < _stars.size(); ++i) i < lit ? _stars[i]->Activate() : _stars[i]->Clear();
}

void MatchRewardsDetailsController::Init(const wire::MatchResultResponse& result) {
    _combatPointController->ProcessScores(result);
    auto& score = scoreOf(match().player(), result);
    auto modifiers = RewardModifiers(score);
    // Moves the player's own surrender to the end and keeps the order of the rest.
    std::ranges::stable_partition(modifiers,
                                  [](auto& one) { return one.type != MatchScoreModifierType::SurrenderSelf; });
    for (auto& modifier : modifiers)
        Instantiate<AddedValueRewardsController>(*_row, _rows.get())->HandleModifier(modifier);
    // Slider and gradient get the same value, held between 0 and 1.
    const float quality = std::clamp(QualityOf(score), 0.f, 1.f);
    _gameQualitySlider->setValue(quality);
    _gameQualitySlider->setColor(_qualityValueGradient.at(quality));
}

}
