/*
 * Asks the server what a trade-up could yield and carries it out. The items given away are then
 * marked as pending in the item subsystem.
 */
#include "game/Core/Forge/ForgeSubsystem.h"

namespace tindlewick::forge {

DATA_ASSET(ForgeSubsystem, ScriptableObjectSubsystem)

Task<ForgeSubsystem::Outcome> ForgeSubsystem::GetOutcomeItems(std::vector<std::string> items, Guid requestGuid) {
    OnOutcomeItemsRequested();
    // Empty ids are dropped. If nothing is left, the server isn't asked and the outcome stays
    // none.
    std::erase(items, "");
    Outcome outcome;
    // Held back so that listeners get their response, without an outcome, before the caller gets
    // the exception.
    std::exception_ptr failure;
    if (!items.empty()) try {
            outcome = co_await _communicationSubsystem->nakama().rpc().GetOutcomeItems(std::move(items));
        } catch (const std::exception&) { failure = std::current_exception(); }
    OnOutcomeItemsResponse(outcome, requestGuid);
    if (failure) std::rethrow_exception(failure);
    co_return outcome;
}

Task<wire::ExecuteTradeUpResponse> ForgeSubsystem::TradeUp(std::vector<std::string> items) {
    try {
        // Passed on without a move, because the items are needed again below.
        auto traded = co_await _communicationSubsystem->nakama().rpc().ExecuteTradeUp(items);
        _itemSubsystem->AddPendingItems(items, traded.transactionId, true);
        co_return traded;
    } catch (const std::exception&) {
        _itemSubsystem->KeepUp().forget();    // perhaps only the answer was lost
        throw;
    }
}

}
