#include "game/Tutorial/PickingState.h"

#include "engine/base/Collections.h"
#include "game/Kit/Sides/Amounts.h"
#include "game/UI/Picking/PickingPhase.h"

namespace tindlewick::tutorial {

DATA_ASSET(PickingState, Lesson)

Task<> PickingState::Teach() {
    co_await inState.join();
    co_await ExplainGoal();
    co_await display().BeginPicking();
    co_await PlayerFirstPickingTurn();
    co_await OpponentPickingTurns();
    co_await PlayerSecondPickingTurn();
    co_await display().EndPicking(0);
    co_await WaitFor::Frames(1);
}

// Whoever knows how he wins knows what all the rest is for.
Task<> PickingState::ExplainGoal() {
    co_await inState.join();
    co_await Until([this] { return board()->views().Pawns.Commander(match().opponent()); });
    auto* commander = board()->views().Pawns.Commander(match().opponent());
    co_await ShowSquare(commander->coordinates(),
                        say(_book->aim, {{"{hp}", hud::grouped(commander->attributes().hitpoints()), {}}}), true);
    co_await ShowSquare(_boardQueryService->FindCapturePointCoordinates(CapturePointLocation::Center),
                        say(_book->flames), true);
}

std::vector<Guid> PickingState::candidates(wire::Player player, bool bestFirst) const {
    const auto slots = match().state().GetPickingSlots(player);
    std::vector<const wire::GameplayPawn*> free;
    for (auto& pawn : match().GetPlayerInfo(player)->armory)
        if (std::ranges::find(slots, pawn.id, &wire::PickingSlot::id) == slots.end()) free.push_back(&pawn);
    if (bestFirst)
        stableSort(free, [](auto* a, auto* b) {
            return std::pair(a->isCore, a->ancientPower) > std::pair(b->isCore, b->ancientPower);
        });
    const auto open = std::ranges::count_if(slots, [](auto& slot) { return !slot.locked && !slot.id; });
    std::vector<Guid> ids;
    for (auto* pawn : free)
        if (std::ssize(ids) < open) ids.push_back(pawn->id);
    return ids;
}

bool PickingState::hasPicked() const {
    return std::ranges::any_of(match().state().GetPickingSlots(match().player()),
                               [](auto& slot) { return !slot.locked && slot.id; });
}

// A card is picked by the press itself, as in any match. Any of the main army may be the first.
Task<> PickingState::PlayerFirstPickingTurn() {
    co_await inState.join();
    std::vector<Ref<Rect>> cards;
    for (auto& pawn : match().GetPlayerInfo(match().player())->armory)
        if (auto* card = pawn.isCore ? display().picking()->armory().GetHero(pawn.id) : nullptr)
            cards.push_back(card->find<Rect>());
    if (!cards.empty())
        co_await ClickUntil([&] { return hasPicked(); }, cards[0],
                            {.speech = say(_book->clickOnHero), .framed = cards, .orOne = cards});
    auto* button = display().picking()->armory().object().findBelow<picking::AutoPickButton>();
    co_await ClickOn(button->find<Rect>(), {.speech = say(_book->clickOnAutoPick)});
    co_await FillSlots();
    co_await ClickUntil([this, turn = match().turns()] { return match().turns() != turn; },
                        display().picking()->status().object(picking::PickingState::Confirm).find<Rect>(),
                        {.speech = say(_book->clickOnConfirm)});
}

Task<> PickingState::OpponentPickingTurns() {
    co_await inState.join();
    co_await Until([this] { return match().isOpponentTurn(); });
    for (int turn = 0; turn < 2; ++turn) {
        for (auto& pawn : candidates(match().opponent(), false)) {
            co_await Delay(_book->pickDelay);
            co_await match().Pick({pawn});
        }
        co_await Delay(_book->pickDelay);
        co_await match().EndTurn();
        co_await Delay(_book->pickDelay);
    }
    co_await Until([this] { return match().isPlayerTurn(); });
}

// Whoever is left fights, too: there is nothing to choose, and he was told so.
Task<> PickingState::PlayerSecondPickingTurn() {
    co_await inState.join();
    co_await FillSlots();
    co_await match().EndTurn();
}

Task<> PickingState::FillSlots() {
    co_await inState.join();
    for (auto& pawn : candidates(match().player(), true)) {
        auto updated = match().events().Picking.WaitForUpdate();
        co_await match().Pick({pawn});
        co_await updated;
    }
    co_await Delay(_book->pickDelay);
}

}
