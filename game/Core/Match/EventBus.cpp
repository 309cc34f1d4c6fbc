/*
 * Lets a coroutine wait for an event of the match: a handler subscribes for one raising, takes
 * itself off and resolves a promise, and the WaitFor methods of the topics are built on that.
 */
#include "game/Core/Match/EventBus.h"
#include "engine/base/Enums.h"
#include "game/Core/Player/AnalyticsNames.h"

namespace tindlewick::match {

// The next time that it is raised with what is wanted. The wait ends with the bus.
template <class... A> auto EventBus::next(Object* bus, Event<A...>& event, std::function<bool(const A&...)> accepts) {
    // The added void keeps index 0 valid for an event without arguments, which gives
    // Promise<void>; an Event<AnyRef> gives Promise<AnyRef>.
    constexpr bool one = sizeof...(A) == 1;
    using Value = std::conditional_t<one, std::tuple_element_t<0, std::tuple<A..., void>>, void>;
    Promise<Value> promise;
    // The remover is known only once add has returned, so the handler reaches it through a shared
    // slot.
    auto undo = std::make_shared<typename Event<A...>::Undo>();
    *undo = event.add(bus, [promise, accepts, undo](const A&... a) {
        if (promise.IsFinished() || (accepts && !accepts(a...))) return;
        // It goes off the list before it resolves, so a waiter that resumes at once and raises the
        // event again doesn't meet it.
        if (auto remove = std::exchange(*undo, nullptr)) remove();
        promise.Resolve(a...);
    });
    return promise;
}

Promise<> EventBus::PickingEvents::WaitForUpdate() { return next(bus, OnUpdate); }
Promise<> EventBus::GameplayEvents::WaitForTurnChanged() { return next(bus, OnTurnChanged); }
Promise<std::vector<AnyRef>> EventBus::GhostEvents::WaitForMultiPlaced() { return next(bus, OnMultiPlaced); }
Promise<> EventBus::CommandEvents::WaitForCommandExecuted(std::function<bool(const Ref<commands::ICommand>&)> accepts) {
    Promise<> executed;
    auto command = next(bus, OnCommandExecuted, std::move(accepts));
    command.OnResolve().add(bus, [executed](const Ref<commands::ICommand>&) { executed.Resolve(); });
    return executed;
}

void EventBus::PlacingEvents::FirePawnSelected(const wire::GameplayPawn& pawn) {
    OnPawnSelected(pawn);
    analytics::LogEvent(analytics::EventArmoryPawnSelected, {{"type", nameOf(pawn.type)}});
}

}
