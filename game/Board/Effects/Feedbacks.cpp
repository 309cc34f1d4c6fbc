#include "game/Board/Effects/Feedbacks.h"

#include "game/Board/Board.h"
#include "game/Board/Entities/Pawn.h"
#include "game/Core/Match/MatchSubsystem.h"

namespace tindlewick::scenes {

COMPONENT(Feedbacks, Component)

Task<> Feedbacks::Start() {
    _matchSubsystem->SetFeedbacks(this);
    return {};
}

void Feedbacks::Hit(const wire::Hit& hit) {
    Ref<board::Board> board = _matchSubsystem->gameplay().Board;
    auto* pawn = board ? board->views().Pawns.Get(hit.target) : nullptr;
    if (pawn && pawn->type() == wire::PawnType::Commander) Play(pawn->isPlayerOwned() ? _commanderHit : _criticalHit);
    else Play(hit.critical ? _criticalHit : _defaultHit);
}

void Feedbacks::Play(const FeedbackPlayer& player) {
    Ref<Camera> camera = _matchSubsystem->gameplay().Cameras.Camera;
    auto* brain = camera ? camera->find<CameraBrain>() : nullptr;
    if (!brain) return;
    killTweens(this, true);
    tweenShake([] { return vec3(0); },
               [brain = Ref(brain)](vec3 shake) {
                   if (brain) brain->shake = shake;
               },
               player.seconds, {.strength = player.strength, .vibrato = player.vibrato})
        .target(this);
}

}
