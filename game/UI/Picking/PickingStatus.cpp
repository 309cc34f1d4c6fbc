/*
 * Tells the player how the picking stands and offers the buttons that move it on. The prompt and
 * both buttons work out what they show afresh from the match whenever a turn changes or the
 * picking is updated, and keep no count of their own. They share one count of open slots, but the
 * buttons answer an event a frame later than the prompt. PickingStatus switches between the
 * objects of its states, of which the countdown is one.
 */
#include "game/UI/Picking/PickingStatus.h"

#include "game/Kit/Sides/Amounts.h"
#include "game/Kit/Sides/Sides.h"

namespace tindlewick::picking {

COMPONENT(StartCountdown, hud::MatchWidget)
COMPONENT(PickingStatus, Component)
COMPONENT(PickingPrompt, hud::MatchWidget)
COMPONENT(PickingTimer, hud::MatchWidget)
COMPONENT(ConfirmButton, hud::MatchWidget)
COMPONENT(AutoPickButton, hud::MatchWidget)

static auto openSlots(match::Match& match) {
    // Counts on the player's own side, whoever has the turn: a place is open when it is neither
    // locked nor filled.
    return std::ranges::count_if(match.state().GetPickingSlots(match.player()),
                                 [](auto& slot) { return !slot.locked && !slot.id; });
}
static bool hasOpenSlot(match::Match& match) { return openSlots(match) > 0; }

void StartCountdown::Init(int countdown) {
    _countdown = countdown;
    _text->setText(hud::grouped(countdown));
}

void StartCountdown::LateUpdate() {
    // Holds the number still while picking goes on, and stops at 0.
    if (_countdown <= 0 || !_matchSubsystem->match() || match().isInPickingPhase()) return;
    _timer += Application::current().deltaTime();
    if (_timer < 1) return;
    _timer = 0;
    Init(_countdown - 1);
}

void PickingStatus::SetState(PickingState state) {
    for (auto& [key, object] : _stateObjects) object->setActive(key == state);
}

void PickingStatus::SetCountdown(int countdown) {
    _startCountdown->Init(countdown);
    SetState(PickingState::Countdown);
}

void PickingPrompt::Follow(match::EventBus& events) {
    events.Gameplay.OnTurnChanged.add(this, [this] { Show(); });
    events.Picking.OnUpdate.add(this, [this] { Show(); });
    // The events tell of changes alone, so the present state is shown once here.
    Show();
}

void PickingPrompt::Show() {
    auto& text = *find<Text>();
    if (!match().isInPickingPhase()) return text.setColor(Color{0, 0, 0, 0});    // the buttons beside it stay in place
    const auto left = openSlots(match());
    const bool isFirst = std::ranges::none_of(match().state().GetPickingSlots(match().player()),
                                              [](auto& slot) { return bool(slot.id); });
    text.SetSubstitution("{amount}", std::to_string(left));
    // The cases are tried in order: with nothing picked and one place open it is _choose, not
    // _chooseOne; with one picked and two open, _chooseMore.
    text.SetRef(!match().isPlayerTurn() ? _opponentChooses
                : !left                 ? _chosen
                : isFirst               ? _choose
                : left > 1              ? _chooseMore
                                        : _chooseOne);
}

void PickingTimer::Follow(match::EventBus& events) {
    // Returns before it subscribes, so in these matches no time update reaches the timer.
    if (match().type() == match::MatchType::Tutorial || match().mode() == match::GameMode::Training)
        return object().setActive(false);
    events.Gameplay.OnTimeUpdated.add(this, &PickingTimer::HandleTimerUpdated);
    events.Gameplay.OnTurnChanged.add(this, [this] {
        if (!match().isInPickingPhase()) _group->tweenAlpha(0, 0.25f);
    });
}

void PickingTimer::HandleTimerUpdated(int timer, int) {
    if (!match().isInPickingPhase()) return;
    constexpr int little = 10;
    _text->setText(fmt::format("{}s", timer));
    // 10 still counts as little: it gets _hurry, while 11 gets no colour of its own.
    _text->setColor(timer <= little ? std::optional(_hurry) : std::nullopt);
}

void ConfirmButton::Follow(match::EventBus& events) {
    events.Gameplay.OnTurnChanged.add(this, &ConfirmButton::refreshLater);
    events.Picking.OnUpdate.add(this, &ConfirmButton::refreshLater);
    Refresh();
}

Task<> ConfirmButton::refreshLater() {
    co_await scope.join();
    co_await WaitFor::Frames(1);
    Refresh();
}

void ConfirmButton::Refresh() {
    // Locked places don't count as open: a squad of five with three locked is ready once the other
    // two are filled.
    bool isReady = !hasOpenSlot(match()) && match().isPlayerTurn();
    _button->SetEnabled(isReady);
    if (isReady) _glow->StartPulse();
    else _glow->StopPulse(0);
}

Task<> ConfirmButton::click() {
    if (!_button->isEnabled()) co_return;
    // Disabled before the wait, so a second press while EndTurn is under way stops at the check
    // above, unless a refresh has enabled the button again.
    _button->SetEnabled(false);
    _glow->StopPulse(0);
    co_await match().EndTurn();
}

void AutoPickButton::Follow(match::EventBus& events) {
    events.Gameplay.OnTurnChanged.add(this, &AutoPickButton::refreshLater);
    events.Picking.OnUpdate.add(this, &AutoPickButton::refreshLater);
    Refresh();
}

Task<> AutoPickButton::refreshLater() {
    co_await scope.join();
    co_await WaitFor::Frames(1);
    Refresh();
}

void AutoPickButton::Refresh() {
    const bool hasWork = match().isPlayerTurn() && hasOpenSlot(match());
    button().SetEnabled(hasWork);
    // The bool serves as the alpha: 1 with work to do, 0 without.
    find<OpacityGroup>()->tweenAlpha(hasWork, 0.2f);
}

void AutoPickButton::Click() {
    if (!button().isEnabled()) return;
    match().events().Picking.OnAutoPickingClicked();
    // Stays off until a refresh finds open slots on the player's turn.
    button().SetEnabled(false);
}

}
