/*
 * Leads through the placing of heroes: the player learns the armory, places one hero by hand and
 * has the others placed by a button, then the opponent and the player's second turn run by script.
 * The scripted placings are first planned as a map from hero to square by choose and squareFor,
 * and only then sent to the match as ghosts in one go. The hero placed by hand goes through the
 * action service instead, as a planned and then executed PlaceAction.
 */
#include "game/Tutorial/PlacingState.h"

#include "game/Board/Pathfinding.h"

namespace tindlewick::tutorial {

DATA_ASSET(PlacingState, Lesson)

using enum CapturePointLocation;

Task<> PlacingState::Teach() {
    co_await inState.join();
    // Nothing is explained before the turn's notice has appeared.
    co_await WaitForTurnNotice();
    co_await PlayerFirstPlacingTurn();
    co_await OpponentPlacingTurns();
    co_await PlayerSecondPlacingTurn();
}

// ---- where they go -------------------------------------------------------------------------------------------------
BoardCoordinates PlacingState::squareFor(const wire::GameplayPawn& pawn, wire::Player player, CapturePointLocation near,
                                         const Placements& placements) const {
    // Squares planned in this batch are still empty on the board, so the search has to be told of
    // them, or two heroes would get the same one.
    std::vector<BoardCoordinates> taken;
    for (auto& [other, square] : placements) taken.push_back(square);
    // The player's knights aim one column before the flame, everyone else at the flame itself.
    // What comes back is the nearest free square of the side's own zone.
    const bool waitsBeside = pawn.type == PawnType::Knight && player == match().player();
    return _boardQueryService->FindClosestUnoccupiedCoordinates(
        match().layout().GetZone(player),
        _boardQueryService->FindCapturePointCoordinates(near).AddColumns(waitsBeside ? -1 : 0), taken);
}

// Adds up to amount heroes in the armory's order, fewer if no more are left. Amount must not be
// negative, since the loop stops at exactly zero. Calls may share one map: whoever is in it is
// passed over, and his square counts as taken.
void PlacingState::choose(Placements& placements, wire::Player player, CapturePointLocation near, int amount) const {
    const auto slots = match().state().GetPickingSlots(player);
    for (auto& pawn : match().GetPlayerInfo(player)->armory) {
        if (amount == 0) return;
        const bool isPicked = std::ranges::find(slots, pawn.id, &wire::PickingSlot::id) != slots.end();
        // Neither those who weren't picked nor those who already stand on the board, as pawn or as
        // ghost.
        if (!isPicked || match().state().GetPawn(pawn.id) || match().state().GetGhost(pawn.id)
            || placements.find(pawn.id))
            continue;
        placements.set(pawn.id, squareFor(pawn, player, near, placements));
        --amount;
    }
}

// From each of them he comes beside the flame with his first steps.
std::vector<BoardCoordinates> PlacingState::closeTo(BoardCoordinates proposed, const wire::GameplayPawn& pawn) const {
    // Searched from the square beside the central flame back into the player's zone, so one search
    // finds all starting squares. With a range of 3 a path of three steps counts and one of four
    // doesn't.
    const auto beside = _boardQueryService->FindCapturePointCoordinates(Center).AddColumns(-1);
    // The proposed square comes first because ClickOnOneOf points at the first. It is in the list
    // whatever its distance, and isn't added again below.
    std::vector squares{proposed};
    for (auto& way : board::Pathfinding(match()).Paths(beside, match().layout().GetZone(match().player())))
        if (auto end = way.destination(); end && *end != proposed && int(way.steps.size()) <= pawn.range)
            squares.push_back(*end);
    return squares;
}

Task<> PlacingState::WaitForGhosts(std::size_t amount) {
    co_await inState.join();
    // Waits for the views and not for the state, so that the next step finds the ghosts on the
    // board. It counts all of the active side, including those from before.
    co_await Until([=, this] { return board()->views().Ghosts.Where(match().activePlayer()).size() >= amount; });
}

// ---- the player ----------------------------------------------------------------------------------------------------
Task<> PlacingState::PlayerFirstPlacingTurn() {
    co_await inState.join();
    auto& armory = display().armory();
    co_await ExplainArmory();
    co_await PlaceOne();
    Placements placements;
    // What PlaceOne left over: with five placements and one ghost, four more.
    choose(placements, match().player(), Center, match().placements() - int(match().state().Ghosts().size()));
    co_await ClickOn(armory.autoPlaceButton().find<Rect>(), {.speech = say(_book->clickOnAutoPlace)});
    co_await PlaceOthers(placements);
    co_await EndTurn(say(_book->firstEndPlacing));
}

Task<> PlacingState::PlaceOthers(Placements placements) {
    co_await inState.join();
    co_await match().PlaceGhosts(placements);
    // The full number of the turn, as the hero placed by hand is among the ghosts counted.
    co_await WaitForGhosts(std::size_t(match().placements()));
}

Task<> PlacingState::ExplainArmory() {
    co_await inState.join();
    auto& armory = display().armory();
    auto explain = [this](const Saying& saying, Step step, std::vector<Substitution> substitutions = {}) {
        step.speech = say(saying, std::move(substitutions));
        // Copied out before the step is moved. The guide looks at the first framed element while
        // the hole takes in all of them, so framed must never be empty; hence the check on the
        // cards below.
        const auto target = step.framed[0];
        return Explain(target, std::move(step));
    };
    co_await explain(_book->armoryExplanation,
                     {.offset = {0.5f, 0.2f}, .frame = {.pixelsPerUnit = 1.5f}, .framed = {armory.find<Rect>()}});
    co_await explain(_book->armoryFilterExplanation,
                     {.offset = {0.5f, 0}, .framed = {armory.list().filter().find<Rect>()}});
    std::vector<Ref<Rect>> cards;
    for (auto* card : armory.list().GetPlacables()) cards.push_back(card->find<Rect>());
    if (!cards.empty()) co_await explain(_book->placeableCards, {.offset = {0.5f, 0.5f}, .framed = cards});
    // Counted now, so the text is true even if ghosts already stand: five placements with two
    // placed leave a rest of three.
    const int amount = match().placements(), placed = int(match().state().Ghosts().size());
    co_await explain(_book->summoningsExplanation,
                     {.offset = {0, 0.75f},
                      .frame = {.pixelsPerUnit = 0.5f},
                      .framed = {display().turn().summonings().find<Rect>()}},
                     {{"{amount}", std::to_string(amount), {}}, {"{rest}", std::to_string(amount - placed), {}}});
    for (auto& [filter, saying] : _book->clickOnFilter) co_await ClickOnFilter(filter, say(saying));
}

Task<> PlacingState::ClickOnFilter(cards::Filter filter, Speech speech) {
    co_await inState.join();
    // A filter without a toggle is passed over.
    if (auto* toggle = display().armory().list().filter().GetToggle(filter))
        co_await ClickOn(toggle->find<Rect>(), {.speech = std::move(speech)});
}

// Until the hero stands there, another card may be taken.
Task<> PlacingState::PlaceOne() {
    co_await inState.join();
    auto& list = display().armory().list();
    Ref<cards::HeroDisplayController> proposed = list.GetFirstPlaceable(PawnType::None, true);
    // With no card that can be placed there is nothing to teach, and waiting for a click would
    // never end.
    if (!proposed) co_return;
    std::optional<wire::GameplayPawn> chosen;
    Scope choosing;
    // Stays subscribed until the method ends, because the choice may still change while a square
    // is being asked for.
    choosing.atEnd(list.OnPawnSelected.add(this, [&](auto& pawn) { chosen = pawn; }));
    std::vector<Ref<Rect>> cards;
    for (auto* card : list.GetPlacables()) cards.push_back(card->find<Rect>());
    co_await ClickUntil([&] { return chosen.has_value(); }, proposed->find<Rect>(),
                        {.speech = say(_book->clickOnCard), .framed = cards, .orOne = cards});
    std::optional<BoardCoordinates> square;
    wire::GameplayPawn pawn;
    while (!square) {
        // A copy, which the comparison below needs: another card changes chosen but not this.
        // ClickOnOneOf then returns no square, and the loop plans anew for the new hero.
        pawn = *chosen;
        _actionService->Plan(std::make_shared<actions::PlaceAction>(pawn));    // its zone lights up
        // The other cards stay open to clicks during the question about the square. They are
        // disallowed again after each round, as the set differs with the hero.
        TutorialClickBlocker::Objects others;
        for (auto* card : list.GetPlacables())
            if (card->gameplayPawn()->id != pawn.id) others.push_back(&card->object());
        blocker().Allow(others);
        square = co_await ClickOnOneOf(closeTo(squareFor(pawn, match().player(), Center, {}), pawn),
                                       say(_book->placeGhost), [&] { return chosen->id != pawn.id; });
        blocker().Disallow(others);
    }
    auto place = std::make_shared<actions::PlaceAction>(pawn, *square);
    _actionService->Plan(place);
    co_await _actionService->Execute(place);
    // Replaces the finished placing, so that it doesn't remain the planned action.
    _actionService->Plan(std::make_shared<actions::NoopAction>());
    co_await WaitForGhosts(1);
}

// He knows how by now, and was told that they come by themselves.
Task<> PlacingState::PlayerSecondPlacingTurn() {
    co_await inState.join();
    Placements placements;
    // Half go to the centre, half of that to the top and the rest to the bottom: five give 2, 1
    // and 2, eight give 4, 2 and 2. Subtracting for the last keeps the sum right for odd numbers.
    const int half = match().placements() / 2;
    choose(placements, match().player(), Center, half);
    choose(placements, match().player(), Top, half / 2);
    choose(placements, match().player(), Bottom, match().placements() - half - half / 2);
    co_await PlaceOthers(placements);
    co_await Delay(_book->placeDelay);
    co_await match().EndTurn();
}

// ---- the opponent --------------------------------------------------------------------------------------------------
Task<> PlacingState::PlaceOpponents(CapturePointLocation near, int amount) {
    co_await inState.join();
    // A fresh map for each call is enough: the ghosts of an earlier call are in the match by then,
    // and choose passes them over.
    Placements placements;
    choose(placements, match().opponent(), near, amount);
    co_await match().PlaceGhosts(placements);
    co_await Delay(_book->placeDelay);
}

Task<> PlacingState::OpponentPlacingTurns() {
    co_await inState.join();
    const int amount = match().placements();
    co_await PlaceOpponents(Center, amount);
    co_await match().EndTurn();
    co_await PlaceOpponents(Top, amount / 2);
    // The remainder and not another half: of five, two go to the top and three to the bottom.
    co_await PlaceOpponents(Bottom, amount - amount / 2);
    co_await match().EndTurn();
}

}
