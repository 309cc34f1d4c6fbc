/*
 * Creates a LocalBackend in Setup, offers it as the channel and moves its time on in Update.
 * StartMatch needs Setup to have run.
 */
#include "game/Core/Communication/LocalCommunicator.h"

namespace tindlewick::communication {

DATA_ASSET(LocalCommunicator, SingleAsset)

void LocalCommunicator::Setup() {
    _backend = Create<LocalBackend>(_gameplay, Application::current().random());
    offer(_backend);
}

void LocalCommunicator::Update() {
    if (_backend) _backend->Tick(Application::current().deltaTime());
}

void LocalCommunicator::StartMatch(Ref<Object> match, const wire::GetGameplayConfigurationResponse& gameplay,
                                   rules::MatchState state, bool isJudged) {
    // The backend was built on this member, so it is overwritten in place, before the match
    // starts.
    _gameplay = gameplay;
    _backend->match().isJudged = isJudged;
    _backend->StartMatch(match, std::move(state));
}

}
