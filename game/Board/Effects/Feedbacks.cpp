/*
 * Answers hits with a trembling camera, a short standstill of the pawns involved and, for critical
 * or killing blows, a glance towards the target. Hit chooses among these; Play drives the tremble
 * by a tween and Update carries the glance through its time. Both end in move, which writes their
 * sum to the camera brain's shake, so neither wipes out the other.
 */
#include "game/Board/Effects/Feedbacks.h"

#include "engine/input/InputActions.h"
#include "game/Board/Board.h"
#include "game/Board/Entities/Animations/AnimationController.h"
#include "game/Board/Entities/Pawn.h"
#include "game/Core/Match/MatchSubsystem.h"

namespace tindlewick::scenes {

COMPONENT(Feedbacks, Component)

Task<> Feedbacks::Start() {
    _matchSubsystem->SetFeedbacks(this);
    return {};
}

CameraBrain* Feedbacks::brain() const {
    Ref<Camera> camera = _matchSubsystem->gameplay().Cameras.Camera;
    return camera ? camera->find<CameraBrain>() : nullptr;
}

void Feedbacks::Hit(const wire::Hit& hit) {
    Ref<board::Board> board = _matchSubsystem->gameplay().Board;
    auto* pawn = board ? board->views().Pawns.Get(hit.target) : nullptr;
    const bool isCommander = pawn && pawn->type() == wire::PawnType::Commander;
    // A blow to a commander is told by whose it is, not by whether it was critical, and it brings
    // neither standstill nor glance.
    if (isCommander) Play(pawn->isPlayerOwned() ? _commanderHit : _criticalHit);
    else Play(hit.critical ? _criticalHit : _defaultHit);
    // The striker is read from the first effect below, so a hit without effects has to stop here.
    if (!pawn || isCommander || hit.effects.empty()) return;

    for (auto* one : {pawn, board->views().Pawns.Get(hit.effects[0].source)})
        if (auto* controller = one ? one->find<animations::AnimationController>() : nullptr)
            controller->StandStill(_standstill).forget();
    if (hit.critical || hit.type == wire::HitType::Kill) LookAt(*pawn);
}

void Feedbacks::Play(const FeedbackPlayer& player) {
    // An earlier shake must go first, or two tweens would write _trembling in turn.
    killTweens(this, true);
    tweenShake([] { return vec3(0); },
               [this](vec3 shake) {
                   _trembling = shake;
                   move();
               },
               player.seconds, {.strength = player.strength, .vibrato = player.vibrato})
        .target(this);
}

void Feedbacks::move() {
    if (auto* brain = this->brain())
        brain->shake = _trembling + (_looking ? _looking->way * shareOf(*_looking) : vec3(0));
}

// ---- a look at where somebody falls -------------------------------------------------------------------------------
static bool isTouched() {
    auto& devices = inputDevices();
    return !devices.touches().empty() || devices.isButtonPressed(0);
}

// Whoever has already chosen somebody else aims at the picture as it is. Lessons point at places in it.
bool Feedbacks::isPlayerElsewhere() const {
    auto* match = _matchSubsystem->match();
    auto& chosen = _matchSubsystem->gameplay().Board.as<board::Board>()->selectedPawn;
    return !match || match->type() == match::MatchType::Tutorial || isTouched()
           || (chosen && !chosen->isExecutingAction());
}

void Feedbacks::LookAt(const entities::Pawn& pawn) {
    auto* brain = this->brain();
    // A glance under way is not begun anew by the next blow. isPlayerElsewhere also says yes when
    // there is no match, which is why the match can be read without a check further down.
    if (!brain || !brain->active() || brain->IsBlending() || _looking || isPlayerElsewhere()) return;
    auto& eye = brain->active()->transform();
    // The way is kept in the camera's own axes and scaled there. With the default shares, a pawn
    // at (2, 1, 10) gives (1.2, 0.6, 3), and on the player's own turn a quarter of it: (0.3, 0.15,
    // 0.75).
    const auto there = glm::inverse(eye.rotation()) * (pawn.transform().position() - eye.position());
    const float share = _matchSubsystem->match()->isPlayerTurn() ? _glance.onOwnTurn : 1;
    _looking = Glance{vec3(there.x * _glance.centred, there.y * _glance.centred, there.z * _glance.nearer) * share};
}

float Feedbacks::shareOf(const Glance& glance) const {
    auto smooth = [](float share) { return eased(Ease::InOutSine, std::clamp(share, 0.f, 1.f)); };
    // By default the share rises until 0.25 s, stays at 1 until 0.85 s and is back at 0 at 1.25 s.
    // The way back starts from glance.from, which is below 1 if a touch cut the rise short.
    const float left = _glance.reach + _glance.hold;
    if (glance.seconds < left) return smooth(glance.seconds / _glance.reach);
    return glance.from * (1 - smooth((glance.seconds - left) / _glance.back));
}

// A finger finds the picture standing still, and ends the look when it leaves.
void Feedbacks::Update() {
    if (!_looking) return;
    const float left = _glance.reach + _glance.hold;
    // Time stands still while a finger is down. A touch at 0.125 s finds a share of 0.5: that
    // becomes the start of the way back and the time jumps to 0.85 s. The share must be taken
    // before the jump, since it is worked out from the time.
    if (!isTouched()) _looking->seconds += Application::current().deltaTime();
    else if (_looking->seconds < left) _looking->from = shareOf(*_looking), _looking->seconds = left;
    // Ending the glance before move lets this last write take its offset out of the picture.
    if (_looking->seconds >= left + _glance.back) _looking.reset();
    move();
}

vec3 Feedbacks::Settle() {
    auto* brain = this->brain();
    if (!_looking || !brain || !brain->active()) return vec3(0);
    // Back in world axes, this is what the caller must add to the camera's position; the offset
    // itself is gone after move, so the picture would jump otherwise.
    const auto way = brain->active()->transform().rotation() * (_looking->way * shareOf(*_looking));
    _looking.reset();
    move();
    return way;
}

}
