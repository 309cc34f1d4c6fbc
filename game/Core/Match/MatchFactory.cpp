/*
 * Makes a match of the wanted kind and connects it before handing it out. An online match talks
 * through Nakama, local and computer matches through the local communicator, and a tutorial relays
 * its commands instead. Each match is given the factory too, to reach what it holds.
 */
#include "game/Core/Match/MatchFactory.h"

#include "game/Core/Match/LocalMatch.h"
#include "game/Core/Match/TutorialMatch.h"

namespace tindlewick::match {

DATA_ASSET(MatchFactory, SingleAsset)

Pin<Match> MatchFactory::Online(std::string id, Profiles profiles) {
    auto match = Create<OnlineMatch>(std::move(id), std::move(profiles), *this);
    match->SetCommunicator(communication->nakama());
    return match;
}

Pin<Match> MatchFactory::Local(Profiles profiles) {
    auto match = Create<LocalMatch>(std::move(profiles), *this);
    match->SetCommunicator(communication->local());
    return match;
}

Pin<Match> MatchFactory::AI(Profiles profiles) {
    auto match = Create<AIMatch>(std::move(profiles), *this);
    match->SetCommunicator(communication->local());
    return match;
}

Pin<Match> MatchFactory::Tutorial(Profiles profiles) {
    auto match = Create<TutorialMatch>(std::move(profiles), *this);
    match->RelayCommands();
    return match;
}

}
