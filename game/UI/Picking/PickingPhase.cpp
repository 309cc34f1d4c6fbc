/*
 * Runs the screen on which two players pick their squads in turns. Follow connects armory, slots,
 * input and match events and then calls Init, which fills portraits, map and list. A tap on a card
 * or slot only sends Pick or Unpick; the slots change when the match reports an update and
 * HandlePickingUpdate reads its state again. Between the two, _asked remembers picks without an
 * answer. LateUpdate shares the width among squads, map and armory, and the last part opens and
 * closes the detail panel. A smaller widget shows a side's summed ancient power.
 */
#include "game/UI/Picking/PickingPhase.h"

#include "engine/widgets/Interface.h"
#include "game/Core/Match/SquadPower.h"
#include "game/Kit/Sides/Amounts.h"

namespace tindlewick::picking {

COMPONENT(AncientPowerPreview, hud::MatchWidget)
COMPONENT(PickingPhase, hud::MatchWidget)

using match::MatchType;

// ---- ancient power ------------------------------------------------------------------------------------------------
void AncientPowerPreview::Follow(match::EventBus& events) {
    auto show = [this] { _text->setText(FormatText()); };
    events.Picking.OnUpdate.add(this, show);
    events.Gameplay.OnTurnChanged.add(this, show);
    // Called once by hand, so the text is right before the first event comes.
    show();
}

std::string AncientPowerPreview::FormatText() const {
    auto side = _isPlayer ? match().player() : match().opponent();
    int current = 0;
    auto slots = match().state().GetPickingSlots(side);
    // Adds up the pawns of the armory that stand in a slot, locked or not, so a pick of this turn
    // counts at once.
    for (auto& pawn : match().GetPlayerInfo(side)->armory)
        if (std::ranges::find(slots, pawn.id, &wire::PickingSlot::id) != slots.end()) current += pawn.ancientPower;
    // A limit is shown for ranked matches only; elsewhere, or without rank information, the sum
    // stands alone.
    auto* rank = match().mode() == match::GameMode::Ranked ? match::GetRankInformation(match(), side) : nullptr;
    auto sum =
        fmt::format("<color={}>{}</color>", ToHexRGB(_isPlayer ? _playerColor : _opponentColor), hud::grouped(current));
    return rank ? hud::outOf(sum, rank->maxAncientPower) : sum;
}

// ---- the screen ---------------------------------------------------------------------------------------------------
Task<> PickingPhase::Show() {
    // Hidden at once, so no detail panel is there when the transition begins.
    _pickedPreview->Hide(true).forget();
    _inTransition->PrepareTransition();
    co_await _inTransition->StartTransition(false);
}

Task<> PickingPhase::Hide(int countdown) {
    _status->SetCountdown(countdown);
    // The screen stays up for the whole countdown, and a detail panel opened meanwhile is closed
    // after it.
    co_await Delay(std::chrono::seconds(countdown));
    _pickedPreview->Hide(true).forget();
    co_await _outTransition->StartTransition(true);
}

// The map takes what the squads and the list leave; and with nobody left to choose, the squads grow too.
void PickingPhase::LateUpdate() {
    constexpr float edge = 24, head = 106, between = 10, frame = 14, least = 378, board = 1104;
    constexpr std::size_t rows = 4;
    const vec2 room = _field->size();
    // In a height of 1080, high is 1032 and a slot gets (1032 - 106 + 10) / 4 - 10 = 224: four
    // slots with gaps between them, below the head.
    const float high = room.y - 2 * edge, slot = (high - head + between) / float(rows) - between;
    const float list = _armory->width(), beside = (room.x - list - high) / 2 - edge;
    // With a width of 2400 and a list of 400, beside is (2400 - 400 - 1032) / 2 - 24 = 460. The
    // squad takes 1.8 * 224 + 10 = 413.2, since it grows no further than its slots allow and
    // shrinks no further than 378.
    const float squad = std::max(least, std::min(beside, 1.8f * slot + between));
    for (auto& slots : {_playerSlots, _opponentSlots}) {
        slots->find<Rect>()->above()->setWidth(squad);
        for (auto& each : slots->slots()) each->find<Rect>()->setHeight(slot);
    }

    const vec2 map(room.x - 2 * (squad + edge) - list, high);
    _map->setSize(map);
    // Shifted by half the list's width, so the map moves along while the list slides.
    _map->setAtX(list / 2);
    // The shorter side counts: a map of 1125.6 by 1032 gives (1032 - 14) / 1104, about 0.92.
    const float scale = (std::min(map.x, map.y) - frame) / board;    // all of the board, and what is around it
    _layoutPreview->rect().transform().setLocalScale(vec3(vec2(scale), 1));
}

void PickingPhase::Follow(match::EventBus& events) {
    _armory->OnHeroClick.add(this, &PickingPhase::HandleArmoryHeroClicked);
    _playerSlots->OnClick.add(this, &PickingPhase::HandleSlotClicked);
    _opponentSlots->OnClick.add(this, &PickingPhase::OpenPreview);
    for (auto& row : {_playerSlots, _opponentSlots}) row->OnLongClick.add(this, &PickingPhase::HandleSlotLongClicked);
    _inputSubsystem->UI().OnClickOrTap.add(this, &PickingPhase::HandleClickOrTap);
    events.Gameplay.OnTurnChanged.add(this, &PickingPhase::HandleTurnChanged);
    events.Picking.OnUpdate.add(this, &PickingPhase::HandlePickingUpdate);
    // Comes after the connections, so an update that follows finds its handlers in place.
    Init();
}

void PickingPhase::Init() {
    auto player = match().player();
    _playerPortrait->Init(player);
    _opponentPortrait->Init(match().opponent());
    auto& name = match().GetPlayerInfo(player)->profile.userName;
    _playerName->setText(name.empty() ? "Player" : name);
    // An empty name leaves the opponent's text as it was.
    if (auto& other = match().GetPlayerInfo(match().opponent())->profile.userName; !other.empty())
        _opponentName->setText(other);
    _layoutPreview->Init(player, match().layout());
    _playerSlots->Lock();
    _opponentSlots->Lock();
    _armory->Init(match().GetPlayerInfo(player)->armory);
    showTurn();
    HandlePickingUpdate();
}

void PickingPhase::HandlePickingUpdate() {
    // An update counts as the answer to what was asked; from here the slots tell which pawns are
    // taken.
    _asked.clear();
    for (auto [slots, side] : {std::pair(&*_playerSlots, match().player()), {&*_opponentSlots, match().opponent()}})
        slots->Set(match().state().GetPickingSlots(side), match().GetPlayerInfo(side)->armory);
}

void PickingPhase::showTurn() {
    bool isOwn = match().isPlayerTurn();
    _ribbon->setInteractable(isOwn);
    auto mark = [](auto& portrait, bool isActing) {
        portrait->object().parent()->template find<Image>()->setSprite(isActing ? "ActingPlate" : "NamePlate");
    };
    mark(_playerPortrait, isOwn);
    mark(_opponentPortrait, !isOwn);
    auto isFull = [this](wire::Player side) {
        return std::ranges::all_of(match().state().GetPickingSlots(side), [](auto& slot) { return bool(slot.id); });
    };
    // With the opponent's slots full, the player's confirmation is the last one, so the button
    // offers the start instead.
    bool isLast = isFull(match().opponent());    // the battle begins after this turn
    // After a lost line the last squad may stand there and still be unconfirmed: what was confirmed is locked.
    bool isOver = isLast && isFull(match().player())
                  && std::ranges::all_of(match().state().GetPickingSlots(match().player()), &wire::PickingSlot::locked);
    // Waiting wins over the other two: in the opponent's turn, and when both squads are full and
    // the player's is locked.
    _status->SetState(!isOwn || isOver ? PickingState::Waiting : isLast ? PickingState::Start : PickingState::Confirm);
}

// A pick that got lost with the line has no answer to wait for.
void PickingPhase::Refresh() {
    // A press that went with the line has left its button dark.
    if (auto* running = _matchSubsystem->match()) running->events().Picking.OnUpdate();
    // The turn may have changed while the line was gone, so it is shown anew as well.
    HandleTurnChanged().forget();
}

Task<> PickingPhase::HandleTurnChanged() {
    co_await scope.join();
    co_await WaitFor::Frames(1);
    // Checked after the wait, as the phase may have ended within that frame.
    if (!match().isInPickingPhase()) co_return;
    if (match().type() == MatchType::Local) Init();    // the other player holds the device now
    else showTurn();
}

Task<> PickingPhase::HandleArmoryHeroClicked(wire::GameplayPawn pawn) {
    if (!match().isInPickingPhase() || match().isOpponentTurn() || isPreviewing()) co_return;
    auto slots = match().state().GetPickingSlots(match().player());
    auto free = std::ranges::count_if(slots, [](auto& slot) { return !slot.locked && !slot.id; });
    // Picks on their way use up free slots: with two free and one asked, a second pawn may go, but
    // a third is refused. The same pawn is not asked for twice.
    if (free <= std::ssize(_asked) || std::ranges::find(_asked, pawn.id) != _asked.end()) co_return;
    // Stored before the await, so a quick second tap already finds it.
    _asked.push_back(pawn.id);    // until the answer is there
    audio::AudioController::PlayEffect(_pickSound);
    co_await match().Pick({pawn.id});
}

Task<> PickingPhase::HandleSlotClicked(Ref<PickingSlot> slot) {
    if (!match().isPlayerTurn() || !match().isInPickingPhase() || isPreviewing()) co_return;
    auto id = slot->pawn()->id;
    auto slots = match().state().GetPickingSlots(match().player());
    auto picked = std::ranges::find(slots, id, &wire::PickingSlot::id);
    // Only a pick of the present turn can be taken back; a locked one stays.
    if (picked == slots.end() || picked->locked) co_return;
    audio::AudioController::PlayEffect(_unpickSound);
    co_await match().Unpick(id);
}

// ---- a pawn in detail ---------------------------------------------------------------------------------------------
Task<> PickingPhase::OpenPreview(Ref<PickingSlot> slot) {
    co_await scope.join();
    if (isPreviewing() || !slot->pawn()) co_return;
    // Held until the panel has been shown, so that a click during the opening doesn't close it.
    auto opening = _openingPreview.take();
    _previewSlot = slot;
    slot->Select();
    co_await _pickedPreview->Show(*slot->pawn());
}

// The finger that opened it is still to be lifted.
Task<> PickingPhase::HandleSlotLongClicked(Ref<PickingSlot> slot) {
    co_await scope.join();
    if (isPreviewing()) co_return;
    co_await OpenPreview(slot);
    // Stamped after the opening, so the time in which taps are ignored begins when the panel is
    // there.
    _lastPreviewOpenTime = Application::current().time();
}

Task<> PickingPhase::HandleClickOrTap() {
    co_await scope.join();
    const auto place = _inputSubsystem->UI().GetTouchOrMousePosition();
    const bool isYoung = Application::current().time() - _lastPreviewOpenTime < double(_previewCloseCooldown);
    // A click closes the panel only when it is visible, no longer opening, past its cooldown and
    // not hit by the click itself.
    if (!_pickedPreview->isVisible() || _openingPreview || isYoung
        || _pickedPreview->find<Rect>()->onScreen().contains(place))
        co_return;
    auto closing = _closingPreview.take();
    if (_previewSlot) _previewSlot->Deselect();
    co_await _pickedPreview->Hide(false);
}

}
