/*
 * Chooses one line of advice for the player's turn and decides whether it is shown. Follow notes
 * the time of whatever may change the advice. For a second after that, Update lets next() ask its
 * finders in order of weight, and tell() puts the first answer into the text. Showing it is a
 * separate decision, which rests on how many actions were confirmed, how long the advice has stood
 * and how grave it is. Reading time runs from _since, and an explanation that was shown long
 * enough is noted in the preferences, so that other advice can follow.
 */
#include "game/UI/HUD/Turn/TurnHint.h"

#include "engine/base/Culture.h"
#include "engine/base/Enums.h"
#include "engine/base/Replace.h"
#include "engine/base/Screen.h"
#include "game/Board/Board.h"
#include "game/Board/Entities/Pawn.h"
#include "game/Board/Glimpses.h"
#include "game/Core/Match/LocalMatch.h"
#include "game/Core/Match/Match.h"
#include "game/Core/Match/TurnLosses.h"
#include "game/UI/HUD/HeadUpDisplay.h"
#include "game/UI/HUD/Players/FlameBalance.h"
#include "rules/LegalActions.h"
#include "rules/Paths.h"

namespace tindlewick::hud {

COMPONENT(TurnHint, MatchWidget)

using actions::ActionType;

namespace {

// These are told until they have been read once: isNews drops them afterwards, and isWeighty shows
// them without delay to experienced players too.
constexpr TurnStep explained[] = {TurnStep::Barrels,     TurnStep::Bonus,       TurnStep::HiddenSquares,
                                  TurnStep::KnightReach, TurnStep::ClericReach, TurnStep::FriendsBlock};
bool isLoss(TurnStep step) { return step == TurnStep::Fallen || step == TurnStep::Hurt; }
bool isExplained(TurnStep step) { return std::ranges::find(explained, step) != std::end(explained); }

/// Under which it is remembered that the player has read it.
std::string keyOf(TurnStep step) {
    // A step named Bonus gives BONUS_EXPLAINED. The key comes from the step's name, so renaming a
    // step makes its explanation new again for everybody.
    std::string key(nameOf(step));
    std::ranges::transform(key, key.begin(), [](unsigned char letter) { return char(std::toupper(letter)); });
    return key + "_EXPLAINED";
}

}

void TurnHint::Follow(match::EventBus& events) {
    _isFollowing = true;
    events.Actions.OnConfirmed.add(this, [this](auto&) { ++_done; });
    // Each turn change brings the losses back, to be read once more after a pawn has been
    // selected.
    events.Gameplay.OnTurnChanged.add(this, [this] { _hasChosen = _areLossesRead = false; });
    events.Pawns.OnSelected.add(this, [this](auto&) { _hasChosen = true; });
    if (auto* display = findAbove<HeadUpDisplay>())    // before that, nobody looks up here
        display->OnTurnNoticeHidden.add(this, [this] {
            // Reading time starts over when the notice goes, so the seconds spent under it don't
            // count.
            if (isLoss(_advice.step)) _since = Application::current().time();
        });
    // Takes events of differing signatures and drops their arguments: only the moment matters, as
    // next() reads the state for itself.
    auto followAll = [this](auto&... all) {
        (all.add(this, [this](auto&&...) { _changedAt = Application::current().time(); }), ...);
    };
    followAll(events.Gameplay.OnStarted, events.Gameplay.OnPhaseChanged, events.Gameplay.OnTurnChanged,
              events.Gameplay.OnStaminaUpdated, events.Gameplay.OnEnded);
    followAll(events.Commands.OnCommandPlanned, events.Commands.OnCommandExecuting, events.Commands.OnCommandExecuted);
    followAll(events.Actions.OnPlanned, events.Actions.OnCanceled, events.Actions.OnConfirmed,
              events.Actions.OnExecutionStarted, events.Actions.OnExecutionFinished);
    followAll(events.Pawns.OnSelected, events.Pawns.OnDeselected, events.Pawns.OnSkillSelected,
              events.Pawns.OnSkillDeselected, events.Tiles.OnOccupantAdded, events.Tiles.OnOccupantRemoved);
    // Following counts as a change too, so the first advice is sought without waiting for an
    // event.
    _changedAt = Application::current().time();
}

// Whom a pawn reaches takes a search: it is made only while something changes, and until all have heard of it.
void TurnHint::Update() {
    const double now = Application::current().time();
    // At most one look in 0.15 seconds, which makes six or seven a second whatever the frame rate.
    if (!_isFollowing || !_matchSubsystem->match() || now - _lookedAt < 0.15) return;
    _lookedAt = now;
    const auto state = button() ? std::pair(button()->isEnabled(), button()->isArmed()) : std::pair(false, false);
    // Follow subscribes to nothing that reports the button, so its state is compared here at each
    // look. Without a button both values count as false.
    if (std::exchange(_buttonState, state) != state) _changedAt = now;
    // Once the time is over the explanation is stored as read, and the new _changedAt opens
    // another search that can get past it.
    if (isNews(_advice.step) && _isShown && now - _since > _readingTime) {
        _profileSubsystem->prefs().SetBool(keyOf(_advice.step), true).forget();
        _changedAt = now;
    }
    // Both are needed: a pawn was selected this turn, and the losses stood for the reading time.
    // Whoever selects at once still gets to read them.
    if (isLoss(_advice.step) && _hasChosen && now - _since > _readingTime) _areLossesRead = true, _changedAt = now;
    if (now - _changedAt < 1) tell(next());
    // A step without a text hides the line. Otherwise a beginner sees it at once, until _lessons
    // actions are confirmed; from then on it waits until the same advice has stood for _patience
    // seconds, unless it is weighty.
    show(_texts.find(_advice.step) && (_done < _lessons || now - _since > _patience || isWeighty()));
}

const TurnButton* TurnHint::button() const {
    Ref<HeadUpDisplay> display = gameplay().HUD;
    return display ? &display->turn().button() : nullptr;
}

void TurnHint::tell(Advice advice) {
    // Advice that is merely found again must keep its _since. Otherwise the repeated looks of
    // Update would keep putting off both the patience and the reading time.
    if (advice == _advice) return;
    _advice = std::move(advice), _since = Application::current().time();
    const bool isTouch = Application::current().get<Screen>().isTouch;
    auto* text = _texts.find(_advice.step);
    if (!text) return;
    _text->SetSubstitution("{again}", (isTouch ? _tapAgain : _clickAgain).GetValue());
    _text->SetSubstitution("{name}", _advice.name);
    _text->SetSubstitution("{other}", _advice.other);
    _text->SetSubstitution("{amount}", std::to_string(_advice.amount));
    _text->SetRef(*text);
}

// Whoever is about to end his turn too early hears it, however much he knows.
bool TurnHint::isWeighty() const {
    using enum TurnStep;
    if (_advice.step == Win || _advice.step == Lose || _advice.step == LoseSoon || _advice.step == LeavesFlame
        || isLoss(_advice.step) || isExplained(_advice.step))
        return true;
    // With the button armed the next press may end the turn, so whatever is still open is urgent.
    // ConfirmEnd is the exception: it is given when no pawn can act any more.
    return button() && button()->isArmed() && _advice.step != ConfirmEnd;
}

void TurnHint::show(bool shown) {
    if (std::exchange(_isShown, shown) == shown) return;
    // One goes before the other comes: nobody can read two lines at one place.
    auto fade = [this](OpacityGroup& group, bool shown) {
        // Ends a fade that is still running, so that a quick change back doesn't leave two tweens
        // working on one opacity.
        killTweens(&group);
        // With a duration of 0.3 the one that goes is gone after 0.3 seconds, and the other comes
        // between 0.3 and 0.6.
        group.tweenAlpha(shown, _fadeDuration).delay(shown ? _fadeDuration : 0);
    };
    fade(*find<OpacityGroup>(), shown);
    if (_instead) fade(*_instead, !shown);
}

TurnHint::Advice TurnHint::next() const {
    if (match().type() == match::MatchType::Tutorial) return {};    // its lessons say it all
    // The finders below use the board and the button without testing them, so these two checks
    // have to stay ahead of them.
    if (!board() || !match().isInPlayingPhase() || !match().isPlayerTurn() || match().ended()) return {};
    if (!button() || !button()->isEnabled()) return {};
    // Asked before the check for a moving pawn, so the losses stay readable while one walks or
    // acts.
    if (auto losses = ofLosses(); losses.step != TurnStep::None) return losses;
    if (auto* pawn = board()->selectedPawn.get(); pawn && (pawn->isMoving() || pawn->isExecutingAction())) return {};

    // The weightiest comes first. Only who has a plan wants to know how it is done before he hears of other chances.
    for (auto find : {&TurnHint::ofEnding, &TurnHint::ofBoard, &TurnHint::ofPlan, &TurnHint::ofDanger,
                      &TurnHint::ofChosen, &TurnHint::ofFelling, &TurnHint::ofFlames, &TurnHint::nextOfChosen})
        if (auto advice = (this->*find)(); advice.step != TurnStep::None) return advice;
    return {};
}

// Whoever missed a blow, or only finds an empty square, would think it unfair.
TurnHint::Advice TurnHint::ofLosses() const {
    // Arming the button silences the losses, which would otherwise hide what is said about ending
    // the turn.
    if (_areLossesRead || button()->isArmed()) return {};
    const auto losses = Application::current().get<match::TurnLosses>().Heaviest(match(), match().player());
    if (losses.empty()) return {};
    auto fill = [](const LocalizedString& text, std::string_view key, const std::string& value) {
        auto filled = text.GetValue();
        replaceAll(filled, key, value);
        return filled;
    };
    auto names = losses[0].name;
    // A single loss is just its name. Two take the text for both, and more take the one with a
    // number: five losses name the first and 4 others. The name itself is filled in last,
    // whichever text was taken.
    if (losses.size() == 2) names = fill(_both, "{other}", losses[1].name);
    if (losses.size() > 2) names = fill(_andMore, "{amount}", std::to_string(losses.size() - 1));
    replaceAll(names, "{name}", losses[0].name);

    std::vector<std::pair<std::string, int>> causes;
    for (auto& loss : losses)
        for (auto& cause : loss.causes) {
            auto* effect = cause.effect ? _statusEffectsConfig->GetAppearance(*cause.effect) : nullptr;
            const auto name = effect ? effect->name.GetValue() : cause.name;
            // Causes are merged by the name that is shown, across all losses: 3 and 2 from the
            // same effect on two pawns are told as one 5.
            auto same = std::ranges::find(causes, name, &std::pair<std::string, int>::first);
            if (same == causes.end()) causes.emplace_back(name, cause.amount);
            else same->second += cause.amount;
        }
    // Largest first; causes of equal amount keep the order in which they were met.
    std::ranges::stable_sort(causes, std::greater(), &std::pair<std::string, int>::second);
    std::string told;
    for (auto& [name, amount] : causes) {
        const auto one = name + " " + culture().format(amount, "N0");
        // The first cause is told however long it is. After that the list ends at the first one
        // that doesn't fit, even if a shorter one follows, so nothing weightier is skipped for
        // something lighter.
        if (!told.empty() && names.size() + told.size() + one.size() > _lettersOfLosses) break;
        told += (told.empty() ? "" : ", ") + one;
    }
    return {losses[0].hasFallen ? TurnStep::Fallen : TurnStep::Hurt, names, told};
}

// The flames burn once more after the other side's turn.
TurnHint::Advice TurnHint::ofEnding() const {
    const auto [isOwn, burns] = burnsLeft();
    // A win is announced only when the next burn fells the other commander, a loss already when
    // two burns would do it.
    if (!isOwn && burns <= 1) return {TurnStep::Win};
    return {isOwn && burns <= 2 ? TurnStep::Lose : TurnStep::None};
}

// Who hears of it only in his last turn may have nobody near a flame.
TurnHint::Advice TurnHint::ofDanger() const {
    const auto [isOwn, burns] = burnsLeft();
    // One or two burns were already answered by ofEnding, which next() asks earlier, so in
    // practice this speaks at three and four.
    return {isOwn && burns <= 4 ? TurnStep::LoseSoon : TurnStep::None};
}

std::pair<bool, int> TurnHint::burnsLeft() const {
    constexpr int many = 1000;
    Ref<FlameBalance> flames = _instead ? _instead->findAbove<FlameBalance>() : nullptr;
    // Without a balance to read, the large number means that no end is in sight. Paired with
    // false, it keeps both ofEnding and ofDanger silent.
    if (!flames) return {false, many};
    const auto outlook = flames->outlook();
    const bool isOwn = outlook.own < outlook.opponents;
    // Looks for the commander of the side that is behind and rounds the burns up: 10 hitpoints at
    // a damage of 3 give (10 + 3 - 1) / 3 = 4, since three burns would leave him 1. The test for
    // damage also prevents a division by zero.
    for (auto* pawn : board()->views().Pawns.For(isOwn ? match().player() : match().opponent()))
        if (pawn->commander() && outlook.damage > 0)
            return {isOwn, (pawn->attributes().hitpoints() + outlook.damage - 1) / outlook.damage};
    return {false, many};
}

bool TurnHint::isNews(TurnStep step) const {
    return isExplained(step) && !_profileSubsystem->prefs().GetBool(keyOf(step));
}

TurnHint::Advice TurnHint::ofBoard() const {
    const bool hasBarrels = std::ranges::any_of(match().state().Obstacles(), [](auto& obstacle) {
        return obstacle.behaviours.HasBehaviour(board::ObstacleBehaviourType::Explosive);
    });
    if (hasBarrels && isNews(TurnStep::Barrels)) return {TurnStep::Barrels};
    auto& stamina = _configSubsystem->gameplay().staminaConstants;
    // Having more than a turn's usual points is taken as the sign of a bonus. The amount told is
    // the configured one, not the surplus.
    if (match().state().stamina > stamina.pointsPerTurn && isNews(TurnStep::Bonus))
        return {TurnStep::Bonus, "", "", stamina.bonusPoints};
    return {};
}

TurnHint::Advice TurnHint::ofChosen() const {
    using enum TurnStep;
    auto* pawn = board()->selectedPawn.get();
    // Only for an own pawn that can still act and isn't the commander. The rules below come one at
    // a time: a Knight near hidden squares hears of those first, and of its reach once they have
    // been read.
    if (!pawn || !pawn->isPlayerOwned() || pawn->commander() || !pawn->canStillAct()) return {};
    auto* glimpses = board()->find<board::Glimpses>();
    if (glimpses && glimpses->areThere() && isNews(HiddenSquares)) return {HiddenSquares};
    if (pawn->type() == wire::PawnType::Knight && isNews(KnightReach)) return {KnightReach};
    if (pawn->type() == wire::PawnType::Cleric && isNews(ClericReach)) return {ClericReach};
    const bool isBesideFriends = std::ranges::any_of(board()->views().Pawns.For(match().player()), [&](auto* other) {
        return other != pawn && other->coordinates().Distance(pawn->coordinates()) == 1;
    });
    return {isBesideFriends && pawn->canMove() && isNews(FriendsBlock) ? FriendsBlock : None};
}

TurnHint::Advice TurnHint::ofPlan() const {
    using enum TurnStep;
    auto* pawn = board()->selectedPawn.get();
    if (!pawn || !pawn->isPlayerOwned()) return {};
    auto& planned = pawn->plannedAction();
    // Without a target there is nothing to confirm yet; a chosen skill then asks for its aim.
    if (!planned || !planned->target) return {pawn->selectedSkill() != wire::SkillType::None ? Aim : None};
    const auto flame = match().state().GetCapturePointAt(pawn->coordinates());
    switch (planned->type) {
    case ActionType::Move:
        // Leaving a flame that isn't the player's yet outweighs the plan itself. One that he
        // already holds may be left without a word.
        if (flame && flame->capturedBy != match().player()) return {LeavesFlame};
        // A walk towards a heal is told as the heal, with the name of whoever stands at its
        // target. Any other aim beyond the walk is an approach, and a walk that is its own aim a
        // plain move.
        if (const auto aim = aimOf(planned); aim->type == ActionType::Heal) {
            auto* other = board()->views().Pawns.At(*aim->target);
            return {ConfirmHeal, pawn->name(), other ? other->name() : ""};
        }
        return {aimOf(planned) == planned ? ConfirmMove : ConfirmApproach, pawn->name()};
    case ActionType::Attack: return {ConfirmAttack, pawn->name()};
    case ActionType::Heal: {
        auto* other = board()->views().Pawns.At(*planned->target);
        return {ConfirmHeal, pawn->name(), other ? other->name() : ""};
    }
    case ActionType::Skill: return {ConfirmSkill, pawn->name()};
    default: return {};
    }
}

std::vector<entities::Pawn*> TurnHint::fighters() const {
    auto pawns = board()->views().Pawns.For(match().player());
    std::erase_if(pawns, [](auto* pawn) { return !pawn->canStillAct(); });
    return pawns;
}

TurnHint::Advice TurnHint::ofFelling() const {
    auto& damage = _configSubsystem->gameplay().damageConstants;
    for (auto* pawn : fighters()) {
        if (!pawn->canAttack()) continue;
        // Takes the first foe whose hitpoints the estimate reaches, not the best one: an estimate
        // of 7 against 7 hitpoints is enough. The distance is measured from where the pawn stands
        // now.
        for (auto& square : pawn->GetTargetablesFor(ActionType::Attack))
            if (auto* foe = board()->views().Pawns.At(square);
                foe
                && items::ComputeEstimatedDamage(pawn->attributes(), foe->attributes(), foe->type(), damage,
                                                 pawn->coordinates().Distance(square))
                           .damage
                       >= foe->attributes().hitpoints())
                return {TurnStep::Fell, pawn->name(), foe->name()};
    }
    return {};
}

// Whoever stands on one already stays there.
TurnHint::Advice TurnHint::ofFlames() const {
    const auto state = match::ruledStateOf(match());
    auto isFlame = [&](auto& square) { return std::ranges::count(state.capturePoints, square, rules::square); };
    // Stamina 5 at 2 a step affords 2 steps. A configured cost of zero is counted as 1, so that
    // nothing is divided by zero.
    const int affordable = state.staminaPoints / std::max(1, _configSubsystem->gameplay().staminaConstants.moveCost);
    for (auto* pawn : fighters()) {
        auto* mover = state.pawn(pawn->id());
        if (!pawn->canMove() || !mover || isFlame(mover->coordinates)) continue;
        // One search from the pawn's square serves all flames. It is bounded by the smaller of
        // range and affordable steps, so range 4 with 2 affordable looks 2 steps far.
        const board::DistanceField ways(state.layout->boardSize.AddRows(2), rules::obstructions(state, *mover),
                                        mover->coordinates, std::min(pawn->attributes().range(), affordable));
        for (auto& point : state.capturePoints)
            if (auto at = rules::square(point); at && point.capturedBy != match().player() && ways.steps(*at) > 0)
                return {TurnStep::TakeFlame, pawn->name()};
    }
    return {};
}

TurnHint::Advice TurnHint::nextOfChosen() const {
    auto* pawn = board()->selectedPawn.get();
    // Once the button is armed the selection no longer matters: the turn is about to end for
    // everybody, so everybody is looked at.
    if (!pawn || button()->isArmed()) return nextOfAll();
    if (!pawn->isPlayerOwned() || pawn->commander()) return {};
    if (auto advice = nextOf(*pawn); advice.step != TurnStep::None) return advice;
    // Walking is suggested only when the pawn has nobody to strike or heal.
    return {pawn->canMove() && !pawn->inactive() ? TurnStep::Move : TurnStep::None};
}

TurnHint::Advice TurnHint::nextOf(entities::Pawn& pawn) const {
    using enum TurnStep;
    // Squares without a pawn are passed over, and if none is left the advice is empty. With three
    // pawns in reach the step for several is given, with the first one's name and the number 3.
    auto meet = [&](TurnStep one, TurnStep some, const std::vector<board::BoardCoordinates>& squares) {
        std::vector<std::string> names;
        for (auto& square : squares)
            if (auto* other = board()->views().Pawns.At(square)) names.push_back(other->name());
        return names.empty() ? Advice()
                             : Advice{names.size() > 1 ? some : one, pawn.name(), names[0], int(names.size())};
    };
    // Whoever could both strike and heal is told of the strike.
    if (pawn.canAttack())
        if (auto strike = meet(Strike, StrikeSome, pawn.GetTargetablesFor(ActionType::Attack)); strike.step != None)
            return strike;
    return pawn.canHeal() ? meet(Heal, Heal, pawn.GetTargetablesFor(ActionType::Heal)) : Advice();
}

TurnHint::Advice TurnHint::nextOfAll() const {
    using enum TurnStep;
    const auto pawns = fighters();
    const auto all = std::ranges::count_if(board()->views().Pawns.For(match().player()),
                                           [](auto* pawn) { return !pawn->commander(); });
    const bool isArmed = button()->isArmed();
    if (pawns.empty()) return {isArmed ? ConfirmEnd : End};
    // A pawn with somebody to strike or heal goes before the general reminders below, which only
    // count who or what is left.
    for (auto* pawn : pawns)
        if (auto advice = nextOf(*pawn); advice.step != None) return advice;
    if (!isArmed && int(pawns.size()) == all) return {Choose};
    if (std::ranges::none_of(pawns, &entities::Pawn::canDoMoreThanWalk)) {
        // With 3 stamina at 2 a step one step is left, with 5 there are two, and the wording
        // follows that number.
        const int steps = match().state().stamina / std::max(1, _configSubsystem->gameplay().staminaConstants.moveCost);
        return {steps > 1 ? StepsLeft : StepLeft, "", "", steps};
    }
    return {pawns.size() > 1 ? SomeLeft : OneLeft, pawns[0]->name(), "", int(pawns.size())};
}

}
