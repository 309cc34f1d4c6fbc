#pragma once

#include "engine/base/Guid.h"
#include "game/Core/Items/ItemSubsystem.h"

namespace tindlewick::forge {

/// What the forge could make of the things that a player has put into it. Whoever asks names the question: of answers
/// that cross, the screen takes the one that it still wants.
class ForgeSubsystem : public ScriptableObjectSubsystem {
public:
    using Outcome = std::optional<wire::GetOutcomeItemsResponse>;

    /// None for nothing. Fails as the server does; the answer's event comes in any case.
    Task<Outcome> GetOutcomeItems(std::vector<std::string> items, Guid requestGuid);
    /// What goes is pending from the answer on, whoever still waits for it. The answer names what comes.
    Task<wire::ExecuteTradeUpResponse> TradeUp(std::vector<std::string> items);
    Event<> OnOutcomeItemsRequested;
    Event<Outcome, Guid> OnOutcomeItemsResponse;

private:
    Asset<communication::CommunicationSubsystem> _communicationSubsystem;
    Asset<items::ItemSubsystem> _itemSubsystem;
    FIELDS(_communicationSubsystem, _itemSubsystem)
};

}
