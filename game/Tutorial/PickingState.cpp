/*
 * Leads through the picking of heroes: the goal is shown on the board, the player picks one of
 * each class, the opponent plays two turns by script, and the player's remaining slots are filled
 * for him. Who is picked is read from the match's slots each time and not remembered here, so
 * cards, button and script can't disagree. The same FillSlots serves the auto-pick button and the
 * player's second turn, and candidates proposes heroes for both sides.
 */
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
    // The commander's view may come later than this state; the pointer below is used without a
    // check and relies on this wait.
    co_await Until([this] { return board()->views().Pawns.Commander(match().opponent()); });
    auto* commander = board()->views().Pawns.Commander(match().opponent());
    co_await ShowSquare(commander->coordinates(),
                        say(_book->aim, {{"{hp}", hud::grouped(commander->attributes().hitpoints()), {}}}), true);
    co_await ShowSquare(_boardQueryService->FindCapturePointCoordinates(CapturePointLocation::Center),
                        say(_book->flames), true);
}

// Takes the armory without those already in a slot, orders it if asked to, and cuts it to the
// number of open slots. The ids are a snapshot: picking while going through them doesn't change
// the list.
std::vector<Guid> PickingState::candidates(wire::Player player, bool bestFirst) const {
    const auto slots = match().state().GetPickingSlots(player);
    std::vector<const wire::GameplayPawn*> free;
    for (auto& pawn : match().GetPlayerInfo(player)->armory)
        if (std::ranges::find(slots, pawn.id, &wire::PickingSlot::id) == slots.end()) free.push_back(&pawn);
    if (bestFirst)
        stableSort(free, [](auto* a, auto* b) {
            // Core heroes come before all others, whatever their power; power decides only among
            // equals, and the stable sort leaves ties in the armory's order.
            return std::pair(a->isCore, a->ancientPower) > std::pair(b->isCore, b->ancientPower);
        });
    if (bestFirst) {    // and of each class one before another comes
        // Starts with the classes picked this turn, so that missing ones come first. Two knights
        // followed by a hero of another class become knight, other class, second knight. Nobody is
        // dropped: those put off follow in their former order.
        auto seen = pickedTypes();
        std::vector<const wire::GameplayPawn*> later;
        for (auto*& pawn : free)
            if (std::ranges::count(seen, pawn->type)) later.push_back(std::exchange(pawn, nullptr));
            else seen.push_back(pawn->type);
        std::erase(free, nullptr);
        std::ranges::copy(later, std::back_inserter(free));
    }
    // Locked slots are from what was confirmed and can't be filled. With three open and five free
    // heroes, the first three are returned.
    const auto open = std::ranges::count_if(slots, [](auto& slot) { return !slot.locked && !slot.id; });
    std::vector<Guid> ids;
    for (auto* pawn : free)
        if (std::ssize(ids) < open) ids.push_back(pawn->id);
    return ids;
}

std::vector<PawnType> PickingState::pickedTypes() const {
    // One entry per unlocked, filled slot, in the order of the slots. What was confirmed no longer
    // counts, so the second turn starts with no class taken.
    std::vector<PawnType> types;
    for (auto& slot : match().state().GetPickingSlots(match().player()))
        for (auto& pawn : match().GetPlayerInfo(match().player())->armory)
            if (!slot.locked && slot.id == pawn.id) types.push_back(pawn.type);
    return types;
}

// A card is picked by the press itself, as in any match, and whoever was picked goes again by another. The lessons need
// one of each class; who they are, and whether a button chooses them, is the player's affair.
Task<> PickingState::PlayerFirstPickingTurn() {
    co_await inState.join();
    auto& picking = *display().picking();
    const Ref<Rect> button = picking.armory().object().findBelow<picking::AutoPickButton>()->find<Rect>(),
                    confirm = picking.status().object(picking::PickingState::Confirm).find<Rect>();
    // Declared before the scope, so that the handler, which writes to it, is removed before it is
    // destroyed.
    Task<> filling;
    Scope choosing;
    choosing.atEnd(match().events().Picking.OnAutoPickingClicked.add(this, [&] { filling = FillSlots(); }));
    auto isPicking = [this] {    // what was confirmed is locked
        return !std::ranges::all_of(match().state().GetPickingSlots(match().player()), &wire::PickingSlot::locked);
    };
    // Each pass looks at the slots afresh and asks for what is missing now, so picks may be made,
    // undone or left to the button in any order.
    while (isPicking()) {
        const auto picked = pickedTypes();
        // The cards of the classes still missing; once there are none, the confirm button is
        // proposed.
        std::vector<Ref<Rect>> cards;
        for (auto& pawn : match().GetPlayerInfo(match().player())->armory)
            if (!std::ranges::count(picked, pawn.type))
                if (auto* card = picking.armory().GetHero(pawn.id)) cards.push_back(card->find<Rect>());
        Step step{.speech = say(_book->clickOnConfirm)};
        auto proposed = confirm;
        if (!cards.empty()) {
            // With nothing picked the hand points at the first card, and only cards are framed,
            // though the button works too. After the first pick it points at the button, framed
            // with the remaining cards.
            step = {.speech = say(picked.empty() ? _book->clickOnHero : _book->clickOnAutoPick), .orOne = cards};
            step.orOne.push_back(button);
            step.framed = picked.empty() ? cards : step.orOne;
            proposed = picked.empty() ? cards[0] : button;
        }
        // Picked heroes can be taken back in every pass. They are added after framed was set, so
        // they can be clicked but don't widen the hole.
        for (auto* slot : picking.object().findAllBelow<picking::PickingSlot>(false))
            if (slot->currentState() == picking::SlotState::Picked) step.orOne.push_back(slot->find<Rect>());
        co_await ClickUntil([&] { return !isPicking() || pickedTypes() != picked; }, proposed, step);
        // Waits until the button's picks are in, or the next pass would read half-filled slots.
        // The exchange leaves it empty, so it isn't awaited twice.
        if (filling) co_await std::exchange(filling, {});
    }
}

Task<> PickingState::OpponentPickingTurns() {
    co_await inState.join();
    co_await Until([this] { return match().isOpponentTurn(); });
    for (int turn = 0; turn < 2; ++turn) {
        // Asked again in each of the two turns, because ending one changes which slots are open.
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
        // Taken before the pick, so an update that arrives while Pick is still running isn't
        // missed.
        auto updated = match().events().Picking.WaitForUpdate();
        co_await match().Pick({pawn});
        co_await updated;
    }
    co_await Delay(_book->pickDelay);
}

}
