/*
 * Clip events arrive as untyped assets, are narrowed to the parameter type their handler wants,
 * and leave as typed events that can be awaited with a time limit. The pawn and tool handlers hold
 * their events per component. A skill moment is signalled on the shared asset itself: Fire first
 * resolves whoever waits, then raises OnFired.
 */
#include "game/Board/Entities/Animations/AnimationEvents.h"

namespace tindlewick::animations {

DATA_ASSET(PawnAnimationEventParams, DataAsset)
DATA_ASSET(ToolAnimationEventParams, PawnAnimationEventParams)
DATA_ASSET(SkillAnimationEventParams, DataAsset)
COMPONENT(PawnAnimationEventsHandler, Component)
COMPONENT(ToolAnimationEventsHandler, Component)
COMPONENT(SkillAnimationEventHandler, Component)
COMPONENT(MiscAnimationEventsHandler, Component)

void SkillAnimationEventParams::Fire(SceneObject* by) {
    // Emptied before it resolves, so that a Wait called by a resumed waiter gets a new promise for
    // the next firing.
    if (auto waiting = std::exchange(_waitPromise, {})) waiting->Resolve();
    // Put back afterwards, not cleared: if a listener for A fires this asset for B, the remaining
    // listeners for A read A again.
    auto before = std::exchange(_firedBy, by);
    guarded([&] { OnFired(); });
    _firedBy = before;
}
Task<> SkillAnimationEventParams::Wait() {
    if (!_waitPromise) _waitPromise.emplace();
    // All waiters share one promise; each awaits a copy of it, since Fire empties the member.
    co_await Promise<>(*_waitPromise);
}

void SkillAnimationEventHandler::SkillEvent(Asset<DataAsset> param) {
    if (auto* params = dynamic_cast<SkillAnimationEventParams*>(param.get())) params->Fire(&object());
}

// ---- pawns ----------------------------------------------------------------------------------------------------------
void PawnAnimationEventsHandler::raise(Event<Asset<Params>>& event, Asset<DataAsset> param) {
    // An asset of another kind, or none, raises nothing.
    if (auto* params = dynamic_cast<Params*>(param.get())) event(params);
}
// Fits by identity, not by content: another asset with equal fields does not end the wait.
Task<bool> PawnAnimationEventsHandler::Await(PawnAnimationEvent event, Asset<Params> params, float timeout) {
    return Await(event, [params](Params& raised) { return params == &raised; }, timeout);
}
Task<bool> PawnAnimationEventsHandler::Await(PawnAnimationEvent event, std::function<bool(Params&)> checkParams,
                                             float timeout) {
    // In the order of the enum's values, which index it. A value outside, negative ones too since
    // they turn huge when unsigned, gives no event, and the wait ends false when the time is up.
    Event<Asset<Params>>* events[] = {&OnPawnActionBegin, &OnPawnAction, &OnPawnActionEnd};
    auto index = std::size_t(event);
    return awaitEvent<Params>(index < std::size(events) ? events[index] : nullptr, this, std::move(checkParams),
                              timeout);
}

// ---- tools ----------------------------------------------------------------------------------------------------------
void ToolAnimationEventsHandler::raise(Event<Asset<Params>>& event, Asset<DataAsset> param) {
    if (auto* params = dynamic_cast<Params*>(param.get())) event(params);
}
Task<bool> ToolAnimationEventsHandler::Await(ToolAnimationEvent event, Asset<Params> params, float timeout) {
    return Await(event, [params](Params& raised) { return params == &raised; }, timeout);
}
Task<bool> ToolAnimationEventsHandler::Await(ToolAnimationEvent event, std::function<bool(Params&)> checkParams,
                                             float timeout) {
    // The same rule with nine entries: ActionBegin is 3 and picks OnToolActionBegin.
    Event<Asset<Params>>* events[] = {&OnToolEquipBegin,   &OnToolEquip,   &OnToolEquipEnd,
                                      &OnToolActionBegin,  &OnToolAction,  &OnToolActionEnd,
                                      &OnToolUnequipBegin, &OnToolUnequip, &OnToolUnequipEnd};
    auto index = std::size_t(event);
    return awaitEvent<Params>(index < std::size(events) ? events[index] : nullptr, this, std::move(checkParams),
                              timeout);
}

}
