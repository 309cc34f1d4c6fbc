/*
 * Shows which side holds a square, previews which side may take it, and throws missiles at pawns.
 * Events of the match tell when a pawn enters or leaves the square: AwaitArrival starts the
 * preview once he stands there, and StopPreview ends it. Capture is called from outside and
 * changes the holder, to whose colour stone and flame then return. Sides are turned into colours
 * and effects by lookOf, as seen from this device. A missile is moved by FixedUpdate, which
 * resolves the promise that Launch awaits, so LaunchMissileAt goes on only after the impact.
 */
#include "game/Board/Entities/CapturePoint.h"

#include "game/Board/Board.h"
#include "game/Board/Entities/Overhead/PawnOverhead.h"
#include "game/Board/TileLook.h"

namespace tindlewick::entities {

COMPONENT(CapturePoint, Component)
COMPONENT(CapturePointMissile, Component)

static const quat upwards = lookRotation(vec3(0, 1, 0));

// Has to run before Start, which colours the stone by this side and finds tile and pawn by these
// coordinates.
void CapturePoint::Setup(board::BoardCoordinates coordinates, wire::Player player) {
    _coordinates = coordinates;
    _capturedBy = player;
}

Task<> CapturePoint::Start() {
    Colorize(_capturedBy);
    auto* match = _matchSubsystem->match();
    // Without a match the point is merely coloured and hears of no pawns.
    if (!match) co_return;
    if (Ref<board::Board> board = _matchSubsystem->gameplay().Board)
        if (auto* tile = board->GetTile(_coordinates)) tile->look().Lift(_height);
    auto& events = match->events();
    events.Gameplay.OnTurnChanged.add(this, [this] {    // at one device the sides change their places
        // Both the rotation and lookOf depend on who is the player at the moment, so the same
        // holder can need another colour after the turn.
        if (_matchSubsystem->match()->type() == match::MatchType::Local) Colorize(_capturedBy);
    });
    events.Tiles.OnPawnAdded.add(this, [this](const Ref<board::Tile>& tile, const Ref<Pawn>& pawn) {
        if (tile->coordinates() == _coordinates) AwaitArrival(pawn).forget();
    });
    events.Tiles.OnPawnRemoved.add(this, [this](const Ref<board::Tile>& tile, const Ref<Pawn>& pawn) {
        if (tile->coordinates() != _coordinates) return;
        StopPreview();
        // The flame goes back from his head to the stone.
        if (pawn && pawn->ui()) pawn->ui()->setFlame({});
        raise(true);
    });
    // The flame burns at first; where a pawn already stands, AwaitArrival puts it out again.
    raise(true);
    // In a match that is taken up again, he stands there before.
    if (Ref<board::Board> board = _matchSubsystem->gameplay().Board)
        if (auto* pawn = board->views().Pawns.At(_coordinates)) AwaitArrival(pawn).forget();
}

// Only the opponent of a running match gets the opponent's look. Without a match either side gets
// the player's.
const CapturePoint::SideLook& CapturePoint::lookOf(wire::Player player) const {
    auto* match = _matchSubsystem->match();
    if (player == wire::Player::None) return _neutral;
    return match && player == match->opponent() ? _opponent : _player;
}

void CapturePoint::Colorize(wire::Player player) {
    // A fade still running would paint over the colour set below.
    _coloring.Kill();
    auto* match = _matchSubsystem->match();
    const bool isFar = match && match->player() == wire::Player::B;    // sees the board from its other side
    transform().setLocalRotation(glm::angleAxis(glm::radians(isFar ? 180.f : 0.f), vec3(0, 1, 0)));
    _model->material().setColor("_Color", lookOf(player).color);
    tint(lookOf(player).color);
}

void CapturePoint::tint(Color color) const {
    if (_flame) _flame->SetMainStartColor(color);
}

// It burns over its stone until somebody stands there, who carries it over his head.
void CapturePoint::raise(bool isFree) const {
    if (_flame) _flame->object().setActive(isFree);
}

void CapturePoint::Capture(wire::Player player) {
    // A pawn that ends another turn on a point of its own side sets off no event, flare or sound.
    if (player == _capturedBy) return;
    // Stored before the event, so that listeners who ask capturedBy() get the new holder.
    _capturedBy = player;
    tint(lookOf(player).color);
    if (auto* match = _matchSubsystem->match()) match->events().Gameplay.OnPointCaptured(this);
    Flare(lookOf(player).buff);
    Flare(lookOf(player).nova);
    if (_captureSoundEffect) _captureSoundEffect->Play();
    // StopPreview returns at once while this is false, so it is set even where no preview ran;
    // otherwise the stone would keep the old holder's colour.
    _isPreviewing = true;    // whatever colour it shows now, it ends in the new one
    StopPreview();
}

void CapturePoint::Flare(const effects::VisualEffectDefinition& effect) {
    // The setters change the definition, so they work on a copy and leave the look's own as it
    // was.
    auto flare = effect;
    flare.SetParent(&object()).SetRotation(upwards).SetScale(effect.Scale).Instantiate();
}

// ---- whose it may become -----------------------------------------------------------------------------------------
static Tween fadeColor(Ref<MeshRenderer> model, Color color, float seconds) {
    // The start is read from the material, so a fade that breaks off a preview halfway goes on
    // from the colour then shown, without a jump.
    return tweenTo([model] { return model->material().getColor("_Color"); },
                   [model](Color now) { model->material().setColor("_Color", now); }, color, seconds)
        .ease(Ease::Linear)
        .target(model.get());
}

// A tile has its pawn as soon as that sets out for it.
Task<> CapturePoint::AwaitArrival(Ref<Pawn> pawn) {
    co_await scope.join();
    // Asked at once, a pawn that is only about to set out could pass for one that has arrived.
    co_await WaitFor::Frames(1);
    co_await Until([pawn] { return !pawn || !pawn->isMoving(); });
    // During the wait he may have been removed, or have gone to another square.
    if (!pawn || pawn->coordinates() != _coordinates) co_return;
    raise(false);
    if (pawn->ui()) pawn->ui()->setFlame(lookOf(pawn->player()).color);
    // A pawn of the holder's side takes over the flame but has nothing to claim.
    if (pawn->player() != _capturedBy) StartPreview(pawn->player());
}

void CapturePoint::StartPreview(wire::Player player) {
    if (std::exchange(_isPreviewing, true)) return;
    _coloring.Kill();
    // Swings between the old and the new colour without end, until _coloring is killed.
    _coloring = fadeColor(_model, lookOf(player).color, _previewFadeDuration).loops(-1, LoopType::Yoyo);
    if (!_claim) return;
    for (auto* flames : _claim->findAllBelow<ParticleSystem>()) flames->SetMainStartColor(lookOf(player).color);
    _claim->setActive(true);
}

void CapturePoint::StopPreview() {
    if (!std::exchange(_isPreviewing, false)) return;
    if (_claim) _claim->setActive(false);
    // Goes by the present holder, so after a capture this is the new side's colour, and after a
    // mere visit the old one's.
    tint(lookOf(_capturedBy).color);
    _coloring.Kill();
    _coloring = fadeColor(_model, lookOf(_capturedBy).color, _previewFadeDuration);
}

// ---- what it throws ----------------------------------------------------------------------------------------------
Task<> CapturePoint::LaunchMissileAt(Ref<Pawn> pawn) {
    auto* target = pawn ? pawn->locations().Get(_missileTarget) : nullptr;
    // Nothing is thrown, and the task ends at once, where nobody holds the point, the pawn is gone
    // or he lacks the place to aim at.
    if (_capturedBy == wire::Player::None || !target) co_return;
    Flare(lookOf(_capturedBy).nova);
    if (_missileSoundEffect) _missileSoundEffect->Play(transform().position());
    auto* flying = Instantiate(*_missile, transform().position(), upwards);
    auto* missile = flying->find<CapturePointMissile>();
    // lookOf returns a reference to one of the three members, so comparing addresses tells whether
    // the missile is the player's own.
    co_await missile->Launch(&lookOf(_capturedBy) == &_player, target, _missileTimeToImpact);
    Destroy(flying, 1);    // its trail fades
}

Task<> CapturePointMissile::Launch(bool isOwn, Ref<SceneObject> target, float timeToImpact) {
    _playerVisualEffect->setActive(isOwn);
    _opponentVisualEffect->setActive(!isOwn);
    _target = target, _timeToImpact = timeToImpact, _elapsedTime = 0;
    // FixedUpdate stands still until this promise exists, and resolves it on impact.
    _impact.emplace(scope);
    co_await *_impact;
    auto effect = isOwn ? _playerImpactEffect : _opponentImpactEffect;
    // Uses the last known aim, because the target may have vanished in flight.
    effect.SetPosition(_aim).SetRotation(upwards).Instantiate();
    if (_impactSoundEffect) _impactSoundEffect->Play(_aim);
}

void CapturePointMissile::FixedUpdate() {
    if (!_impact || _impact->IsFinished()) return;
    const float step = Application::current().deltaTime();
    // If the target vanishes, the missile flies on to where it was last.
    if (_target) _aim = _target->transform().position();
    _elapsedTime += step;
    const float left = _timeToImpact - _elapsedTime;
    // Ends the flight when no more than one step is left. It also keeps the divisor below positive
    // and the share of the way under one, so the missile can't overshoot.
    if (left <= step) return _impact->Resolve();

    // Normalizing a vector of no length would give NaN, so such a one becomes zero.
    auto unit = [](vec3 way) { return glm::length(way) > 1e-5f ? glm::normalize(way) : vec3(0); };
    const auto place = transform().position(), ahead = unit(_aim - place);
    // Square to the way ahead and as far upwards as that allows: for ahead (1, 0, 0) it is (0, 1,
    // 0). Straight up or down it is zero, and the path doesn't bend.
    const auto lift = unit(glm::cross(glm::cross(ahead, vec3(0, 1, 0)), ahead));
    // With 0.85 and a rate of 0.5 it starts at 76.5 degrees above the straight line, has 38.25
    // after a quarter of the time, and none at the end.
    const float steepness = _startingSteepness * (1 - std::pow(_elapsedTime / _timeToImpact, _flatteningRate)),
                turn = steepness * glm::half_pi<float>();
    const auto way = unit(ahead * std::cos(turn) + lift * std::sin(turn));
    // The speed is worked out anew at each step from the distance and time left, which makes up
    // for the detour and for a moving target. At 4 squares and 1 second left, a step of 0.02
    // seconds covers 0.08 squares.
    transform().setPosition(place + way * (glm::distance(place, _aim) / left * step));
}

}
