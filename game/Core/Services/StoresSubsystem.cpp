/*
 * Asks the store for a review in two steps, a flow and then its launch, and logs a failure of
 * either instead of passing it on.
 */
#include "game/Core/Services/StoresSubsystem.h"

#include "engine/services/StoreReview.h"

namespace tindlewick::stores {

DATA_ASSET(StoresSubsystem, ScriptableObjectSubsystem)

Task<> StoresSubsystem::RequestReview() {
    auto& review = Application::current().get<services::StoreReview>();
    if (!Running() || !review.isOffered()) co_return;
    try {
        auto flow = co_await review.requestFlow();
        co_await review.launchFlow(flow);
    } catch (...) { logFailure(std::current_exception()); }
}

}
