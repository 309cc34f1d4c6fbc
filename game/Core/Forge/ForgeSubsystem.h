#pragma once

#include "engine/base/Guid.h"
#include "game/Core/Communication/CommunicationSubsystem.h"

namespace tindlewick::forge {

/// What the forge could make of the things that a player has put into it. Whoever asks names the question: of answers
/// that cross, the screen takes the one that it still wants.
class ForgeSubsystem : public ScriptableObjectSubsystem {
public:
    using Outcome = std::optional<wire::GetOutcomeItemsResponse>;

    /// None for nothing. Fails as the server does; the answer's event comes in any case.
    Task<Outcome> GetOutcomeItems(std::vector<std::string> items, Guid requestGuid);
    Event<> OnOutcomeItemsRequested;
    Event<Outcome, Guid> OnOutcomeItemsResponse;

private:
    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    FIELDS(_communicationSubsystem)
};

}
