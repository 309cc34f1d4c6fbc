/*
 * Keeps what floats over a pawn in step with the match: its bar, effects, signs, name and the
 * forecast of a plan. Init ties the parts to one pawn, and Start subscribes to the match's events.
 * Those lead to two methods of the overhead: Refresh works out from a few flags which parts are
 * seen, and Foretell has the forecast reckon its number, then calls Refresh if the plate came or
 * went. LateUpdate corrects places, as pawn and camera move. After Hide, the flag it sets makes
 * Refresh and Foretell return at once.
 */
#include "game/Board/Entities/Overhead/PawnOverhead.h"

#include "engine/base/Culture.h"
#include "engine/base/Screen.h"
#include "engine/motion/TransformTweens.h"
#include "engine/widgets/Canvas.h"
#include "game/Board/Board.h"
#include "game/Board/Entities/Obstacle.h"
#include "game/Core/Communication/ConfigSubsystem.h"

namespace tindlewick::entities {

COMPONENT(PawnHealthbarController, Fading)
COMPONENT(PawnForecast, Fading)
COMPONENT(StatusEffectController, Fading)
COMPONENT(PawnOverheadController, OverheadController)

// ---- the bar -----------------------------------------------------------------------------------------------------
Task<> PawnHealthbarController::Start() {
    auto* match = _matchSubsystem->match();
    if (!match) co_return;
    match->events().Gameplay.OnAttackPreview.add(this, &PawnHealthbarController::HandleAttackPreview);
    // A plan that is over, also one that missed, leaves nothing foretold.
    match->events().Actions.OnCanceled.add(this, &PawnHealthbarController::HandleActionCanceled);
    match->events().Actions.OnExecutionFinished.add(this, &PawnHealthbarController::HandleActionCanceled);
    // The handler ignores which action it is given, so nullptr will do here.
    match->events().Gameplay.OnTurnChanged.add(this, [this] { HandleActionCanceled(nullptr); });
}

void PawnHealthbarController::Init(Pawn& pawn) {
    _pawn = &pawn;
    _bar->setColor(pawn.isOpponentOwned() ? _opponentColor : _playerColor);
    _bar->transform().setLocalScale({pawn.isOpponentOwned() ? -1.f : 1.f, 1, 1});    // each empties towards the middle
    _bar->setPlanned(0);
    _bar->setValue(shareOf(pawn.attributes().hitpoints()));
    // Ends what an earlier Init subscribed to, so that a former pawn can't move this bar.
    _following.end();
    _following.on(pawn.attributes().OnHitpointsUpdated, this, [this](int, int now) { MoveTo(now, 0); });
}

float PawnHealthbarController::shareOf(int hitpoints) const {
    const int all = _pawn->attributes().maxHitpoints();
    // 30 of 40 gives 0.75, and 50 of 40 stays at 1. A maximum of 0 gives an empty bar instead of a
    // division by zero.
    return all > 0 ? std::clamp(float(hitpoints) / float(all), 0.f, 1.f) : 0;
}

void PawnHealthbarController::setWidth(float width) {
    auto& rect = *find<Rect>();
    // Read once, before the first change overwrites them; a stored 0 means not yet read. So
    // setWidth(84) centres the bar at 0, and setWidth(0) brings back the width and place it had.
    if (!_ownWidth) _ownWidth = rect.width(), _ownPlace = rect.at().x;
    rect.setWidth(width ? width : _ownWidth);
    rect.setAtX(width ? 0 : _ownPlace);
}

// Both are levels counted from 0, not differences; planned 0 means that nothing is foretold.
void PawnHealthbarController::MoveTo(int hitpoints, int planned) {
    _bar->setPlanned(shareOf(planned));
    _bar->MoveTo(shareOf(hitpoints));
}

void PawnHealthbarController::HandleAttackPreview(const wire::Attack& attack) {
    auto server = _pawn ? _pawn->server() : nullptr;
    const int change = _pawn ? _pawn->estimatedIncomingHeal() - _pawn->estimatedIncomingDamage() : 0;
    if (!server || !change || !attack.IsInvolved(_pawn->id())) return;
    const int now = server->attributes.hitpoints();
    // The lower level is the bar, the higher one the planned part. With 10 left, a loss of 4 gives
    // 6 and 10, a healing of 4 gives 10 and 14; shareOf cuts what lies below 0 or above the
    // maximum.
    MoveTo(std::min(now, now + change), std::max(now, now + change));
}

void PawnHealthbarController::HandleActionCanceled(actions::ActionPtr /*action*/) {
    if (_pawn) MoveTo(_pawn->attributes().hitpoints(), 0);
}

// ---- what is to come ---------------------------------------------------------------------------------------------
// The match foretells what a plain blow does at least, but not with more luck; what a skill does never differs.
Change estimatedChange(const Pawn& pawn) {
    auto& subsystem = library().single<match::MatchSubsystem>();
    auto* match = subsystem.match();
    auto* board = subsystem.gameplay().Board.as<board::Board>().get();
    const int damage = pawn.estimatedIncomingDamage(), heal = pawn.estimatedIncomingHeal();
    // Both ends alike: Tell then writes one number and no range. Each case below that can't be
    // reckoned with luck falls back to this.
    const Change certain{heal - damage, heal - damage};
    auto* preview = match && match->attackPreview() ? &*match->attackPreview() : nullptr;
    auto* actor = preview && board ? board->views().Pawns.Get(preview->attacker) : nullptr;
    auto action = actor ? aimOf(actor->plannedAction()) : nullptr;
    auto twin = pawn.server();
    const bool isLesson = pawn.EstimatedIncomingDamageCalculator || pawn.EstimatedIncomingHealCalculator;
    // A calculator set on the pawn has the last word on its numbers, so no range is reckoned over
    // it. Whoever acts on himself also gets just the certain number.
    if (!action || !action->target || !twin || actor == &pawn || isLesson) return certain;
    auto& gameplay = library().single<config::ConfigSubsystem>().gameplay();
    if (action->type == ActionType::Heal && heal > 0) {
        auto lucky = gameplay.healConstants;
        // With the lower bound raised to the upper, the best roll is the only one left. The
        // constants are a copy, so the shared config keeps its own.
        lucky.random.min = lucky.random.max;
        return {items::ComputeEstimatedHeal(actor->attributes(), twin->attributes, gameplay.healConstants).heal,
                items::ComputeEstimatedHeal(actor->attributes(), twin->attributes, lucky).heal};
    }
    if (action->type != ActionType::Attack || damage <= 0) return certain;
    auto lucky = gameplay.damageConstants;
    lucky.random.min = lucky.random.max;
    // Measured from this pawn to the square aimed at, not to the actor: who stands beside the
    // target gets a number of his own.
    const int distance = pawn.coordinates().Distance(*action->target);
    auto dealt = [&](auto& constants) {
        return items::ComputeEstimatedDamage(actor->attributes(), pawn.attributes(), pawn.type(), constants, distance)
            .damage;
    };
    const int least = dealt(gameplay.damageConstants), most = dealt(lucky);
    // With least 10 and most 15, an estimate of 12 can become 12 + 15 - 10 = 17: the extra 2 don't
    // grow with luck. An estimate of 5 is scaled instead: 5 * 15 / 10 = 7, as whole numbers drop
    // the rest.
    if (least <= 0) return certain;
    // More than the blow itself comes from what it sets off; less is left where something shields him.
    return {heal - damage, heal - (damage >= least ? damage + most - least : damage * most / least)};
}

void PawnForecast::Tell(const Pawn& pawn) {
    const auto estimate = estimatedChange(pawn);
    // The least change decides whether there is a plate, which one, and whether death is shown;
    // the most only lengthens the text. With 5 left, a loss of 5 to 8 shows death, a loss of 4 to
    // 6 doesn't.
    const int change = estimate.least;
    if (!change) return Hide();
    const bool isLoss = change < 0, isOwnLoss = isLoss && pawn.isPlayerOwned();
    find<Image>()->setSprite(isLoss ? _lossPlate : _healPlate);
    _death->setActive(pawn.attributes().hitpoints() + change < 1);
    _warning->setActive(isOwnLoss);
    auto text = (isLoss ? "" : "+") + culture().format(std::abs(change), "N0");
    if (estimate.most != change) text += "–" + culture().format(std::abs(estimate.most), "N0");
    // size() counts bytes, so "12–17" has 7 for its 5 signs. That asks for 22 + 17 * 5 = 107; a
    // lone "12" asks for 56 and gets _leastWidth.
    const auto signs = text.size() - (estimate.most != change ? 2 : 0);    // a dash has three bytes
    find<Rect>()->setWidth(std::max(_leastWidth, float(22 + 17 * signs)));
    _value->setText(text);
    // Measures the plate, so it has to come after setWidth.
    FindPlace(pawn);
    _value->setColor(isLoss ? std::nullopt : std::optional(_healColor));
    Show();
}

/// The first place where it lies on nobody else's face and bar, and would be read as that one's; else the one where it
/// lies on the least of them.
void PawnForecast::FindPlace(const Pawn& pawn) {
    auto* rect = find<Rect>();
    auto board = library().single<match::MatchSubsystem>().gameplay().Board.as<board::Board>();
    auto* head = object().parent()->find<Rect>();
    const auto from = head->onScreen();
    // Pixels for one unit of the layout, taken from the head as it is seen: 100 units drawn 120
    // pixels wide give 1.2.
    const float unit = from.width / head->width(), width = rect->width() * unit, height = rect->height() * unit;
    const float over = pawn.isHigherThanNeighbours() ? _higher : _over;
    // In order of preference: a later place wins only if it covers strictly less.
    const vec2 places[] = {{0, over}, {-_aside, over}, {_aside, over}, {0, _belowBar}, {0, _aboveBar}};
    vec2 best = places[0];
    float least = std::numeric_limits<float>::max();
    for (auto place : places) {
        // Places count upwards from the lower edge of the head's rect, while pixels on the screen
        // count downwards, hence the minus. The place is where the plate's lower edge lies.
        Area area{from.middle().x + place.x * unit - width / 2, from.y + from.height - place.y * unit - height, width,
                  height};
        // Shifted as placeInSight will shift it, so that the overlap is measured where the plate
        // would really be seen.
        const vec2 way = wayIntoSight(area);
        area.x += way.x, area.y += way.y;
        // A plate of 100 by 40 pixels may cover 120 of them before it counts. Without a board this
        // stays below 0, and the first place is taken.
        float covered = -0.03f * width * height;    // a corner hides nothing
        for (auto* other : board ? board->views().Pawns.All() : std::vector<Pawn*>())
            if (other != &pawn && other->ui()) covered += other->ui()->coveredBy(area);
        if (std::max(0.f, covered) < least) least = std::max(0.f, covered), best = place;
    }
    // Kept for LateUpdate, which places the plate anew in each frame.
    _place = best;
    placeInSight(*rect, best);
}

// ---- effects -----------------------------------------------------------------------------------------------------
void StatusEffectController::Init(Pawn& pawn) {
    _pawn = &pawn;
    _following.end();
    _following.on(pawn.statusEffects().OnChanged, this, [this](auto&, auto& ticked, auto&) { Fill(ticked); });
    _following.on(pawn.OnInactiveShown, this, [this] { Fill({}); });
    Fill({});
}

void StatusEffectController::Clear() {
    // Without this, the next change of the pawn's effects would fill the row again.
    _following.end();
    for (auto& chip : object().children()) chip->setActive(false), Destroy(chip);
}

void StatusEffectController::Fill(const StatusEffects::List& ticked) {
    // Each call builds the row anew. Chips are switched off first, so that the old ones are out of
    // the picture whenever their destruction takes effect.
    for (auto& chip : object().children()) chip->setActive(false), Destroy(chip);
    for (auto& effect : _pawn->statusEffects().effects()) {
        // An effect without an appearance still gets a chip, with no icon, so that its turns can
        // be read.
        auto* appearance = _statusEffectsConfig->GetAppearance(effect.type);
        auto& chip = appearance ? Add(effect.type, appearance->icon, appearance->color) : Add(effect.type, {}, {});
        chip.at("Turns/Value")->find<Text>()->setText(culture().format(effect.duration, "N0"));
        // Only effects named in ticked go on to the pulse, from 1.3 back to 1. Init passes an
        // empty list, so nothing pulses when a pawn is first shown.
        if (std::ranges::find(ticked, effect.id, &wire::StatusEffect::id) == ticked.end()) continue;
        chip.transform().setLocalScale(vec3(1.3f));
        tweenLocalScale(chip.transform(), vec3(1), 0.2f);
    }
    if (_pawn->hasActed())
        Add(wire::StatusEffectType::None, _struckIcon, _struckColor).child("Turns")->setActive(false);
}

SceneObject& StatusEffectController::Add(wire::StatusEffectType type, Sprite icon, Color color) {
    auto& chip = *Instantiate(*_chip, &object());
    chip.find<Image>()->setColor(color);
    auto* picture = chip.child("Icon")->find<Image>();
    picture->setSprite(icon);
    picture->setColor(color);
    // The place is asked for at the click, since the chip moves with its pawn; it is the middle of
    // the chip's upper edge.
    chip.find<Button>()->onClick.add(this, [this, type, chip = Ref<SceneObject>(&chip)] {
        const auto area = chip->find<Rect>()->onScreen();
        OnClicked(type, {area.middle().x, area.y});
    });
    return chip;
}

// ---- all of it ---------------------------------------------------------------------------------------------------
void PawnOverheadController::Init(Pawn& pawn) {
    _pawn = &pawn;
    if (!pawn.name().empty()) _nameText->setText(pawn.name());    // else that of its class
    _healthbar->Init(pawn);
    auto& badge = *_badge->find<Image>();
    badge.setColor(pawn.isOpponentOwned() ? _opponentBadge : _playerBadge);
    if (pawn.isOpponentOwned()) badge.setSprite(_opponentMark);
    _statusEffects->Init(pawn);
    // At once, since nothing was seen before that could fade.
    Refresh(true);
}

Task<> PawnOverheadController::Start() {
    auto refresh = [this](auto&&...) { Refresh(); };
    auto* match = _matchSubsystem->match();
    if (!match) co_return;
    match->events().Gameplay.OnTurnChanged.add(this, refresh);
    match->events().Gameplay.OnPhaseChanged.add(this, refresh);
    auto foretell = [this](auto&&...) { Foretell(); };
    match->events().Gameplay.OnAttackPreview.add(this, foretell);
    match->events().Actions.OnPlanned.add(this, foretell);
    match->events().Actions.OnCanceled.add(this, foretell);
    match->events().Actions.OnConfirmed.add(this, foretell);
    match->events().Actions.OnExecutionStarted.add(this, foretell);
}

bool PawnOverheadController::isSignAt(vec2 place) const {
    return std::ranges::any_of(std::array{_target, _flame, _badge}, [&](auto& sign) {
        const auto area = sign->template find<Rect>()->onScreen();
        return sign->isShown() && glm::distance(area.middle(), place) < area.width / 2;    // they are round
    });
}

// Each side is cut at 0 on its own: for areas apart in both directions, two negative lengths would
// multiply to a positive overlap.
static float shared(const Area& a, const Area& b) {
    const float across = std::min(a.x + a.width, b.x + b.width) - std::max(a.x, b.x),
                along = std::min(a.y + a.height, b.y + b.height) - std::max(a.y, b.y);
    return std::max(0.f, across) * std::max(0.f, along);
}

float PawnOverheadController::coveredBy(const Area& area) const {
    // The face counts from the upper edge of the rect: 100 pixels wide, it is 60 high.
    auto face = find<Rect>()->onScreen();
    face.height = face.width * 0.6f;    // below what floats over it
    return shared(area, face) + (_healthbar->isShown() ? shared(area, _signs->onScreen()) : 0);
}

// Works everything out anew from the flags and the pawn, so it may be called at any time and in
// any order.
void PawnOverheadController::Refresh(bool instant) {
    auto* match = _matchSubsystem->match();
    if (!match || !_pawn || _isHidden) return;
    const bool isFight = match->isInPlayingPhase();
    const bool isNamed = _pawn->isPlayerOwned() && _pawn->type() != wire::PawnType::Commander;
    auto set = [instant](Fading& part, bool shown) { shown ? part.Show(instant) : part.Hide(instant); };
    set(*_name, !isFight && isNamed);
    if (isNamed) _name->find<Rect>()->setWidth(_nameText->rect().neededWidth() + _nameMargin);
    const bool isAlive = isFight && !_isAway && !_pawn->isGhost() && !_pawn->attributes().killed();
    // The forecast takes the place of effects and signs, but the bar stays beside it.
    const bool isInSight = isAlive && !_forecast->isShown();
    set(*_healthbar, isAlive);
    const bool isInReach = isInSight && _isInReach;
    // Over the head only if nobody stands behind or on the square at (0, -1); otherwise the sign
    // stays at the bar.
    _isTargetHigh = isInReach && !_pawn->hasSomebodyBehind() && !_pawn->hasSomebodyAt(0, -1);
    // Read before the first setAt below, which would overwrite it.
    if (!_targetPlace) _targetPlace = _target->find<Rect>()->at();
    _target->find<Rect>()->setAt(_isTargetHigh ? vec2(0, _targetHeight) : *_targetPlace);
    // The place at the bar holds one sign. A target that lies there displaces flame and badge; one
    // over the head leaves it free.
    const bool hasSign = isInSight && (!isInReach || _isTargetHigh);
    set(*_statusEffects, isInSight && !_isAside);
    set(*_target, isInReach);
    set(*_flame, hasSign && _holdsFlame);
    set(*_badge, hasSign && !_holdsFlame && _pawn->type() != wire::PawnType::Commander);
}

void PawnOverheadController::Foretell() {
    if (!_pawn || _isHidden || _pawn->isGhost()) return;
    const bool wasShown = _forecast->isShown();
    _forecast->Tell(*_pawn);
    const bool isShown = _forecast->isShown();
    if (isShown) _healthbar->setWidth(_foretoldWidth);
    // The order and the other parts depend only on whether there is a plate, so a new number alone
    // changes nothing below.
    if (isShown == wasShown) return;
    if (!isShown) _healthbar->setWidth(0);
    // The bool serves as the order: 1 while foretold, else 0.
    find<Canvas>()->setOrder(isShown);    // over whoever stands before him
    Refresh();
}

void PawnOverheadController::LateUpdate() {
    OverheadController::LateUpdate();
    // Rounded to whole units, so that slight movements don't set the place again.
    if (_pawn && hasMoved())    // he leans and crouches, and they stay at his feet
        if (const float y = withinScreen(std::round(transform().toLocal(_pawn->transform().position()).y) - _belowFeet);
            y != _bars->at().y)
            _bars->setAtY(y);
    if (const float way = _pawn ? placeOfSigns() - _signs->at().y : 0) {
        // At 1200 a second, a frame of 1/60 s moves the signs by 20 at most; the clamp lets the
        // last step end exactly on the goal.
        const float step = _signsSpeed * Application::current().deltaTime();
        _signs->setAtY(_signs->at().y + std::clamp(way, -step, step));
    }
    if (_target->isShown() && _isTargetHigh) placeInSight(*_target->find<Rect>(), {0, _targetHeight});
    // One swing in _targetSeconds: over the head between 1.23 and 1.47, at the bar between 0.88
    // and 1.12.
    if (_target->isShown())
        _target->transform().setLocalScale(
            vec3((_isTargetHigh ? _highTarget : 1)
                 + _targetSwing * float(std::sin(Application::current().time() * 6.2831853 / _targetSeconds))));
}

// Where his feet are at the lower edge, the bar stands over them.
float PawnOverheadController::withinScreen(float y) const {
    const auto seen = _healthbar->find<Rect>()->onScreen();
    const float unit = seen.width / std::max(1.f, _healthbar->find<Rect>()->width());
    if (unit <= 0) return y;
    // Where the bar's lower edge would be with the bars at y, whatever raised them before; so the
    // correction doesn't feed on itself. On a screen 1000 high with a unit of 2, the end is at
    // 984, and a foot at 990 raises y by 3.
    const float foot = seen.y + seen.height + (_bars->at().y - y) * unit,
                end = float(Application::current().get<Screen>().size.y) - _edge * unit;
    return foot > end ? y + std::ceil((foot - end) / unit) : y;
}

// At his feet, like everybody's, but above a forecast that lies over whoever stands before him.
float PawnOverheadController::placeOfSigns() const {
    // Needs a pawn, which LateUpdate checks before it asks. 0 is the place at his feet; a plate at
    // 56 puts the signs at 236.
    if (!_forecast->isShown() || !_pawn->hasSomebodyAt(0, -1)) return 0;
    const float plate = _forecast->find<Rect>()->at().y;
    return plate > 0 ? plate + _overPlate : 0;
}

void PawnOverheadController::setAway(bool away) {
    _isAway = away;
    Refresh();
}

void PawnOverheadController::setFlame(std::optional<Color> color) {
    // Without a colour the images keep their last one, as the flame is then hidden.
    _holdsFlame = color.has_value();
    if (color)
        for (auto* image : _flame->object().findAllBelow<Image>()) image->setColor(*color);
    Refresh();
}

void PawnOverheadController::setInReach(bool inReach) {
    // exchange returns the former value, so a repeated call costs no Refresh.
    if (std::exchange(_isInReach, inReach) != inReach) Refresh();
}

void PawnOverheadController::setAside(bool aside) {
    if (std::exchange(_isAside, aside) != aside) Refresh();
}

void PawnOverheadController::Hide() {
    // Set first, and each part is hidden by hand, because Refresh does nothing from here on.
    _isHidden = true;
    _name->Hide(true);
    _healthbar->Hide();
    _badge->Hide();
    _statusEffects->Hide();
    _forecast->Hide();
    _target->Hide();
    _flame->Hide();
}

}
